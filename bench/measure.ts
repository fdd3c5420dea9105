/** One row of the result table. */
export interface Result {
  readonly name: string;
  readonly value: number;
  readonly unit: string;
  /** The value should be lower than this. Undefined if there is no target. */
  readonly aim?: number;
}

/** The median time that a task takes, in milliseconds. The first `runs` calls only warm up and aren't measured. */
export async function timeOf(task: () => unknown, runs = 500): Promise<number> {
  const times: number[] = [];
  for (let run = -runs; run < runs; run++) {
    const start = performance.now();
    await task();
    if (run >= 0) times.push(performance.now() - start);
  }
  return times.sort((a, b) => a - b)[Math.floor(runs / 2)]!;
}

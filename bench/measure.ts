/** One line of the table. */
export interface Result {
  readonly name: string;
  readonly value: number;
  readonly unit: string;
  /** The value should stay below it. */
  readonly aim?: number;
}

/** The middle of the times that a task takes, in milliseconds, once it has warmed up. */
export async function timeOf(task: () => unknown, runs = 500): Promise<number> {
  const times: number[] = [];
  for (let run = -runs; run < runs; run++) {
    const start = performance.now();
    await task();
    if (run >= 0) times.push(performance.now() - start);
  }
  return times.sort((a, b) => a - b)[Math.floor(runs / 2)]!;
}

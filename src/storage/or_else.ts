import { LOG } from '#/base/log';

/** For what the app can go on without: a failure is logged, and `otherwise` stands for the result. */
export async function orElse<Result>(
  failed: string,
  otherwise: Result,
  work: () => Promise<Result>,
): Promise<Result> {
  try {
    return await work();
  } catch (error) {
    LOG(`${failed}: ${String(error)}`, 'error');
    return otherwise;
  }
}

import { log } from '#/base/log';

/** For what the app can go on without: a failure is logged, and `fallback` stands for the result. */
export async function withFallback<Result>(
  failed: string,
  fallback: Result,
  work: () => Promise<Result>,
): Promise<Result> {
  try {
    return await work();
  } catch (error) {
    log(`${failed}: ${String(error)}`, 'error');
    return fallback;
  }
}

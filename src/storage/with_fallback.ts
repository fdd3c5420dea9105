import { log } from '#/base/log';

/** For work that the app can do without. If `work` fails, logs the error and resolves to `fallback`. */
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

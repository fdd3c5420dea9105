import { log } from '#/base/log';

/**
 * Runs `work`. If it fails, logs the error and resolves to `fallback`. Use this only if the app can continue without
 * the result.
 */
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

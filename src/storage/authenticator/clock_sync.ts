import { log } from '#/base/log';
import { settings } from '#/base/settings';
import { sleep } from '#/base/sleep';
import { host } from '#/platform/host';
import { withFallback } from '../with_fallback';

// Sites take a code only if the clock that made it agrees with theirs.

const KEY = 'mfa_sync_time_key';
const TIMEOUT_MS = 2000;
const PAUSE_MS = 2000;
const ATTEMPTS = 30;

/** Milliseconds by which the device's clock is behind, once anything is known of it. */
let offset: number | undefined;

export const currentTime = (): number => Date.now() + (offset ?? 0);

/** Begins with the offset of an earlier run, and asks time servers for the present one until one answers. */
export async function syncClock(signal: AbortSignal): Promise<void> {
  offset ??= whole(await withFallback('读取时间偏差失败', null, () => host.readSecret({ name: KEY })));
  for (let attempt = 0; attempt < ATTEMPTS && !signal.aborted; attempt++) {
    if (await recalculateTimeDelta()) return;
    await sleep(PAUSE_MS, signal);
  }
}

async function recalculateTimeDelta(): Promise<boolean> {
  const servers = settings.TIME_SERVERS.split(',');
  const server = servers[Math.floor(Math.random() * servers.length)]!;
  try {
    offset = await host.clockOffset({ server, timeoutMs: TIMEOUT_MS });
    log(`MFA recalculateTimeDelta newDelta = ${offset} ${server}`);
  } catch {
    return false;
  }
  await withFallback('保存时间偏差失败', undefined, () =>
    host.writeSecret({ name: KEY, value: String(offset) }),
  );
  return true;
}

const whole = (text: string | null) => (text && /^-?\d+$/.test(text) ? Number(text) : undefined);

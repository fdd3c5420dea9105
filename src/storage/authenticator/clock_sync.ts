import { log } from '#/base/log';
import { settings } from '#/base/settings';
import { sleep } from '#/base/sleep';
import { host } from '#/platform/host';
import { withFallback } from '../with_fallback';
import { ownKey } from './encryption';

// One-time codes depend on the time. A website accepts a code only if this device's clock agrees with the website's
// clock.

const KEY = 'mfa_sync_time_key';
const TIMEOUT_MS = 2000;
const PAUSE_MS = 2000;
const ATTEMPTS = 30;

/**
 * How many milliseconds the device's clock is behind the real time. Undefined until a time server has replied or a
 * stored offset was read.
 */
let offset: number | undefined;

export const currentTime = (): number => Date.now() + (offset ?? 0);

/**
 * Reads the offset that an earlier run has stored. Then asks random time servers for the current offset, until one of
 * them replies.
 */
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
  await withFallback('保存时间偏差失败', undefined, async () => {
    // If the device can't read its secrets, a write may replace all of them. Only the user's own changes may do that.
    if (await ownKey()) await host.writeSecret({ name: KEY, value: String(offset) });
  });
  return true;
}

const whole = (text: string | null) => (text && /^-?\d+$/.test(text) ? Number(text) : undefined);

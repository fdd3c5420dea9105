import { log } from '#/base/log';
import { settings } from '#/base/settings';
import * as analytics from '#/platform/analytics_plugin';
import { getChannelName } from '#/platform/app_utils';

/** Event names of the analytics service. The event `ignore` isn't counted. */
export type TraceEventKey =
  | 'ignore'
  | 'domain_out_put'
  | 'domain_register'
  | 'domain_renew'
  | 'domain_order'
  | 'domain_into'
  | 'domain_out'
  | 'domain_back_registrar'
  | 'domain_ykj_buy'
  | 'delegation_buy'
  | 'domain_reg_search'
  | 'filter_my_domain'
  | 'domain_auction_success'
  | 'filter_auction'
  | 'domain_order_collect'
  | 'domain_ykj_follow'
  | 'filter_ykj'
  | 'filter_my_auction'
  | 'account_register'
  | 'go_recommend'
  | 'domain_change'
  | 'domain_auction'
  | 'domain_rush_auction'
  | 'limit_apply'
  | 'invoice_apply'
  | 'pwd_change'
  | 'online_charge'
  | 'domain_publish_sell'
  | 'domain_push'
  | 'upgrade_level'
  | 'operate_protect_remove'
  /**
   * Taps on an item. Items 1 to 8 are on the home page: 1 is the search box, 2 to 5 are the domain cards, 6 is the
   * menu, 7 is the account's money, and 8 is a banner. Items 9 to 15 are the rows of the discover page. Item 16 is the
   * row for agents on the tab "我的".
   */
  | `p${1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9 | 10 | 11 | 12 | 14 | 15 | 16}`;

interface Trace {
  readonly label?: 'success' | 'fail' | 'times' | 'times1';
  readonly totalCount?: number;
  readonly successCount?: number;
  readonly failCount?: number;
  /** Additional values for the analytics service. They replace other values that have the same name. */
  readonly attributes?: Readonly<Record<string, unknown>>;
}

let started: Promise<void> | undefined;

/**
 * Starts the analytics service. Call this only after the user has accepted the privacy policy. Events before the start
 * aren't counted.
 */
export function startAnalytics(): Promise<void> {
  started ??= start();
  return started;
}

async function start(): Promise<void> {
  const channel = await getChannelName();
  log(`channel = ${channel}`);
  const { ANALYTICS_ANDROID_KEY: androidKey, ANALYTICS_IOS_KEY: iosKey } = settings;
  await analytics.init({ androidKey, iosKey, channel, pages: 'manual' });
}

/** Counts an event. Errors are only logged. */
export function trackEvent(
  key: TraceEventKey,
  { label, totalCount, successCount, failCount, attributes }: Trace = {},
): void {
  if (key === 'ignore') return;
  const values = {
    label: label ?? null,
    ym_count1: totalCount ?? null,
    success1: successCount ?? null,
    fail1: failCount ?? null,
    ...attributes,
  };
  started?.then(() => analytics.onEvent({ key, values })).catch((error: unknown) => log(error, 'warning'));
}

/** Returns a tap handler that counts the event and then calls `show`. */
export const withTracking = (key: TraceEventKey, show: () => unknown) => () => {
  trackEvent(key);
  return show();
};

import { app, data, domains, json, keys, link, nothing, oneOf } from '#/navigation';

const PATH = '/app/user/domain/auction/release';

// --- Putting up ---

export const releaseDomains = link(
  `${PATH}/publish`,
  () => import('./release_domains_page'),
  keys({ domains }),
);
export const releaseDrafts = app(`${PATH}/publish/check`, () => import('./release_drafts_page'));
/** Sends the rows of the table before it, and shows what becomes of them. */
export const releaseResult = app(`${PATH}/publish/result`, () => import('./release_result_page'));

// Whether domains can be put up at all.
export const releaseCheck = link(`${PATH}/detection`, () => import('./release_check_page'), nothing);
export const releaseCheckResult = link(
  `${PATH}/detection/result`,
  () => import('./release_check_result_page'),
  data(domains),
);

// --- What was put up ---

/** Released, in auction, or over: those can be searched further. */
export const releases = link(
  `${PATH}/process`,
  () => import('./releases_page'),
  keys({
    type: oneOf('releaseIng', 'auctionIng', 'ended'),
    params: json(() => import('#/base/filter_params'), 'FilterMap'),
  }),
);
export const releaseStatistics = link(
  `${PATH}/statistics`,
  () => import('./release_statistics_page'),
  nothing,
);
export const releaseCancelResult = app(`${PATH}/ing_cancel`, () => import('./release_cancel_result_page'));
export const lowerReservePrice = app(`${PATH}/lower_save_price`, () => import('./lower_reserve_price_page'));
/** Sends the rows of the table before it, and shows what becomes of them. */
export const lowerReservePriceResult = app(
  `${PATH}/lower_save_price/result`,
  () => import('./lower_reserve_price_result_page'),
);
/** What auctions have cost in which nobody bought. */
export const payReleaseFees = app(`${PATH}/ended/pay_lpf`, () => import('./pay_release_fees_page'));

export const bigClientUpgrade = link(
  `${PATH}/client/upgrade`,
  () => import('./big_client_upgrade_page'),
  nothing,
);

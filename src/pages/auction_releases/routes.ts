import {
  dataParam,
  domains,
  internalRoute,
  json,
  linkRoute,
  namedParams,
  noParams,
  oneOf,
} from '#/navigation';

const PATH = '/app/user/domain/auction/release';

// --- New releases ---

export const releaseDomains = linkRoute(
  `${PATH}/publish`,
  () => import('./release_domains_page'),
  namedParams({ domains }),
);
export const releaseDrafts = internalRoute(`${PATH}/publish/check`, () => import('./release_drafts_page'));
/** Sends the rows of the table on the previous page, and shows the results. */
export const releaseResult = internalRoute(`${PATH}/publish/result`, () => import('./release_result_page'));

// Checks whether domains can be sold by release auction.
export const releaseCheck = linkRoute(`${PATH}/detection`, () => import('./release_check_page'), noParams);
export const releaseCheckResult = linkRoute(
  `${PATH}/detection/result`,
  () => import('./release_check_result_page'),
  dataParam(domains),
);

// --- Existing releases ---

/** Lists the releases that are waiting, in auction or ended. `params` filters only the ended releases. */
export const releases = linkRoute(
  `${PATH}/process`,
  () => import('./releases_page'),
  namedParams({
    type: oneOf('releaseIng', 'auctionIng', 'ended'),
    params: json(() => import('#/base/filter/filter_params'), 'FilterMap'),
  }),
);
export const releaseStatistics = linkRoute(
  `${PATH}/statistics`,
  () => import('./release_statistics_page'),
  noParams,
);
export const releaseCancelResult = internalRoute(
  `${PATH}/ing_cancel`,
  () => import('./release_cancel_result_page'),
);
export const lowerReservePrice = internalRoute(
  `${PATH}/lower_save_price`,
  () => import('./lower_reserve_price_page'),
);
/** Sends the rows of the table on the previous page, and shows the results. */
export const lowerReservePriceResult = internalRoute(
  `${PATH}/lower_save_price/result`,
  () => import('./lower_reserve_price_result_page'),
);
/** Pays the fees for auctions that ended without a sale. */
export const payReleaseFees = internalRoute(`${PATH}/ended/pay_lpf`, () => import('./pay_release_fees_page'));

export const bigClientUpgrade = linkRoute(
  `${PATH}/client/upgrade`,
  () => import('./big_client_upgrade_page'),
  noParams,
);

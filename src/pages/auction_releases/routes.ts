import { app, data, domains, json, keys, link, nothing, oneOf } from '#/navigation';

const PATH = '/app/user/domain/auction/release';

// --- Putting up ---

export const auctionReleasePublish = link(
  `${PATH}/publish`,
  () => import('./publish_page'),
  keys({ domains }),
);
export const auctionReleasePublishCheck = app(`${PATH}/publish/check`, () => import('./publish_check_page'));
/** Sends the rows of the table before it, and shows what becomes of them. */
export const auctionReleasePublishResult = app(
  `${PATH}/publish/result`,
  () => import('./publish_result_page'),
);

// Whether domains can be put up at all.
export const auctionReleasePublishDetection = link(
  `${PATH}/detection`,
  () => import('./detection_page'),
  nothing,
);
export const auctionReleasePublishDetectionResult = link(
  `${PATH}/detection/result`,
  () => import('./detection_result_page'),
  data(domains),
);

// --- What was put up ---

/** Released, in auction, or over: those can be searched further. */
export const inProcessDomain = link(
  `${PATH}/process`,
  () => import('./in_process_page'),
  keys({
    type: oneOf('releaseIng', 'auctionIng', 'ended'),
    params: json(() => import('#/base/filter_params'), 'FilterMap'),
  }),
);
export const auctionReleaseStatistics = link(
  `${PATH}/statistics`,
  () => import('./statistics_page'),
  nothing,
);
export const auctionReleaseIngCancelResult = app(`${PATH}/ing_cancel`, () => import('./ing_cancel_page'));
export const auctionReleaseLowerSavePrice = app(
  `${PATH}/lower_save_price`,
  () => import('./lower_save_price_page'),
);
/** Sends the rows of the table before it, and shows what becomes of them. */
export const auctionReleaseLowerSavePriceResult = app(
  `${PATH}/lower_save_price/result`,
  () => import('./lower_save_price_result_page'),
);
/** What auctions have cost in which nobody bought. */
export const auctionReleaseEndedPayLpf = app(`${PATH}/ended/pay_lpf`, () => import('./ended_pay_lpf_page'));

export const auctionReleaseBigClientUpgrade = link(
  `${PATH}/client/upgrade`,
  () => import('./client_upgrade_page'),
  nothing,
);

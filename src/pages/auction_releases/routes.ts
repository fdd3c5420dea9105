import { app, data, domainLines, domains, json, keys, link, nothing, oneOf } from '#/navigation';
import { soon } from '../start/routes';
import type {
  DomainLowerSavePriceParams,
  DomainReleaseIngCancelParams,
  PublishFinalAuctionReleaseParams,
  PublishReleaseAuctionParams,
} from './params';

const PATH = '/app/user/domain/auction/release';

export const auctionReleasePublish = link(`${PATH}/publish`, soon, keys({ domains }));
export const auctionReleasePublishCheck = app(
  `${PATH}/publish/check`,
  soon<void, PublishReleaseAuctionParams>,
);
export const auctionReleasePublishResult = app(
  `${PATH}/publish/result`,
  soon<void, PublishFinalAuctionReleaseParams>,
);

// Whether domains can be put up at all.
export const auctionReleasePublishDetection = link(`${PATH}/detection`, soon, nothing);
export const auctionReleasePublishDetectionResult = link(`${PATH}/detection/result`, soon, data(domains));

/** Released, in auction, or over: those can be searched further. */
export const inProcessDomain = link(
  `${PATH}/process`,
  soon,
  keys({
    type: oneOf('releaseIng', 'auctionIng', 'ended'),
    params: json(() => import('#/base/filter_params'), 'FilterMap'),
  }),
);
export const auctionReleaseStatistics = link(`${PATH}/statistics`, soon, nothing);
export const auctionReleaseIngCancelResult = app(
  `${PATH}/ing_cancel`,
  soon<void, DomainReleaseIngCancelParams>,
);
export const auctionReleaseLowerSavePrice = link(`${PATH}/lower_save_price`, soon, nothing);
export const auctionReleaseLowerSavePriceResult = app(
  `${PATH}/lower_save_price/result`,
  soon<void, DomainLowerSavePriceParams>,
);
/** What an auction without a bid has cost. */
export const auctionReleaseEndedPayLpf = link(`${PATH}/ended/pay_lpf`, soon, data(domainLines));
export const auctionReleaseBigClientUpgrade = link(`${PATH}/client/upgrade`, soon, nothing);

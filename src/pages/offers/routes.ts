import { internalRoute, linkRoute, noParams, recordParam } from '#/navigation';

// --- Making an offer ---

export const offerForListing = internalRoute(
  '/app/user/domain_price/kanjia/submit',
  () => import('./offer_for_listing_page'),
);
export const batchOffer = linkRoute(
  '/app/user/domain/buy_bargain_submit',
  () => import('./batch_offer_page'),
  recordParam(() => import('../market/params'), 'PurchaseParams'),
);
export const batchOfferResult = internalRoute(
  '/app/user/domain/buy_bargain_result',
  () => import('./batch_offer_result_page'),
);

// --- Offers received ---

export const offersReceived = linkRoute(
  '/app/user/domain_price/kanjia/list/recv',
  () => import('./offers_received_page'),
  noParams,
);
export const agreeToOffers = internalRoute(
  '/app/user/domain_price/kanjia/list/recv/batch_agree',
  () => import('./agree_to_offers_page'),
);
export const refuseOffers = internalRoute(
  '/app/user/domain_price/kanjia/list/recv/batch_refuse',
  () => import('./refuse_offers_page'),
);
export const answerOffersResult = internalRoute(
  '/app/user/domain_price/kanjia/list/recv/batch_result',
  () => import('./answer_offers_result_page'),
);
export const offerSettings = linkRoute(
  '/app/user/domain_price/kanjia/setting',
  () => import('./offer_settings_page'),
  noParams,
);

// --- Offers sent ---

export const offersMade = linkRoute(
  '/app/user/domain_price/kanjia/list/send',
  () => import('./offers_made_page'),
  noParams,
);
export const payOffersConfirm = internalRoute(
  '/app/user/domain_price/kanjia/list/send/batch_pay_confirm',
  () => import('./pay_offers_confirm_page'),
);
export const payOffersResult = internalRoute(
  '/app/user/domain_price/kanjia/list/send/batch_pay_result',
  () => import('./pay_offers_result_page'),
);

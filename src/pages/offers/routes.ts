import { app, data, json, link, nothing } from '#/navigation';

// --- Making an offer ---

export const offerForListing = app(
  '/app/user/domain_price/kanjia/submit',
  () => import('./offer_for_listing_page'),
);
export const batchOffer = link(
  '/app/user/domain/buy_bargain_submit',
  () => import('./batch_offer_page'),
  data(json(() => import('../market/params'), 'PurchaseParams')),
);
export const batchOfferResult = app(
  '/app/user/domain/buy_bargain_result',
  () => import('./batch_offer_result_page'),
);

// --- Offers received ---

export const offersReceived = link(
  '/app/user/domain_price/kanjia/list/recv',
  () => import('./offers_received_page'),
  nothing,
);
export const agreeToOffers = app(
  '/app/user/domain_price/kanjia/list/recv/batch_agree',
  () => import('./agree_to_offers_page'),
);
export const refuseOffers = app(
  '/app/user/domain_price/kanjia/list/recv/batch_refuse',
  () => import('./refuse_offers_page'),
);
export const answerOffersResult = app(
  '/app/user/domain_price/kanjia/list/recv/batch_result',
  () => import('./answer_offers_result_page'),
);
export const offerSettings = link(
  '/app/user/domain_price/kanjia/setting',
  () => import('./offer_settings_page'),
  nothing,
);

// --- Offers sent ---

export const offersMade = link(
  '/app/user/domain_price/kanjia/list/send',
  () => import('./offers_made_page'),
  nothing,
);
export const payOffersConfirm = app(
  '/app/user/domain_price/kanjia/list/send/batch_pay_confirm',
  () => import('./pay_offers_confirm_page'),
);
export const payOffersResult = app(
  '/app/user/domain_price/kanjia/list/send/batch_pay_result',
  () => import('./pay_offers_result_page'),
);

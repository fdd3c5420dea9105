import { app, data, json, link, nothing } from '#/navigation';

// --- Making an offer ---

export const kanjiaSubmit = app('/app/user/domain_price/kanjia/submit', () => import('./kanjia_submit_page'));
export const domainBuyBargainSubmit = link(
  '/app/user/domain/buy_bargain_submit',
  () => import('./buy_bargain_submit_page'),
  data(json(() => import('../market/params'), 'YkjBuyPageParams')),
);
export const domainBuyBargainResult = app(
  '/app/user/domain/buy_bargain_result',
  () => import('./buy_bargain_result_page'),
);

// --- Offers received ---

export const myKanjiaReceived = link(
  '/app/user/domain_price/kanjia/list/recv',
  () => import('./my_kanjia_received_page'),
  nothing,
);
export const kanjiaRecvBatchAgree = app(
  '/app/user/domain_price/kanjia/list/recv/batch_agree',
  () => import('./kanjia_recv_batch_agree_page'),
);
export const kanjiaRecvBatchRefuse = app(
  '/app/user/domain_price/kanjia/list/recv/batch_refuse',
  () => import('./kanjia_recv_batch_refuse_page'),
);
export const kanjiaRecvBatchResult = app(
  '/app/user/domain_price/kanjia/list/recv/batch_result',
  () => import('./kanjia_recv_batch_result_page'),
);
export const kanjiaSetting = link(
  '/app/user/domain_price/kanjia/setting',
  () => import('./kanjia_setting_page'),
  nothing,
);

// --- Offers sent ---

export const myKanjiaSend = link(
  '/app/user/domain_price/kanjia/list/send',
  () => import('./my_kanjia_send_page'),
  nothing,
);
export const kanjiaSendBatchPayConfirm = app(
  '/app/user/domain_price/kanjia/list/send/batch_pay_confirm',
  () => import('./kanjia_send_batch_pay_confirm_page'),
);
export const kanjiaSendBatchPayResult = app(
  '/app/user/domain_price/kanjia/list/send/batch_pay_result',
  () => import('./kanjia_send_batch_pay_result_page'),
);

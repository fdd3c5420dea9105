import { app, data, json, link, nothing } from '#/navigation';
import { soon } from '../start/routes';
import type {
  DomainKanjiaParams,
  KanjiaRecvBatchPageParams,
  KanjiaRecvBatchResultPageParams,
  KanjiaSendBatchPayPageParams,
} from './params';

// --- Making an offer ---

export const kanjiaSubmit = app('/app/user/domain_price/kanjia/submit', soon<void, DomainKanjiaParams>);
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

export const myKanjiaReceived = link('/app/user/domain_price/kanjia/list/recv', soon, nothing);
export const kanjiaRecvBatchAgree = app(
  '/app/user/domain_price/kanjia/list/recv/batch_agree',
  soon<void, KanjiaRecvBatchPageParams>,
);
export const kanjiaRecvBatchRefuse = app(
  '/app/user/domain_price/kanjia/list/recv/batch_refuse',
  soon<void, KanjiaRecvBatchPageParams>,
);
export const kanjiaRecvBatchResult = app(
  '/app/user/domain_price/kanjia/list/recv/batch_result',
  soon<void, KanjiaRecvBatchResultPageParams>,
);
export const kanjiaSetting = link('/app/user/domain_price/kanjia/setting', soon, nothing);

// --- Offers sent ---

export const myKanjiaSend = link('/app/user/domain_price/kanjia/list/send', soon, nothing);
export const kanjiaSendBatchPayConfirm = app(
  '/app/user/domain_price/kanjia/list/send/batch_pay_confirm',
  soon<void, KanjiaSendBatchPayPageParams>,
);
export const kanjiaSendBatchPayResult = app(
  '/app/user/domain_price/kanjia/list/send/batch_pay_result',
  soon<void, KanjiaSendBatchPayPageParams>,
);

import { deviceId } from '#/base/device_id';
import { type Infer, int, type JsonObject, record, text } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { knownAccounts } from '#/storage';
import { call } from '../call';
import { answerWith, pageOf } from '../replies';

// --- Alipay, which takes what the account pays out ---

/** The bound account `zfbzh`, if any; `zt` is "1" once it is signed for. */
export const BoundAlipay = record({ zfbzh: text, zt: text, bd: text });
export type BoundAlipay = Infer<typeof BoundAlipay>;

/** What the user is told of it; nothing when no account was handed in. */
export function boundAlipayAccount(data: BoundAlipay | null) {
  const account = data?.zfbzh.trim();
  return account ? { account, isSigned: data!.zt === '1' } : null;
}

export const getBoundAlipay = call('user_zfb/is_bdzfb', { reply: answerWith(BoundAlipay).parse });

export const bindAlipay = call('user_zfb/bdzfb', {
  idempotencyKey: 'repeatable',
  fields: (zfbzh: string, { isChange }: { readonly isChange: boolean }) => ({
    zfbzh,
    editzfb: isChange ? '1' : '',
  }),
});

/** An application of `name`, or the company's `faren`, with a document `zjhm` of the kind `lxtxt`. */
export const AlipayApplication = record({
  name: text,
  faren: text,
  zjhm: text,
  lxtxt: text,
  zfbzh: text,
  /** "1" signed, "2" and "4" failed because of `qysm`, "5" nothing to say, else under way. */
  zt: text,
  bd: text,
  sj: text,
  shsm: text,
  qysm: text,
  id: text,
  uid: text,
  lx: text,
  zt_txt: text,
  bd_txt: text,
  shsj: text,
});
export type AlipayApplication = Infer<typeof AlipayApplication>;

export const holderName = ({ faren, name }: Pick<AlipayApplication, 'faren' | 'name'>): string =>
  faren || name;

export const getAlipayApplications = call('user_zfb/bdzfb_list', {
  fields: ({ page, limit }: Pagination) => ({ page, limit }),
  reply: pageOf(AlipayApplication),
});

/** Hands over what Alipay has said of the payment for a push. */
export const reportAlipayPayment = call('user_zfb/app_zhifutz', {
  idempotencyKey: 'repeatable',
  fields: (result: JsonObject) => result,
});

// --- The owner, and a Hanlo account ---

/** The owner `xm` with an identity document, or the company `gsmc`. */
export const AccountOwner = record({
  sfzhm: text,
  xm: text,
  gsmc: text,
  gshm: text,
  zjlx: text,
  isbdhl: text,
  uid: text,
});
export type AccountOwner = Infer<typeof AccountOwner>;

/** Somebody is certified as the owner. */
export const hasCertifiedOwner = ({ xm }: Pick<AccountOwner, 'xm'>): boolean => xm.trim() !== '';

export const getAccountOwner = call('user_main/get_zhsyz', { reply: answerWith(AccountOwner).parse });

export const HanloBinding = record({ ...AccountOwner.fields, bindhl: text });
export type HanloBinding = Infer<typeof HanloBinding>;

/** The bound Hanlo account, or the empty text; the server writes "0" for none. */
export const boundHanloId = ({ isbdhl, bindhl }: Pick<HanloBinding, 'isbdhl' | 'bindhl'>): string =>
  [isbdhl, bindhl].map((id) => id.trim()).find((id) => id !== '' && id !== '0') ?? '';

export const getHanloBinding = call('user_main/get_zhsyz', {
  fields: () => ({ bdhlptzh: '1' }),
  reply: answerWith(HanloBinding).parse,
});

export const bindHanlo = call('user_main/bd_hlptzh', {
  idempotencyKey: 'repeatable',
  fields: (key: string, agreed: boolean) => ({ key, chkagreement: agreed ? '1' : '0' }),
});

export const unbindHanlo = call('user_main/jbhlzh', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  fields: (sm: string) => ({ sm }),
});

// --- A Tessly account, which the message server knows of ---

/** How the message server knows who asks. */
async function sender(): Promise<JsonObject> {
  const account = await knownAccounts.getCurrentAccount();
  return { sbtoken: await deviceId(), xxtoken: account?.socket_msg_token || undefined };
}

/** `data` says whether the account `tsuid` is bound. */
export const TesslyBinding = record({ code: int, msg: text, data: (value) => value === 1, tsuid: text });

const isBound = call('main/isbd_tsuid', {
  server: 'MESSAGE_URL',
  fields: (from: JsonObject) => from,
  reply: TesslyBinding.parse,
});
export const getTesslyBinding = async (): Promise<Infer<typeof TesslyBinding>> => isBound(await sender());

const bind = call('main/bd_tsuid', {
  idempotencyKey: 'repeatable',
  server: 'MESSAGE_URL',
  fields: (tsuid: string, from: JsonObject) => ({ tsuid, ...from }),
});
export const bindTessly = async (tsuid: string): ReturnType<typeof bind> => bind(tsuid, await sender());

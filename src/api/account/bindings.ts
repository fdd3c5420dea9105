import { deviceId } from '#/base/device_id';
import { type Infer, int, type JsonObject, record, text } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { knownAccounts } from '#/storage';
import { call } from '../call';
import { answerWith, pageOf } from '../replies';

// --- The Alipay account that receives payments from the registrar ---

/**
 * The Alipay account `zfbzh`. Empty if the user hasn't submitted an account. `zt` is "1" once the contract about
 * payments to this account is signed.
 */
export const BoundAlipay = record({ zfbzh: text, zt: text, bd: text });
export type BoundAlipay = Infer<typeof BoundAlipay>;

/** Returns null if the user hasn't submitted an Alipay account. */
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

/**
 * A request to bind an Alipay account. `name` is the applicant, and `faren` the legal representative of a company.
 * `zjhm` is the number of the identity document, and `lxtxt` its kind.
 */
export const AlipayApplication = record({
  name: text,
  faren: text,
  zjhm: text,
  lxtxt: text,
  zfbzh: text,
  /**
   * The state of the contract for the Alipay account. "1": signed. "2" and "4": failed, and `qysm` says why. "5": the
   * app shows no state. Other values: in progress.
   */
  zt: text,
  /** "1" if the account is bound. `bd_txt` says it in words. */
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

/** After the user has paid for a domain push with Alipay, sends the result from Alipay to the server. */
export const reportAlipayPayment = call('user_zfb/app_zhifutz', {
  idempotencyKey: 'repeatable',
  fields: (result: JsonObject) => result,
});

// --- The owner of the account, and the bound Hanlo account, which can receive the proceeds of sales ---

/**
 * The certified owner of the account: a person with the name `xm`, or a company with the name `gsmc`. `sfzhm` is the
 * number of the identity document.
 */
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

export const hasCertifiedOwner = ({ xm }: Pick<AccountOwner, 'xm'>): boolean => xm.trim() !== '';

export const getAccountOwner = call('user_main/get_zhsyz', { reply: answerWith(AccountOwner).parse });

/** The owner of the account, and the bound Hanlo account: see `boundHanloId`. */
export const HanloBinding = record({ ...AccountOwner.fields, bindhl: text });
export type HanloBinding = Infer<typeof HanloBinding>;

/**
 * Returns the id of the bound Hanlo account, or an empty text if no account is bound. The server can send "0" instead
 * of an empty text.
 */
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

// --- The bound account at Tessly, the company that runs the auctions. The message server stores this binding. ---

/** Returns the fields by which the message server identifies the user. */
async function sender(): Promise<JsonObject> {
  const account = await knownAccounts.getCurrentAccount();
  return { sbtoken: await deviceId(), xxtoken: account?.socket_msg_token || undefined };
}

/** `data` says whether a Tessly account is bound. `tsuid` is the id of this account. */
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

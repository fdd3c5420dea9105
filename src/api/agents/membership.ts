import { fromTuples, type Infer, int, record, text } from '#/base/record';
import { call } from '../call';
import { answerWith, dataOf } from '../replies';

// Services that the user can buy: senior membership, a gold account, and the right to add a markup to fixed prices.

/**
 * How long a bought membership lasts, and what it costs. `termNote` is an addition to the name `termText`, and
 * `tipText` a note on the price. A purchase sends only `termId`.
 */
export const MembershipTerm = record({
  termId: text,
  price: text,
  termText: text,
  termNote: text,
  tipText: text,
});
export type MembershipTerm = Infer<typeof MembershipTerm>;

/** The senior membership of the account. It ends at `hqdqsj`. */
export const Membership = record({
  hqdqsj: text,
  /** 1: senior member. 2: the membership has ended. Other values: the user never was a senior member. */
  hy: int,
  /** The available balance. */
  kqian: text,
  /** The terms that the user can buy. */
  vip_info: fromTuples(MembershipTerm, 5),
});
export type Membership = Infer<typeof Membership>;

/** The server's end date for a membership that never ends. */
export const FOR_EVER = '2099-12-31 23:59:59';

/** Returns the level of the membership, and when it ends. These texts are the same in all languages. */
export function levelText({
  hy,
  hqdqsj,
}: Pick<Membership, 'hy' | 'hqdqsj'>): readonly [title: string, detail: string] {
  if (hy === 1) return ['高级会员', hqdqsj === FOR_EVER ? '永久' : `到期时间：${hqdqsj}`];
  return hy === 2 ? ['高级会员', '已到期'] : ['普通会员', ''];
}

export const getMembership = call('user_main/v_vip', { reply: dataOf(Membership) });

export const buyMembership = call('user_main/czvip', {
  idempotencyKey: [],
  fields: ({ termId }: Pick<MembershipTerm, 'termId'>) => ({ sj: termId }),
});

/**
 * A package that the user can buy together with a gold account: the right to add a markup to fixed prices. `lx` is the
 * id of the package, `qian` the price, and `time` the duration.
 */
export const GoldAccountOption = record({ lx: text, qian: text, time: text });

/**
 * The price `qian` of a gold account for a user with the invitation code `yqm`. `yhqian_txt` describes the discount.
 * `dllx` contains the packages that the user can add.
 */
export const GoldAccountOffer = record({
  yqm: text,
  qian: text,
  yhqian_txt: text,
  dllx: fromTuples(GoldAccountOption),
});
export type GoldAccountOffer = Infer<typeof GoldAccountOffer>;

/** Some replies have no `data`. Their top level then contains the fields of the offer. */
export const GoldAccountOfferAnswer = answerWith(
  (value, source) => GoldAccountOffer(value) ?? GoldAccountOffer.parse(source),
);

/** Returns a refusal if the invitation code doesn't exist. */
export const getGoldAccountOffer = call('user_agent/get_yqm', {
  returnRefusal: true,
  fields: (yqm: string) => ({ yqm }),
  reply: GoldAccountOfferAnswer.parse,
});

/**
 * `ktdl` and `lx` both contain the id of the selected markup package: see `GoldAccountOption`. Both are empty if no
 * package is selected.
 */
export const upgradeGoldAccount = call('user_agent/kai', {
  idempotencyKey: [],
  fields: (
    { yqm, qian }: Pick<GoldAccountOffer, 'yqm' | 'qian'>,
    { ktdl, lx }: { readonly ktdl: string; readonly lx: string },
  ) => ({ yqm, qian1: qian, ktdl, lx, xieyi: '1' }),
});

/** A package that the user can buy: the markup service for the duration `yearText`, at the price `qian`. */
export const MarkupPackage = record({
  lx: text,
  qian: text,
  yearText: text,
  tagText: text,
  descText: text,
  extValue: text,
});
export type MarkupPackage = Infer<typeof MarkupPackage>;

/**
 * The service that adds an agent's markup to fixed prices. The service ends at `jpdqsj`. This field is empty if the
 * agent hasn't bought the service. `agent_info` contains the packages that the agent can buy.
 */
export const MarkupService = record({
  kqian: text,
  jpdqsj: text,
  agent_info: fromTuples(MarkupPackage),
});

export const getMarkupService = call('user_agent/v_agent', { reply: dataOf(MarkupService) });

export const openMarkupService = call('user_agent/jpagent_kai', {
  idempotencyKey: [],
  fields: ({ lx }: Pick<MarkupPackage, 'lx'>) => ({ lx }),
});

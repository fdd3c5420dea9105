import { fromTuples, type Infer, int, record, text } from '#/base/record';
import { call } from '../call';
import { answerWith, dataOf } from '../replies';

// What the user can buy for the account itself.

/** For how long, at what price, and what is said about it. A purchase names `termId`. */
export const MembershipTerm = record({
  termId: text,
  price: text,
  termText: text,
  termNote: text,
  tipText: text,
});
export type MembershipTerm = Infer<typeof MembershipTerm>;

/** The senior membership, which ends at `hqdqsj`. */
export const Membership = record({
  hqdqsj: text,
  /** 1 senior member, 2 no longer, else never. */
  hy: int,
  /** What the account can pay. */
  kqian: text,
  vip_info: fromTuples(MembershipTerm, 5),
});
export type Membership = Infer<typeof Membership>;

const FOR_EVER = '2099-12-31 23:59:59';

/** What the user is, and until when. */
export function levelText({
  hy,
  hqdqsj,
}: Pick<Membership, 'hy' | 'hqdqsj'>): readonly [title: string, detail: string] {
  if (hy === 1) return ['高级会员', hqdqsj === FOR_EVER ? '永久' : `到期时间：${hqdqsj}`];
  return hy === 2 ? ['高级会员', '已到期'] : ['普通会员', ''];
}

export const getMembership = call('user_main/v_vip', { loading: '', reply: dataOf(Membership) });

export const buyMembership = call('user_main/czvip', {
  idempotencyKey: [],
  fields: ({ termId }: Pick<MembershipTerm, 'termId'>) => ({ sj: termId }),
});

/** What can be bought with a gold account: its price, and for how long. */
export const GoldAccountOption = record({ lx: text, qian: text, time: text });

/** The price `qian` of a gold account, with a note, for who has the invitation code `yqm`. */
export const GoldAccountOffer = record({
  yqm: text,
  qian: text,
  yhqian_txt: text,
  dllx: fromTuples(GoldAccountOption),
});
export type GoldAccountOffer = Infer<typeof GoldAccountOffer>;

/** Some answers have no "data" of their own, and everything at the top. */
export const GoldAccountOfferAnswer = answerWith(
  (value, source) => GoldAccountOffer(value) ?? GoldAccountOffer.parse(source),
);

/** Refused when there is no such code. */
export const getGoldAccountOffer = call('user_agent/get_yqm', {
  returnRefusal: true,
  fields: (yqm: string) => ({ yqm }),
  reply: GoldAccountOfferAnswer.parse,
});

/** `ktdl` is the option that is shown as chosen, `lx` the one that the user has chosen; either can be empty. */
export const upgradeGoldAccount = call('user_agent/kai', {
  idempotencyKey: [],
  fields: (
    { yqm, qian }: Pick<GoldAccountOffer, 'yqm' | 'qian'>,
    { ktdl, lx }: { readonly ktdl: string; readonly lx: string },
  ) => ({ yqm, qian1: qian, ktdl, lx, xieyi: '1' }),
});

export const MarkupPackage = record({
  lx: text,
  qian: text,
  yearText: text,
  tagText: text,
  descText: text,
  extValue: text,
});
export type MarkupPackage = Infer<typeof MarkupPackage>;

/** The service that marks up fixed prices for agents. It is open while `jpdqsj` says until when. */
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

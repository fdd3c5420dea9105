import { byPlace, int, type Of, or, record, text } from '#/base/record';
import { call } from '../call';
import { dataOf, resp } from '../replies';

// What the user can buy for the account itself.

/** For how long, at what price, and what is said about it. A purchase names `termId`. */
export const RespVipInfoDataItem = record({
  termId: text,
  price: text,
  termText: text,
  termNote: text,
  tipText: text,
});
export type RespVipInfoDataItem = Of<typeof RespVipInfoDataItem>;

/** The senior membership, which ends at `hqdqsj`. */
export const RespVipInfoData = record({
  hqdqsj: text,
  /** 1 senior member, 2 no longer, else never. */
  hy: int,
  /** What the account can pay. */
  kqian: text,
  vip_info: byPlace(RespVipInfoDataItem, 5),
});
export type RespVipInfoData = Of<typeof RespVipInfoData>;

const FOR_EVER = '2099-12-31 23:59:59';

/** What the user is, and until when. */
export function levelText({
  hy,
  hqdqsj,
}: Pick<RespVipInfoData, 'hy' | 'hqdqsj'>): readonly [title: string, detail: string] {
  if (hy === 1) return ['高级会员', hqdqsj === FOR_EVER ? '永久' : `到期时间：${hqdqsj}`];
  return hy === 2 ? ['高级会员', '已到期'] : ['普通会员', ''];
}

export const vipInfo = call('user_main/v_vip', { loading: '', reply: dataOf(RespVipInfoData) });

export const vipRecharge = call('user_main/czvip', {
  binding: true,
  fields: ({ termId }: Pick<RespVipInfoDataItem, 'termId'>) => ({ sj: termId }),
});

/** What can be bought with a gold account: its price, and for how long. */
export const UpgradeGoldAddonOption = record({ lx: text, qian: or(text, '0'), time: text });
export type UpgradeGoldAddonOption = Of<typeof UpgradeGoldAddonOption>;

/** The price `qian` of a gold account, with a note, for who has the invitation code `yqm`. */
export const RespUpgradeGoldAccountInfoData = record({
  yqm: text,
  qian: text,
  yhqian_txt: text,
  dllx: byPlace(UpgradeGoldAddonOption),
});
export type RespUpgradeGoldAccountInfoData = Of<typeof RespUpgradeGoldAccountInfoData>;

/** Some answers have no "data" of their own, and everything at the top. */
export const RespUpgradeGoldAccountInfo = resp(
  (value, source) => RespUpgradeGoldAccountInfoData(value) ?? RespUpgradeGoldAccountInfoData.of(source),
);
export type RespUpgradeGoldAccountInfo = Of<typeof RespUpgradeGoldAccountInfo>;

/** Refused when there is no such code. */
export const getUpgradeGoldAccountInfo = call('user_agent/get_yqm', {
  mayRefuse: true,
  fields: (yqm: string) => ({ yqm }),
  reply: RespUpgradeGoldAccountInfo.of,
});

/** `ktdl` is the option that is shown as chosen, `lx` the one that the user has chosen; either can be empty. */
export const upgradeGoldAccount = call('user_agent/kai', {
  binding: true,
  fields: (
    { yqm, qian }: Pick<RespUpgradeGoldAccountInfoData, 'yqm' | 'qian'>,
    { ktdl, lx }: { readonly ktdl: string; readonly lx: string },
  ) => ({ yqm, qian1: qian, ktdl, lx, xieyi: '1' }),
});

export const VAgentPackageInfo = record({
  lx: text,
  qian: or(text, '0'),
  yearText: text,
  tagText: text,
  descText: text,
  extValue: text,
});
export type VAgentPackageInfo = Of<typeof VAgentPackageInfo>;

/** The service that marks up fixed prices for agents. It is open while `jpdqsj` says until when. */
export const RespVAgentInfoData = record({
  kqian: text,
  jpdqsj: text,
  agent_info: byPlace(VAgentPackageInfo),
});
export type RespVAgentInfoData = Of<typeof RespVAgentInfoData>;

export const getJiageAgentInfo = call('user_agent/v_agent', { reply: dataOf(RespVAgentInfoData) });

export const openJiageAgent = call('user_agent/jpagent_kai', {
  binding: true,
  fields: ({ lx }: Pick<VAgentPackageInfo, 'lx'>) => ({ lx }),
});

import { isPriceGuaranteed } from '#/api/market/guarantee';
import { type ListingDraft, mustKeepGuarantee } from '#/api/selling/publish';
import { valueIn } from '#/base/input_kinds';
import { getBuyerPriceBySalePrice, getSalePriceByBuyerPrice } from '#/base/listing_price';
import { parseAmount } from '#/base/money';
import type { ListingChange } from './params';

/**
 * Prepares a listing from the server for editing. The price is in whole yuan, and fields without a valid value are
 * empty.
 */
export const editable = (row: ListingDraft): ListingDraft => ({
  ...row,
  qian: wholeYuan(row.qian),
  sxf_cd: /^[01]$/.test(row.sxf_cd.trim()) ? row.sxf_cd.trim() : '',
  bjsj: row.bjsj.startsWith('1970') ? '' : row.bjsj.trim(),
});

/**
 * Returns a price from the server in whole yuan, without the decimals. Empty if the text isn't a plain number, such as
 * "1.2万".
 */
export const wholeYuan = (text: string): string => valueIn('yuan', text.replace(/\.\d*$/, '')) ?? '';

/** Returns the amount in a field of a draft. An empty field counts as 0. */
export const numberIn = (field: string): number => parseAmount(field) ?? 0;

/** Returns what the buyer pays. Undefined if the buyer pays the fee and the fee is unknown. */
export function buyerPrice({ qian, sxf_cd }: ListingDraft, fd: number | undefined): number | undefined {
  if (fd === undefined && sxf_cd !== '1') return undefined;
  return getBuyerPriceBySalePrice(numberIn(qian), { sxf_cd, fd: fd ?? 0 });
}

/** Returns the listing with the user's changes. `fd` is the fee as a fraction of the price. */
export function applyTo(edit: ListingChange, row: ListingDraft, fd = 0): ListingDraft {
  const { feeCode: sxf_cd = row.sxf_cd, cost: zu = row.zu, remark: jj = row.jj } = edit;
  const { salePrice, buyPrice, period, groupIds, isForAll } = edit;
  const saleFor = (price: number) => (sxf_cd ? getSalePriceByBuyerPrice(price, { sxf_cd, fd }) : price);
  return {
    ...row,
    sxf_cd,
    zu,
    jj,
    qian: salePrice ?? (buyPrice === undefined ? row.qian : String(saleFor(numberIn(buyPrice)))),
    period: period ?? row.period,
    zuid: groupIds?.join('|') ?? row.zuid,
    dx_uid: isForAll ? '' : row.dx_uid,
    ...guaranteeOf(edit, row),
  };
}

function guaranteeOf({ isGuaranteed, autoRenew, guaranteedUntil }: ListingChange, row: ListingDraft) {
  const isOn = isGuaranteed ?? isPriceGuaranteed(row);
  if (!isOn) return isGuaranteed === false && { dx_fs: '0', bjsj: '', isNewGuarantee: false };
  return {
    dx_fs: (autoRenew ?? row.dx_fs === '3') ? '3' : '2',
    bjsj: (guaranteedUntil ?? row.bjsj).slice(0, 10),
    isNewGuarantee: !mustKeepGuarantee(row),
  };
}

import { isPriceGuaranteed } from '#/api/market/guarantee';
import { type ListingDraft, mustKeepGuarantee } from '#/api/selling/publish';
import { getBuyerPriceBySalePrice, getSalePriceByBuyerPrice } from '#/base/listing_price';
import { parseAmount, parseDecimal } from '#/base/money';
import type { ListingChange } from './params';

/** A row of the server as its seller changes it: prices are whole yuan, and what isn't set is empty. */
export const editable = (row: ListingDraft): ListingDraft => ({
  ...row,
  qian: wholeYuan(row.qian),
  sxf_cd: /^[01]$/.test(row.sxf_cd.trim()) ? row.sxf_cd.trim() : '',
  bjsj: row.bjsj.startsWith('1970') ? '' : row.bjsj.trim(),
});

export const wholeYuan = (text: string): string =>
  /\d/.test(text) ? String(Math.max(0, Math.floor(parseAmount(text)))) : '';

/** What the buyer pays. As long as nobody knows the fee, that is known only where the seller pays it. */
export function buyerPrice({ qian, sxf_cd }: ListingDraft, fd: number | undefined): number | undefined {
  if (fd === undefined && sxf_cd !== '1') return undefined;
  return getBuyerPriceBySalePrice(parseDecimal(qian), { sxf_cd, fd: fd ?? 0 });
}

/** The listing with what the user has set; `fd` is the fee as a part of the price. */
export function applyTo(edit: ListingChange, row: ListingDraft, fd = 0): ListingDraft {
  const { feeCode: sxf_cd = row.sxf_cd, cost: zu = row.zu, remark: jj = row.jj } = edit;
  const { salePrice, buyPrice, period, groupIds, isForAll } = edit;
  const saleFor = (price: number) => (sxf_cd ? getSalePriceByBuyerPrice(price, { sxf_cd, fd }) : price);
  return {
    ...row,
    sxf_cd,
    zu,
    jj,
    qian: salePrice ?? (buyPrice === undefined ? row.qian : String(saleFor(parseDecimal(buyPrice)))),
    period: period ?? row.period,
    zuid: groupIds?.join('|') ?? row.zuid,
    dx_uid: isForAll ? '' : row.dx_uid,
    ...guaranteeOf(edit, row),
  };
}

function guaranteeOf({ isGuaranteed, autoRenew, guaranteedUntil }: ListingChange, row: ListingDraft) {
  const isOn = isGuaranteed ?? isPriceGuaranteed(row);
  if (!isOn) return isGuaranteed === false && { dx_fs: '0', bjsj: '', is_local_baojia_editable: false };
  return {
    dx_fs: (autoRenew ?? row.dx_fs === '3') ? '3' : '2',
    bjsj: (guaranteedUntil ?? row.bjsj).slice(0, 10),
    is_local_baojia_editable: !mustKeepGuarantee(row),
  };
}

import { int, type Of, record, text } from '#/base/record';
import { settings } from '#/base/settings';

/** An invoice that was applied for, over `qian`, to `taitou`. */
export const RespInvoiceListData = record({
  /** May hold a link to the picture of the invoice. */
  beizhu: text,
  dh: text,
  dizhi: text,
  /** The code of what it is for. */
  fpnr: text,
  /** The number of the taxpayer. */
  gssbh: text,
  id: text,
  kdqian: text,
  oksj: text,
  piaohao: text,
  qian: text,
  sj: text,
  sjr: text,
  taitou: text,
  /** 1 is a special one. */
  fplx: int,
  fplxtxt: text,
  yinhang: text,
  yinhangzh: text,
  gsdizhi: text,
  gsdh: text,
  uid: text,
  /** The postal code, or the e-mail address. */
  youbian: text,
  /** 1 when it is there. */
  zt: int,
  zt_txt: text,
  /** Where it was sent. */
  yxdz: text,
});
export type RespInvoiceListData = Of<typeof RespInvoiceListData>;

/** Whether it comes by e-mail or on paper. */
export function kaipiaoFs(invoice: RespInvoiceListData): '电子发票' | '纸质发票' {
  return isOnPaper(invoice) ? '纸质发票' : '电子发票';
}

function isOnPaper({ fplx, zt, sjr, yxdz, beizhu, dizhi }: RespInvoiceListData): boolean {
  if (fplx === 1) return sjr !== '';
  if (zt !== 1) return dizhi !== '';
  const hosts = settings.INVOICE_PICTURE_HOSTS.split(',').map((host) => host.trim());
  return yxdz === '' && !hosts.some((host) => host !== '' && beizhu.includes(host));
}

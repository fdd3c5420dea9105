import { flag, type Infer, int, list, record, text } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { dataOf, pageOf } from '../replies';

// The sale page is a web page of the seller. Visitors of a domain that is for sale see this page.

/** A template for the sale page. `mc` is its name. */
export const SalePageChoice = record({ id: text, mc: text });

/**
 * The seller's contact data, such as the QQ number `qqhm` and the phone `tel`, and the id `mbid` of the selected
 * template. `csy` contains all templates.
 */
export const SalePageSettings = record({
  /** 0 if the user has no sale page yet. */
  zt: int,
  uid: text,
  email: text,
  gxsj: text,
  mbid: text,
  qqhm: text,
  tel: text,
  /** Whether the sale page redirects visitors to the listing of the domain, if there is a listing. */
  tma: flag,
  csy: list(SalePageChoice),
});
export type SalePageSettings = Infer<typeof SalePageSettings>;

export const getSalePageSettings = call('user_ym/csy_info', { reply: dataOf(SalePageSettings) });

export const setSalePageSettings = call('user_ym/csy_set', {
  idempotencyKey: 'repeatable',
  fields: ({
    qqhm,
    tel,
    email,
    mbid,
    tma,
  }: Pick<SalePageSettings, 'qqhm' | 'tel' | 'email' | 'mbid' | 'tma'>) => ({
    qqhm,
    tel,
    email,
    mbid,
    tma: tma ? 1 : 0,
  }),
});

// --- The user's own templates ---

/** A template of the user: name `mc`, description `sm`, state as a code `zt` and as text `zt_txt`. */
export const SalePage = record({
  id: text,
  uid: text,
  mc: text,
  sm: text,
  lx: text,
  lx_txt: text,
  zt: int,
  zt_txt: text,
  gxsj: text,
});
export type SalePage = Infer<typeof SalePage>;

export const getSalePages = call('user_ym/csy_mblist', {
  fields: (paging: Pagination, { sou }: { readonly sou: string }) => ({ ...paging, sou }),
  reply: pageOf(SalePage),
});

/** A template with its content `nr`. */
export const SalePageDetail = record({ id: text, mc: text, sm: text, nr: text });
export type SalePageDetail = Infer<typeof SalePageDetail>;

export const getSalePageDetail = call('user_ym/csy_mbinfo', {
  fields: (id: string) => ({ id }),
  reply: dataOf(SalePageDetail),
});

export const addSalePage = call('user_ym/csy_mbset', {
  idempotencyKey: ['mc'],
  fields: ({ mc, sm, nr }: Omit<SalePageDetail, 'id'>) => ({ id: '', mc, sm, nr }),
});

export const saveSalePage = call('user_ym/csy_mbset', {
  idempotencyKey: 'repeatable',
  fields: ({ id, mc, sm, nr }: SalePageDetail) => ({ id, mc, sm, nr }),
});

/**
 * Returns a template as visitors see it. Its HTML comes from a user and contains scripts. So the app shows it in a frame
 * without the rights of the app.
 */
export const getSalePagePreview = call('user_ym/csy_demo', {
  canRetry: true,
  method: 'GET',
  fields: (id: string) => ({ id }),
  responseType: 'bytes',
  reply: ({ data }) => new TextDecoder().decode(data as Uint8Array),
});

import { done, type Form, itemsOf, outcomes, refused, type Reply } from '../../reply';
import { BadRequest } from '../../request';
import { type Account, DAY, type Domain, formatDay, inDays, type Listing, type World } from '../../world';
import type { Endpoint } from '../index';
import { protectionRefusal } from '../portfolio/domains';
import { note, onSale, ownListing, termsOf } from './terms';

// Puts domains on sale at fixed prices, and changes such listings. A request contains a table of listings: each field
// is a column, whose values are separated by commas.

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /**
   * Returns the rows of the form that the seller fills in. By default, these are new listings for the domains in
   * `ymlb`. With `czfs` 2, they are existing listings, which the request names by id or domain.
   */
  'user_ym/ykj_fabu_yz': (world, form, { account }) => {
    const isChange = form.czfs === '2';
    const lines = itemsOf(form, 'ymlb').map((line) => line.split('|'));
    const rows = isChange
      ? [
          ...itemsOf(form, 'ids').map((id) => [ownListing(world, account, id)] as const),
          ...lines.map(([name, ...typed]) => [listingOf(world, account, name!), ...typed] as const),
        ].flatMap(([listing, ...typed]) => (listing ? [changeable(listing, ...typed)] : []))
      : lines.flatMap(([name, price, about]) => {
          const domain = world.ownDomain(account, name!);
          return domain && !domain.protected && !onSale(world, domain.name)
            ? [fresh(domain, price, about)]
            : [];
        });
    if (rows.length === 0) return refused(isChange ? '没有可以修改的域名' : '没有可以发布的域名');
    return { ...done, data: rows };
  },

  'user_ym/ykj_add': (world, form, { account }) => {
    if (form.id !== undefined || form.fabu !== undefined) throw new BadRequest('new listings have no id');
    return outcomes(
      rowsOf(form, COLUMNS).map((row) => {
        const domain = world.ownDomain(account, row.ym!);
        if (!domain) return { ...refused('域名不在您的账号下'), ym: row.ym };
        const wrong =
          protectionRefusal(domain) ?? whatIsWrong(row, ['3', '7', '10', '15', '30', '60', '90', LONG]);
        if (wrong || onSale(world, domain.name)) return { ...refused(wrong ?? '域名已在出售中'), ym: row.ym };
        const listing: Listing = {
          id: world.newId(),
          domain: domain.name,
          seller: account.uid,
          price: 0,
          about: '',
          since: Date.now(),
          until: 0,
          state: 'on sale',
          followers: new Set(),
        };
        world.listings.set(listing.id, listing);
        change(listing, row);
        return { ...done, msg: '发布成功', ym: row.ym };
      }),
    );
  },

  /** Changes listings. With `fabu` 1 or a price guarantee, the listings also go on sale. */
  'user_ym/ykj_edit': (world, form, { account }) =>
    outcomes(
      rowsOf(form, [...COLUMNS, 'id']).map((row) => {
        const about = { id: row.id, ym: row.ym };
        const listing = ownListing(world, account, row.id);
        if (!listing) return { ...refused('该记录不存在或已售出'), ...about };
        const domain = world.ownDomain(account, listing.domain);
        const goesOnSale = form.fabu === '1' || row.dx_fs !== '0';
        const wrong =
          (goesOnSale && domain && protectionRefusal(domain)) ||
          whatIsWrong(row, ['0', '3', '7', '10', '15', '30', '60', '90', LONG]);
        const { guarantee, guaranteedUntil } = termsOf(listing);
        const isBound = guarantee !== '0' && guaranteedUntil >= formatDay();
        if (wrong) return { ...refused(wrong), ...about };
        if (isBound && (Number(row.qian) !== listing.price || row.dx_fs === '0'))
          return { ...refused('保价期间不可修改售价或关闭保价'), ...about };
        change(listing, row);
        if (goesOnSale) listing.state = 'on sale';
        return { ...done, msg: '修改成功', ...about };
      }),
    ),

  /** Returns what the user paid for the domains, as far as this is known. */
  'user_ym/cha_ymcb': (world, { ym = '' }, { account }) => ({
    ...done,
    data: known(world, account, ym, ({ id }) => (id % 5 === 0 ? '' : `${60 + (id % 40) * 5}.00`)),
  }),
  /** Returns the reserve prices of the domains' former auctions, as far as they are known. */
  'user_ym/cha_pmcb': (world, { ym = '' }, { account }) => ({
    ...done,
    data: known(world, account, ym, ({ id }) => (id % 4 === 0 ? '' : `${300 + (id % 30) * 10}`)),
  }),
};

const LONG = '9999';
const COLUMNS = 'ym qian jssj jj cbqian dx_uid sxf_cd dx_fs bjsj zuid'.split(' ');

type Row = Readonly<Record<string, string>>;

/**
 * Returns the rows of a table. Throws if its columns differ in length, because then prices would belong to the wrong
 * domains.
 */
export function rowsOf(form: Form, names: readonly string[]): readonly Row[] {
  const columns = names.map((name) => (form[name] ?? '').split(','));
  if (form.chkagreement !== '1' || columns.some(({ length }) => length !== columns[0]!.length))
    throw new BadRequest('a table needs consent, and columns of one length');
  return columns[0]!.map((_, row) =>
    Object.fromEntries(names.map((name, column) => [name, columns[column]![row]!])),
  );
}

function whatIsWrong(row: Row, periods: readonly string[]): string | undefined {
  if (!/^[1-9]\d*$/.test(row.qian!)) return '价格不正确';
  if (!/^[01]$/.test(row.sxf_cd!)) return '请选择手续费承担方';
  if (!periods.includes(row.jssj!)) return '出售周期不正确';
  if (row.dx_fs !== '0' && !/^\d{4}-\d\d-\d\d$/.test(row.bjsj!)) return '请选择保价截止时间';
  return undefined;
}

function change(listing: Listing, row: Row): void {
  const { qian, jssj, jj, cbqian, dx_uid, sxf_cd, dx_fs, bjsj, zuid } = row;
  listing.price = Number(qian);
  listing.about = jj!;
  if (jssj !== '0') listing.until = jssj === LONG ? inDays(3650) : Date.now() + Number(jssj) * DAY;
  Object.assign(termsOf(listing), {
    cost: cbqian,
    fee: sxf_cd,
    guarantee: dx_fs,
    guaranteedUntil: bjsj,
    buyer: dx_uid || '0',
    groups: zuid!.split('|').filter(Boolean),
  });
  note(listing, `设置价格${qian}元`);
}

const listingOf = ({ listings }: World, { uid }: Account, name: string): Listing | undefined =>
  [...listings.values()].find(
    ({ domain, seller, state }) => domain === name && seller === uid && state !== 'sold',
  );

const fresh = ({ name }: Domain, price = '', about = '') => ({
  id: '',
  ym: name,
  qian: price,
  jj: about,
  zu: '0',
  dx_fs: '0',
  bjsj: '1970-01-01',
});

/** A price and an explanation that the user has typed replace the old ones. */
function changeable(listing: Listing, price = `${listing.price}.00`, about = listing.about): object {
  const { id, domain } = listing;
  const { cost, fee, guarantee, guaranteedUntil, groups, buyer } = termsOf(listing);
  return {
    id,
    ym: domain,
    qian: price,
    jj: about,
    zu: cost,
    sxf_cd: fee,
    dx_fs: guarantee,
    bjsj: guaranteedUntil,
    zuid: groups.join(','),
    dx_uid: buyer,
  };
}

const known = (world: World, account: Account, names: string, price: (domain: Domain) => string): Reply[] =>
  names.split(',').flatMap((name) => {
    const domain = world.ownDomain(account, name);
    const cb = domain && price(domain);
    return cb ? [{ ...done, ym: domain.name.toUpperCase(), cb }] : [];
  });

/*
 * Serves two separate features: recommended places for listings, which users buy with points, and
 * sale pages that are built from templates. The places belong to the world, so all accounts see
 * the same list. Templates and the settings of the sale page belong to one account. The settings
 * refer to a template by its id, so a template has to exist before `user_ym/csy_set` can choose
 * it.
 */
import { filterRows } from '../../conditions';
import { done, pageOf, refused } from '../../reply';
import { type Account, formatTime, lazyState, toAscii, type World } from '../../world';
import type { Endpoint } from '../index';

// --- Recommended listings ---

const PRICE = 300;
/**
 * When a new listing takes a place beyond this number, the oldest one drops out.
 */
const PLACES = 10;

/** The listings in the recommended places, newest first. */
const placesOf = lazyState((world: World) =>
  [...world.listings.values()]
    .filter(({ state }, i) => state === 'on sale' && i % 90 === 0)
    .slice(0, 8)
    .map(({ id, domain, seller }, i) => ({ id, domain, uid: seller, since: Date.now() - i * 3_600_000 })),
);

// --- Sale pages ---

interface Template {
  readonly id: number;
  name: string;
  about: string;
  /**
   * HTML with placeholders in braces, such as `{domain}` and `{qq}`, which `demoOf` fills in.
   */
  code: string;
  state: 0 | 1 | 2;
  changed: number;
}
const STATES = { 0: '审核中', 1: '审核通过', 2: '未通过' } as const;

const templatesOf = lazyState<Account, Template[]>(() =>
  ['简洁白底', '品牌蓝', '联系方式置顶'].map((name, i) => ({
    id: i + 1,
    name,
    about: ['适合大多数域名', '带公司标志', ''][i]!,
    code: `<h1>{domain}</h1>\n<p>该域名正在出售 &amp; 可议价</p>\n<p>QQ：{qq}　电话：{tel}</p>`,
    state: ([1, 1, 2] as const)[i]!,
    changed: Date.now() - i * 9e8,
  })),
);

/**
 * Returns the preview of a sale page. Adds a picture with a relative address, and a script that writes a text, to check
 * that apps support both.
 */
export function demoOf(account: Account, id: string): string {
  // An unknown id gives an empty template, so the preview then shows just the added picture and
  // text.
  const { code = '' } = templatesOf(account).find((each) => each.id === Number(id)) ?? {};
  // `{domain}` has to be replaced first, because the second pattern matches it too and would turn
  // it into the number.
  const page = code.replaceAll('{domain}', 'lanhai.example').replaceAll(/\{\w+\}/g, '10086');
  return `<!doctype html><meta name="viewport" content="width=device-width">${page}<img src="/banners/renewal.svg" width="100%"><script>document.body.append('欢迎咨询')</script>`;
}

/**
 * `zt` stays 0 until the user saves the settings for the first time; `user_ym/csy_set` then makes
 * it 1.
 */
const pageFor = lazyState<Account, object>(() => ({
  zt: 0,
  qqhm: '',
  tel: '',
  email: '',
  mbid: '',
  tma: '1',
  gxsj: '',
}));

/**
 * Replaces in a single pass, so the `&` of a new character reference isn't escaped again. An
 * `&amp;` that is already in the template becomes `&#38;amp;`, and decoding it once gives back the
 * original code.
 */
const escaped = (html: string): string =>
  html.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_ym/ztj_list': (world, form, { account }) =>
    pageOf(filterRows(placesOf(world), form), form, ({ id, domain, uid, since }) => ({
      id,
      ym: domain,
      uid: uid === account.uid ? '您自己' : uid,
      yzw: `${Math.max(1, Math.floor((Date.now() - since) / 3_600_000))}小时`,
      tqian: PRICE,
      tsj: formatTime(since),
    })),

  'user_ym/ztj_tj': (world, { ym = '' }, { account }) => {
    const listing = [...world.listings.values()].find(
      ({ domain, state }) => domain === toAscii(ym) && state === 'on sale',
    );
    if (!listing) return refused('该域名不在一口价出售中');
    // Exactly 300 points are enough. The check comes before the deduction, so the points can't
    // fall below zero.
    if (account.points < PRICE) return refused('积分不足');
    Object.assign(account, { points: account.points - PRICE });
    const places = placesOf(world);
    places.unshift({ id: listing.id, domain: listing.domain, uid: account.uid, since: Date.now() });
    // Changes the shared array itself. The new entry is at the front, so cutting after the tenth
    // removes the oldest.
    places.splice(PLACES);
    return { ...done, msg: '出价成功' };
  },

  'user_ym/csy_mblist': (_, form, { account }) => {
    const found = filterRows(templatesOf(account), form, {
      sou: ({ name }, words) => words.split(',').some((word) => name.includes(word)),
    });
    return pageOf(found, form, ({ id, name, about, state, changed }) => ({
      id,
      uid: account.uid,
      mc: name,
      sm: about,
      lx: 1,
      lx_txt: '自定义模板',
      zt: state,
      zt_txt: STATES[state],
      gxsj: formatTime(changed),
    }));
  },
  'user_ym/csy_mbinfo': (_, { id }, { account }) => {
    const template = templatesOf(account).find((each) => each.id === Number(id));
    if (!template) return refused('模板不存在');
    const { name, about, code } = template;
    return { ...done, data: { id, mc: name, sm: about, nr: escaped(code) } };
  },
  'user_ym/csy_mbset': (world, { id, mc = '', sm = '', nr = '' }, { account }) => {
    if (!mc) return refused('请输入模板名称');
    const templates = templatesOf(account);
    // Without `id`, this finds nothing and the template is added as a new one.
    const old = templates.find((each) => each.id === Number(id));
    if (id && !old) return refused('模板不存在');
    // Saving always sets the state back to 0, so even an approved template is under review again
    // after a change.
    const now = { name: mc, about: sm, code: nr, state: 0 as const, changed: Date.now() };
    // Changes the template in place, so it keeps its id, and sale page settings that name this id
    // still find it.
    if (old) Object.assign(old, now);
    else templates.unshift({ id: world.newId(), ...now });
    return { ...done, msg: old ? '修改成功' : '添加成功' };
  },

  'user_ym/csy_info': (_, __, { account }) => ({
    ...done,
    data: {
      ...pageFor(account),
      uid: account.uid,
      csy: templatesOf(account).map(({ id, name }) => ({ id, mc: name })),
    },
  }),
  'user_ym/csy_set': (_, { qqhm = '', tel = '', email = '', mbid = '', tma = '' }, { account }) => {
    if (!templatesOf(account).some(({ id }) => id === Number(mbid))) return refused('请选择出售页模板');
    Object.assign(pageFor(account), { zt: 1, qqhm, tel, email, mbid, tma, gxsj: formatTime() });
    return { ...done, msg: '设置成功' };
  },
};

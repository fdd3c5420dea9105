import { addDays, formatDate, nowInChina } from '#/base/dates';
import { FilterNode, NODE_TYPE, withDescendants } from '#/base/filter/advanced_filter';
import type { FilterType } from '#/base/filter/filter_type';
import type { OwnChoices, OwnChoicesAnswer } from './own_choices';

// The filter forms of the server are incomplete. The app adds the days around today, and the options that depend on the
// account.

const node = (fields: Partial<FilterNode>): FilterNode => ({ ...FilterNode.parse({}), ...fields });

const options = (key: string, name: string, children: readonly FilterNode[]) =>
  node({ key, name, type: NODE_TYPE.options, children });

/** An option of a condition. With the default `action` 10, only one option can be selected. */
const option = (
  key: string,
  name: string,
  value: string,
  action = 10,
  children: readonly FilterNode[] = [],
) => node({ key, name, value, type: NODE_TYPE.option, action, children });

/** The option "any", which removes the condition. */
const any = (key: string, value = '') => option(key, '不限', value, 1);

/** An option that shows further options while it is selected. */
const opening = (key: string, name: string, title: string, choices: readonly FilterNode[]) =>
  option(key, name, '', 60, [
    node({ key, name: title, type: NODE_TYPE.title, children: [options(key, title, choices)] }),
  ]);

// --- Days and years ---

/**
 * Returns an option for each day from `from` to `to`. Both are numbers of days after today. Negative numbers are days
 * in the past.
 */
function days(key: string, now: Date, from: number, to: number, action?: number): readonly FilterNode[] {
  const step = from < to ? 1 : -1;
  return Array.from({ length: Math.abs(to - from) + 1 }, (_, i) => {
    const day = formatDate(addDays(now, from + i * step));
    return option(key, day, day, action);
  });
}

const TIMES: Readonly<Record<string, (now: Date, type: FilterType) => readonly FilterNode[]>> = {
  /** The options for the end of an auction. */
  jssj: (now, type) =>
    type === 'bidEnd'
      ? [any('jssj'), ...days('jssj', now, 0, -10)]
      : [
          any('jssj'),
          option('jssj', '大于30秒', '999'),
          option('jssj', '大于60秒', '998'),
          option('jssj', '小于15分', '995'),
          option('jssj', '小于30分', '997'),
          option('jssj', '小于60分', '996'),
          ...days('jssj', now, 0, 5),
        ],
  /** The options for the deletion date of a domain. */
  scsj: (now) => [
    any('scsj'),
    option('scsj', '[所有]待删除(可预订)', 'wei'),
    ...days('scsj', now, 0, 4),
    option('scsj', '[所有]已删除(未注册)', 'yi'),
    ...days('scsj', now, -1, -5),
    opening('scsj', '自定义', '自定义', days('scsj', now, -5, 5, 30)),
  ],
  /** The options for the registration year of a domain. */
  zcsj: (now) => [
    any('zcsj'),
    ...Array.from({ length: 20 }, (_, i) => {
      const year = now.getFullYear() - 2 - i;
      return option('zcsj', `≤${year}年`, `_${year}`);
    }),
  ],
};

// --- Options that depend on the account ---

const OWN: Readonly<Record<keyof OwnChoices | 'ymfz', readonly FilterType[]>> = {
  ymmb: ['myDomain'],
  ymfz: ['myDomain'],
  ymzt: ['myDomain'],
  ymzcs: ['myDomain'],
  ymhz: ['myDomain', 'bidEnd', 'myBid', 'csz', 'ycs', 'yxj'],
  fenzu: ['myBid', 'bidEnd'],
  sfbz: ['myBid'],
  sclx: ['myBid', 'bidEnd'],
};
const isOwn = (key: string): key is keyof typeof OWN => key in OWN;

function ownOptions(key: string, type: FilterType, own: OwnChoicesAnswer): readonly FilterNode[] {
  if (!isOwn(key) || !OWN[key].includes(type)) return [];
  const choices = key === 'ymfz' ? own.ymfz : own.xx[key];
  return choices.map(({ value, label }) => {
    const isAny = label === '不限' || label === '请选择';
    return option(key, label, value, isAny ? 1 : key === 'sclx' ? 20 : 10);
  });
}

// --- Fixed prices ---

/**
 * The conditions that the app removes from the filters for the user's own listings. There are three lists: for sale
 * (`csz`), sold (`ycs`) and taken off sale (`yxj`).
 */
const NOT_IN_SALES: Readonly<Partial<Record<FilterType, readonly string[]>>> = {
  csz: ['mjsj'],
  ycs: ['gxsj', 'ifgx'],
  yxj: ['mjsj', 'gxsj', 'ifgx'],
};

function salesForm(menu: readonly FilterNode[], type: FilterType): readonly FilterNode[] {
  const unfit = NOT_IN_SALES[type];
  if (!unfit) return menu;
  const times = menu.find(({ name }) => name === '时间相关');
  return menu
    .filter(({ name }) => type === 'csz' || name !== '其他')
    .map((page) =>
      page === times ? { ...page, children: page.children.filter(({ key }) => !unfit.includes(key)) } : page,
    );
}

/** The condition for the time of a sale. Only `isTopSeller` accounts can search further back than yesterday. */
const dealTimes = (isZzmj: boolean) =>
  options('cjsj', '成交时间', [
    any('cjsj'),
    option('cjsj', '今天', '1'),
    option('cjsj', '昨天', '2'),
    ...(isZzmj
      ? [option('cjsj', '前天', '3'), option('cjsj', '本月', '7'), option('cjsj', '一年', '9')]
      : []),
  ]);

const MEMBERS = '账户组UID';
/** Limits the search to the shops of the user's account group. This group contains the user's sub-accounts. */
const members = options('zuuid', '只查我账户组的店铺', [
  option('zuuid', '否', ''),
  opening('zuuid', '是', MEMBERS, [any('zuuid', 'all')]),
]);

/**
 * Adapts the fixed-price form to completed sales. Replaces the time of the listing by the time of the sale. Adds the
 * filter by members of the account group.
 */
export function successRecordForm(menu: readonly FilterNode[], isZzmj: boolean): readonly FilterNode[] {
  let missing = !menu.some(({ children }) => children.some(({ key }) => key === 'zuuid'));
  const pages = menu.map((page) => ({
    ...page,
    children: page.children.flatMap((section) => {
      if (section.key === 'pxsj') return dealTimes(isZzmj);
      if (section.key !== 'gzsx') return section;
      const replacement = missing ? members : [];
      missing = false;
      return replacement;
    }),
  }));
  return pages.map((page) =>
    missing && page.name === '其他' ? { ...page, children: [...page.children, members] } : page,
  );
}

const listsMembers = ({ key, name }: FilterNode) => key === 'zuuid' && name === MEMBERS;
export const hasMembers = (menu: readonly FilterNode[]): boolean =>
  menu.flatMap(withDescendants).some(listsMembers);

/** Adds the members `uids` of the account group as options, after the option "all". */
export function withMembers(menu: readonly FilterNode[], uids: readonly string[]): readonly FilterNode[] {
  const found = uids.filter(Boolean).map((uid) => option('zuuid', uid, uid, 30));
  const filled = (part: FilterNode): FilterNode => ({
    ...part,
    attachment: part.attachment && filled(part.attachment),
    children: part.children.map((child) =>
      listsMembers(part) && child.type === NODE_TYPE.options
        ? { ...child, children: [...child.children.filter(({ value }) => value === 'all'), ...found] }
        : filled(child),
    ),
  });
  return menu.map(filled);
}

// --- The complete form ---

const MARKETS: readonly FilterType[] = ['rush', 'bid', 'onePrice', 'onePriceSuccessRecord', 'onePriceShop'];

const reversed = options('jgpx2', '反序', [option('jgpx2', '是', '1')]);

/** Completes the server's form. Adds the options that are missing, and removes the conditions that don't apply. */
export function completeForm(
  menu: readonly FilterNode[],
  type: FilterType,
  own?: OwnChoicesAnswer,
  now = nowInChina(),
): readonly FilterNode[] {
  const complete = (section: FilterNode): FilterNode => {
    const children = TIMES[section.key]?.(now, type) ?? (own ? ownOptions(section.key, type, own) : []);
    return children.length > 0 ? { ...section, children } : section;
  };
  return salesForm(menu, type).map((page) => {
    const isOrder = page.key === 'jgpx' || page.name === '排序';
    const children = page.children.map(complete);
    const canReverse = isOrder && children.length > 0 && MARKETS.includes(type);
    return { ...page, children: canReverse ? [...children, reversed] : children };
  });
}

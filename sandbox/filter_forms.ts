// The forms of the advanced filter, one for each list. `conditions.ts` implements their conditions.

interface Part {
  readonly key?: string;
  readonly name?: string;
  readonly value?: string;
  readonly hint?: string;
  /**
   * How the app shows this part: 1 title, 5 option, 10 options, 20 checkboxes, 30 text, 40 range, 50 wheel pickers, 60
   * groups of options.
   */
  readonly type: number;
  /**
   * The effect of selecting this option:
   *
   * - 1: removes the condition.
   * - 10: deselects the other options of the same group.
   * - 20: deselects the other options of all groups.
   * - 30: keeps the other options selected.
   * - 60: shows more inputs.
   */
  readonly action?: number;
  readonly from?: number;
  readonly to?: number;
  readonly isAgent?: boolean;
  readonly children?: readonly Part[];
  readonly attachment?: Part;
}

type Labels = Readonly<Record<string, string>>;

const options = (key: string, labels: Labels, action = 10): readonly Part[] =>
  Object.entries(labels).map(([name, value]) => ({ key, name, value, type: 5, action }));
const any = (key: string): Part => ({ key, name: '不限', value: '', type: 5, action: 1 });

const choice = (key: string, name: string, labels: Labels = {}, action?: number): Part => ({
  key,
  name,
  type: 10,
  children: [any(key), ...options(key, labels, action)],
});

/** A field for a value that isn't among the options. */
const own = (key: string, input: Partial<Part>): Part => ({
  key,
  name: '自定义',
  type: 1,
  children: [{ key, name: '自定义', type: 40, ...input }],
});
const opening = (key: string, input: Partial<Part>): Part => ({
  key,
  name: '自定义',
  value: '自定义',
  type: 5,
  action: 60,
  children: [own(key, input)],
});
const withMore = (part: Part, more: Part): Part => ({ ...part, children: [...part.children!, more] });

const range = (key: string, name: string): Part => ({ key, name, type: 40 });

// --- Conditions that several lists share ---

const contains: Part = {
  key: 'gjz_cha',
  name: '域名包含',
  type: 30,
  hint: '多个关键词用“,”或换行分隔',
  children: [...options('gjz_wz1', { 开头: '1' }, 30), ...options('gjz_wz2', { 结尾: '1' }, 30)],
};
const without: Part = { key: 'gjz_chab', name: '域名不含', type: 30, hint: '多个关键词用“,”或换行分隔' };
const made: Part = {
  key: 'ymgc',
  name: '域名构成',
  type: 60,
  children: [
    { name: '单一', type: 1, children: options('ymgc', { 纯数字: '1', 纯字母: '2' }, 20) },
    { name: '其他', type: 1, children: options('ymgc', { 杂米: '3', 中文: '4' }, 20) },
  ],
};
const long = withMore(
  choice('ymcd', '域名长度', { '3位以内': '_3', '4位': '4_4', '5位': '5_5', '6位以上': '6_' }),
  opening('ymcd', { type: 50, from: 1, to: 20 }),
);
const past: Part = {
  ...range('jznl', '建站历史'),
  attachment: { type: 20, children: options('jzls', { 有快照: '1', 有备案: '2' }, 30) },
};
const suffixes: Part = {
  ...choice('ymhz', '域名后缀', { '.com': 'com', '.cn': 'cn', '.net': 'net', '.com.cn': 'com.cn' }, 30),
  attachment: own('ymhz', { type: 30, hint: '如：top,xyz' }),
};
const price = withMore(
  choice('jg', '价格', { '100元以下': '_100', '100-1000元': '100_1000', '1万元以上': '10000_' }),
  opening('jg', {}),
);
const expiresIn = range('dqsj', 'Whois到期时间');
/** The registration year. The sandbox sends no options for it, because the app itself adds the years. */
const registered = choice('zcsj', '注册时间');

const names = (...more: readonly Part[]): Part => ({
  name: '域名属性',
  type: 1,
  children: [contains, without, ...more, made, long, past],
});
const page = (name: string, ...children: readonly Part[]): Part => ({ name, type: 1, children });
const orders = (labels: Labels) =>
  page('排序', { key: 'jgpx', name: '结果排序', type: 10, children: options('jgpx', labels) });

/** The account's own options, such as its groups, are missing here: they come from 'user_ym/v_ym'. */
const MY_DOMAINS = [
  names(choice('ymhz', '域名后缀')),
  page(
    '域名管理',
    choice('ymzt', '域名状态'),
    choice('ymfz', '域名分组'),
    choice('ymzcs', '注册商'),
    choice('ymmb', '域名模板'),
  ),
  page('时间相关', range('dqsj', '到期时间'), registered),
];

const DROPS = [
  names(suffixes),
  page('时间相关', choice('scsj', '删除时间'), registered),
  orders({ 删除时间: '1', 域名长度: '3', 注册时间: '5' }),
];

const AUCTIONS = [
  names(suffixes),
  page('竞价相关', price, choice('sclx', '删除类型', { Delete: '1', 预释放: '2', 用户拍卖: '3' }, 30)),
  page('时间相关', choice('jssj', '结束时间')),
  orders({ 价格: '1', 结束时间: '3', 域名长度: '5' }),
];

const LISTINGS = [
  names(suffixes),
  page('价格相关', price, choice('dx_fs', '保价', { 是: '2' })),
  page(
    '时间相关',
    choice('pxsj', '上架时间', { 今天: '1', 三天内: '3', 一周内: '7' }),
    expiresIn,
    registered,
  ),
  page('其他', choice('gzsx', '关注筛选', { 我关注的: '1' })),
  orders({ 价格: '1', 到期时间: '3', 域名长度: '5' }),
];

const MY_AUCTIONS = [
  names(choice('ymhz', '域名后缀')),
  page('竞价相关', price, choice('sclx', '删除类型')),
  page('时间相关', choice('jssj', '结束时间')),
];

const SALES = [
  names(choice('ymhz', '域名后缀')),
  page('价格相关', price),
  page(
    '时间相关',
    range('dqsj', '到期时间'),
    range('mjsj', '卖出时间'),
    range('gxsj', '更新时间'),
    choice('ifgx', '可免费更新', { 是: '1', 否: '0' }),
  ),
  page('其他', choice('dx_fs', '保价', { 是: '2' })),
];

/** The forms by the names that apps request. Sorvi appends "hk" to the name, except for `csz`. */
export const FILTER_FORMS: Readonly<Record<string, readonly Part[]>> = {
  ...Object.fromEntries(
    Object.entries({
      qz: DROPS,
      jj: AUCTIONS,
      ykj: LISTINGS,
      myym: MY_DOMAINS,
      myjj: MY_AUCTIONS,
      jjjs: MY_AUCTIONS,
    }).flatMap(([name, form]) => [
      [name, form],
      [`${name}hk`, form],
    ]),
  ),
  csz: SALES,
};

import { MENU } from '../menu';
import { done, refused } from '../reply';
import type { OpenEndpoint } from './index';

/** An option that a filter form offers; `value` is what a request has for it. */
const option = (key: string, name: string, value = '') => ({
  key,
  name,
  value,
  type: 5,
  action: value ? 10 : 1,
});

const choice = (key: string, name: string, options: Readonly<Record<string, string>> = {}) => ({
  key,
  name,
  type: 10,
  children: [
    option(key, '不限'),
    ...Object.entries(options).map(([label, value]) => option(key, label, value)),
  ],
});

const range = (key: string, name: string) => ({ key, name, type: 1, children: [{ key, name, type: 40 }] });

/** The account's own suffixes, groups and so on come from `user_ym/v_ym`. */
const MY_DOMAINS = [
  {
    name: '域名属性',
    children: [
      choice('ymhz', '域名后缀'),
      choice('ymcd', '域名长度', { '3位以内': '1_3', '4位': '4_4', '5位': '5_5', '6位以上': '6_' }),
      choice('ymgc', '域名构成', { 纯数字: '1', 纯字母: '2', 杂米: '3', 中文: '4' }),
    ],
  },
  {
    name: '域名管理',
    children: [
      choice('ymzt', '域名状态'),
      choice('ymfz', '域名分组'),
      choice('ymzcs', '注册商'),
      choice('ymmb', '域名模板'),
    ],
  },
  { name: '时间相关', children: [range('dqsj', '到期时间'), choice('zcsj', '注册时间')] },
];

/** For the lists of all three markets. */
const MARKET = [
  {
    name: '域名属性',
    children: [
      {
        key: 'gjz_cha',
        name: '域名包含',
        type: 1,
        children: [{ key: 'gjz_cha', name: '域名包含', type: 30 }],
      },
      choice('ymhz', '域名后缀', { '.com': 'com', '.cn': 'cn', '.net': 'net' }),
      choice('ymgc', '域名构成', { 纯数字: '1', 纯字母: '2', 杂米: '3', 中文: '4' }),
      range('ymcd', '域名长度'),
      range('jg', '价格'),
    ],
  },
  {
    name: '排序',
    children: [
      choice('jgpx', '结果排序', { 价格: '1', 到期时间: '3', 域名长度: '5' }),
      choice('jgpx2', '反序', { 是: '1' }),
    ],
  },
];

/** What the app gets by name instead of having it built in. */
const FORMS: Readonly<Record<string, unknown>> = {
  myym: MY_DOMAINS,
  myymhk: MY_DOMAINS,
  ...Object.fromEntries(['qz', 'jj', 'ykj', 'qzhk', 'jjhk', 'ykjhk'].map((name) => [name, MARKET])),
  menu: MENU,
  // The body of a certificate.
  xiaomipz: 'c2FuZGJveA=='.repeat(13),
};

export const forms: Readonly<Record<string, OpenEndpoint>> = {
  'app/get_appjson': (_, { lx = '' }) =>
    lx in FORMS
      ? { ...done, data: FORMS[lx] }
      : refused(`the sandbox has no "${lx}" in endpoints/forms.ts yet`),

  /** No newer one than the app's first. */
  'app/get_version': () => ({
    ...done,
    data: { ver: '100', ver_name: '1.0.0', ver_info: '', up_type: '1', down_url: '' },
  }),
};

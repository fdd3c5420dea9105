import { filterRows, matchesWords } from '../../conditions';
import { done, type Form, pageOf, refused } from '../../reply';
import { DAY, formatTime, lazyState } from '../../world';
import type { Endpoint } from '../index';

interface Template {
  readonly id: number;
  name: string;
  records: readonly Form[];
  readonly at: number;
}

const record = (zjt: string, lx: string, jlz: string, xl = '默认', mx = '0'): Form => ({
  zjt,
  lx,
  jlz,
  xl,
  mx,
});

const templatesOf = lazyState((): Template[] =>
  (
    [
      [
        '建站常用',
        [
          record('@', 'A', '203.0.113.80'),
          record('blog', 'CNAME', 'site.example'),
          record('m', 'A', '203.0.113.81', '中国移动'),
        ],
      ],
      [
        '企业邮箱',
        [
          record('@', 'MX', 'mx1.office.example', '默认', '5'),
          record('@', 'MX', 'mx2.office.example', '默认', '10'),
          record('@', 'TXT', 'v=spf1 include:office.example ~all'),
        ],
      ],
      ['停放', [record('*', 'URL', 'https://park.example/?from=dns&region=cn')]],
    ] as const
  ).map(([name, records], i) => ({
    id: i + 1,
    name,
    records: records.map((each, at) => ({ id: `${i + 1}0${at}`, ...each })),
    at: Date.now() - (i + 2) * 30 * DAY,
  })),
);

const MOST = 10;

/** Returns the rows of the fields `jl[0][zjt]`, `jl[0][lx]` and so on. */
function rowsOf(form: Form): Form[] {
  const rows: Record<string, string>[] = [];
  for (const [key, value] of Object.entries(form)) {
    const [, row, field] = /^jl\[(\d+)\]\[(\w+)\]$/.exec(key) ?? [];
    if (field) (rows[Number(row)] ??= {})[field] = value;
  }
  return rows;
}

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_ym/jxmb_list': (_, { zt: __, ...form }, { account }) => {
    const found = filterRows(templatesOf(account), form, {
      sou: ({ name }, words) => matchesWords(name, words),
    });
    return pageOf(found, form, ({ id, name, records, at }) => ({
      id,
      mb_mc: name,
      sl: records.length,
      sj: formatTime(at),
    }));
  },

  'user_ym/jxmb_info': (_, { id }, { account }) => {
    const template = templatesOf(account).find((each) => String(each.id) === id);
    if (!template) return refused('解析模板不存在');
    return { ...done, data: { id, name: template.name, jl: template.records } };
  },

  /** Saves a template. With `id`, changes it and names it `name`. Without `id`, creates one with the name `mc`. */
  'user_ym/jxmb_save': (world, form, { account }) => {
    const templates = templatesOf(account);
    const records = rowsOf(form).map((row) => ({ ...row, id: row.id ?? String(world.newId()) }));
    const name = (form.id ? form.name : form.mc) ?? '';
    if (!name || records.length === 0) return refused('模板名称和记录不能为空');
    const found = templates.find((each) => String(each.id) === form.id);
    if (templates.some((each) => each.name === name && each !== found)) return refused('模板名称已存在');
    if (found) Object.assign(found, { name, records });
    else if (form.id) return refused('解析模板不存在');
    else if (templates.length >= MOST) return { ...refused('解析模板数量已达上限'), data: { code: 2 } };
    else templates.push({ id: world.newId(), name, records, at: Date.now() });
    return { ...done, msg: '保存成功' };
  },

  'user_ym/jxmb_editmc': (_, { id, mc = '' }, { account }) => {
    const template = templatesOf(account).find((each) => String(each.id) === id);
    if (!template || !mc) return refused('解析模板不存在');
    template.name = mc;
    return { ...done, msg: '修改成功' };
  },

  'user_ym/jxmb_del': (_, { id }, { account }) => {
    const templates = templatesOf(account);
    const place = templates.findIndex((each) => String(each.id) === id);
    if (place < 0) return refused('解析模板不存在');
    templates.splice(place, 1);
    return { ...done, msg: '删除成功' };
  },
};

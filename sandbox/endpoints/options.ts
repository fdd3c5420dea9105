import { done } from '../reply';
import { type Endpoint, type OptionTable, optionTables } from './index';

/** From label to code. */
const coded = (labels: readonly string[]) => Object.fromEntries(labels.map((label, i) => [label, String(i)]));
/** The names of an account's own things, each with its id. */
export const idsByName = (targets: Iterable<{ readonly id: number; readonly name: string }>) =>
  Object.fromEntries([...targets].map(({ id, name }) => [name, String(id)]));

/** Those that several areas ask for; each area adds its own beside its endpoints. */
export const tables: Readonly<Record<string, OptionTable>> = {
  fz: ({ groups }, { fz }) => ({ [fz === '2' ? 'ymfz' : 'fenzu']: idsByName(groups.values()) }),
  /** 0 stands for a group that is yet to be made. */
  fz2: ({ groups }) => ({ fenzu2: { ...idsByName(groups.values()), 新建分组: '0' } }),
  mb: ({ templates }) => ({ mb: idsByName(templates.values()) }),
  zjk: () => ({ zjk: { 自动: '', 转国际接口: '1', 转国内接口: '2' } }),
  ykjzt: () => ({ ykjzt: [coded(['已下架', '出售中', '已售出'])] }),
  /** What a transfer between accounts costs, in percent. */
  gznl: () => ({ push_hl_ewbt: '8', ye_pushbl: '13', zfb_pushbl: '5' }),
};

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_ym/v_data': (_, form, { account }) => {
    const asked = Object.keys(form).map((name) => optionTables[name]?.(account, form));
    return { ...done, data: Object.assign({}, ...asked) as object };
  },
};

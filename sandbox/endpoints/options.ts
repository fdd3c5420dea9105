import { done } from '../reply';
import { type Endpoint, type OptionTable, optionTables } from './index';

/** Returns a map from label to code. The code is the position in the list. */
const coded = (labels: readonly string[]) => Object.fromEntries(labels.map((label, i) => [label, String(i)]));
/** Returns a map from the name of each group or template to its id. */
export const idsByName = (targets: Iterable<{ readonly id: number; readonly name: string }>) =>
  Object.fromEntries([...targets].map(({ id, name }) => [name, String(id)]));

/** The option tables that several areas use. Other tables are next to the endpoints of their area. */
export const tables: Readonly<Record<string, OptionTable>> = {
  fz: ({ groups }, { fz }) => ({ [fz === '2' ? 'ymfz' : 'fenzu']: idsByName(groups.values()) }),
  /** The groups to which domains can be moved. The id 0 stands for a new group. */
  fz2: ({ groups }) => ({ fenzu2: { ...idsByName(groups.values()), 新建分组: '0' } }),
  mb: ({ templates }) => ({ mb: idsByName(templates.values()) }),
  zjk: () => ({ zjk: { 自动: '', 转国际接口: '1', 转国内接口: '2' } }),
  ykjzt: () => ({ ykjzt: [coded(['已下架', '出售中', '已售出'])] }),
  /** The fees of a push with a price, in percent. */
  gznl: () => ({ push_hl_ewbt: '8', ye_pushbl: '13', zfb_pushbl: '5' }),
};

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_ym/v_data': (_, form, { account }) => {
    const asked = Object.keys(form).map((name) => optionTables[name]?.(account, form));
    return { ...done, data: Object.assign({}, ...asked) as object };
  },
};

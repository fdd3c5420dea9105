/*
 * Keeps the groups of an account and assigns its domains to them. A group lives in
 * `account.groups` under its id, while a domain stores just that id in `group`, with 0 for no
 * group. Deleting a group therefore also has to reset its domains. Both ways to create a group go
 * through `addGroup`, after a check of the name.
 */
import { filterRows } from '../../conditions';
import { done, itemsOf, outcomes, pageOf, refused } from '../../reply';
import { type Account, formatTime, type World } from '../../world';
import type { Endpoint } from '../index';

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_ym/fenzu_list': (_, form, { account }) =>
    pageOf(filterRows(account.groups.values(), form), form, ({ id, name, remark, shown, order, added }) => ({
      id,
      mc: name,
      bz: remark,
      dp: shown ? '1' : '0',
      dptxt: shown ? '(卖家展示)' : '',
      px: order,
      sj: formatTime(added),
      zt: '1',
    })),

  /** Changes a group. Without `id`, creates a new group. */
  'user_ym/fenzu_edit': (world, { id, mc = '', bz = '', dp, px = '0' }, { account }) => {
    if (!mc) return refused('请输入分组名称');
    // Without `id`, the key is NaN and finds nothing, so a new group follows below. An `id` that
    // is given but unknown is refused instead.
    const found = account.groups.get(Number(id));
    if (id && !found) return refused('分组不存在');
    // Leaving out `found` lets a group keep its own name when just its remark or order changes.
    if ([...account.groups.values()].some((group) => group.name === mc && group !== found))
      return refused('分组名称已存在');
    const group = found ?? addGroup(world, account, mc);
    Object.assign(group, { name: mc, remark: bz, shown: dp === '1', order: px });
    return { ...done, msg: '操作成功' };
  },

  /** Deletes a group. Its domains stay in the account, without a group. */
  'user_ym/fenzu_del': (world, { id }, { account }) => {
    if (!account.groups.delete(Number(id))) return refused('分组不存在');
    // `inGroup` returns a separate array, so resetting `group` during the loop doesn't skip
    // domains.
    for (const domain of inGroup(world, account, id)) domain.group = 0;
    return { ...done, msg: '删除成功' };
  },

  'user_ym/fenzu_ymsl': (world, { id }, { account }) => {
    const own = inGroup(world, account, id);
    const { onSale } = world.offered();
    const offers = own.filter(({ name }) => onSale.has(name));
    return { ...done, data: `我的域名:${own.length} 一口价域名:${offers.length}` };
  },

  'user_ym/get_fzym': (world, { fzid }, { account }) => ({
    ...done,
    data: inGroup(world, account, fzid).map(({ name }) => name),
  }),

  /**
   * Moves domains to the group `fzid22`. If `fzid22` is 0, moves them to the group with the name `fenzu`. Creates this
   * group if it doesn't exist.
   */
  'user_ym/fenzu_set': (world, form, { account }) => {
    const { fzid22, fenzu = '' } = form;
    if (fzid22 === '0' && !fenzu) return refused('请输入分组名称');
    // Reusing a group with this name keeps names unique, because `addGroup` doesn't check them.
    const named = [...account.groups.values()].find(({ name }) => name === fenzu);
    const group =
      fzid22 === '0' ? (named ?? addGroup(world, account, fenzu)) : account.groups.get(Number(fzid22));
    if (!group) return refused('请选择分组');
    // Each domain gets its own result, so one that isn't in the account doesn't stop the others.
    return outcomes(
      itemsOf(form, 'ym').map((ym) => {
        const domain = world.ownDomain(account, ym);
        if (!domain) return { ...refused('域名不在您的账号下'), ym };
        domain.group = group.id;
        return { ...done, msg: '设置成功', ym };
      }),
    );
  },
};

/**
 * The id 0 selects the domains without a group. A missing id becomes NaN, which equals nothing, so
 * the result is empty.
 */
const inGroup = (world: World, account: Account, id?: string) =>
  world.domainsOf(account).filter(({ group }) => group === Number(id));

function addGroup(world: World, account: Account, name: string) {
  const id = world.newId();
  const group = { id, name, remark: '', shown: false, order: '0', added: Date.now() };
  account.groups.set(id, group);
  return group;
}

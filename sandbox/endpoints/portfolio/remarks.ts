/*
 * Lists and changes the remarks that a user writes about domains. `setRemark` does the writing for
 * all handlers and picks the place: the domain itself if the account owns it, otherwise
 * `account.notes`. Deleting a remark means setting it to an empty text.
 */
import { filterRows } from '../../conditions';
import { done, itemsOf, outcomes, pageOf, refused, type Reply } from '../../reply';
import { type Account, formatTime, toAscii, type World } from '../../world';
import type { Endpoint } from '../index';

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/ymbz_list': (world, form, { account }) => {
    // Domains with an empty remark drop out here, which is why a deleted remark disappears from
    // the list.
    const noted = world.domainsOf(account).filter(({ remark }) => remark);
    const found = filterRows(noted, form, {
      bz: ({ remark, name }, words) => remark.includes(words) || name === words,
    });
    return pageOf(found, form, ({ id, name, remark, remarked }) => ({
      id,
      ym: name,
      bz: remark,
      sj: formatTime(remarked),
      uid: account.uid,
    }));
  },

  'user_main/ymbz_edit': (world, { ym = '', bz = '' }, { account }) => setRemark(world, account, ym, bz),
  'user_main/ymbz_del': (world, { ym = '' }, { account }) => setRemark(world, account, ym, ''),

  /**
   * Changes remarks. Each line is "domain|remark" or only a domain. If a line has no remark, the domain gets the remark
   * `bzsm`.
   */
  'user_ym/beizhu_gai': (world, form, { account }) =>
    outcomes(
      itemsOf(form, 'ym').map((line) => {
        // A remark may itself contain "|": "a.example|x|y" gives the remark "x|y". The line
        // "a.example|" has an empty remark of its own, so it clears the remark and doesn't fall
        // back to `bzsm`.
        const [ym = '', ...own] = line.split('|');
        const remark = own.length > 0 ? own.join('|') : (form.bzsm ?? '');
        return { ...setRemark(world, account, ym, remark), ym };
      }),
    ),
};

/**
 * For a domain outside the account, the user must follow a listing of it or have a backorder for
 * it. The note is stored under the ASCII name, the form that `follows` and `hasOrdered` also
 * compare.
 */
function setRemark(world: World, account: Account, name: string, remark: string): Reply {
  const domain = world.ownDomain(account, name);
  if (domain) Object.assign(domain, { remark, remarked: Date.now() });
  else if (!follows(world, account, name) && !hasOrdered(world, account, name))
    return refused('域名不在您的账号下');
  else account.notes.set(toAscii(name), remark);
  return { ...done, msg: '操作成功' };
}

const follows = ({ listings }: World, { uid }: Account, name: string): boolean =>
  [...listings.values()].some(({ domain, followers }) => domain === toAscii(name) && followers.has(uid));

const hasOrdered = ({ backorders }: World, { uid }: Account, name: string): boolean =>
  [...backorders.values()].some((order) => order.domain === toAscii(name) && order.uid === uid);

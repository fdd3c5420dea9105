import { data, link, nothing, text } from '#/navigation';
import { soon } from '../start/routes';

export const agentManage = link('/app/user/agent_manage', soon, nothing);
export const underling = link('/app/user/underline_user', soon, nothing);
export const inviteVip = link('/app/user/invite_vip', soon, nothing);
export const giveVip = link('/app/user/give_vip', soon, nothing);
export const giveCoupon = link('/app/user/give_coupon', soon, nothing);
/** With an invitation code. */
export const upgradeGoldAccount = link('/app/user/upgrade_gold_account', soon, data(text));
export const zhekouJs = link('/app/zhekoujs', soon, nothing);
export const fixedPriceMarkup = link('/app/user/fixed_price_markup', soon, nothing);
export const fixedPriceMarkupOpen = link('/app/user/fixed_price_open', soon, nothing);

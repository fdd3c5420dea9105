/** An entry of the home menu: its label, its picture and the route that it opens in the app. */
type Entry = readonly [name: string, picture: string, link: string];

/** The entries on the home page until the user selects others. */
const CHOSEN = ['域名查询', '批量解析', '域名续费', '域名转入', '委托购买', '备注管理', '我的店铺'];

const SECTIONS: Readonly<Record<string, readonly Entry[]>> = {
  域名管理: [
    ['域名查询', 'discover_icon_search', '/app/domain/register'],
    ['批量解析', 'ic_domain_analysis', '/app/user/domain/analysis'],
    ['域名续费', 'mine_icon_domain_renew', '/app/user/domain/renew_domain'],
    ['域名转入', 'ic_domain_push', '/app/user/domain/into'],
    ['域名转出', 'ic_agent_promotion_way', '/app/user/domain/out?data=1'],
    ['域名PUSH', 'ic_domain_push', '/app/user/domain/push_list'],
    ['模板管理', 'mine_icon_other_certificate', '/app/user/domain/template_manage'],
    ['备注管理', 'ic_agent_article', '/app/user/domain/remark_manage'],
    ['分组管理', 'ic_agent_underling', '/app/user/domain/group_manage'],
  ],
  域名抢注: [
    ['我的预订', 'mine_icon_domain_reserve', '/app/user/domain/my_order'],
    ['域名抢注', 'discover_icon_rush', '/app/domain_rush/main_list'],
  ],
  我是买家: [
    ['委托购买', 'discover_icon_broker', '/app/user/domain/broker'],
    ['我的竞价', 'mine_icon_domain_bid', '/app/user/domain_my_bidding'],
    ['购物清单', 'mine_icon_domain_pay', '/app/user/domain_price/buy_list'],
  ],
  我是卖家: [
    ['我的店铺', 'mine_icon_other_shop', '/app/user/shop/setting'],
    ['正在出售', 'mine_icon_domain_sale', '/app/user/domain_my_sale'],
    ['出价排行', 'ic_agent_success_record', '/app/user/domain_price/dp_ranking_list'],
  ],
  财务管理: [
    ['资金明细', 'mine_icon_other_invoice', '/app/user/account/recharge_history'],
    ['提现结算', 'settlement_icon_hand', '/app/user/account/settlement_list'],
    ['优惠券', 'ic_agent_give_coupon', '/app/user/account/coupon'],
  ],
  账号管理: [
    ['安全中心', 'mine_icon_other_protect', '/app/user/setting/safe_center'],
    ['MFA动态码', 'mine_icon_other_certificate', '/app/mfa'],
    ['意见反馈', 'mine_icon_other_feedback', '/app/user/feedback'],
  ],
};

/** The pictures of the menu entries that the app adds itself. The keys are the names under which the app requests them. */
export const MENU_PICTURES: Readonly<Record<string, string>> = {
  lixianjjsz: 'ic_agent_ykj_jj',
  hetongguanli: 'ic_agent_article_publish',
  zhizunhuodong: 'ic_agent_give_vip',
  zizhanghu: 'ic_agent_invite',
  kanjiafa: 'mine_icon_domain_focus',
  kanjiashou: 'mine_icon_domain_collect',
};

export const MENU = Object.entries(SECTIONS).map(([title, entries]) => ({
  title,
  data: entries.map(([name, picture, link]) => ({
    name,
    icon: `${picture}.png`,
    link,
    isPrefs: CHOSEN.includes(name) ? 1 : 0,
    sort: CHOSEN.indexOf(name),
  })),
}));

import { t } from '#/base/i18n';
import { openAddress, openWebPage } from '#/navigation';
import { settlementAddress } from '#/services/settlement_address';

const strong = (text: string): string => `<font color="#ff5722">${text}</font>`;

const RULES = [
  `${strong('拍卖周期为6天')}，以释放日期（1.4号）推算，预订期为1.1、1.2、1.3、1.4四天，竞价时间为1.5、1.6两天。`,
  `卖家需遵守平台拍卖规则，买家出价达到或超过保留价即成交，${strong('未达到保留价需等待45天')}后才能再次拍卖。`,
  `如交易成功，用户${strong('实收金额=实际成交价-手续费')}，拍卖${strong('手续费收取比例，普通客户 20%，大客户15％')}。`,
  `无人预订不收流拍费，如出价未过保留价，域名将收取${strong('流拍费，普通用户10元/个，大客户5元/个')}。`,
];
const PAYOUT =
  '域名成功拍卖成交所得，系统会自动推送到您的结算列表，请前往结算页面进行结算。<a href="jiesuan_list">前往结算</a>';

const numbered = (rules: readonly string[]): string =>
  rules.map((rule, i) => `${i + 1}. ${t(rule)}`).join('<br>');

/** Returns the rules of release auctions for sellers. `followRule` opens the links in them. */
export const releaseRules = (): string => numbered([...RULES, PAYOUT]);

/** Returns the rules for auctions that have ended. */
export const endedRules = (): string =>
  numbered([
    ...RULES,
    '得标者竞拍得标后，如果超时未付款，将被视为违约。一旦处理违约，交易取消，域名将退回至提交释放的账户。',
    PAYOUT,
    '购买流拍券包，价格更优惠。<a href="yhq?lx=7">前往购买</a>',
  ]);

/** Returns the rules for new releases. With `canUpgrade`, they have a link to the upgrade that lowers the fees. */
export const publishRules = (canUpgrade: boolean): string => {
  const [period, reserve, fee, unsold] = RULES.map((rule) => rule.replace(/<.+?>/g, ''));
  const upgrade = canUpgrade ? '<a href="bigClientUpgrade">大客户升级</a>' : '';
  return numbered([period!, reserve!, fee! + upgrade, unsold!, PAYOUT]);
};

/** Opens a link in the rules. */
export const followRule = (address: string): Promise<unknown> =>
  address === 'jiesuan_list' ? openAddress(settlementAddress()) : openWebPage(address);

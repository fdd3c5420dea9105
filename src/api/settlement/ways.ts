import { t } from '#/base/i18n';
import { currentBrand } from '#/base/settings';

interface Kind {
  /** The server's code for this way to settle sales. */
  readonly jsfs: string;
  /** `rate` is the registrar's subsidy in percent. */
  readonly title: (rate: string) => string;
  readonly desc: (rate: string) => string;
}

/** The ways to settle the user's sales: by hand, or automatically to Hanlo or to the balance. */
export const SETTLEMENT_TYPES = {
  manual: {
    jsfs: '0',
    title: () => t('手动结算'),
    desc: () => t('每笔结算订单需要您手动在批量操作中选择对应的结算方式。'),
  },
  autoToHL: {
    jsfs: '1',
    title: () => t('自动结算到汉罗'),
    desc: () => t('系统会定期自动推送结算订单到汉罗，您需要前往汉罗进行结算。'),
  },
  toBalance: {
    jsfs: '99',
    title: (rate) => t('自动结算到余额(补贴{rate}%)', { rate }),
    desc: (rate) =>
      t(
        '系统会自动将结算订单结算至您的余额，此结算金额仅用于站内消费，不支持提现(一口价/PUSH域名/域名拍卖额外补贴{rate}%)。',
        { rate },
      ),
  },
} as const satisfies Readonly<Record<string, Kind>>;
export type SettlementType = keyof typeof SETTLEMENT_TYPES;

/** Returns the ways to settle sales that the current brand offers. */
export const settlementTypes = (): readonly SettlementType[] =>
  currentBrand() === 'korvan' ? ['manual', 'autoToHL'] : ['manual', 'autoToHL', 'toBalance'];

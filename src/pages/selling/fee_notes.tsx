import { t, tLines } from '#/base/i18n';
import { HelpButton } from '#/ui';
import { showNotes } from '#/views/notes';

/** A button that explains how the fee is calculated. */
export const FeeNotes = () => <HelpButton size={14} tone="link" label={t('手续费说明')} onTap={showFees} />;

const showFees = () =>
  showNotes({
    bt: t('手续费说明'),
    sm: tLines([
      '一口价交易手续费率为15%，根据费用承担方不同，计算规则如下：',
      '1.买家承担：买家支付 = 出售价 ×115%，卖家实收 = 出售价',
      '例：出售价 100 元，买家付 115 元，卖家实收 100 元。',
      '2.卖家承担：买家支付 =出售价，卖家实收 = 出售价 ×85%（金额向下取整）',
      '例：出售价 100 元，买家付 100 元，卖家实收 85 元。',
    ]),
  });

import { t } from '#/base/i18n';
import { settings } from '#/base/settings';
import { openWebPage } from '#/navigation';
import { FormRow, inTone, RadioGroup, SafeHtml } from '#/ui';

// Rows that all forms for selling domains share.

/** Lists a domain for sale for the first time, or changes its listing. The server gets `value` in the field `czfs`. */
export const PublishAction = {
  publish: { name: '发布', value: '1' },
  update: { name: '修改', value: '2' },
} as const;
export type PublishAction = keyof typeof PublishAction;

/** How domains are sold, in the order of the tabs. */
export const SaleWay = {
  price: '一口价',
  orient: '定向一口价',
  publishReleaseAuction: '发布释放拍卖',
} as const;
export type SaleWay = keyof typeof SaleWay;

interface ChoiceProps<Value> {
  readonly value: Value;
  readonly onChoose: (value: Value) => unknown;
}

export const SALE_TYPES = Object.keys(SaleWay) as SaleWay[];

export const SaleTypeRow = (chosen: ChoiceProps<SaleWay>) => (
  <FormRow
    label={t('出售方式')}
    below={
      <RadioGroup choices={SALE_TYPES.map((type) => ({ value: type, text: SaleWay[type] }))} {...chosen} />
    }
  />
);

export const PublishActionRow = (chosen: ChoiceProps<PublishAction>) => (
  <FormRow label={t('操作方式')}>
    <RadioGroup
      choices={(['publish', 'update'] as const).map((value) => ({
        value,
        text: PublishAction[value].name,
      }))}
      {...chosen}
    />
  </FormRow>
);

/** Says that a domain with an ICP filing can't be sold. `lead` is the start of the text. */
export const FilingNotice = ({ lead = '' }: { readonly lead?: string }) => (
  <SafeHtml
    size={12}
    text={`${inTone('error-text', lead + t('域名如有ICP备案，请先完成注销ICP备案后在出售，严禁已备案域名出售！'))} <a href="icp">${t('点击查询')}</a>`}
    onLink={() => openWebPage(settings.FILING_URL)}
  />
);

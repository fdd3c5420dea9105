/*
 * Draws the form for registering many domains at once: the coupon notice, the input for the names,
 * the template, group and coupon choices, and the fee beside the submit button. The state is in
 * `BatchRegisterLogic`, which derives the names, the fee and the coupon kinds from the input and
 * the loaded resources. The page writes the chosen group and coupon kind back to the logic and
 * leaves the checks and the confirmation to `submit()`. The fee and coupon sheets show the same
 * values in more detail.
 */
import { t, tServer } from '#/base/i18n';
import { amountText } from '#/base/money';
import { open, page } from '#/navigation';
import {
  Amount,
  Button,
  Card,
  ChoiceRow,
  Column,
  ConsentCheckbox,
  DomainLinesInput,
  FormPage,
  FormRow,
  HelpButton,
  htmlToText,
  Icon,
  Link,
  PriceRow,
  RadioGroup,
  ReservedSpace,
  Row,
  SafeHtml,
  showAlert,
  showSheet,
  Tag,
  Text,
  useAutoLoad,
} from '#/ui';
import { icNotice, iconArrowUp } from '#/ui/pictures';
import { couponList } from '../funds/routes';
import { groupManage, myDomains } from '../portfolio/routes';
import { registrantTemplateManage } from '../registrants/routes';
import { BatchRegisterLogic, MOST } from './batch_register_logic';
import type { CouponKind } from './coupons';
import type { RegistrationFee } from './fee';

export default page(BatchRegisterLogic, function BatchRegisterPage({ logic }) {
  // `names` has no duplicates, so both counters below the input ignore repeated domains. Three
  // lines with one repeated domain give 2 entered and 498 left. The number left never goes below
  // 0, even if the input has more than `MOST` names.
  const { domains, names, template, groups, prices, discount, coupons, couponKinds: kinds, fee } = logic;
  useAutoLoad(template);
  // The fee is undefined until the prices are there. Until then, the page shows "--", the button
  // for the details is disabled, and `submit()` refuses to continue.
  useAutoLoad(prices);
  // The fee doesn't wait for the discount. It is calculated with the usual rate first, so the
  // amount can change when the current rate arrives.
  useAutoLoad(discount);
  // Without loaded coupons, `kinds` is empty, and both the notice and the coupon choice are left
  // out. If the user makes no choice, `submit()` sends 0, the same value as for "否".
  useAutoLoad(coupons);
  return (
    <FormPage
      title={t('批量注册域名')}
      action={{ text: t('我的域名'), onTap: () => open(myDomains, 0) }}
      consent={<ConsentCheckbox of={logic.consent} />}
      beside={<Fee of={fee} />}
      submit={{ text: t('批量注册'), onTap: () => logic.submit() }}
    >
      <ReservedSpace of={coupons} name="registration coupons" defaultHeight={54}>
        {kinds.length > 0 && <CouponNotice of={kinds} />}
      </ReservedSpace>
      <DomainLinesInput
        of={domains}
        placeholder={t('请输入域名，每行一个，最多{count}个，输入的域名需带后缀', { count: MOST })}
        lines={10}
        error={logic.rules.error('domains')}
      >
        <Row justify="space-between">
          <Text size={12} tone="subtitle">
            {t('已输入{count}个', { count: names.length })}
          </Text>
          <Text size={12} tone="subtitle">
            {t('还可输入{count}个', { count: Math.max(0, MOST - names.length) })}
          </Text>
        </Row>
      </DomainLinesInput>
      <Card>
        <FormRow label={t('默认模板')} onTap={() => open(registrantTemplateManage)}>
          <Text ellipsis>{tServer(template.value ?? '') || '--'}</Text>
        </FormRow>
        <FormRow label={t('域名分组')}>
          <Link onTap={() => open(groupManage)}>{t('分组管理')}</Link>
        </FormRow>
        <ChoiceRow
          choices={groups}
          value={logic.group}
          onChoose={(group) => (logic.group = group)}
          placeholder={t('请选择分组')}
        />
        {kinds.length > 0 && (
          <FormRow
            label={t('仅使用券')}
            below={
              <RadioGroup
                choices={[
                  ...kinds.map(({ couponKind, label }) => ({ value: couponKind, label })),
                  { value: 0, text: '否', extra: <AboutCoupons /> },
                ]}
                value={logic.couponKind}
                onChoose={(couponKind) => (logic.couponKind = couponKind)}
              />
            }
          />
        )}
      </Card>
    </FormPage>
  );
});

/**
 * Stands beside the choice "否" and explains the other choices: with a coupon kind selected,
 * registration stops when the coupons run out.
 */
const AboutCoupons = () => (
  <HelpButton
    tone="content"
    onTap={() =>
      showAlert(t('若选择“仅使用券”，当您账户内可用对应优惠券数量不足，系统将自动停止注册流程。'), {
        title: t('说明'),
        ok: t('我知道了'),
      })
    }
  />
);

// --- Coupons ---

const CouponNotice = ({ of: kinds }: { readonly of: readonly CouponKind[] }) => (
  <Card>
    <Row gap={6}>
      <Icon of={icNotice} size={18} color="var(--warning)" />
      <Text tone="warning-text" bold>
        {t('优惠通知')}
      </Text>
      <Tag tone="error">{kinds.length}</Tag>
      <Text size={12} tone="subtitle" ellipsis grow>
        {htmlToText(kinds.map(({ notice }) => notice).join(''))}
      </Text>
      <Text size={12}>
        <Link underlined onTap={() => openCouponNotice(kinds)}>
          {t('查看全部')}
        </Link>
      </Text>
    </Row>
  </Card>
);

/**
 * Shows the full notices with their formatting and links, while the card on the page joins them
 * into one line of plain text.
 */
const openCouponNotice = (kinds: readonly CouponKind[]) =>
  showSheet(t('优惠通知'), (close) => (
    <Column gap={16} padding={16}>
      {kinds.map(({ couponKind, notice }) => (
        <Row key={couponKind} gap={8} align="start">
          <Icon of={icNotice} size={18} color="var(--warning)" />
          <SafeHtml
            text={notice}
            linkTone="warning-text"
            onLink={() => {
              // The handler ignores which link was tapped, so the links in a notice all lead to
              // the coupon list. The sheet closes first so that it isn't left open when the list
              // appears.
              close();
              return open(couponList);
            }}
          />
        </Row>
      ))}
    </Column>
  ));

// --- Fee ---

const Fee = ({ of: fee }: { readonly of: RegistrationFee | undefined }) => (
  <Column>
    <Text size={12} tone="subtitle">
      {t('所需费用')}:
    </Text>
    <Row gap={8} align="baseline">
      {fee ? <Amount value={fee.total} size={20} /> : <Text>--</Text>}
      <Button variant="link" disabled={!fee} onTap={() => fee && showFeeDetails(fee)}>
        {t('明细')} <Icon of={iconArrowUp} size={12} />
      </Button>
    </Row>
  </Column>
);

/**
 * The sheet keeps the fee object from the moment of the tap.
 */
const showFeeDetails = (fee: RegistrationFee) =>
  showSheet(t('费用明细'), () => <FeeDetails of={fee} />, { height: 500 });

/**
 * A row stands for either one premium domain or all names with the same suffix. A premium domain
 * is shown as it is, and a suffix such as "com" as ".com". The same value without the dot is the
 * row's key, so it must not occur twice in `details`. A row without a discount shows "--" instead
 * of an amount.
 */
const FeeDetails = ({ of: { details, count, total, discount } }: { readonly of: RegistrationFee }) => (
  <>
    <Card>
      <FormRow label={t('有效域名')}>
        {count}
        {t('个域名')}
      </FormRow>
      <FormRow label={t('优惠金额')}>-¥{amountText(discount)}</FormRow>
      <FormRow label={t('所需费用')}>
        <Amount value={total} size={24} />
      </FormRow>
    </Card>
    <PriceRow head cells={[t('域名后缀'), t('域名数量'), t('优惠'), t('最终价格')]} />
    {details.map((detail) => (
      <PriceRow
        key={detail.premium ?? detail.suffix}
        cells={[
          detail.premium ?? `.${detail.suffix}`,
          detail.count,
          detail.discount > 0 ? t('省{amount}元', { amount: amountText(detail.discount) }) : '--',
          `${amountText(detail.price)}${t('元/首年')}`,
        ]}
      />
    ))}
  </>
);

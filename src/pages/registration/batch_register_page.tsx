import { showAmount } from '#/base/money';
import { hkString, t } from '#/base/texts';
import { open, page } from '#/navigation';
import {
  Agree,
  Amount,
  Button,
  Card,
  ChoiceRow,
  Choose,
  Column,
  DomainLinesInput,
  Formatted,
  FormPage,
  FormRow,
  Link,
  Picture,
  Row,
  showSheet,
  Tag,
  tell,
  Text,
  textOf,
  useLoading,
  PriceRow,
} from '#/ui';
import { icNotice, iconArrowUp, iconQuestion } from '#/ui/pictures';
import { couponList } from '../funds/routes';
import { groupManage, myDomains } from '../portfolio/routes';
import { registrantTemplateManage } from '../registrants/routes';
import { BatchRegisterLogic, MOST } from './batch_register_logic';
import type { CouponKind } from './coupons';
import type { RegistrationFee } from './fee';

/** Takes the names that are to be registered together. */
export default page(BatchRegisterLogic, function BatchRegisterPage({ logic }) {
  const { domains, names, template, groups, prices, discount, coupons, couponKinds: kinds, fee } = logic;
  useLoading(template);
  useLoading(prices);
  useLoading(discount);
  useLoading(coupons);
  return (
    <FormPage
      title={t('批量注册域名')}
      action={{ text: t('我的域名'), onTap: () => open(myDomains, 0) }}
      consent={<Agree of={logic.consent} at="start" />}
      beside={<Fee of={fee} />}
      submit={{ text: t('批量注册'), onTap: () => logic.submit() }}
    >
      {kinds.length > 0 && <CouponNotice of={kinds} />}
      <DomainLinesInput
        of={domains}
        hint={t('请输入域名，每行一个，最多{count}个，输入的域名需带后缀', { count: MOST })}
        lines={10}
        wrong={logic.rules.wrong('domains')}
      >
        <Row at="both ends">
          <Text size={12} tone="subtitle">
            {t('已输入{count}个', { count: names.length })}
          </Text>
          <Text size={12} tone="subtitle">
            {t('还可输入{count}个', { count: Math.max(0, MOST - names.length) })}
          </Text>
        </Row>
      </DomainLinesInput>
      <Card>
        <FormRow name={t('默认模板')} onTap={() => open(registrantTemplateManage)}>
          <Text short>{hkString(template.value ?? '')}</Text>
        </FormRow>
        <FormRow name={t('域名分组')}>
          <Link onTap={() => open(groupManage)}>{t('分组管理')}</Link>
        </FormRow>
        <ChoiceRow
          choices={groups}
          value={logic.group}
          onChoose={(group) => (logic.group = group)}
          hint={t('请选择分组')}
        />
        {kinds.length > 0 && (
          <FormRow
            name={t('仅使用券')}
            below={
              <Choose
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

const AboutCoupons = () => (
  <Button
    look="bare"
    label={t('说明')}
    onTap={() =>
      tell(t('若选择“仅使用券”，当您账户内可用对应优惠券数量不足，系统将自动停止注册流程。'), {
        title: t('说明'),
        ok: t('我知道了'),
      })
    }
  >
    <Picture of={iconQuestion} size={16} color="var(--content)" />
  </Button>
);

// --- Coupons ---

const CouponNotice = ({ of: kinds }: { readonly of: readonly CouponKind[] }) => (
  <Card>
    <Row gap={6}>
      <Picture of={icNotice} size={18} color="var(--warning)" />
      <Text tone="warning-text" bold>
        {t('优惠通知')}
      </Text>
      <Tag tone="error">{kinds.length}</Tag>
      <Text size={12} tone="subtitle" short grow>
        {textOf(kinds.map(({ notice }) => notice).join(''))}
      </Text>
      <Text size={12}>
        <Link underlined onTap={() => openCouponNotice(kinds)}>
          {t('查看全部')}
        </Link>
      </Text>
    </Row>
  </Card>
);

const openCouponNotice = (kinds: readonly CouponKind[]) =>
  showSheet(t('优惠通知'), (close) => (
    <Column gap={16} pad={[0, 16]}>
      {kinds.map(({ couponKind, notice }) => (
        <Row key={couponKind} gap={8} align="start">
          <Picture of={icNotice} size={18} color="var(--warning)" />
          <Formatted
            text={notice}
            linkTone="warning-text"
            onLink={() => {
              close();
              return open(couponList);
            }}
          />
        </Row>
      ))}
    </Column>
  ));

// --- The fee ---

const Fee = ({ of: fee }: { readonly of: RegistrationFee | undefined }) => (
  <Column>
    <Text size={12} tone="subtitle">
      {t('所需费用')}:
    </Text>
    <Row gap={8} align="baseline">
      {fee ? <Amount value={fee.total} size={20} /> : <Text>--</Text>}
      <Button look="link" disabled={!fee} onTap={() => fee && showFeeDetails(fee)}>
        {t('明细')} <Picture of={iconArrowUp} size={12} />
      </Button>
    </Row>
  </Column>
);

const showFeeDetails = (fee: RegistrationFee) =>
  showSheet(t('费用明细'), () => <FeeDetails of={fee} />, { height: 500 });

const FeeDetails = ({ of: { details, count, total, discount } }: { readonly of: RegistrationFee }) => (
  <>
    <Card>
      <FormRow name={t('有效域名')}>
        {count}
        {t('个域名')}
      </FormRow>
      <FormRow name={t('优惠金额')}>-¥{showAmount(discount)}</FormRow>
      <FormRow name={t('所需费用')}>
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
          detail.discount > 0 ? t('省{amount}元', { amount: showAmount(detail.discount) }) : '--',
          `${showAmount(detail.price)}${t('元/首年')}`,
        ]}
      />
    ))}
  </>
);

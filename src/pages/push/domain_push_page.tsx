/*
 * Draws the form for pushing domains to another account, for free or for a price.
 * `DomainPushLogic` holds the input and does the checks, the calculation and the sending, while
 * the fields here write into it and show what it derives. The price card appears only for a push
 * with a price, and choosing a way of payment there can lead to the signing of an Alipay contract.
 */
import { pushNotice } from '#/base/brand_texts';
import { t } from '#/base/i18n';
import { open, page } from '#/navigation';
import {
  Amount,
  Button,
  Card,
  Column,
  ConsentCheckbox,
  FieldRow,
  FormPage,
  FormRow,
  Icon,
  Link,
  RadioGroup,
  Row,
  SafeHtml,
  Tag,
  Text,
  useAutoLoad,
} from '#/ui';
import { iconQuestion } from '#/ui/pictures';
import { GroupDomainsInput } from '#/views/group_domains_input';
import { DomainPushLogic, takeWays } from './domain_push_logic';
import { explainPush } from './explain_push';
import { domainPushList } from './routes';

export default page(DomainPushLogic, function DomainPushPage({ logic }) {
  // `way` is undefined at first, so neither choice is selected and the price card is hidden. Going
  // back from "1" to "0" hides the card but keeps the amount in the logic; `submit` then sends "0"
  // as the price.
  const { rules, way, domains } = logic;
  // The fee depends on these rates. Until they have arrived, the logic calculates with the
  // defaults of `OptionTables`.
  useAutoLoad(logic.rates);
  return (
    <FormPage
      title={t('PUSH域名')}
      action={{ text: t('查看'), onTap: () => open(domainPushList, '0') }}
      submit={{ text: t('确认'), onTap: () => logic.submit() }}
      consent={<ConsentCheckbox of={logic.consent} justify="start" />}
    >
      <GroupDomainsInput
        of={domains}
        placeholder={t('请输入您要PUSH的域名，每行一个，最多500个')}
        error={rules.error('domains')}
      />
      <Card>
        <FieldRow
          of={logic}
          field="receiver"
          kind="digits"
          label={t('要转移的ID')}
          placeholder={t('请填写对方的账户ID')}
        />
        <FormRow label={t('PUSH方式')} error={rules.error('way')}>
          <RadioGroup
            choices={{ '0元PUSH': '0', 带价PUSH: '1' }}
            value={way}
            onChoose={(chosen) => (logic.way = chosen)}
          />
        </FormRow>
      </Card>
      {way === '1' && <Price logic={logic} />}
      <Card>
        <FieldRow
          of={logic}
          field="remark"
          kind="text"
          label={t('附言备注')}
          placeholder={t('该备注只针对您自己看到，小于40个汉字')}
          lines={2}
          maxLength={40}
        />
      </Card>
      <Card>
        <FormRow label={t('域名PUSH说明')} onTap={explainPush} />
        <FormRow
          label={t('注意事项')}
          below={
            <SafeHtml
              size={12}
              tone="content"
              text={
                t(
                  "1、PUSH域名给对方，对方不得做钓鱼诈骗色情等非法网站，请大家不要与非法用户有任何买卖交易，出售域名前了解对方将域名用于什么目的，如果对方制作该类网站被公安查处，您可能将承担连带责任，后果自负，谢谢合作！<br><font color='red'>2、请勿虚假交易，我司风控部门会对交易进行核实，如发现虚假交易，将影响你的账户使用。</font>",
                ) + pushNotice()
              }
            />
          }
        />
      </Card>
    </FormPage>
  );
});

/** The price that the receiver pays, the fee, the amount that the user gets, and the way of payment. */
function Price({ logic }: { readonly logic: DomainPushLogic }) {
  // The fee and the income follow the amount as it is typed. Example with a rate of 1 percent: 250
  // gives 2.5, rounded up to a fee of 3 and an income of 247. The way of payment is set through
  // `chooseTakeWay`, not directly, because "1" also has to check the contract and may fall back to
  // "0".
  const { takeWay, fee, income, signing } = logic;
  // Is false unless Alipay is selected and its contract is signed, otherwise the name of the
  // account. The row below tests for false itself, so an empty name would not hide the link for
  // changing the account.
  const account = takeWay === '1' && signing.value?.zt === '1' && signing.value.zfbzh;
  return (
    <Card>
      <FieldRow
        of={logic}
        field="amount"
        kind="yuan"
        maxLength={7}
        label={t('索要金额(最低5元)')}
        placeholder="0"
        before={<span>¥</span>}
      >
        <Explained name={t('手续费')} amount={fee} onTap={() => logic.explainFee()} />
      </FieldRow>
      <FormRow label={t('到账金额')}>
        <Explained amount={income} onTap={takeWay === '2' ? undefined : () => logic.explainIncome()} />
      </FormRow>
      <FormRow
        label={t('收款方式')}
        below={
          <Column gap={8}>
            <RadioGroup
              choices={takeWays()}
              value={takeWay}
              onChoose={(chosen) => logic.chooseTakeWay(chosen)}
            />
            {account !== false && (
              <Row gap={8}>
                <Text size={13}>{t('支付宝账号({account})', { account })}</Text>
                <Tag tone="success">{t('已签约')}</Tag>
                <Link onTap={() => logic.signUp()}>{t('修改')}</Link>
              </Row>
            )}
          </Column>
        }
      />
    </Card>
  );
}

/**
 * The fee is shown with a name. The income goes without one, because its row already has a label.
 */
interface ExplainedProps {
  readonly name?: string;
  readonly amount: number;
  /** Called when the user taps the amount, to explain how it is calculated. By default, the amount can't be tapped. */
  readonly onTap?: () => unknown;
}

/**
 * The question mark and the button both depend on `onTap`, so an amount never looks tappable
 * without an explanation behind it. That is the case for the income with `takeWay` "2", where no
 * fee is deducted.
 */
function Explained({ name, amount, onTap }: ExplainedProps) {
  const sum = (
    <Row gap={4}>
      {name && (
        <Text size={13} tone="subtitle">
          {name}：
        </Text>
      )}
      <Amount value={amount} size={14} />
      {onTap && <Icon of={iconQuestion} size={14} />}
    </Row>
  );
  return onTap ? (
    <Button variant="bare" onTap={onTap}>
      {sum}
    </Button>
  ) : (
    sum
  );
}

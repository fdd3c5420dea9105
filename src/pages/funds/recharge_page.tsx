import { t, tServer } from '#/base/i18n';
import { byBrand } from '#/base/settings';
import { open, page } from '#/navigation';
import {
  Amount,
  Card,
  Checkbox,
  Chip,
  ConsentCheckbox,
  FieldRow,
  FormPage,
  FormRow,
  inTone,
  PinnedChips,
  ResourcePart,
  Text,
  Tip,
} from '#/ui';
import { iconPayFriendRecharge } from '#/ui/pictures';
import { PaymentMethods } from '#/views/payment_methods';
import { RechargeLogic } from './recharge_logic';
import { fundsHistory } from './routes';

interface LogicProps {
  readonly logic: RechargeLogic;
}

export default page(RechargeLogic, function RechargePage({ logic }) {
  return (
    <FormPage
      title={t('在线充值')}
      action={{ text: t('充值记录'), onTap: () => open(fundsHistory, { index: 0 }) }}
      submit={{ text: t('充值'), onTap: () => logic.submit() }}
      consent={<ConsentCheckbox of={logic.consent} />}
    >
      <Tip persistent>{warning()}</Tip>
      <Money logic={logic} />
      <Friend logic={logic} />
      <Ways logic={logic} />
    </FormPage>
  );
});

const warning = () =>
  `${t('1.请确保本站账户充值资金来源合法合规，禁止虚假交易、信用卡套现或洗钱等交易行为！')}<br>${inTone(
    'error',
    t('2.充值的金额不支持提现，您可以在30天内申请全额原路退回！提高警惕，谨防诈骗！'),
  )}`;

function Money({ logic }: LogicProps) {
  const { balance } = logic;
  return (
    <Card>
      <FieldRow
        of={logic}
        field="money"
        label={t('充值金额')}
        placeholder={t('请输入充值金额')}
        kind="yuan"
        maxLength={10}
        before="¥"
        large
      />
      <FormRow>
        <Text tone="subtitle" size={12}>
          {t('当前账户余额')}：
        </Text>
        <Amount value={balance.value?.kqian} size={14} />
      </FormRow>
    </Card>
  );
}

/**
 * Lets the user recharge another account. This card is above the payment methods, so that the user notices the fields
 * that appear after a tap on the checkbox. At first, these fields contain the user's own account, so the user has to
 * change them.
 */
const Friend = ({ logic }: LogicProps) => (
  <Card>
    <FormRow picture={iconPayFriendRecharge} label={t('朋友代充')}>
      <Checkbox
        checked={logic.forFriend}
        onTap={() => (logic.forFriend = !logic.forFriend)}
        size={14}
        label={t('朋友代充')}
      />
    </FormRow>
    {logic.forFriend && (
      <>
        <FieldRow
          of={logic}
          field="uid"
          kind="digits"
          label={t('账户ID')}
          placeholder={t('请输入要充值的账户ID')}
        />
        <FieldRow
          of={logic}
          field="email"
          kind="email"
          label={t('账户邮箱')}
          placeholder={t('请输入要充值的账户邮箱')}
        />
      </>
    )}
  </Card>
);

const Ways = ({ logic }: LogicProps) => (
  <Card
    title={
      <>
        {t('支付方式')}
        <Text tone="subtitle" size={12}>
          {t('（在线充值不需要任何手续费）')}
        </Text>
      </>
    }
  >
    <ResourcePart of={logic.offer} height={byBrand({ korvan: 170, sorvi: 473 })}>
      {({ ways, channels }) => (
        <PinnedChips
          gap={10}
          sets={channels}
          value={logic.way}
          chip={({ payChannelId: id, payChannelName }) => (
            <Chip
              key={id}
              selected={id === logic.channel?.payChannelId}
              onTap={() => logic.chooseChannel(id)}
            >
              {tServer(payChannelName)}
            </Chip>
          )}
        >
          <PaymentMethods of={ways} value={logic.way} onChoose={(way) => logic.chooseWay(way)} />
        </PinnedChips>
      )}
    </ResourcePart>
  </Card>
);

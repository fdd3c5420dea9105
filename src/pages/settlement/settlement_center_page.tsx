/*
 * Renders the payout form and leaves the state and the requests to `SettlementCenterLogic`. The
 * settlement overview in `account.info` feeds the totals, the wallet, the bank accounts and the
 * limit note, so one refresh updates them together. The selected method decides which account
 * block appears below the choices and which code goes along when the user selects orders.
 * Submitting validates the remark and the orders first, then asks the question for that method,
 * and only then sends.
 */
import { displayName } from '#/api/settlement/bank_accounts';
import { t } from '#/base/i18n';
import { webLink } from '#/base/web_links';
import { open, openWebPage, page } from '#/navigation';
import {
  Amount,
  BoxRow,
  Card,
  copyToClipboard,
  Divider,
  FieldRow,
  FormRow,
  FormTab,
  Heading,
  Icon,
  inTone,
  Link,
  MoneyBackground,
  MoneyCard,
  Page,
  RadioGroup,
  ReservedSpace,
  Row,
  Text,
  useAutoLoad,
} from '#/ui';
import { showNotes } from '#/views/notes';
import { sorviSettlementRecords } from './routes';
import { HanloRow, type SettlementAccount, SettlementTotals, typeText } from './settlement_account';
import { METHODS, SettlementCenterLogic, SettlementMethod } from './settlement_center_logic';

interface LogicProps {
  readonly logic: SettlementCenterLogic;
}

/** The page on which Sorvi's sellers pay out their money: they select a method and the orders. */
export default page(SettlementCenterLogic, function SettlementCenterPage({ logic }) {
  // `amountLimitTip` is an empty string if the method has no note, so the row below turns it into
  // undefined. For example, the balance with a subsidy of "5" gives a note with 5%, but with "0"
  // it gives none.
  const { account, chosen, amountLimitTip, rules } = logic;
  useAutoLoad(account.info);
  return (
    <Page
      title={t('我要结算')}
      action={{ text: t('结算记录'), onTap: () => open(sorviSettlementRecords) }}
      background={<MoneyBackground />}
      light
    >
      <FormTab
        of={account.info}
        consent={<StandingRule of={account} />}
        submit={{ text: t('提交'), onTap: () => logic.submit() }}
      >
        <MoneyCard>
          <SettlementTotals of={account} />
        </MoneyCard>
        <Ways logic={logic} />
        <Needs logic={logic} />
        <ReservedSpace of={account.info} name="settlement amount" defaultHeight={102}>
          <Card>
            <FormRow
              label={t('结算金额')}
              onTap={() => logic.chooseOrders()}
              error={rules.error('chosen')}
              below={amountLimitTip || undefined}
            >
              {chosen.amountText ? (
                <Amount value={chosen.amountText} />
              ) : (
                <Text tone="hint">{t('请选择结算金额')}</Text>
              )}
            </FormRow>
          </Card>
        </ReservedSpace>
        <Card>
          <FieldRow
            of={logic}
            field="remark"
            kind="text"
            label={t('备注')}
            placeholder={t('请输入备注（选填）')}
          />
          <FormRow label={t('结算记录说明')} onTap={() => showNotes(notes())} />
        </Card>
      </FormTab>
    </Page>
  );
});

/** Shows how new orders are settled. A tap changes it. */
const StandingRule = ({ of: account }: { readonly of: SettlementAccount }) => (
  <BoxRow onTap={() => account.changeType()}>
    <Text ellipsis grow>
      {typeText(account) || '--'}
    </Text>
    <Text bold tone="primary">
      {t('立即修改')}
    </Text>
  </BoxRow>
);

/**
 * The radio group shows `logic.method`, not the saved choice. If a user who isn't a gold member
 * taps the bank row, `chooseMethod` shows the upgrade dialog and returns early, so the previous
 * method stays selected. The rows follow the key order of `SettlementMethod`.
 */
const Ways = ({ logic }: LogicProps) => (
  <Card>
    <Row justify="space-between">
      <Heading>{t('结算类型')}</Heading>
      <Text size={12} tone="subtitle">
        {t('未进行账户签约？点击')}
        <Link tone="primary" onTap={() => openWebPage(webLink('shopSignIntroLink'))}>
          {t('立即签约')}
        </Link>
      </Text>
    </Row>
    <RadioGroup
      variant="rows"
      choices={METHODS.map((method) => ({
        value: method,
        label: (
          <Row gap={10}>
            <Icon of={SettlementMethod[method].icon} size={22} />
            {t(SettlementMethod[method].name)}
          </Row>
        ),
      }))}
      value={logic.method}
      onChoose={(method) => logic.chooseMethod(method)}
    />
  </Card>
);

/** The Hanlo account, wallet or bank account for the selected method. Nothing for the balance. */
function Needs({ logic }: LogicProps) {
  // Building this object only creates the elements. `Wallet` and `Payee` run only if their entry
  // is the one returned. A new method needs an entry here too.
  const needs = {
    balance: undefined,
    hl: <HanloRow of={logic.account} />,
    crypto: <Wallet logic={logic} />,
    bank: <Payee logic={logic} />,
  }[logic.method];
  // Without this check, the balance would show an empty card.
  return needs ? <Card>{needs}</Card> : null;
}

function Wallet({ logic }: LogicProps) {
  const { wallet } = logic;
  // The assertion holds because the only link that calls `take` is rendered when `wallet` is set.
  // It copies the address from the same render that shows it.
  const take = () => copyToClipboard(wallet!.qbdz);
  return (
    <>
      <FormRow label={t('钱包地址')} below={wallet ? undefined : t('目前仅支持绑定一个数字货币地址')}>
        <Link onTap={() => logic.bindWallet()}>{wallet ? t('换绑') : t('立即绑定')}</Link>
      </FormRow>
      {wallet && (
        <FormRow below={t('币种：{bz}，网络：{wl}', { bz: wallet.bz || '--', wl: wallet.wl || '--' })}>
          <Text ellipsis grow font="names">
            {wallet.qbdz}
          </Text>
          <Link onTap={take}>{t('复制')}</Link>
        </FormRow>
      )}
    </>
  );
}

/**
 * `logic.payee` is looked up by id in the loaded list, so the hint comes back if a refresh no
 * longer contains the selected account. Adding an account reloads the list but doesn't select the
 * new one.
 */
const Payee = ({ logic }: LogicProps) => (
  <>
    <FormRow label={t('收款信息')}>
      <Link onTap={() => logic.addPayee()}>{t('添加收款信息')}</Link>
      <Divider />
      <Link onTap={() => logic.managePayees()}>{t('管理收款信息')}</Link>
    </FormRow>
    <FormRow label={t('收款人')} onTap={() => logic.choosePayee()}>
      {logic.payee ? (
        <Text ellipsis>{displayName(logic.payee)}</Text>
      ) : (
        <Text tone="hint">{t('请选择收款人信息')}</Text>
      )}
    </FormRow>
  </>
);

/**
 * A function, so the texts are translated at each opening. The pattern tests the untranslated line
 * for one digit and a full-width bracket: "2）…" gets the error tone, "2、…" doesn't.
 */
const notes = () => ({
  bt: t('结算记录说明'),
  sm: NOTES.map((line) => (/^\d）/.test(line) ? inTone('error', t(line)) : t(line))).join('<br>'),
});
/**
 * Each line is also the key for its translation. The limits for wallets and bank accounts also
 * appear in `amountLimitTip`, so change both together.
 */
const NOTES = [
  '1、本站提供结算到余额、结算到中国大陆服务商（汉罗）、结算到数字账户、结算到银行卡4种结算类型。',
  '1）结算到余额：无结算金额限制、无需手续费、立即到账但只能在本站消费使用，无法再次结算。',
  '2）结算到汉罗：该方式结算需要您先绑定［汉罗］账号。',
  '3）结算到数字账户：该方式结算需要您先绑定钱包地址，单次最低300美金，当日累计最高10000美金。',
  '4）结算到银行卡：该方式结算需要您先添加收款信息，单次最低1500美金，当月累计最高70000美金。',
  '2、本站支持手动结算/自动结算到汉罗/自动结算到余额三种结算方式，您可在账户下设置对应的结算方式，设置成功后新的结算订单将更新为最新的结算方式。',
  '3、手动结算：每笔结算订单您可根据您的需求在批量操作中选择结算类型；',
  '4、自动结算：',
  '1）待推送包含暂不可结算的订单，暂不可结算的订单将在限制期后自动推送。',
  '2）如您已绑定［汉罗］账号，可结算订单将自动推送到［汉罗］并且该记录会更新为已推送状态，请前往［汉罗］进行结算。',
  '5、结算订单（数字账户/银行卡）的处理结果，我们将会以邮箱和站内信的形式告知您，实际到账金额将按提交申请当日的汇率计算。如款项未正常入账，请及时联系客服！',
];

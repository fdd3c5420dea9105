import {
  agreeAsSeller,
  changeEntrustedAmount,
  type Entrustment,
  getBrokerQQ,
  getEntrustmentStates,
  getOwnEntrustments,
  getReceivedEntrustments,
  payAsBuyer,
  refuseAsSeller,
  withdrawAsBuyer,
} from '#/api/broker';
import { needsRecharge } from '#/api/replies';
import { toDisplayDomain } from '#/base/domain_names';
import { t, tServer } from '#/base/i18n';
import { amountText, parseAmount } from '#/base/money';
import { open, type PageScope, whileOpen } from '#/navigation';
import { openQqChat } from '#/services/qq_chat';
import { action, PagedList, reloadIfUnknown, Resource } from '#/state';
import {
  Amount,
  answerText,
  askAmount,
  askText,
  confirmAndSend,
  confirmOrToast,
  escapeHtml,
  List,
  ListFilter,
  ListHeader,
  type RecordAction,
  RecordCard,
  requirePrice,
  Row,
  sendAndReload,
  showAlert,
  showAnswer,
  showConfirm,
  Text,
  toast,
  type Tone,
} from '#/ui';
import { recharge } from '../funds/routes';
import { entrustmentProgress } from './routes';

/**
 * The purchases that a broker arranges. With `isReceived`, other users want to buy the user's domains. Otherwise, the
 * user is the buyer.
 */
export class Entrustments {
  readonly states = new Resource({ load: getEntrustmentStates });
  readonly deals: PagedList<Entrustment, { readonly sou: string; readonly zt: string }>;

  constructor(
    readonly page: PageScope,
    readonly isReceived: boolean,
  ) {
    this.deals = new PagedList({
      load: isReceived ? getReceivedEntrustments : getOwnEntrustments,
      key: ({ id }) => id,
      query: { sou: '', zt: '' },
    });
  }

  @action async changeAmount({ id, ym, bjqian }: Entrustment): Promise<void> {
    const qian = await whileOpen(
      this.page,
      askAmount,
    )({
      title: t('修改 {domain} 金额', { domain: toDisplayDomain(ym) }),
      placeholder: t('请输入金额'),
      value: String(parseAmount(bjqian) ?? ''),
    });
    if (qian === undefined) return;
    await sendAndReload(whileOpen(this.page, changeEntrustedAmount)(id, qian), () => this.deals.refresh());
  }

  /** Pays for the domain. Only the buyer can do this. */
  @action async pay({ id }: Entrustment): Promise<void> {
    // The question names no amount: the server doesn't say whether the buyer pays `bjqian` or `mjqian`.
    if (!(await whileOpen(this.page, showConfirm)(t('确认付款吗？')))) return;
    const answer = await reloadIfUnknown(whileOpen(this.page, payAsBuyer)(id), () => this.deals.refresh());
    const title = t('重要提示');
    if (answer.code >= 1) {
      showAnswer(answer);
      await this.deals.refresh();
    } else if (answer.code > -100) {
      await showAlert(answerText(answer), { title, ok: t('好的，我已知晓') });
    } else {
      const short = needsRecharge(answer);
      const ok = short ? t('前往充值') : t('确认');
      if ((await confirmOrToast(this.page, answerText(answer), { title, cancel: t('关闭'), ok })) && short)
        await whileOpen(this.page, open)(recharge, {});
    }
  }

  /** Withdraws from the purchase. Only the buyer can do this, and loses the deposit. */
  @action async break({ id, ym }: Entrustment): Promise<void> {
    const reason = await whileOpen(
      this.page,
      askText,
    )({
      kind: 'text',
      shape: 'dialog',
      title: t('您确定“{domain}”要违约吗？', { domain: toDisplayDomain(ym) }),
      about: t('注意：如果您违约，您的保证金将不退还，我们将用您的保证金补偿给卖家，一旦操作无法逆转'),
      placeholder: t('请输入违约的原因'),
    });
    if (reason === undefined) return;
    await sendAndReload(whileOpen(this.page, withdrawAsBuyer)(id, reason), () => this.deals.refresh());
  }

  @action async sell({ id, ym, mjqian }: Entrustment): Promise<void> {
    requirePrice(mjqian);
    const question = t(
      '您是否确定出售域名{domain}，出售价格{price}元？一旦确定无法反悔，您的域名将自动转移给买家。',
      { domain: escapeHtml(toDisplayDomain(ym)), price: escapeHtml(amountText(mjqian)) },
    );
    const send = () => whileOpen(this.page, agreeAsSeller)(id);
    await whileOpen(this.page, confirmAndSend)(question, send, this.deals);
  }

  @action async refuse({ id, ym }: Entrustment): Promise<void> {
    const question = t('您是否确定拒绝该交易{domain}? 一旦确定无法反悔，交易将被关闭。', {
      domain: escapeHtml(toDisplayDomain(ym)),
    });
    const send = () => whileOpen(this.page, refuseAsSeller)(id);
    await whileOpen(this.page, confirmAndSend)(question, send, this.deals);
  }

  @action async contact({ id }: Entrustment): Promise<void> {
    const qq = await whileOpen(this.page, getBrokerQQ)(id);
    if (!qq) return toast(t('未获取到QQ！'));
    if (!(await whileOpen(this.page, openQqChat)(qq))) toast(t('无法跳转QQ！'));
  }
}

/** The colours for the state `zt` of a purchase. States that are missing here have the primary colour. */
const TONES: Readonly<Record<number, Tone>> = { 1: 'warning', 99: 'warning', 2: 'warning', 4: 'success' };

/** The value of `maizt` or `mjzt` if the buyer or the seller has to decide. */
const ASKED = '9';

interface EntrustmentsProps {
  readonly of: Entrustments;
}

export const EntrustmentRows = ({ of }: EntrustmentsProps) => (
  <>
    <ListHeader of={of.deals}>
      <ListFilter of={of.deals} field="zt" allText={t('所有状态')} choices={of.states} canReselect />
    </ListHeader>
    <List
      of={of.deals}
      row={(deal) =>
        of.isReceived ? (
          <ReceivedEntrustmentCard of={of} deal={deal} />
        ) : (
          <OwnEntrustmentCard of={of} deal={deal} />
        )
      }
    />
  </>
);

interface DealProps extends EntrustmentsProps {
  readonly deal: Entrustment;
}

const stateOf = ({ zt, zt_txt }: Entrustment) => ({
  text: tServer(zt_txt),
  tone: TONES[zt] ?? ('primary' as const),
});

/**
 * Returns the buttons. If the server has sent a message about the purchase, the card shows this message and no buttons.
 */
const actionsOf = ({ msg }: Entrustment, actions: readonly (RecordAction | false)[]) => (msg ? [] : actions);

function OwnEntrustmentCard({ of, deal }: DealProps) {
  const { id, ym, zt, maizt, bjqian, tjsj, msg } = deal;
  const isAsked = zt === 3 && maizt === ASKED;
  return (
    <RecordCard
      domain={ym}
      state={stateOf(deal)}
      onTap={() => open(entrustmentProgress, { ym, id })}
      facts={[
        { name: t('我的报价'), value: <Amount value={bjqian} size={13} tone="error" />, wide: true },
        { name: t('发起时间'), value: tjsj, wide: true },
      ]}
      actions={actionsOf(deal, [
        isAsked && { text: t('确认付款'), onTap: () => of.pay(deal) },
        isAsked && { text: t('我要违约'), onTap: () => of.break(deal) },
        !isAsked && { text: t('联系专员'), onTap: () => of.contact(deal) },
        zt <= 1 && { text: t('修改金额'), onTap: () => of.changeAmount(deal), primary: true },
      ])}
    >
      {msg && <Text tone="subtitle">{tServer(msg)}</Text>}
    </RecordCard>
  );
}

function ReceivedEntrustmentCard({ of, deal }: DealProps) {
  const { ym, zt, mjzt, mjqian, msg } = deal;
  const isAsked = zt === 3 && mjzt === ASKED;
  const { text, tone } = stateOf(deal);
  return (
    <RecordCard
      domain={ym}
      state={
        <Row gap={8} align="baseline">
          <Amount value={mjqian} tone="error" />
          <Text tone={tone}>{text}</Text>
        </Row>
      }
      actions={actionsOf(deal, [
        { text: t('联系专员'), onTap: () => of.contact(deal) },
        isAsked && { text: t('同意出售'), onTap: () => of.sell(deal) },
        isAsked && { text: t('拒绝交易'), onTap: () => of.refuse(deal), primary: true },
      ])}
    >
      {msg && <Text tone="subtitle">{tServer(msg)}</Text>}
    </RecordCard>
  );
}

import { makeOffer } from '#/api/offers';
import type { ServerAnswer } from '#/api/replies';
import { toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { amountText, parseAmount, percentOf } from '#/base/money';
import { offersChanged } from '#/base/topics';
import { webLink } from '#/base/web_links';
import { open, openWebPage, page, PageLogic } from '#/navigation';
import { tradeTerms } from '#/services/trade_terms';
import { action, reloadIfUnknown, state, Validator, withConfirmation } from '#/state';
import {
  Amount,
  answerText,
  Card,
  Consent,
  ConsentCheckbox,
  DomainName,
  escapeHtml,
  FieldRow,
  FormPage,
  FormRow,
  HelpButton,
  inTone,
  requirePrice,
  Row,
  SafeHtml,
  showAlert,
  showAnswer,
  showConfirm,
  Text,
  toast,
} from '#/ui';
import { buyerRules } from './buyer_rules';
import { buyListings, confirmPurchase } from './buying';
import { depositRate, leastOffer, type OfferParams } from './params';
import { offersMade } from './routes';

const LONGEST = 8;
/** With these codes, the server asks the user to confirm the offer. */
const ASKS: readonly number[] = [-11, -12];

export class OfferForListingLogic extends PageLogic<OfferParams> {
  /** The amount of the offer, in whole yuan. */
  @state accessor amount = wholeYuan(this.args.kjqian ?? '');
  readonly least = amountText(leastOffer(this.args));
  readonly consent = new Consent(tradeTerms);
  /** The consent for buying the listing at its asking price. The checkbox stays checked while the page is open. */
  private readonly buying = new Consent(tradeTerms, () =>
    t('请阅读并同意《一口价域名在线交易服务协议》与《一口价域名在线交易规则》'),
  );
  readonly rules = new Validator({
    consent: () => this.consent.missing,
    amount: () => {
      const amount = parseAmount(this.amount);
      if (amount === undefined) return t('请输入您的报价金额');
      return amount < leastOffer(this.args) && t('请输入不低于{least}元的报价价格', this);
    },
  });

  /** How much of the user's balance is frozen until the offer ends, in yuan. */
  get deposit(): number {
    const amount = parseAmount(this.amount) ?? 0;
    return amount < 10 ? 0 : percentOf(amount, depositRate(this.args) * 100, Math.floor);
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const { amount } = this;
    const price = inTone('error', amountText(amount) + t('元'));
    if (!(await this.whileOpen(showConfirm)(t('您的报价金额为:{price}，是否确认操作？', { price })))) return;
    const answer = await this.offer(amount).finally(() => offersChanged.publish());
    if (answer.code >= 1) {
      showAnswer(answer);
      this.close();
    } else if (answer.msg.includes('您的报价高于售价') && !this.closeSignal.aborted) await this.buy(answer);
    else await showAlert(answerText(answer), { align: 'start' });
  }

  /** If no reply comes, this page closes. The page of the listing shows whether the server has received the offer. */
  private offer(amount: string): Promise<ServerAnswer> {
    const offer = this.whileOpen(makeOffer.with({ loading: '正在处理中' }));
    return withConfirmation<ServerAnswer>(
      (asked) => reloadIfUnknown(offer(this.args.id, amount, asked?.ty), () => this.close()),
      (asked) =>
        ASKS.includes(asked.code) && !this.closeSignal.aborted
          ? this.whileOpen(showConfirm)(answerText(asked))
          : undefined,
    );
  }

  /** Called if the offer is above the asking price. Asks whether to buy the listing at the asking price instead. */
  private async buy(answer: ServerAnswer): Promise<void> {
    const { id, domain, price } = this.args;
    requirePrice(price);
    const cost = `${t('原售价')}：${inTone('error', escapeHtml(`¥${amountText(price)}`))}`;
    if (!(await this.whileOpen(showConfirm)(`${answerText(answer)}<br>${cost}`, { ok: t('立即购买') })))
      return;
    const name = toDisplayDomain(domain).replaceAll('l', 'L');
    if (await this.whileOpen(confirmPurchase)(t('您确定购买域名{name}吗？', { name }), this.buying))
      await buyListings(this, [{ id, ym: domain, qian: price }]);
  }
}

/**
 * Returns the first value of the amount field. It can come from a link, so an amount that doesn't fit into the field is
 * ignored.
 */
function wholeYuan(text: string): string {
  const yuan = Math.floor(parseAmount(text) ?? 0);
  return yuan >= 1 && String(yuan).length <= LONGEST ? String(yuan) : '';
}

/** Lets the user make an offer for a listing. */
export default page(OfferForListingLogic, function OfferForListingPage({ logic }) {
  const { domain, price, last_kj_qian } = logic.args;
  return (
    <FormPage
      title={t('提交新的砍价')}
      action={{ text: t('我提交的砍价'), onTap: () => open(offersMade) }}
      submit={{ text: t('确认'), onTap: () => logic.submit() }}
      consent={<ConsentCheckbox of={logic.consent} />}
    >
      <Card>
        <FormRow>
          <DomainName name={domain} selectable />
        </FormRow>
        <FormRow label={t('原售价')}>
          <Amount value={price} unit="元" tone="error" />
        </FormRow>
        <FieldRow
          of={logic}
          field="amount"
          label={t('我的报价')}
          placeholder={t('请输入不低于{least}元的报价价格', logic)}
          kind="yuan"
          maxLength={LONGEST}
          before="¥"
          large
        >
          {!!last_kj_qian && (
            <SafeHtml
              size={12}
              text={t('您上次的报价是{price}元', {
                price: inTone('error', escapeHtml(amountText(last_kj_qian))),
              })}
            />
          )}
        </FieldRow>
        <FormRow>
          <Row gap={4}>
            <Text size={12} tone="subtitle">
              ({t('需冻结')}
            </Text>
            <Amount value={logic.deposit} size={14} tone="error" />
            <Text size={12} tone="subtitle">
              {t('元')})
            </Text>
            <HelpButton size={14} label={t('砍价说明')} onTap={() => openWebPage(webLink('ykjKanjiaLink'))} />
          </Row>
        </FormRow>
      </Card>
      <Card title={t('注意事项')}>
        <SafeHtml
          size={12}
          text={buyerRules(
            t('1、一旦确认，系统将自动冻结您报价金额的10%作为保证金。'),
            t('2、系统将把您的报价金额通知给卖家，如卖家超48小时未确认，系统将自动拒绝。'),
            t('4、卖家同意后，余额充足则直接成交，不足需72小时内付清，逾期违约且保证金不退。'),
          )}
        />
      </Card>
    </FormPage>
  );
});

import type { ComponentChildren } from 'preact';
import { getBoundAlipay } from '#/api/account/bindings';
import { OptionTables } from '#/api/option_tables';
import { getOptionTables } from '#/api/options';
import { getPushedDomains, pushDomains } from '#/api/push/push';
import type { ServerAnswer } from '#/api/replies';
import { domainPushAgreeProtocol, domainPushQuestion } from '#/base/brand_texts';
import { toCompareKey, toDisplayDomain } from '#/base/domain_names';
import { Cancelled } from '#/base/failure';
import { t, tServer } from '#/base/i18n';
import { amountText, isAtLeast, parseAmount, percentOf } from '#/base/money';
import { nonBlankLines } from '#/base/plain_text';
import { byBrand } from '#/base/settings';
import { myDomainsChanged } from '#/base/topics';
import { webLink } from '#/base/web_links';
import { PageLogic } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import {
  action,
  derived,
  DomainLines,
  mustBeDomain,
  reloadIfUnknown,
  Resource,
  sendWanted,
  state,
  Validator,
} from '#/state';
import {
  answerText,
  Column,
  confirmOrToast,
  Consent,
  DomainName,
  inTone,
  Row,
  showAlert,
  showConfirm,
  Text,
  toast,
  withLoading,
} from '#/ui';
import { alipaySignUp } from '../account/routes';
import { explainPush } from './explain_push';
import type { DomainPushParams } from './params';
import { domainPushList } from './routes';

/** The ways in which the sender gets the money. */
const TAKE_WAYS = { 0: '余额收款(可结算)', 1: '支付宝收款', 2: '余额收款(只消费)' } as const;
type TakeWay = `${keyof typeof TAKE_WAYS}`;

/** Returns the ways of payment that the current brand offers. The first way is the default. */
export const takeWays = () =>
  byBrand<readonly TakeWay[]>({ korvan: ['0', '1'], sorvi: ['0', '2'] }).map((value) => ({
    value,
    text: TAKE_WAYS[value],
  }));

const MOST = 500;
const LEAST_AMOUNT = 5;

export class DomainPushLogic extends PageLogic<DomainPushParams> {
  readonly domains = new DomainLines({
    clearOn: [this, pushDomains],
    domains: nonBlankLines(this.args.ym.replaceAll(',', '\n')),
    max: MOST,
    duplicates: 'all',
    rule: mustBeDomain,
  });
  /** The ID of the account that gets the domains. */
  @state accessor receiver = '';
  /** "0" is a free push, "1" a push with a price. Undefined until the user selects one. */
  @state accessor way: '0' | '1' | undefined = undefined;
  @state accessor amount = '';
  @state accessor takeWay: TakeWay = '0';
  @state accessor remark = '';
  readonly rates = new Resource({
    load: (options) => getOptionTables.with(options)({ fz: '1', gznl: 'PUSH交易' }),
  });
  /** The Alipay account that can receive the money. */
  readonly signing = new Resource({ load: async (options) => (await getBoundAlipay.with(options)()).data });
  readonly consent = new Consent(
    () => [
      { text: t('《域名PUSH服务协议》'), url: webLink('domainPUSHServiceProtocolLink') },
      { text: t('《域名PUSH说明》'), onTap: explainPush },
      { text: domainPushQuestion(), url: webLink('pricePUSHQuestionsLink') },
    ],
    domainPushAgreeProtocol,
  );
  readonly rules = new Validator({
    domains: () =>
      this.domains.validate(
        ({ length }) =>
          this.domains.wrongLine?.error ?? (length > MOST && t('最多只能输入{count}行', { count: MOST })),
        t('请输入您要操作的域名'),
      ),
    receiver: () => !this.receiver && t('请填写对方的账户ID！'),
    way: () => !this.way && t('请选择PUSH方式！'),
    amount: () =>
      this.way === '1' &&
      ((!this.amount && t('请填写索要金额！')) ||
        (!isAtLeast(parseAmount(this.amount), LEAST_AMOUNT) && t('对不起，索要金额最低为5元!'))),
  });

  /** The fee in percent of the price, for each way to get the money. */
  @derived private get percent(): Readonly<Record<TakeWay, number>> {
    const { ye_pushbl, zfb_pushbl } = this.rates.value ?? OptionTables.parse({});
    return { 0: ye_pushbl, 1: zfb_pushbl, 2: 0 };
  }
  /**
   * The fee in whole yuan, rounded up, and at least 1. There is no fee if the push is free, or if the sender can only
   * spend the money here (`takeWay` "2").
   */
  @derived get fee(): number {
    const amount = parseAmount(this.amount);
    if (this.takeWay === '2' || !amount) return 0;
    return Math.max(1, percentOf(amount, this.percent[this.takeWay], Math.ceil));
  }
  @derived get income(): number {
    return Math.trunc((parseAmount(this.amount) ?? 0) - this.fee);
  }

  override onOpen(): Promise<void> | void {
    if (this.args.id) return this.repeat(Number(this.args.id));
  }

  /** Fills the form with the values of an earlier push. */
  private async repeat(id: number): Promise<void> {
    const push = await this.whileOpen(getPushedDomains.with({ loading: '' }))(id);
    if (!push) return;
    this.domains.text = push.ymlb.map(toDisplayDomain).join('\n');
    [this.receiver, this.amount, this.remark] = [push.puid, String(parseAmount(push.qian) || ''), push.sm];
  }

  async chooseTakeWay(way: TakeWay): Promise<void> {
    this.takeWay = way;
    if (way === '1') await this.demandSigning();
  }

  /**
   * Payments by Alipay need a contract. If there is none, the dialog offers to sign one. If the user declines, the
   * money will go to the balance instead.
   */
  @action async demandSigning(): Promise<void> {
    await withLoading(t('加载中...'), this.signing.refresh());
    const isSure = !this.signing.failed && this.signing.value?.zt !== '1';
    if (!isSure || this.takeWay !== '1') return;
    const question = t('选择收款方式为【支付宝收款】时，您需要先进行支付宝账户签约！');
    if (await this.whileOpen(showConfirm)(question, { ok: t('立即签约') })) await this.signUp();
    else this.takeWay = '0';
  }

  @action async signUp(): Promise<void> {
    await this.open(alipaySignUp);
    await this.signing.refresh();
  }

  explainFee(): Promise<void> {
    const percent = inTone('error', `${this.percent[this.takeWay]}%`);
    const texts: Readonly<Record<TakeWay, () => string>> = {
      0: () =>
        t('索要金额的') +
        percent +
        byBrand({
          korvan: t('，最低1元(小数取整)，买家使用账户余额付款，且买家可开票。'),
          sorvi: t('，最低1元(小数取整)，买家使用账户余额付款。'),
        }),
      1: () =>
        t('索要金额的') +
        percent +
        t('，最低1元（小数取整），买家不可使用账户余额支付，必须使用支付宝，且买家不可开票。'),
      2: () => t('免手续费，卖家和买家均使用账户余额，') + inTone('error', t('交易成功后余额只支持站内消费')),
    };
    return showAlert(texts[this.takeWay]());
  }

  explainIncome(): Promise<void> {
    if (this.takeWay === '1')
      return showAlert(t('已给您计算扣除手续费后的到账金额，款项直接到您签约的支付宝！'));
    const { push_hl_ewbt: more } = this.rates.value ?? OptionTables.parse({});
    const text = t('已给您计算扣除手续费后的到账金额，汉罗结算企业签约最高额外补贴');
    const link = `<a href="${webLink('newsPricePUSHLink')}">${t('查看')}</a>`;
    return showAlert(`${text}${inTone('error', `${more}%`)}！${link}`);
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate() ?? this.consent.missing;
    if (wrong) return toast(wrong);
    const { domains, receiver, amount, takeWay, remark } = this;
    const isPriced = this.way === '1';
    const price = isPriced
      ? `${inTone('error', amountText(amount))}${t('元')}【${t(TAKE_WAYS[takeWay])}】，`
      : `${inTone('error', 0)}${t('元，')}`;
    const to = `${t('PUSH给账户ID：')}${inTone('error', receiver)}?`;
    let lines = domains.all;
    const terms = {
      fzid: domains.group?.id ?? '',
      puid: receiver,
      sm: remark,
      qian: isPriced ? amount : '0',
      pushfs: this.way!,
      zffs: isPriced ? takeWay : '0',
    };
    if (!(await this.whileOpen(showConfirm)(t('您是否确定将域名：') + price + to))) return;

    const answer = await sendWanted(this.whileOpen(pushDomains), lines, (wanted) => {
      if (isPriced && wanted.length < lines.length) {
        // The price is for all domains together. If the user has skipped some domains, they have to check the price
        // before the remaining domains are pushed.
        domains.text = wanted.join('\n');
        toast(t('已移除跳过的域名，请确认索要金额后重新提交'));
        throw new Cancelled();
      }
      lines = wanted;
      const pushing = this.whileOpen(pushDomains)({ ...terms, ymlb: lines.join('\n') });
      return reloadIfUnknown(pushing, () => myDomainsChanged.publish());
    });
    if (answer.code < 1) return this.showRefusal(answer);
    // Removes the push from the address. Otherwise, reloading the browser tab would fill it in again.
    if (this.args.id) this.entry.removeFromAddress();
    myDomainsChanged.publish();
    this.count(answer, lines.length, isPriced);
    if (await confirmOrToast(this, t('PUSH成功'), { cancel: t('继续 PUSH') }))
      await this.open(domainPushList, '1');
  }

  private count({ code }: ServerAnswer, totalCount: number, isPriced: boolean): void {
    const good = code === 1;
    trackEvent('domain_push', { label: good ? 'success' : 'fail' });
    trackEvent('domain_push', {
      totalCount,
      successCount: good ? 1 : 0,
      failCount: good ? 0 : 1,
      attributes: {
        push_way: isPriced ? t('带价PUSH') : t('0元PUSH'),
        pay_way: isPriced ? t('支付宝收款') : t('余额收款'),
      },
    });
  }

  /**
   * Shows why the server refused the push: no domain was pushed. The user can remove the refused domains from the form
   * and then send the rest.
   */
  private async showRefusal(answer: Awaited<ReturnType<typeof pushDomains>>): Promise<void> {
    const { data: refused } = answer;
    if (refused.length === 0 || this.closeSignal.aborted) return showAlert(answerText(answer));
    if (!(await this.whileOpen(showConfirm)(<Refused of={refused} />, { ok: t('确定移除') }))) return;
    const keys = new Set(refused.map(({ ym }) => toCompareKey(ym)));
    const { all } = this.domains;
    const left = all.filter((line) => !keys.has(toCompareKey(line)));
    if (left.length === all.length) return;
    this.domains.text = left.join('\n');
    toast(t('已成功移除无法PUSH的域名，请继续操作'));
  }
}

const Refused = ({ of: domains }: { readonly of: readonly ServerAnswer[] }) => (
  <Column gap={8}>
    <Pair name={<Text bold>{t('域名')}</Text>} why={<Text bold>{t('失败原因')}</Text>} />
    {domains.map(({ ym, msg }, at) => (
      <Pair
        key={at}
        name={<DomainName name={ym} size={14} />}
        why={<Text tone="error-text">{tServer(msg)}</Text>}
      />
    ))}
  </Column>
);

const Pair = ({ name, why }: { readonly name: ComponentChildren; readonly why: ComponentChildren }) => (
  <Row gap={12} align="start">
    <Column grow>{name}</Column>
    <Column grow>{why}</Column>
  </Row>
);

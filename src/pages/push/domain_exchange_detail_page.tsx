/*
 * Shows one domain exchange and lets the user answer or cancel it. The logic loads the exchange by
 * the id in the page's argument, and `fang` and `zt` then decide whether it is the user's turn,
 * which fields appear and which answer code is sent. `submit` checks the form and asks for
 * confirmation before it calls `send`, while `cancel` only asks for confirmation. `send` also
 * passes on a reload step that publishes two topics and refreshes the exchange, so that the page
 * follows the new state.
 */
import {
  answerExchange,
  type ExchangeDetail,
  exchangeNumber,
  getExchangeDetail,
  sideText,
} from '#/api/push/exchange';
import { t, tServer } from '#/base/i18n';
import { amountText } from '#/base/money';
import { exchangesChanged, myDomainsChanged } from '#/base/topics';
import { webLink } from '#/base/web_links';
import { page, PageLogic } from '#/navigation';
import { action, DomainLines, Resource, Validator } from '#/state';
import {
  Amount,
  Button,
  Card,
  Column,
  Consent,
  ConsentCheckbox,
  DomainLinesInput,
  escapeHtml,
  FormRow,
  inTone,
  Link,
  Page,
  ResourceView,
  Row,
  SafeHtml,
  sendAndReload,
  showAlert,
  showConfirm,
  toast,
} from '#/ui';
import { DomainsCollapse } from '#/views/domains_collapse';

/**
 * Any other value of `fang` is treated as the receiver by the code below, also when `submit` picks
 * the answer code.
 */
const isStarter = ({ fang }: ExchangeDetail): boolean => fang === '发起方';
/**
 * The state `zt` in which each side has to act. First the receiver (接收方) offers domains. Then the account that started
 * the exchange (发起方) confirms.
 */
const TURNS: Readonly<Record<string, number>> = { 接收方: 0, 发起方: 1 };
/**
 * For a `fang` without an entry in `TURNS` the lookup gives undefined, which equals no number, so
 * it is not the user's turn. Example: the receiver gets true at `zt` 0 and false at `zt` 1,
 * because then the starter has to confirm.
 */
const isMyTurn = ({ fang, zt }: ExchangeDetail): boolean => zt === TURNS[fang];

/** Whether one side also pays money to the other. */
const paysOther = ({ qianfs }: ExchangeDetail): boolean => qianfs === 1 || qianfs === 2;

export class DomainExchangeDetailLogic extends PageLogic<string> {
  /**
   * `this.args` is the id of the exchange. The value is missing until the first load has
   * succeeded, so code outside `ResourceView` has to check for it.
   */
  readonly exchange = new Resource({
    load: (options) => getExchangeDetail.with(options)(this.args),
  });
  /** The domains that the receiver offers in return. */
  readonly domains = new DomainLines({ clearOn: 'nothing', max: 300, duplicates: 'all' });
  readonly consent = new Consent(
    () => [{ text: t('《域名交换规则》'), url: webLink('domainExchangeRuleLink') }],
    () => t('请先阅读并同意《域名交换规则》！'),
  );
  /**
   * Only the receiver has to enter domains here, so for the starter the rule gives false, which
   * means no error. The `!` relies on `submit` returning early while no exchange is loaded.
   */
  readonly rules = new Validator({
    domains: () =>
      !isStarter(this.exchange.value!) && this.domains.validate(undefined, t('请输入您提供的域名！')),
  });

  @action async submit(): Promise<void> {
    const exchange = this.exchange.value;
    if (!exchange) return;
    // The consent is looked at only when the rules report nothing, so the user sees one message at
    // a time.
    const wrong = this.rules.validate() ?? this.consent.missing;
    if (wrong) return toast(wrong);
    // Both values are fixed before the dialog opens, so the question and the request name the same
    // account. Example with `uid` 100 and `puid` 200: the starter sends "1" with 200, the receiver
    // sends "0" with 100.
    const [answer, other] = isStarter(exchange) ? ['1', exchange.puid] : ['0', exchange.uid];
    const question = t('您是否确定与账户ID：{other}进行域名交换并支付相关附加费，一旦交换完成无法反悔？', {
      other,
    });
    if (await this.whileOpen(showConfirm)(question)) await this.send(answer, other);
  }

  /**
   * Skips the rules and the consent, so a side can cancel without entering domains or accepting
   * the terms, even when it is the other side's turn.
   */
  @action async cancel(): Promise<void> {
    if (await this.whileOpen(showConfirm)(t('确定取消交换吗？'))) await this.send('2', this.args);
  }

  /**
   * Sends the user's answer to the exchange. The answer "2" cancels the exchange, and `id` is then the id of the
   * exchange. For all other answers, `id` is the id of the other account.
   */
  private async send(answer: string, id: string): Promise<void> {
    // The exchange list reloads on `exchangesChanged`. The promise of the refresh is returned so
    // that the caller can wait for the new state.
    const reload = () => {
      exchangesChanged.publish();
      myDomainsChanged.publish();
      return this.exchange.refresh();
    };
    await sendAndReload(this.whileOpen(answerExchange)(this.domains.all.join('\n'), answer, id), reload);
  }
}

export default page(DomainExchangeDetailLogic, function DomainExchangeDetailPage({ logic }) {
  // While nothing is loaded, `value` is empty and the bottom bar stays hidden, so nobody can
  // submit before the turn is known.
  const { value } = logic.exchange;
  return (
    <Page
      title={t('交换详情')}
      bottom={
        value &&
        isMyTurn(value) && (
          <Column grow>
            <ConsentCheckbox of={logic.consent} />
            <Button wide onTap={() => logic.submit()}>
              {t('确定')}
            </Button>
          </Column>
        )
      }
    >
      <ResourceView of={logic.exchange}>
        {(exchange) => <Detail logic={logic} exchange={exchange} />}
      </ResourceView>
    </Page>
  );
});

interface DetailProps {
  readonly logic: DomainExchangeDetailLogic;
  readonly exchange: ExchangeDetail;
}

function Detail({ logic, exchange }: DetailProps) {
  const { zt, zt_txt, uid, puid, uymlb, pymlb, fwqian, oksj } = exchange;
  // These are the two states in `TURNS`, in which one side still has to act. The link to cancel is
  // offered only then.
  const isOpen = zt === 0 || zt === 1;
  return (
    <>
      <Card>
        <FormRow label={t('请求对象')}>{tServer(sideText(exchange))}</FormRow>
        <FormRow label={t('请求编号')}>{exchangeNumber(exchange)}</FormRow>
        <FormRow label={t('当前状态')}>
          <Row gap={8}>
            {tServer(zt_txt)}
            {isOpen && <Link onTap={() => logic.cancel()}>{t('取消交换')}</Link>}
          </Row>
        </FormRow>
        <FormRow label={t('发起方ID')}>{uid}</FormRow>
        <FormRow label={t('接收方ID')}>{puid}</FormRow>
        <Payment exchange={exchange} />
        {zt === 1 && isStarter(exchange) && (
          <FormRow label={t('本站收取服务费')}>
            <Row gap={8}>
              <Amount value={fwqian} size={14} />
              <Link onTap={explainFee}>{t('查看计算规则')}</Link>
            </Row>
          </FormRow>
        )}
        {zt === 2 && <FormRow label={t('结束时间')}>{oksj}</FormRow>}
      </Card>
      <DomainsCollapse title={t('发起方提供的域名')} domains={uymlb} />
      <DomainsCollapse title={t('接收方提供的域名')} domains={pymlb} />
      {isMyTurn(exchange) && !isStarter(exchange) && (
        <DomainLinesInput
          of={logic.domains}
          placeholder={t('请输入接收方提供的域名，每行一个')}
          lines={8}
          error={logic.rules.error('domains')}
        />
      )}
    </>
  );
}

/** The money that one side pays to the other in addition to the domains. */
function Payment({ exchange }: { readonly exchange: ExchangeDetail }) {
  const { qian, qianfs } = exchange;
  // Has to come before the sides are chosen: after it, `qianfs` can only be 1 or 2, so "not 1"
  // below means 2.
  if (!paysOther(exchange)) return null;
  const sides = [t('发起方'), t('接收方')];
  // With `qianfs` 1 the starter pays the receiver, with 2 it is the other way round. Example:
  // `qianfs` 2 and `qian` 50 reads as the receiver paying 50 to the starter.
  const [payer, paid] = qianfs === 1 ? sides : sides.toReversed();
  // The text is rendered as HTML. The amount comes with the exchange, so it is escaped before
  // `inTone` wraps it, while the names of the sides are fixed texts.
  return (
    <FormRow label={t('本站收取服务费')}>
      <SafeHtml
        text={t('{payer}需要支付{qian}元给{paid}', {
          payer: inTone('link', payer!),
          qian: inTone('error', escapeHtml(amountText(qian))),
          paid: inTone('error', paid!),
        })}
      />
    </FormRow>
  );
}

/**
 * Only explains the rule, as the amount on the page is `fwqian` from the server. By this text, 3
 * and 4 domains cost 7 * 5 = 35, one domain on each side costs the minimum of 10, and 25 domains
 * in total cost 100 instead of 125.
 */
const explainFee = () =>
  showAlert(
    t(
      '关于服务费计算规则, 服务费=双方域名总数量*5, 服务费最低10元,最高100元, 服务费由发起方独自承担,交换如未成功不收任何费用。',
    ),
  );

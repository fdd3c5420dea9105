/*
 * Lets the user pick which of the passed domains to give back, after a server check of each one.
 * Opening the page starts the checks, and the cards read state, result and fee from the one
 * `Checks` object that the logic owns. No domain is returned here: submitting confirms the total,
 * waits for `requireUnprotected` and then hands the names to the result page, which sends the
 * requests when it opens.
 */
import { checkReturnable, returnNewDomain } from '#/api/registration';
import { renewalPrice } from '#/api/renewal';
import type { ServerAnswer } from '#/api/replies';
import { t, tServer } from '#/base/i18n';
import { amountText } from '#/base/money';
import { webLink } from '#/base/web_links';
import { openWebPage, page, PageLogic } from '#/navigation';
import { requireUnprotected } from '#/services/require_unprotected';
import { action, type CheckedLine, Checks, isPending } from '#/state';
import {
  Amount,
  Column,
  confirmChecked,
  EmptyState,
  inTone,
  Link,
  List,
  ListHeader,
  Page,
  RecordCard,
  Row,
  SafeHtml,
  showConfirm,
  showTips,
  Spinner,
  Text,
  type Tone,
  UnconfirmedNote,
  useCompact,
} from '#/ui';
import { imgNoData } from '#/ui/pictures';
import { newDomainDeleteResult } from './routes';

type Check = CheckedLine<ServerAnswer>;

export class NewDomainDeleteLogic extends PageLogic<readonly string[]> {
  /**
   * `returnNewDomain` is only named here, as the call that the checks prepare for. The result page
   * names the same function when it really sends the requests, so the two must stay in step.
   */
  readonly checks = new Checks<ServerAnswer>({
    idempotentCall: returnNewDomain,
    lines: this.args,
    check: (domain, options) => checkReturnable.with(options)(domain),
    fee: renewalPrice,
    needsFee: true,
    page: this,
  });

  override onOpen(): Promise<void> {
    return this.checks.start();
  }

  /**
   * The question speaks of deleting, but a yes only drops the line from `checks`. The domain
   * itself isn't returned.
   */
  @action async remove(check: Check): Promise<void> {
    if (await this.whileOpen(showConfirm)(t('您确定要删除吗？'))) this.checks.remove(check);
  }

  @action async submit(selected: readonly Check[]): Promise<void> {
    // The total is put into words before the dialog opens, so the question shows the sum at the
    // time of the tap.
    const total = inTone('error', amountText(this.checks.total) + t('元'));
    const question = t('您确定要删除这些域名吗？费用总计：') + total;
    if (!(await this.whileOpen(confirmChecked)(this.checks, question))) return;
    // If this rejects, the lines below don't run and the user keeps the list.
    await requireUnprotected(this);
    // The result page takes plain names, so each selected line is reduced to its `item`. Replacing
    // this page keeps the user from going back to lines that have already been submitted.
    this.replace(
      newDomainDeleteResult,
      selected.map(({ item }) => item),
    );
  }
}

/** Checks which new domains can be returned to the registry, and shows the fee for each. */
export default page(NewDomainDeleteLogic, function NewDomainDeletePage({ logic }) {
  return (
    <Page title={t('新注期批量删除')} action={{ text: t('提示'), onTap: showRules }}>
      <ListHeader of={logic.checks.list}>{t('操作')}</ListHeader>
      <List
        of={logic.checks.list}
        row={(check) => <CheckCard check={check} logic={logic} />}
        batch={{
          text: t('提交'),
          onTap: (selected) => logic.submit(selected),
          loading: logic.checks.pendingCount > 0,
        }}
        empty={<EmptyState picture={imgNoData} title={t('暂无数据')} text={t('请返回上级页面重新添加')} />}
      />
    </Page>
  );
});

interface CheckCardProps {
  readonly check: Check;
  readonly logic: NewDomainDeleteLogic;
}

function CheckCard({ check, logic }: CheckCardProps) {
  const { item, result } = check;
  const runs = isPending(check);
  // A fee is read only for a reply with code 1. For other codes, and before a reply, `fee` is
  // undefined and the card prints "-".
  const fee = result?.code === 1 ? logic.checks.feeOf(check) : undefined;
  const lacksFee = logic.checks.lacksFee(check);
  // The compact layout leaves out the link that removes a line.
  const short = useCompact();
  const [text, tone] = wordsOf(check, lacksFee);
  return (
    <RecordCard
      of={logic.checks.list}
      row={check}
      domain={item}
      state={runs ? <Spinner /> : !short && <Link onTap={() => logic.remove(check)}>{t('移除')}</Link>}
    >
      {/* The row has the same number of lines during and after the check, so that the rows below don't move. */}
      <Column gap={2}>
        <Row gap={8} wrap>
          <SafeHtml text={text} tone={tone} size={12} />
          {!runs && (!result || lacksFee) && (
            <Text size={12}>
              <Link onTap={() => logic.checks.start()}>{t('重新验证')}</Link>
            </Text>
          )}
        </Row>
        <UnconfirmedNote of={logic.checks} check={check} />
        <Text tone="error" size={12}>
          {t('费用：')}
          <Amount value={fee ?? '-'} size={12} unit="元" tone="error" />
        </Text>
      </Column>
    </RecordCard>
  );
}

/**
 * The order of the tests matters. A line without a price has to be caught before `result` is read,
 * because a reply with code 1 would otherwise be worded as a success.
 */
function wordsOf(check: Check, lacksFee: boolean): readonly [text: string, tone: Tone] {
  const { result, failure } = check;
  if (isPending(check)) return [t('验证中'), 'warning-text'];
  if (lacksFee) return [t('暂未获取到价格，请稍后再试！'), 'error-text'];
  if (result) return [tServer(result.msg), result.code === 1 ? 'success' : 'error-text'];
  // `||` replaces an empty message too, which `??` would let through.
  return [tServer(failure?.message ?? '') || t('未知错误'), 'error-text'];
}

/**
 * The rules form one HTML text. The link in the fifth rule is therefore an anchor inside that
 * text, and a tap on it reaches `openWebPage` through `onLink`.
 */
const showRules = () =>
  showTips(
    [
      t(
        '1、新注期域名是指部分后缀域名，根据对应注册局规定，在限定时间内有一定数量比例，支持注册后进行删除；',
      ),
      t('2、删除域名需支付手续费，具体费用以系统提示为准。'),
      t('3、使用优惠券注册的域名，如果在删除域名时优惠券即将到期（到期时间不足2天），默认不支持删除。'),
      t(
        '4、因注册局有数量限制，是否支持删除请以系统结果为准，如遇到提示已超过注册局限额，则表示当时超过数量限制无法删除。',
      ),
      inTone('error', t('5、域名删除后，将从您的域名列表下移除，一旦删除无法撤销，请您谨慎操作。')) +
        `<a href="${webLink('newRegRule')}">${t('查看详细规则')}</a>`,
      inTone('error', t('6、验证通过后，将展示具体的退还款项信息，请仔细确认，如退还的注册券过期时间等。')),
    ].join('<br>'),
    { onLink: (address) => openWebPage(address), closesOnLink: true },
  );

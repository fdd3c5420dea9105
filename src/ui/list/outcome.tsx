import type { ComponentChildren } from 'preact';
import {
  asksToConfirm,
  canBuyAtOnce,
  displayDomain,
  namesPrice,
  needsRecharge,
  type ServerAnswer,
} from '#/api/replies';
import { t } from '#/base/i18n';
import { amountText } from '#/base/money';
import { recharge } from '#/pages/funds/routes';
import { isPending, type Outcome } from '#/state/outcomes';
import { Icon } from '../basic/icon';
import { Spinner } from '../basic/spinner';
import { AmountInput } from '../form/amount_input';
import { iconCaution, ykjIconError, ykjIconSuccess } from '../pictures';
import { followLink } from '../text/links';
import { DomainName, Tag } from '../text/names';
import { escapeHtml, hasTags, htmlToText, SafeHtml } from '../text/safe_html';
import { Text } from '../text/text';
import css from './outcome.module.css';
import { outcomeText } from './outcome_text';
import { RecordActions } from './record';

interface OutcomeCardProps {
  readonly of: Pick<Outcome<unknown, ServerAnswer>, 'state' | 'result' | 'failure' | 'ambiguous'>;
  /** The domain as the server writes it. By default it is the domain in the reply. */
  readonly domain?: string;
  /**
   * Whether "l" is shown as "L", which looks less like "1". Use the same value as in the form in which the user entered
   * the domain.
   */
  readonly capitalL?: boolean;
  /**
   * A text about the request, such as its DNS record, or the price that a tap on "确认购买" pays. It tells apart several
   * requests for the same domain.
   */
  readonly about?: ComponentChildren;
  /** Whether the result is shown as a tag instead of an icon, without buttons below. */
  readonly compact?: boolean;
  /** The text while the item waits for its reply. By default "正在处理中". */
  readonly waiting?: string;
  /** Whether the card shows the amount that was charged. By default, all cards except `compact` ones show it. */
  readonly charge?: boolean;
  /** The field for the bid. Hidden once the server has accepted the bid. */
  readonly amount?: Parameters<typeof AmountInput>[0];
  readonly onDelete?: () => unknown;
  /**
   * Sends the item again. If the last reply asked the user to confirm something, such as a higher price, the new
   * request confirms it.
   */
  readonly onRetry?: () => unknown;
  readonly onDirectBuy?: () => unknown;
  /** Links after the message of the reply. They can open a page where the user can remove the reason for a refusal. */
  readonly links?: readonly ({ readonly text: string; readonly onTap: () => unknown } | false | undefined)[];
}

/** Shows the result of one item of a batch, and what the user can do next. */
export function OutcomeCard(props: OutcomeCardProps) {
  const { of: outcome, domain, capitalL, about, compact, waiting = t('正在处理中'), amount } = props;
  const { state, result } = outcome;
  const name = domain ?? (result ? displayDomain(result) : '');
  const under = isPending(outcome);
  const done = state === 'answered' && result!.code >= 1;
  return (
    <article class={css.outcome}>
      <header class={css.head}>
        {!compact && <span class={css.mark}>{!under && <Mark {...outcome} />}</span>}
        <DomainName name={name} capitalL={capitalL} selectable />
        {amount && !done && <AmountInput {...amount} />}
      </header>
      {about && (
        <div class={compact ? css.message : `${css.message} ${css.indented}`}>
          <Text size={13} tone="subtitle" font="names">
            {about}
          </Text>
        </div>
      )}
      <div class={compact ? css.message : `${css.message} ${css.indented}`}>
        {under ? (
          <>
            <Text size={13} tone="warning">
              {waiting}
            </Text>
            <Spinner />
          </>
        ) : (
          <Message {...props} />
        )}
      </div>
      {!compact && !under && !done && <RecordActions of={actions(props)} />}
    </article>
  );
}

function Mark({ state, result }: OutcomeCardProps['of']) {
  // The icon is a warning and not an error, because the server may have executed the request.
  if (state === 'unknown') return <Icon of={iconCaution} size={18} color="var(--warning)" />;
  return <Icon of={state === 'answered' && result!.code >= 1 ? ykjIconSuccess : ykjIconError} size={18} />;
}

const RECHARGE = recharge.path;

function Message({ of: outcome, compact, charge = !compact, links = [] }: OutcomeCardProps) {
  const msg = outcomeText(outcome);
  const isUnknown = outcome.state === 'unknown';
  const answer = outcome.result;
  if (!answer) return <SafeHtml text={msg} size={13} tone={isUnknown ? 'warning-text' : 'error-text'} />;
  const good = answer.code >= 1;
  const ownLinks = links.filter((link) => !!link);
  const onLink = (address: string) => {
    const link = ownLinks.find(({ text }) => text === address);
    return link ? link.onTap() : followLink(address);
  };
  const parts = [
    hasTags(msg) ? msg : escapeHtml(htmlToText(msg)),
    ...ownLinks.map(({ text }) => `<a href="${text}">[${text}]</a>`),
    charge && namesPrice(answer) && `${t('已扣费')}${escapeHtml(amountText(answer.qian))}${t('元')}`,
    (compact || isUnknown) && needsRecharge(answer) && `<a href="${RECHARGE}">${t('立即充值')}</a>`,
  ];
  return (
    <>
      {compact && !isUnknown && (
        <Tag tone={good ? 'success' : 'error'}>{good ? t('操作成功') : t('操作失败')}</Tag>
      )}
      <SafeHtml
        text={`<span>${parts.filter(Boolean).join(' ')}</span>`}
        size={13}
        lineHeight={18}
        tone={isUnknown ? 'warning-text' : good ? 'success' : compact ? 'error' : 'error-text'}
        domains={answer.ym}
        onLink={onLink}
      />
    </>
  );
}

function actions({ of: { state, result }, onDelete, onRetry, onDirectBuy }: OutcomeCardProps) {
  const next = () => {
    // An item with an unknown result keeps the button "重试", because "批量重试" can skip such an item. The message of the
    // item contains a link to the recharge page anyway.
    if (result && needsRecharge(result) && state !== 'unknown')
      return { text: t('充值'), onTap: () => followLink(RECHARGE) };
    if (result && asksToConfirm(result)) return { text: t('确认购买'), onTap: onRetry };
    if (result && onDirectBuy && canBuyAtOnce(result)) return { text: t('立即购买'), onTap: onDirectBuy };
    return { text: t('重试'), onTap: onRetry };
  };
  return [
    { text: t('删除'), onTap: onDelete, inTurn: true },
    { ...next(), primary: true },
  ].filter((action) => action.onTap);
}

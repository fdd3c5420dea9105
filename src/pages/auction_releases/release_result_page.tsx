/*
 * Runs the submitted releases and lets the user pay an outstanding auction fee from the results.
 * The inherited logic sends the batch on opening. If an answer has the code `OWES_FEE`, its card
 * offers a link to the payment dialog. After consent, the fee is written into the row and that row
 * is sent again, this time as a payment.
 */
import type { ServerAnswer } from '#/api/replies';
import { t } from '#/base/i18n';
import { amountText, isPriceKnown } from '#/base/money';
import { page } from '#/navigation';
import { action, type Outcome, state } from '#/state';
import {
  Checkbox,
  Column,
  escapeHtml,
  inTone,
  OutcomeCard,
  ResultPage,
  SafeHtml,
  showConfirm,
  toast,
} from '#/ui';
import type { Publication } from './release_drafts_page';
import { OWES_FEE, type Placed, ReleaseRunLogic } from './release_table';

type Sent = Outcome<Placed<Publication>, ServerAnswer>;

export class ReleaseResultLogic extends ReleaseRunLogic<Publication> {
  @state accessor withCoupon = false;

  /** Asks the user to pay the fee of an earlier auction. Without this payment, the domain can't be released. */
  @action async showAuctionFee(outcome: Sent): Promise<void> {
    const { id, item, result } = outcome;
    const lpf = result?.lpf;
    // Without a known amount the user can't agree to a payment, so nothing is sent.
    if (!lpf || !isPriceKnown(lpf)) return toast(t('数据异常，请重试'));
    // The page logic outlives the dialog. Without this reset, the coupon choice made for one
    // domain would still be ticked for the next.
    this.withCoupon = false;
    if (!(await this.whileOpen(showConfirm)(<AuctionFee logic={this} lpf={lpf} />))) return;
    // The `fee` on the row makes the `send` of the drafts page pay instead of publishing normally.
    this.run.edit(outcome, { ...item, fee: { lpf, withCoupon: this.withCoupon } });
    // Looks the outcome up again by `id`, so that the retry takes what the run holds after the
    // edit, not the object captured before it.
    await this.run.retry(...this.run.outcomes.filter((each) => each.id === id));
  }
}

interface AuctionFeeProps {
  readonly logic: ReleaseResultLogic;
  readonly lpf: string;
}

function AuctionFee({ logic, lpf }: AuctionFeeProps) {
  // The amount comes from a server answer and is placed in markup, so it is escaped before the
  // tone is added.
  const fee = inTone('error', escapeHtml(amountText(lpf)));
  const question = t('共需释放{fee}元流拍费，解除限制立即发布释放，确认支付？', { fee });
  const coupons = `<font color="#ff7cda">${t('流拍券抵扣更划算！')}</font>`;
  return (
    <Column gap={12}>
      <SafeHtml
        text={`${question}<br>${coupons}<a href="yhq?lx=7">${t('立即购买')}</a>`}
        tone="title"
        lineHeight={22}
      />
      <Checkbox checked={logic.withCoupon} onTap={() => (logic.withCoupon = !logic.withCoupon)}>
        {t('流拍券抵扣')}
      </Checkbox>
    </Column>
  );
}

/**
 * Sends the releases and shows the results. Rejected rows have no retry button here: they stay in the table of the
 * previous page.
 */
export default page(ReleaseResultLogic, function ReleaseResultPage({ logic }) {
  return (
    <ResultPage
      title={t('发布释放拍卖结果')}
      of={logic.run}
      totals="words"
      row={(outcome) => (
        <OutcomeCard
          of={outcome}
          domain={outcome.item.ym}
          compact
          links={[
            outcome.result?.code === OWES_FEE && {
              text: t('流拍费释放'),
              onTap: () => logic.showAuctionFee(outcome),
            },
          ]}
        />
      )}
      bottom={false}
    />
  );
});

import {
  endingTimeText,
  getFormerCosts,
  getFormerPrices,
  payFeeAndPublish,
  publishReleases,
  type ReleaseDraft,
  updateReleases,
} from '#/api/auction_releases/releases';
import { type BatchAnswer, parseBatchAnswer, type ServerAnswer } from '#/api/replies';
import { toDisplayDomain } from '#/base/domain_names';
import { t, tServer } from '#/base/i18n';
import { changedPrice, type ListingPriceKind } from '#/base/listing_price';
import { isPriceKnown, parseAmount } from '#/base/money';
import { waitingReleasesChanged } from '#/base/topics';
import { webLink } from '#/base/web_links';
import { page, PageLogic } from '#/navigation';
import { action, type BatchOptions, RowValidator } from '#/state';
import { Amount, askConsent, Consent, Page, requireSelection, showActionSheet, Text, toast } from '#/ui';
import { askNewPrices } from '#/views/ask_new_prices';
import { importPrices } from '#/views/import_prices';
import { SkippedDomainsNotice } from '#/views/skipped_domains_notice';
import type { ReleaseDraftsParams } from './params';
import { askReleaseEdit } from './release_edit';
import { orAsBefore, OWES_FEE, type Placed, ReleaseTable, ReleaseTableView } from './release_table';
import { releaseResult } from './routes';

/**
 * A release to send. Some domains can only be released after the fee `lpf` of an earlier auction is paid. `fee` is set
 * if the user has agreed to pay it. This payment also publishes the release.
 */
export interface Publication extends ReleaseDraft {
  readonly fee?: { readonly lpf: string; readonly withCoupon: boolean };
}
type Row = Placed<Publication>;

const IMPORTS = {
  qian: { what: 'reserve', field: 'qian', find: getFormerPrices },
  cbqian: { what: 'cost', field: 'cbqian', find: getFormerCosts },
} as const;

const CHANGES: readonly ListingPriceKind[] = [
  'samePrice',
  'priceAdd',
  'priceDown',
  'rateAdd',
  'rateDown',
  'sameRate',
];

export class ReleaseDraftsLogic extends PageLogic<ReleaseDraftsParams> {
  readonly table = new ReleaseTable<Publication>(this, this.args.list);
  readonly rules = new RowValidator(this.table.list, {
    qian: ({ ym, qian }) => !isPriceKnown(qian) && missingText(ym, t('请输入保留价')),
    scsj: ({ ym, scsj }) => !scsj && missingText(ym, t('请选择释放日期')),
  });
  private readonly consent = new Consent(() => [
    { text: t('《域名释放拍卖协议》'), url: webLink('ymsfpmxy') },
  ]);

  @action async edit(row: Row): Promise<void> {
    const edit = await this.whileOpen(askReleaseEdit)({ row, times: this.args.sfsjd });
    if (edit) this.table.list.patch(row.place, edit);
  }

  @action async changeMany(): Promise<void> {
    requireSelection(this.table.list);
    const change = await this.whileOpen(showActionSheet)({
      仅批量修改价格: () => this.changePrices(),
      批量修改全部内容: () => this.editMany(),
    });
    await change?.();
  }

  private async changePrices(): Promise<void> {
    const asked = await this.whileOpen(askNewPrices)({ types: CHANGES, none: t('请输入保留价') });
    if (asked) this.applyBatchPriceChange(asked.type, asked.value);
  }

  applyBatchPriceChange(type: ListingPriceKind, value: number): void {
    this.table.list.updateSelected((row) => {
      const price = changedPrice(type, value, { price: parseAmount(row.qian) ?? 0 });
      if (price > 0 || (type === 'samePrice' && value === 0)) return { ...row, qian: String(price) };
      // With a reserve price of 0, the domain is sold for any bid. So only the user may enter 0. If lowering or
      // rounding a price results in 0, the field is cleared, and the user has to enter a price.
      return parseAmount(row.qian) === 0 ? row : { ...row, qian: '' };
    });
  }

  private async editMany(): Promise<void> {
    const edit = await this.whileOpen(askReleaseEdit)({
      times: this.args.sfsjd,
      onImport: (field) => this.importPrices(field),
    });
    if (edit) this.table.list.updateSelected((row) => ({ ...row, ...edit }));
  }

  importPrices(field: keyof typeof IMPORTS): Promise<void> {
    return importPrices<'qian' | 'cbqian', Row>(this, this.table.list, IMPORTS[field]);
  }

  @action async submit(selected: readonly Row[]): Promise<void> {
    const wrong = this.rules.validate(selected);
    if (wrong) return toast(wrong);
    const question = <Text align="center">{t('确定要发布释放拍卖吗？')}</Text>;
    if (!(await this.whileOpen(askConsent)(question, { title: t('提示'), of: this.consent }))) return;
    await this.table.send(selected, {
      send: (rows, options) => this.send(rows, options),
      idempotentCall: this.args.czfs === '2' ? undefined : publishReleases,
      show: (makeRun) => this.open(releaseResult, makeRun),
      news: waitingReleasesChanged,
    });
    if (this.table.list.rows.length === 0) this.close();
  }

  private async send(rows: readonly Row[], options: BatchOptions): Promise<BatchAnswer> {
    const [{ ym, fee } = rows[0]!] = rows;
    if (fee) return orAsBefore(payAuctionFee(ym, fee, options));
    const publish = this.args.czfs === '2' ? updateReleases : publishReleases;
    return publish.with({ ...options, quiet: true })(rows);
  }
}

/**
 * Pays the fee of an earlier auction, which also publishes the release. If the server refuses, the result has the code
 * `OWES_FEE`, so that the user can try to pay again.
 */
async function payAuctionFee(
  ym: string,
  { lpf, withCoupon }: NonNullable<Publication['fee']>,
  options: BatchOptions,
) {
  // This payment isn't a part of the batch: the user has tapped its own button.
  const tap = options.tap.withoutConsents();
  const { code, msg } = await payFeeAndPublish.with({ ...options, tap })(ym, { withCoupon });
  const answer: Partial<ServerAnswer> = code >= 1 ? { code: 1, msg } : { code: OWES_FEE, msg, lpf };
  return parseBatchAnswer({ code: 1, ok: [answer] });
}

const missingText = (domain: string, text: string): string =>
  `${t('域名')}:${toDisplayDomain(domain)} ${text}`;

/** Sets up new releases, or changes existing ones, before they are sent. */
export default page(ReleaseDraftsLogic, function ReleaseDraftsPage({ logic }) {
  return (
    <Page title={t('发布释放拍卖')} action={{ text: t('批量修改'), onTap: () => logic.changeMany() }}>
      <SkippedDomainsNotice of={logic.args.leftOut} />
      <ReleaseTableView
        of={logic.table}
        facts={(row) => factsOf(row, logic)}
        onEdit={(row) => logic.edit(row)}
        onSubmit={(selected) => logic.submit(selected)}
      />
    </Page>
  );
});

function factsOf(row: Row, { args, rules }: ReleaseDraftsLogic) {
  const { qian, lpf, scsj, bl, cbqian } = row;
  const open = t('未设置');
  const yuan = (value: string) => (value ? <Amount value={value} unit="元" size={13} tone="title" /> : open);
  return [
    {
      name: t('保留价'),
      value: qian ? <Amount value={qian} unit="元" tone="error" /> : open,
      error: rules.isWrong('qian', row),
    },
    { name: t('流拍费'), value: yuan(lpf) },
    { name: t('释放日期'), value: scsj || open, error: rules.isWrong('scsj', row) },
    { name: t('结拍时间'), value: tServer(endingTimeText(row, args.sfsjd)) || open },
    { name: t('手续费比例'), value: bl ? `${bl}%` : open },
    { name: t('成本价格'), value: yuan(cbqian) },
  ];
}

import { type Release, remainingTime, setReservePrices } from '#/api/auction_releases/releases';
import { t, tLines } from '#/base/i18n';
import { runningReleasesChanged } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { action } from '#/state';
import { Amount, Button, Icon, Page, requirePrice, requireSelection, Row as Line } from '#/ui';
import { iconEdit } from '#/ui/pictures';
import { showNotes } from '#/views/notes';
import { askReservePrice } from './release_edit';
import { amountIfKnown } from './release_list';
import { type Placed, ReleaseTable, ReleaseTableView } from './release_table';
import { lowerReservePriceResult } from './routes';

type Row = Placed<Release>;

export class LowerReservePriceLogic extends PageLogic<readonly Release[]> {
  /** The auctions to change. `blj` is the new reserve price. At first, it is the current reserve price. */
  readonly table = new ReleaseTable(this, this.args);

  @action async changeOne(row: Row): Promise<void> {
    const { list } = this.table;
    const blj = await this.whileOpen(askReservePrice)(row.blj);
    if (blj === undefined) return;
    list.patch(row.place, { blj });
    list.selection.add([row]);
  }

  @action async changeMany(): Promise<void> {
    const { list } = this.table;
    requireSelection(list);
    const blj = await this.whileOpen(askReservePrice)();
    if (blj !== undefined) list.updateSelected((row) => ({ ...row, blj }));
  }

  @action async submit(selected: readonly Row[]): Promise<void> {
    for (const { blj, ym } of selected) requirePrice(blj, ym);
    await this.table.send(selected, {
      send: (rows, options) =>
        setReservePrices.with({ ...options, quiet: true })(
          rows.map(({ id }) => id),
          rows.map(({ blj }) => blj),
        ),
      show: (makeRun) => this.open(lowerReservePriceResult, makeRun),
      news: runningReleasesChanged,
    });
    if (this.table.list.rows.length === 0) this.close();
  }
}

const RULES = [
  '1. 竞价期间，大客户仅有一次降低保留价的特权，请谨慎使用。',
  '2. 保留价只能改低，不能改高，且必须高于当前价格。',
  '3. 域名结拍前3分钟内，不支持降低保留价。',
  '4. 修改保留价后，不能保证域名一定成交。',
];

/** Lowers the reserve prices of running auctions. */
export default page(LowerReservePriceLogic, function LowerReservePricePage({ logic }) {
  const title = t('温馨提示');
  return (
    <Page
      title={t('降低保留价')}
      action={{
        text: title,
        onTap: () => showNotes({ bt: title, sm: tLines(RULES) }),
      }}
    >
      <ReleaseTableView
        of={logic.table}
        facts={(row) => [
          { name: t('当前价格'), value: amountIfKnown(row.qian) },
          { name: t('保留价'), value: <Amount value={row.blj} unit="元" tone="error" /> },
          { name: t('手续费'), value: `${row.bl}%` },
          { name: t('剩余时间'), value: remainingTime(row), wide: true },
        ]}
        onEdit={(row) => logic.changeOne(row)}
        onSubmit={(selected) => logic.submit(selected)}
        middle={
          <Line justify="end" grow>
            <Button variant="bare" onTap={() => logic.changeMany()}>
              <Line gap={4}>
                <Icon of={iconEdit} size={18} />
                {t('批量修改')}
              </Line>
            </Button>
          </Line>
        }
      />
    </Page>
  );
});

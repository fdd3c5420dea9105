import { isPriceGuaranteed } from '#/api/market/guarantee';
import { feeText, type ListingDraft } from '#/api/selling/publish';
import { daysUntil } from '#/base/dates';
import { decimalOf, showAmount } from '#/base/money';
import { digits } from '#/base/record';
import { t } from '#/base/texts';
import { page } from '#/navigation';
import {
  AmountInput,
  Button,
  Link,
  List,
  ListHead,
  Page,
  Picture,
  RecordCard,
  Row,
  Text,
  useLoading,
  useShort,
} from '#/ui';
import { iconDelete, iconDing, iconImport } from '#/ui/pictures';
import { LeftOut } from '#/views/left_out';
import { FeeNotes } from './fee_notes';
import { groupIdsOf, showGroups } from './groups';
import { ListingDraftsLogic } from './listing_drafts_logic';
import { buyerPrice } from './listing_edit';

/** New listings, or changes of old ones, as a table of prices. */
export default page(ListingDraftsLogic, function ListingDraftsPage({ logic }) {
  const { rows, isPublish } = logic;
  useLoading(logic.fee);
  useLoading(logic.groups);
  return (
    <Page
      title={isPublish ? t('发布一口价') : t('修改一口价')}
      action={{ text: t('批量修改'), onTap: () => logic.changeMany() }}
    >
      <LeftOut count={logic.args.leftOut} />
      <ListHead of={rows}>{t('操作')}</ListHead>
      <List
        cards
        of={rows}
        row={(row) => <ListingDraftCard row={row} logic={logic} />}
        batch={{
          text: t('提交'),
          onTap: () => logic.submit(),
          middle: (
            <Row at="end" grow>
              <Button look="bare" onTap={() => logic.import()}>
                <Row gap={4}>
                  <Picture of={iconImport} size={18} />
                  {t('一键导入')}
                </Row>
              </Button>
            </Row>
          ),
        }}
      />
    </Page>
  );
});

interface RowProps {
  readonly row: ListingDraft;
  readonly logic: ListingDraftsLogic;
}

function ListingDraftCard({ row, logic }: RowProps) {
  const { ym, jj, dx_uid, period, zu, zuid, qian } = row;
  const short = useShort();
  const pays = buyerPrice(row, logic.fee.value);
  return (
    <RecordCard
      of={logic.rows}
      row={row}
      domain={ym}
      note={jj.trim()}
      state={
        <Row gap={8}>
          {digits(dx_uid) > 0 && (
            <Button look="bare" label={t('定向一口价')} onTap={() => logic.openToAll(row)}>
              <Picture of={iconDing} size={16} />
            </Button>
          )}
          {!short && <Link onTap={() => logic.edit(row)}>{t('编辑')}</Link>}
        </Row>
      }
      facts={[
        {
          name: t('手续费'),
          value: (
            <>
              {t(feeText(row))} <FeeNotes />
            </>
          ),
        },
        {
          name: t('买家购买价格'),
          value: (
            <Text size={13} short>
              <Link underlined onTap={() => logic.setBuyerPrice(row)}>
                {pays ? showAmount(pays) + t('元') : '--'}
              </Link>
            </Text>
          ),
          wide: !!pays && pays >= 1_000_000,
        },
        { name: t('出售周期'), value: t(period?.text.trim() || '--') },
        { name: t('是否保价'), value: guaranteeText(row) },
        { name: t('成本价格[选填]'), value: costText(zu), wide: !!zuid },
        { name: t('出售分组[选填]'), value: showGroups(groupIdsOf(zuid), logic.groups.value), wide: !!zuid },
      ]}
    >
      <Row at="both ends">
        <Button look="bare" onTap={() => logic.remove(row)}>
          <Row gap={4}>
            <Picture of={iconDelete} size={18} color="var(--link)" />
            <Text size={13} tone="subtitle">
              {t('删除')}
            </Text>
          </Row>
        </Button>
        <AmountInput
          value={qian}
          onInput={(text) => logic.setPrice(row, text)}
          onStep={(more) => logic.step(row, more)}
          wrong={logic.isWarned(row)}
        />
      </Row>
    </RecordCard>
  );
}

/** For how long the price is guaranteed yet, and whether that renews itself. */
function guaranteeText(row: ListingDraft): string {
  if (!isPriceGuaranteed(row)) return t('不开启');
  const days = daysUntil(row.bjsj);
  const left = days === undefined ? t('已保价') : t('剩余{days}天', { days: Math.max(0, days) });
  return row.dx_fs === '3' ? `${left}|${t('续')}` : left;
}

/** "0" stands for a cost that nobody knows. */
const costText = (zu: string): string => (decimalOf(zu) > 0 ? showAmount(decimalOf(zu)) + t('元') : '--');

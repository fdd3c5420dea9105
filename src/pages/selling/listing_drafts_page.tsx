import { isPriceGuaranteed } from '#/api/market/guarantee';
import { feeText, type ListingDraft } from '#/api/selling/publish';
import { daysUntil } from '#/base/dates';
import { t } from '#/base/i18n';
import { amountText } from '#/base/money';
import { digits } from '#/base/record';
import { page } from '#/navigation';
import {
  AmountInput,
  Button,
  Icon,
  Link,
  List,
  ListHeader,
  Page,
  RecordCard,
  Row,
  Text,
  useAutoLoad,
  useCompact,
} from '#/ui';
import { iconDelete, iconDing, iconImport } from '#/ui/pictures';
import { SkippedDomainsNotice } from '#/views/skipped_domains_notice';
import { FeeNotes } from './fee_notes';
import { groupIdsOf, showGroups } from './groups';
import { ListingDraftsLogic } from './listing_drafts_logic';
import { buyerPrice, numberIn } from './listing_edit';

/** Lets the seller set the prices of several listings, either new or existing ones. */
export default page(ListingDraftsLogic, function ListingDraftsPage({ logic }) {
  const { rows, isPublish } = logic;
  useAutoLoad(logic.fee);
  useAutoLoad(logic.groups);
  return (
    <Page
      title={isPublish ? t('发布一口价') : t('修改一口价')}
      action={{ text: t('批量修改'), onTap: () => logic.changeMany() }}
    >
      <SkippedDomainsNotice of={logic.args.leftOut} />
      <ListHeader of={rows}>{t('操作')}</ListHeader>
      <List
        of={rows}
        row={(row) => <ListingDraftCard row={row} logic={logic} />}
        batch={{
          text: t('提交'),
          onTap: () => logic.submit(),
          middle: (
            <Row justify="end" grow>
              <Button variant="bare" onTap={() => logic.import()}>
                <Row gap={4}>
                  <Icon of={iconImport} size={18} />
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
  const { rules } = logic;
  const short = useCompact();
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
            <Button variant="bare" label={t('定向一口价')} onTap={() => logic.openToAll(row)}>
              <Icon of={iconDing} size={16} />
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
          error: rules.isWrong('fee', row),
        },
        {
          name: t('买家购买价格'),
          value: (
            <Text size={13} ellipsis>
              <Link underlined onTap={() => logic.setBuyerPrice(row)}>
                {pays ? amountText(pays) + t('元') : '--'}
              </Link>
            </Text>
          ),
          wide: !!pays && pays >= 1_000_000,
        },
        {
          name: t('出售周期'),
          value: t(period?.text.trim() || '--'),
          error: rules.isWrong('period', row),
        },
        { name: t('是否保价'), value: guaranteeText(row) },
        { name: t('成本价格[选填]'), value: costText(zu), wide: !!zuid },
        { name: t('出售分组[选填]'), value: showGroups(groupIdsOf(zuid), logic.groups.value), wide: !!zuid },
      ]}
    >
      <Row justify="space-between">
        <Button variant="bare" onTap={() => logic.remove(row)}>
          <Row gap={4}>
            <Icon of={iconDelete} size={18} color="var(--link)" />
            <Text size={13} tone="subtitle">
              {t('删除')}
            </Text>
          </Row>
        </Button>
        <AmountInput
          value={qian}
          onInput={(text) => logic.setPrice(row, text)}
          onStep={(more) => logic.step(row, more)}
          error={rules.isWrong('price', row) || logic.isWarned(row)}
          maxLength={8}
          placeholder={t('出售价格')}
        />
      </Row>
    </RecordCard>
  );
}

/** Returns for how many days the price is still guaranteed, and whether the guarantee is renewed automatically. */
function guaranteeText(row: ListingDraft): string {
  if (!isPriceGuaranteed(row)) return t('不开启');
  const days = daysUntil(row.bjsj);
  const left = days === undefined ? t('已保价') : t('剩余{days}天', { days: Math.max(0, days) });
  return row.dx_fs === '3' ? `${left}|${t('续')}` : left;
}

/** "0" means that the cost is unknown. */
const costText = (zu: string): string => (numberIn(zu) > 0 ? amountText(numberIn(zu)) + t('元') : '--');

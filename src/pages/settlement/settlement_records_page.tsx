/*
 * Lists the user's payouts with their state and offers the actions that each record allows. One
 * logic serves two brands: the brand decides the header, the filters, the facts on a card and
 * whether the summary is loaded. Cards call back into the logic, which opens a dialog or sheet,
 * sends the request and then reloads the list or patches a single row. Cancelling also publishes
 * `settlementCancelled`, which makes the list of settlement orders reload.
 */
import {
  canCancel,
  cancelSettlement,
  canSupplement,
  getSettledOrders,
  getSettlements,
  getSettlementsSummary,
  setSettlementRemark,
  type SettledOrder,
  type Settlement,
  settlementState,
} from '#/api/settlement/settlement';
import { t, tLines, tServer } from '#/base/i18n';
import { amountText } from '#/base/money';
import { currentBrand } from '#/base/settings';
import { settlementCancelled } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { action, PagedList, reloadIfUnknown, Resource } from '#/state';
import {
  Amount,
  askText,
  Column,
  confirmAndSend,
  List,
  ListDateRange,
  ListFilter,
  ListHeader,
  ListSearch,
  MoneyBackground,
  MoneyCard,
  Page,
  RecordCard,
  Row,
  showAnswer,
  showSheet,
  type TagTone,
  Text,
  toast,
  Totals,
  useAutoLoad,
} from '#/ui';
import { iconEdit } from '#/ui/pictures';
import { showNotes } from '#/views/notes';
import { TICKETS } from '../help/params';
import { ticketAdd } from '../help/routes';

/** The text and the colour of a settlement's state `zt`. */
const STATES: Readonly<Record<string, { readonly text: string; readonly tone?: TagTone }>> = {
  0: { text: '待结算', tone: 'warning' },
  1: { text: '结算成功', tone: 'success' },
  2: { text: '结算失败', tone: 'error' },
  3: { text: '处理中' },
  4: { text: '已取消' },
  7: { text: '审核中', tone: 'primary' },
  8: { text: '待补充', tone: 'primary' },
  9: { text: '审核中', tone: 'primary' },
};
/** The states in Korvan's filter. */
const ASKED = ['0', '1', '2', '3', '4', '7'];

/**
 * `records` and `summary` are loaded separately, so the list doesn't wait for the totals.
 */
export class SettlementRecordsLogic extends PageLogic {
  readonly records = new PagedList({
    load: getSettlements,
    key: ({ id }) => id,
    itemName: '结算记录',
    query: { jssou: '', from: '', to: '', jstd: '', zt: '' },
  });
  /** The totals and the filter choices. Only Sorvi shows them. */
  readonly summary = new Resource({
    load: async (options) => {
      // The keys `zt` and `jstd` must keep these names: `SorviFilters` passes the whole resource
      // as the choices for the fields `zt` and `jstd`. `sums` is read by `Summary`.
      const { jszjtj: sums, jszjzt: zt, jsfs_lx: jstd } = await getSettlementsSummary.with(options)();
      return { sums, zt, jstd };
    },
  });

  @action async cancel({ id }: Settlement): Promise<void> {
    // `finally` publishes after a failed request too, because the server may have cancelled the
    // payout although no reply arrived. It passes the reply or the error on unchanged to
    // `confirmAndSend`.
    const cancel = () => this.whileOpen(cancelSettlement)(id).finally(() => settlementCancelled.publish());
    await this.whileOpen(confirmAndSend)(t('是否确定取消？'), cancel, this);
  }
  async refresh(): Promise<void> {
    // For other brands the second entry is `false`, which `Promise.all` accepts as a finished
    // value. Their summary is therefore not requested here, just as `Summary`, which loads it
    // first, isn't rendered for them.
    await Promise.all([this.records.refresh(), currentBrand() === 'sorvi' && this.summary.refresh()]);
  }

  /**
   * Changes one remark without reloading the list, so the user's place in it is kept. The dialog
   * starts with the record's raw `bz2`, not with the dashes that the card shows for an empty
   * remark.
   */
  @action async setRemark({ id, bz2 }: Settlement): Promise<void> {
    const text = await this.whileOpen(askText)({
      kind: 'text',
      title: t('设置备注'),
      placeholder: t('请输入备注（选填）'),
      value: bz2,
      maxLength: 500,
    });
    // Undefined means that the dialog was dismissed. An empty text is different: the remark is
    // optional, so it goes on to the server.
    if (text === undefined) return;
    // The reload is for the case in which it is unknown whether the remark was saved; the row on
    // screen might then be out of date.
    const reply = await reloadIfUnknown(this.whileOpen(setSettlementRemark)(id, text), () =>
      this.records.refresh(),
    );
    showAnswer(reply);
    // The row changes only on code 1. With another code the user sees the answer and the card
    // keeps its old remark.
    if (reply.code === 1) this.records.patch(id, { bz2: text });
  }

  /** Opens a support ticket, with which the user sends the documents that the registrar still needs. */
  supplement({ id }: Settlement): Promise<unknown> {
    // The id goes into the ticket twice: here as readable text and below as the field `jsd`.
    const content = `${t('结算单号')}：${id}`;
    return this.open(ticketAdd, { title: t(TICKETS.settlement), content, jsd: id });
  }

  /**
   * Fetches the orders before opening anything, so a refusal or an empty result gives a message
   * instead of an empty sheet. The sheet's rows use their position as key, which is enough because
   * the fetched array doesn't change while it is displayed.
   */
  @action async showDetails({ id }: Settlement): Promise<void> {
    const answer = await this.whileOpen(getSettledOrders)(id);
    if (answer.code < 1) return showAnswer(answer);
    const { data: orders } = answer;
    if (orders.length === 0) return toast(t('暂无结算明细'));
    await this.whileOpen(showSheet)(
      t('结算明细'),
      () => orders.map((order, at) => <Sale key={at} of={order} />),
      {
        height: '75vh',
        ground: true,
      },
    );
  }
}

/**
 * A function and not a constant, so that `t` runs when the page renders and not when the module is
 * loaded. `as const` keeps the literal type of `kind`.
 */
const question = () => ({
  title: t('可根据编号进行查询'),
  placeholder: t('输入查询编号'),
  kind: 'code' as const,
});

/** All payouts, including those that are not finished. */
export default page(SettlementRecordsLogic, function SettlementRecordsPage({ logic }) {
  const { records } = logic;
  // The brand is read once per rendering, and the parts of the page below follow from it.
  const isSorvi = currentBrand() === 'sorvi';
  return (
    <Page
      title={
        <ListSearch
          of={records}
          field="jssou"
          placeholder={t('输入查询编号')}
          question={question()}
          small={!isSorvi}
        />
      }
      action={
        isSorvi
          ? { text: t('说明'), onTap: () => showNotes({ bt: t('结算记录说明'), sm: tLines(NOTES) }) }
          : undefined
      }
      background={isSorvi && <MoneyBackground />}
      light={isSorvi}
    >
      <List
        of={records}
        header={isSorvi && <Summary logic={logic} />}
        sticky={
          <ListHeader of={records}>
            <Row gap={12}>{isSorvi ? <SorviFilters logic={logic} /> : <KorvanFilters logic={logic} />}</Row>
          </ListHeader>
        }
        row={(record) => <SettlementCard record={record} logic={logic} />}
      />
    </Page>
  );
});

interface LogicProps {
  readonly logic: SettlementRecordsLogic;
}

/**
 * The choices are fixed here, unlike Sorvi's. Each code in `ASKED` needs an entry in `STATES`,
 * because the `!` merely silences the type check and a missing entry would throw while rendering.
 * Codes 8 and 9 can appear on a card but aren't offered.
 */
const KorvanFilters = ({ logic: { records } }: LogicProps) => (
  <>
    <ListDateRange of={records} fields={['from', 'to']} />
    <ListFilter
      of={records}
      field="zt"
      allText={t('状态')}
      choices={ASKED.map((value) => ({ value, text: STATES[value]!.text }))}
    />
  </>
);

const SorviFilters = ({ logic: { records, summary } }: LogicProps) => (
  <>
    <ListFilter of={records} field="zt" allText={t('状态')} choices={summary} />
    <ListFilter of={records} field="jstd" allText={t('收款类型')} choices={summary} />
  </>
);

/**
 * Mounting this header is what first loads the summary, from which `SorviFilters` takes its
 * choices as well.
 */
function Summary({ logic: { summary } }: LogicProps) {
  useAutoLoad(summary);
  const sums = summary.value?.sums;
  // Separates loading from zero: before the reply the value is undefined, and afterwards an empty
  // sum is displayed as 0.
  const sum = (name: string, by: keyof NonNullable<typeof sums>) => ({
    name,
    value: sums && (sums[by] || '0'),
  });
  return (
    <MoneyCard>
      <Totals
        of={[
          sum('结算总金额', 'zqian'),
          sum('余额结算总额', 'yeqian'),
          sum('汉罗结算总额', 'hlqian'),
          sum('数字账户结算总额', 'szjsqian'),
          sum('银行卡结算总额', 'yhjsqian'),
        ]}
      />
    </MoneyCard>
  );
}

interface SettlementCardProps extends LogicProps {
  readonly record: Settlement;
}

function SettlementCard({ record, logic }: SettlementCardProps) {
  const { zt, jsfs_lx: way } = record;
  // A state without an entry gives an undefined `text` and the tone `content`, and the tag falls
  // back to the server's wording. State 3 has a text but no tone, so it gets `content` too. For
  // Sorvi the wording comes from `settlementState` in every case, and this table supplies just the
  // colour.
  const { text, tone = 'content' } = STATES[zt] ?? {};
  const isSorvi = currentBrand() === 'sorvi';
  return (
    <RecordCard
      title={tServer(way)}
      tag={{ text: isSorvi || !text ? tServer(settlementState(record)) : t(text), tone }}
      state={isSorvi && <Money of={record} />}
      facts={isSorvi ? sorviFacts(record) : korvanFacts(record)}
      actions={[
        isSorvi && { text: t('设置备注'), picture: iconEdit, onTap: () => logic.setRemark(record) },
        canCancel(record) && { text: t('取消'), onTap: () => logic.cancel(record) },
        canSupplement(record) && { text: t('补充材料'), onTap: () => logic.supplement(record) },
        { text: t('结算明细'), primary: true, onTap: () => logic.showDetails(record) },
      ]}
    />
  );
}

/** The amount in yuan. If the payout was in US dollars, the amount in US dollars is displayed below. */
const Money = ({ of: { zqian, jzqian } }: { readonly of: Settlement }) => (
  <Column align="end">
    <Amount value={zqian} />
    {jzqian && (
      <Text size={12} tone="amount" font="figures">
        (${amountText(jzqian)})
      </Text>
    )}
  </Column>
);

/**
 * The amount in US dollars follows the yuan amount in parentheses. If `jzqian` is empty, the `&&`
 * yields an empty text and nothing is appended.
 */
const korvanFacts = ({ id, zqian, jzqian, qbdz, sj, js_ycdksj: expected }: Settlement) => [
  { name: t('编号'), value: id, wide: true },
  {
    name: t('结算金额'),
    value: <Amount value={amountText(zqian) + (jzqian && `($${amountText(jzqian)})`)} size={13} />,
    wide: true,
  },
  { name: t('收款账号'), value: qbdz, wide: true },
  { name: t('申请时间'), value: sj, wide: true },
  { name: t('预计结算时间'), value: expected, wide: true },
];

/**
 * The last two rows depend on the state: the reviewer's note appears for state 8 and the expected
 * time for state 0. In other states these entries are `false`. A `huilv` of 7.1 is displayed with
 * the remark about the day's rate, while 0 or NULL in capitals becomes two dashes.
 */
function sorviFacts(record: Settlement) {
  const { id, bz, huilv, qbdz, sj, bz2, zt, js_shsm: note, js_ycdksj: expected } = record;
  // The server sends "--", "null" or 0 if there is no exchange rate.
  const rate = /^(?:--|null)?$/i.test(huilv.trim()) || Number(huilv) <= 0 ? '' : huilv.trim();
  return [
    { name: t('编号'), value: id },
    { name: t('结算币种'), value: tServer(bz) },
    { name: t('汇率'), value: rate ? rate + t('（汇率以结算处理当天汇率为准）') : '--', wide: true },
    { name: t('收款账号'), value: qbdz, wide: true },
    { name: t('申请时间'), value: sj, wide: true },
    { name: t('备注'), value: bz2 || '--', wide: true },
    zt === '8' && { name: t('审核说明'), value: tServer(note), wide: true },
    zt === '0' && { name: t('预计结算时间'), value: expected, wide: true },
  ];
}

/** An order that was paid out with the settlement. */
const Sale = ({ of: { lx, jsqian, sj, ddsm } }: { readonly of: SettledOrder }) => (
  <RecordCard
    title={tServer(lx)}
    state={<Amount value={jsqian.replace(/[￥¥]/g, '').trim()} />}
    facts={[
      { name: t('时间'), value: sj, wide: true },
      { name: t('说明'), value: tServer(ddsm), wide: true },
    ]}
  />
);

/**
 * Shown for Sorvi alone, from the button in the title bar. The lines stay in Chinese here and go
 * through `tLines` when the button is tapped.
 */
const NOTES = [
  '1、结算到余额：提交完成后即时到账。',
  '2、结算到其他方式（汉罗/数字账户/银行卡）：您提交的结算订单通过审核后，结算处理时间约为5-7个工作日 (特殊情况除外)。',
  '3、结算订单处于 “审核中” 状态时可取消，进入 “待结算” 状态后，不支持取消结算。',
  '4、结算订单（数字账户/银行卡）的处理结果，我们将会以邮箱和站内信的形式告知您，实际到账金额将按提交申请当日的汇率计算。如款项未正常入账，请及时联系客服！',
];

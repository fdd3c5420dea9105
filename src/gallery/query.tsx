/*
 * Shows the parts that ask for and check data: a searchable list, a filter dialog, a batch check,
 * a long form and a batch summary. The loaders and checks are local async functions that return
 * constants or derive rows from the query, so no server is needed. Objects with state are built in
 * `useMemo` with no dependencies, so they outlive re-renders. Some promises are deliberately left
 * pending to hold a part in its waiting state.
 */
import { useEffect, useMemo, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import {
  BatchRun,
  Checks,
  ChoiceResource,
  PagedList,
  type Pagination,
  Resource,
  state,
  Validator,
} from '#/state';
import {
  askFilter,
  BatchSummary,
  Card,
  CheckPage,
  ChoiceResourceRow,
  ChoiceRow,
  Column,
  Consent,
  ConsentCheckbox,
  FieldRow,
  FileRow,
  FileTile,
  FileTiles,
  FormPage,
  Icon,
  List,
  ListDateRange,
  ListFilter,
  ListHeader,
  ListSearch,
  ListSortMenu,
  Page,
  RecordCard,
  ResourcePart,
  Row,
  SampleTile,
  SampleTiles,
  Text,
} from '#/ui';
import { bgSfz1, bgSfz2, ticketIconImg } from '#/ui/pictures';
import { nothing } from './nothing';

/**
 * The values are matched against the `zt` of a row, so a row with another value would have no
 * label.
 */
const STATES = [
  { value: '1', label: '续费成功' },
  { value: '9', label: '续费失败' },
];

/**
 * `ascending` has three cases: undefined for the default order, false for newest first and true
 * for oldest first. `as const` keeps these literal types for the sort menu.
 */
const ORDERS = [
  { label: '默认排序', title: '提交时间', ascending: undefined },
  { label: '从近到远', title: '从近到远', ascending: false },
  { label: '从远到近', title: '从远到近', ascending: true },
] as const;

/**
 * The field names are also passed as strings to the search, sort, date and filter controls, so a
 * rename has to be made in both places.
 */
interface Asked {
  readonly zt: string;
  readonly sou: string;
  readonly from: string;
  readonly to: string;
  readonly ascending: boolean | undefined;
}

/** A list with a search field, filters and a sort menu. */
export function Records() {
  const list = useMemo(
    () =>
      new PagedList({
        // The rows echo the query, which makes a changed filter visible. With `sou` 'tea', no
        // `from` and `zt` '9', the rows are tea.example and 2027.example, both with '9'. An empty
        // `zt` becomes '1', so the label lookup in the row finds an entry. `to` and `ascending`
        // are not read, so they leave the rows as they are.
        load: async (_: Pagination, { zt, sou, from }: Asked) => ({
          rows: [`${sou || 'lanhai'}.example`, `${from || '2027'}.example`].map((name) => ({
            name,
            zt: zt || '1',
          })),
          total: 2,
        }),
        // The name is the identity of a row, so the two generated names have to differ.
        key: ({ name }) => name,
        query: { zt: '', sou: '', from: '', to: '', ascending: undefined },
      }),
    [],
  );
  const states = useMemo(() => new Resource({ load: async () => STATES }), []);
  return (
    <Page title={<ListSearch of={list} field="sou" placeholder={t('搜索提交的续费域名')} />}>
      <ListHeader of={list}>
        <Row gap={12}>
          <ListSortMenu of={list} field="ascending" orders={ORDERS} />
          <ListDateRange of={list} fields={['from', 'to']} />
          <ListFilter of={list} field="zt" allText={t('全部')} choices={states} />
        </Row>
      </ListHeader>
      <List
        of={list}
        row={({ name, zt }) => (
          <RecordCard
            domain={name}
            note={t('国际')}
            tag={t('溢价域名')}
            state={{ text: STATES.find(({ value }) => value === zt)!.label, tone: 'success' }}
            facts={[{ name: t('提交时间'), value: '2027-03-18 09:42:15', wide: true }]}
          />
        )}
      />
    </Page>
  );
}

/**
 * The dialog is opened from an effect with no dependencies, so it appears once after mounting,
 * over an otherwise empty page. Each part's `field` names a key present in both `memory` and
 * `empty`. The added choice with value '' matches `empty.zt`, while the remembered '1' starts on
 * another choice.
 */
export function Filter() {
  useEffect(() => {
    void askFilter({
      memory: { value: { zt: '1', sj: {} } },
      empty: { zt: '', sj: {} },
      parts: [
        { title: t('状态'), field: 'zt', choices: [{ value: '', label: t('全部') }, ...STATES] },
        { title: t('时间'), field: 'sj', range: 'moments' },
      ],
    });
  }, []);
  return <Page title={t('筛选')} />;
}

/**
 * One accepted and one refused answer. The refused one has a fee of 0, which `fee` below turns
 * into undefined.
 */
const ANSWERS = [
  { code: 1, msg: '可以续费', qian: 79 },
  { code: -1, msg: '域名已过期超过30天，请提交工单赎回', qian: 0 },
];

export function Checking() {
  const checks = useMemo(() => {
    const own = new Checks({
      lines: ['lanhai.example', 'haibin.example', 'haigang.example', 'old.example', 'slow.example'],
      idempotentCall: {
        path: '',
        // Of the five lines, positions 1 and 2 are reported: haibin.example maps to true and
        // haigang.example to false. The order of `lines` therefore matters.
        findUnconfirmed: async (lines) => new Map(lines.slice(1, 3).map((line, i) => [line, i === 0])),
        // Accepts all the items as wanted and reports no repeats, so no question is put to the
        // user.
        confirmRepeats: async (items) => ({ wanted: items, repeats: new Map() }),
      },
      // The result follows from the spelling. Lines that sort before 'm', such as lanhai.example,
      // get the accepted answer, and old.example gets the refused one. slow.example gets a promise
      // that is left pending, so its check stays open.
      check: async (line) =>
        line.startsWith('slow') ? new Promise<never>(nothing) : ANSWERS[Number(line < 'm' ? 0 : 1)]!,
      // `||` maps 0 to undefined, so a refused line has no fee rather than a fee of zero; 79
      // passes through.
      fee: ({ qian }) => qian || undefined,
      page: { closeSignal: new AbortController().signal },
    });
    // Started inside the memo so that it runs once, along with the creation of the object. The
    // promise is dropped on purpose.
    void own.start();
    return own;
  }, []);
  return <CheckPage title={t('续费验证')} of={checks} onSubmit={nothing} fee={t('费用：')} />;
}

class Holder {
  @state accessor name = '';
  @state accessor about = '';
  readonly kinds = new ChoiceResource({ load: async () => STATES });
  readonly late = new Resource({ load: () => new Promise<string>(nothing) });
  readonly consent = new Consent(() => [{ text: t('《用户服务协议》') }, { text: t('《隐私服务条款》') }]);
  /**
   * The rule is an arrow function, so it reads the name at the time of validation. An empty name
   * yields the message, and a filled one yields false.
   */
  readonly rules = new Validator({ name: () => !this.name && t('请输入姓名') });
}

export function Rows() {
  // Kept across renders, because choosing another number of years re-renders the form and a new
  // Holder would lose the typed text.
  const holder = useMemo(() => new Holder(), []);
  const [years, setYears] = useState(1);
  return (
    <FormPage
      title={t('实名认证')}
      submit={{ text: t('提交'), onTap: () => void holder.rules.validate() }}
      secondary={{ text: t('暂存'), onTap: nothing }}
      beside={<Text>{t('应付金额')} ¥79</Text>}
      consent={<ConsentCheckbox of={holder.consent} and={t('和')} />}
    >
      <Card>
        <FieldRow of={holder} field="name" kind="text" label={t('姓名')} placeholder={t('请输入姓名')} />
        <ChoiceRow
          label={t('选择期限')}
          choices={[1, 2, 3].map((value) => ({ value, label: `${value}${t('年')}` }))}
          value={years}
          onChoose={setYears}
        />
        <ChoiceResourceRow label={t('状态')} of={holder.kinds} />
        <ResourcePart of={holder.late} height={104}>
          {(text) => text}
        </ResourcePart>
      </Card>
      <Card>
        <FieldRow
          of={holder}
          field="about"
          kind="text"
          label={t('备注')}
          placeholder={t('请输入备注')}
          lines={3}
        />
      </Card>
      <Card title={t('附件')}>
        <SampleTiles>
          <SampleTile sample={bgSfz1} hint={t('点击上传人像面')} value={undefined} onTap={nothing} error />
          <SampleTile sample={bgSfz2} hint={t('点击上传国徽面')} value={undefined} onTap={nothing} />
        </SampleTiles>
        <FileTiles>
          <FileTile label="a.png" onRemove={nothing}>
            a.png
          </FileTile>
          <FileTile label={t('上传图片')} onTap={nothing}>
            <Icon of={ticketIconImg} size={24} />
            {t('上传图片')}
          </FileTile>
        </FileTiles>
        <Column gap={8}>
          <FileRow
            name="账户交易活动合规性声明与承诺书（盖章扫描件，最终版）.pdf"
            size={1_572_864}
            onRemove={nothing}
          />
        </Column>
      </Card>
    </FormPage>
  );
}

export const Summary = () => {
  // Spreading 'abcde' gives five one-letter items. The good, bad and unknown counts are constants
  // that add up to 5, so they must be changed together with the items.
  const run = new BatchRun({ items: [...'abcde'], send: async (group) => group });
  return (
    <Page title={t('域名续费结果')}>
      <BatchSummary all={run.outcomes.length} good={3} bad={1} unknown={1} />
    </Page>
  );
};

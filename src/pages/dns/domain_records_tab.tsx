/*
 * Lists the DNS records of one domain, with a search by host, and lets the user add, edit, pause,
 * enable or delete them. Adding and editing happen on another page, so the list is refreshed
 * afterwards. Pausing and deleting change the loaded rows directly once the request is done, which
 * avoids a full reload. The card's buttons act on one record, and the batch button passes the
 * selected records to `chooseOperation`.
 */
import { deleteDnsRecords, type DnsRecord, getDnsRecords, pauseDnsRecords } from '#/api/dns/records';
import { t, tServer } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { action, PagedList, reloadIfUnknown, state } from '#/state';
import {
  Button,
  Card,
  confirmAndRun,
  Field,
  Footer,
  Icon,
  Link,
  List,
  RecordCard,
  Row,
  showActionSheet,
  showConfirm,
  Text,
  toast,
} from '#/ui';
import { iconAddRound, iconEdit, iconSearch } from '#/ui/pictures';
import { dnsRecordEdit } from './routes';

/** The tab gets the domain name as its argument. */
export class DomainRecordsLogic extends PageLogic<string> {
  readonly records = new PagedList({
    load: getDnsRecords,
    key: ({ id }) => id,
    itemName: '解析记录',
    query: { ym: this.args, sou: '' },
    pageSize: 10,
  });
  /** The text in the search field. The text of the last search is `records.query.sou`. */
  @state accessor words = '';

  /** Called when the text in the search field changes. An empty field ends the search. */
  type(words: string): void {
    // Must be set before `search` runs, because `search` reads it. If the last search was "www",
    // emptying the field searches again without a keyword. If no search was active, it sends
    // nothing.
    this.words = words;
    if (words === '' && this.records.query.sou) void this.search();
  }

  async search(): Promise<void> {
    // The trimmed text becomes `query.sou`, so " www " searches for "www", and spaces alone give
    // the same query as an empty field.
    await this.records.refine({ sou: this.words.trim() });
  }

  @action async add(): Promise<void> {
    await this.open(dnsRecordEdit, { ym: this.args, isEdit: false });
    await this.records.refresh();
  }

  /**
   * Passes the row's own fields on under the names that `DnsRecordEditParams` uses, then refreshes
   * the list to show what was saved.
   */
  @action async edit({ id, zjt: host, lx: type, jxz: record, xl: line, mx }: DnsRecord): Promise<void> {
    await this.open(dnsRecordEdit, {
      ym: this.args,
      isEdit: true,
      id,
      host,
      type,
      record,
      line,
      mx,
    });
    await this.records.refresh();
  }

  /**
   * Pauses (`zt` 0) or enables (`zt` 1) the records with a single request. A card passes an array
   * of one, and the batch menu passes the whole selection.
   */
  @action async turn(records: readonly DnsRecord[], zt: 0 | 1): Promise<void> {
    const ids = records.map(({ id }) => id);
    await reloadIfUnknown(this.whileOpen(pauseDnsRecords)(this.args, ids, zt), () => this.records.refresh());
    // Reached only if the line above didn't throw, so a row never shows a state that failed to be
    // set. After `turn(records, 0)`, each patched row has `zt` 0 and its card shows 暂停.
    for (const id of ids) this.records.patch(id, { zt });
    toast(t('操作成功'));
  }

  @action async remove({ id }: DnsRecord): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('您确定要删除吗？')))) return;
    await reloadIfUnknown(this.whileOpen(deleteDnsRecords)(this.args, id), () => this.records.refresh());
    // Comes after the request, so a record whose deletion throws stays in the list.
    this.records.remove(id);
    toast(t('操作成功'));
  }

  @action async chooseOperation(selected: readonly DnsRecord[]): Promise<void> {
    // The menu gives back the chosen function without running it. The operation therefore starts
    // after the menu is done, and a deletion can show its own question.
    const operation = await this.whileOpen(showActionSheet)({
      批量暂停: () => this.turn(selected, 0),
      批量启用: () => this.turn(selected, 1),
      批量删除: () => this.removeAll(selected),
    });
    // `?.` covers a menu that was left without a choice.
    await operation?.();
  }

  private async removeAll(selected: readonly DnsRecord[]): Promise<void> {
    const run = await confirmAndRun(
      this,
      selected,
      ({ id }, options) => deleteDnsRecords.with(options)(this.args, id),
      {
        question: t('确定删除所选解析记录吗？'),
        done: t('操作成功'),
        stopAtFailure: true,
        signal: this.closeSignal,
      },
    );
    // Takes out just the records whose deletion succeeded. If two of five succeeded, those two
    // rows go and the other three stay.
    for (const { item } of run.succeeded) this.records.remove(item.id);
    // For these records it isn't known whether the server deleted them, so the rows can't be
    // corrected locally and the list is loaded again.
    if (run.unknown.length > 0) await this.records.refresh();
  }
}

export default page(DomainRecordsLogic, function DomainRecordsTab({ logic }) {
  const { records } = logic;
  // Needs `isLoaded` too, or the page would offer the empty view while the first rows are still
  // loading. A search without results also counts as empty, so the search field below stays
  // visible while `query.sou` is set. Otherwise the user couldn't clear the search.
  const isEmpty = records.isLoaded && records.rows.length === 0;
  return (
    <>
      {(!isEmpty || records.query.sou) && (
        <Card padding={[0, 14]}>
          <Field
            variant="bare"
            kind="domain"
            value={logic.words}
            onInput={(words) => logic.type(words)}
            placeholder={t('主机记录关键字')}
            before={<Icon of={iconSearch} size={18} />}
            enter="search"
            onEnter={() => logic.search()}
            clearable
          />
        </Card>
      )}
      <List
        of={records}
        row={(record) => <DnsRecordCard record={record} logic={logic} />}
        batch={
          isEmpty
            ? undefined
            : {
                text: t('批量操作'),
                emptyText: t('请选择至少一条解析记录'),
                onTap: (selected) => logic.chooseOperation(selected),
                middle: (
                  <Row gap={4} justify="end" grow>
                    <Icon of={iconAddRound} size={18} color="var(--link)" />
                    <Link onTap={() => logic.add()}>{t('添加记录')}</Link>
                  </Row>
                ),
              }
        }
      />
      {isEmpty && (
        <Footer>
          <Button wide onTap={() => logic.add()}>
            {t('添加')}
          </Button>
        </Footer>
      )}
    </>
  );
});

interface DnsRecordCardProps {
  readonly record: DnsRecord;
  readonly logic: DomainRecordsLogic;
}

/**
 * A record value of more than 16 characters gets a wide row. The priority appears only for an MX
 * record with `mx` above 0, so an MX record with priority 0 shows none.
 */
function DnsRecordCard({ record, logic }: DnsRecordCardProps) {
  const { zjt, zt, lx, jxz, xl, mx } = record;
  const isPaused = zt === 0;
  return (
    <RecordCard
      of={logic.records}
      row={record}
      title={`${t('主机记录：')}${zjt}`}
      state={isPaused ? { text: t('暂停'), tone: 'warning' } : { text: t('正常'), tone: 'success' }}
      facts={[
        { name: t('记录类型'), value: lx },
        { name: t('记录值'), value: <Text font="names">{jxz}</Text>, wide: jxz.length > 16 },
        lx === 'MX' && mx > 0 && { name: t('优先级'), value: mx },
        { name: t('线路类型'), value: tServer(xl) },
      ]}
      actions={[
        { text: t('修改'), picture: iconEdit, onTap: () => logic.edit(record) },
        {
          text: isPaused ? t('启用') : t('暂停'),
          // Sends the opposite of the current state: a paused record (`zt` 0) is sent 1, any other
          // record is sent 0.
          onTap: () => logic.turn([record], isPaused ? 1 : 0),
          primary: true,
        },
        { text: t('删除'), onTap: () => logic.remove(record) },
      ]}
    />
  );
}

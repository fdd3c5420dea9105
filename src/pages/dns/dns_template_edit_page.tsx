import {
  addDnsTemplate,
  type DnsTemplateDetail,
  type DnsTemplateRecord,
  getDnsTemplate,
  isMx,
  saveDnsTemplateRecords,
} from '#/api/dns/templates';
import { Failure } from '#/base/failure';
import { t, tServer } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { action, Draft, PagedList } from '#/state';
import {
  askText,
  Button,
  confirmOrToast,
  EmptyState,
  inTone,
  List,
  Page,
  RecordCard,
  ResourceView,
  Row,
  showAnswer,
  showConfirm,
  Text,
  Tip,
  toast,
} from '#/ui';
import { imgNoData } from '#/ui/pictures';
import type { DnsTemplateEditParams } from './params';
import { dnsTemplateManage, dnsTemplateRecordEdit } from './routes';

/** A record with its index. The index is the key, because two new records can be equal. */
interface Placed {
  readonly at: number;
  readonly record: DnsTemplateRecord;
}

const MOST = 50;

const nameOf = ({ zjt, lx, jlz, xl }: DnsTemplateRecord): string => [zjt, lx, jlz, xl].join('|');

/** Creates or edits a template. Returns the name of the saved template. */
export class DnsTemplateEditLogic extends PageLogic<DnsTemplateEditParams | undefined, string> {
  readonly id = this.args?.id ?? '';
  /**
   * The template must be loaded before it can be saved. Otherwise, saving would delete its old records. A saved
   * template always has records, so a reply without records counts as a failure.
   */
  readonly template = new Draft<DnsTemplateDetail>({
    load: async (options) => {
      if (!this.id) return { id: '', name: '', jl: [] };
      const template = await getDnsTemplate.with(options)(this.id);
      if (!template) throw new Failure(t('解析模板不存在'));
      if (template.jl.length === 0) throw new Failure(t('加载失败'));
      return template;
    },
  });
  readonly records = new PagedList<Placed>({
    rows: () => (this.template.current?.jl ?? []).map((record, at) => ({ at, record })),
    key: ({ at }) => String(at),
    itemName: '解析记录',
  });

  get title(): string {
    if (!this.id) return t('创建解析模板');
    return this.template.current?.name || this.args?.name || t('解析模板详情');
  }

  private change(jl: readonly DnsTemplateRecord[]): void {
    this.template.change({ jl });
    this.records.selection.clear();
  }

  @action async add(): Promise<void> {
    const { current } = this.template;
    if (!current) return;
    if (current.jl.length >= MOST) return toast(t('每个模板最多添加50条解析记录'));
    const record = await this.open(dnsTemplateRecordEdit);
    if (record) this.change([record, ...current.jl]);
  }

  @action async edit({ at, record }: Placed): Promise<void> {
    const { id, zjt: host, lx: type, jlz: value, xl: line, mx } = record;
    const changed = await this.open(dnsTemplateRecordEdit, { id, host, type, value, line, mx });
    if (changed) this.change(this.template.current!.jl.with(at, changed));
  }

  @action async remove(gone: readonly Placed[]): Promise<void> {
    if (gone.length === 0) return toast(t('请选择要删除的解析记录'));
    if (!(await this.whileOpen(showConfirm)(t('确定删除该解析记录吗？')))) return;
    const places = new Set(gone.map(({ at }) => at));
    this.change(this.template.current!.jl.filter((_, at) => !places.has(at)));
  }

  @action async save(): Promise<void> {
    const { current } = this.template;
    if (!current) return;
    if (current.jl.length === 0) return toast(t('请添加记录'));
    if (new Set(current.jl.map(nameOf)).size < current.jl.length) return toast(t('重复的记录'));
    let name: string | undefined = current.name || this.args?.name;
    // If the server refuses the name of a new template, the user can enter another name.
    do {
      if (!this.id || !name) name = await this.askName(name);
      if (!name) return;
    } while (!(await this.send(name, current.jl)) && !this.id && !this.closeSignal.aborted);
  }

  private async askName(value?: string): Promise<string | undefined> {
    const name = await this.whileOpen(askText)({
      kind: 'text',
      shape: 'dialog',
      title: t('保存解析模板'),
      placeholder: t('请输入模板名称'),
      value,
      validate: (text) => (text.trim() ? undefined : t('请输入模板名称')),
    });
    return name?.trim();
  }

  /** Returns false if the server refuses the template, but may accept it with another name. */
  private async send(name: string, records: readonly DnsTemplateRecord[]): Promise<boolean> {
    const answer = await (this.id
      ? this.whileOpen(saveDnsTemplateRecords)(this.id, name, records)
      : this.whileOpen(addDnsTemplate)(name, records));
    if (answer.code === 1) {
      showAnswer(answer);
      this.close(name);
      return true;
    }
    const isFull = answer.code === -1 && answer.data?.code === 2;
    if (!isFull) showAnswer(answer);
    else if (
      await confirmOrToast(this, inTone('error', full()), {
        title: t('温馨提示'),
        align: 'start',
        ok: t('管理模板'),
      })
    )
      await this.open(dnsTemplateManage);
    return isFull;
  }
}

const full = () =>
  t('对不起，当前账号添加解析模板数量（10条）已达上限。建议您重新整理解析模板，删除不再使用的模板！');

export default page(DnsTemplateEditLogic, function DnsTemplateEditPage({ logic }) {
  const { id, records } = logic;
  return (
    <Page title={logic.title} action={{ text: t('添加记录'), onTap: () => logic.add() }}>
      <Tip>{t('每个账号最多添加10条解析模板，每个模板最多添加50条解析记录。')}</Tip>
      <ResourceView of={logic.template} noPull>
        {() => (
          <List
            of={records}
            row={(placed) => <TemplateRecordCard placed={placed} logic={logic} />}
            empty={<EmptyState picture={imgNoData} title={t('解析记录为空')} />}
            batch={{
              text: id ? t('修改') : t('保存'),
              emptyText: false,
              onTap: () => logic.save(),
              middle: (
                <Row justify="end">
                  <Button variant="outline" onTap={() => logic.remove(records.selection.selected)}>
                    {t('删除')}
                  </Button>
                </Row>
              ),
            }}
          />
        )}
      </ResourceView>
    </Page>
  );
});

interface RecordCardProps {
  readonly placed: Placed;
  readonly logic: DnsTemplateEditLogic;
}

function TemplateRecordCard({ placed, logic }: RecordCardProps) {
  const { record } = placed;
  const { zjt, lx, jlz, xl, mx } = record;
  return (
    <RecordCard
      of={logic.records}
      row={placed}
      title={`${t('主机记录：')}${zjt}`}
      facts={[
        { name: t('记录类型'), value: lx },
        { name: t('记录值'), value: <Text font="names">{jlz}</Text>, wide: jlz.length > 16 },
        isMx(record) && { name: t('优先级'), value: mx },
        { name: t('线路类型'), value: tServer(xl) },
      ]}
      actions={[
        { text: t('修改'), onTap: () => logic.edit(placed), primary: true },
        { text: t('删除'), onTap: () => logic.remove([placed]) },
      ]}
    />
  );
}

import {
  type DnsSubmission,
  getClearingWays,
  getSubmissionTime,
  hostsIn,
  submittedLines,
} from '#/api/dns/batch';
import {
  type DnsTemplate,
  getDnsTemplate,
  getDnsTemplates,
  linesForDomains,
  templateLines,
  toTemplateLine,
} from '#/api/dns/templates';
import { t, tChoice } from '#/base/i18n';
import { cleanValues } from '#/base/lines';
import { nonBlankLines } from '#/base/plain_text';
import { PageLogic } from '#/navigation';
import { action, ChoiceResource, DomainLines, Resource, state, Validator } from '#/state';
import { showActionSheet, showConfirm, toast } from '#/ui';
import { batchExport } from '../portfolio/routes';
import { RecordForm } from './record_form';
import { keepsHiddenCharacter, recordColumns } from './record_types';
import { batchDnsRecordsResult, dnsTemplateEdit, dnsTemplateManage } from './routes';

/** The tabs, which are different ways to enter the records. The keys are the server's codes: see `DnsSubmission.fs`. */
export const WAYS = { 0: '方式一', 1: '方式二', 3: '方式三', 4: '方式四' } as const;
type Way = DnsSubmission['fs'];
export const WAY_CODES = ['0', '1', '3', '4'] as const satisfies readonly Way[];

const MOST = 10_000;

/**
 * Whether the line has the right number of parts: domain, host, type, value and network line, and for MX also the
 * priority. If the value contained a "|", the server would read it as two parts and create a wrong record. Also returns
 * false if the value contains a character that the user doesn't see.
 */
function isOneRecord(line: string): boolean {
  const [, , type = '', value = '', , ...more] = line.split('|');
  if (keepsHiddenCharacter(type, value)) return false;
  if (more.length === 0) return true;
  return type.trim().toUpperCase() === 'MX' && more.length === 1 && /^\s*\d*\s*$/.test(more[0]!);
}

export class BatchDnsRecordsLogic extends PageLogic<readonly string[]> {
  readonly domains = new DomainLines({
    clearOn: 'nothing',
    domains: this.args,
    max: 1000,
    maxImported: Infinity,
    duplicates: 'exact', // upper and lower case matter in the values of records
    columns: recordColumns,
    rule: (line) => this.wrongIn(line),
  });
  @state accessor way: Way = '0';
  readonly record = new RecordForm(this, {
    types: ['A', 'CNAME', 'MX', 'TXT', 'URL', 'MF'],
    ym: '',
    lines: ['默认', '电信', '网通'],
    missing: '输入您要解析的记录值！',
  });
  /**
   * One value per line. The first domain gets the first value, the second domain the second value, and so on. If there
   * are more domains than values, the values are repeated.
   */
  @state accessor values = '';
  @state accessor isClear = false;
  readonly operations = new ChoiceResource({
    load: async (options) => (await getClearingWays.with(options)()).map(tChoice),
  });

  readonly templates = new Resource({
    load: async (options) => (await getDnsTemplates.with(options)({ page: 1, limit: 100 })).rows,
  });
  @state accessor template: DnsTemplate | undefined = undefined;
  /** The records of the selected template as text. The user can edit it. */
  @state accessor templateText = '';
  /** The records of the selected template, as the server has sent them. */
  private savedText = '';

  readonly rules = new Validator({
    domains: () => this.domains.validate(),
    host: () => this.hasHosts && (this.hosts.length === 0 ? t('请输入主机记录！') : withBar(...this.hosts)),
    // The toast shows the first error in this list, and the field shows the error of `value`. So this general message
    // for the toast comes before the more precise message of `value`.
    format: () => this.way === '0' && !!this.record.trimmed && !!this.record.fault && wrongFormat(),
    value: () => this.way === '0' && (this.record.wrongValue ?? withBar(this.record.trimmed)),
    values: () => this.way === '3' && this.wrongValues(),
    template: () => this.way === '4' && !this.template && t('请选择解析模板'),
    templateText: () => this.way === '4' && this.wrongTemplateText(),
  });

  private get hasHosts(): boolean {
    return this.way === '0' || this.way === '3';
  }
  private get hosts(): readonly string[] {
    return hostsIn(this.record.host);
  }
  /**
   * The rule for each line that the user has typed. With way "1" (see `WAYS`), a line is a whole record. Otherwise, it is
   * a domain.
   */
  private wrongIn(line: string): string | false | undefined {
    return this.way === '1' ? !isOneRecord(line) && wrongFormat() : withBar(line);
  }
  private wrongValues(): string | undefined {
    const values = nonBlankLines(this.values);
    if (values.length === 0) return t(this.record.spec.missing);
    if (values.length > this.domains.all.length) return t('记录值最多不超过域名的个数');
    return values.some((value) => keepsHiddenCharacter(this.record.type, value))
      ? wrongFormat()
      : withBar(...values);
  }
  private wrongTemplateText(): string | undefined {
    const lines = templateLines(this.templateText);
    if (lines.length === 0) return t('请选择解析模板并导入解析记录');
    return lines.every((line) => isOneRecord(`|${line}`)) ? undefined : wrongFormat();
  }

  // --- Templates ---

  @action async chooseTemplate(): Promise<void> {
    const templates = await this.templates.getOrLoad((known) => known.length > 0);
    if (templates.length === 0) return toast(t('暂无可选数据！'));
    const choices = templates.map((value) => ({ value, label: value.name }));
    const chosen = await this.whileOpen(showActionSheet)(choices, { chosen: this.template });
    if (!chosen) return;
    const isEdited = chosen.id === this.template?.id && !['', this.savedText].includes(this.templateText);
    if (!isEdited) await this.take(chosen);
  }

  @action async manageTemplates(): Promise<void> {
    await this.open(dnsTemplateManage);
    await this.templates.refresh();
    if (this.templates.failed) return;
    const { template } = this;
    const same = this.templates.value?.find(({ id }) => id === template?.id);
    if (template && !same) this.templateText = '';
    this.template = same;
  }

  @action async addTemplate(): Promise<void> {
    const name = await this.open(dnsTemplateEdit);
    await this.templates.refresh(); // even if no reply came, the server may have saved the template
    if (name === undefined) return;
    const { value: templates = [], failed } = this.templates;
    const added = templates.find((each) => each.name === name) ?? templates.at(-1);
    if (!failed && added) await this.take(added);
  }

  private async take(template: DnsTemplate): Promise<void> {
    const info = await this.whileOpen(getDnsTemplate.with({ loading: '' }))(template.id);
    this.template = template;
    this.templateText = this.savedText = (info?.jl ?? []).map(toTemplateLine).join('\n');
  }

  // --- Sending ---

  /** The edited records of the template. */
  private get records(): string {
    const clean = (line: string) => cleanValues(line.split('|'), recordColumns).join('|');
    return this.templateText.split('\n').map(clean).join('\n');
  }

  /** All fields of the request except `time`. `submit()` gets the time from the server after the user has confirmed. */
  private get submission(): Omit<DnsSubmission, 'time'> {
    const { way, record, template, records, isClear } = this;
    const { all: domains, group } = this.domains;
    const isTemplate = way === '4';
    return {
      fs: way,
      domains: isTemplate ? [] : domains,
      zjt: record.host.trim(),
      jllx: record.type,
      xllx: record.line,
      ip: record.trimmed,
      njlz: nonBlankLines(this.values).join('\n'),
      analysisLines: isTemplate ? linesForDomains(domains, records) : undefined,
      templateId: isTemplate ? template?.id : undefined,
      templateRecordsText: isTemplate ? records : undefined,
      groupID: group?.id ?? '',
      isClear,
      operateType: this.operations.selected?.value ?? '',
    };
  }

  /**
   * Opens a page with the records as text, one record per line. The user can copy these lines into the form
   * that accepts records as text (way "1" in `WAYS`).
   */
  @action async showLines(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const { hosts, type, trimmed, line } = this.record;
    const lines = this.domains.all.map((domain) => [domain, hosts, type, trimmed, line].join('|'));
    await this.open(batchExport, lines);
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    await this.operations.getOrLoad();
    const { submission } = this;
    if (!(await this.whileOpen(showConfirm)(t('您是否确定操作？')))) return;
    if (submittedLines({ ...submission, time: '' }).length > MOST)
      return toast(t('域名记录数量不能超过10000条'));
    await this.open(batchDnsRecordsResult, {
      ...submission,
      time: await this.whileOpen(getSubmissionTime)(),
    });
  }
}

const wrongFormat = () => t('记录值格式错误');
const withBar = (...texts: readonly string[]): string | undefined =>
  texts.some((text) => text.includes('|')) ? wrongFormat() : undefined;

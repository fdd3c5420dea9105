import { hostsIn } from '#/api/dns/batch';
import { getDnsRecordInfo } from '#/api/dns/records';
import { t, tServer } from '#/base/i18n';
import { valueIn } from '#/base/input_kinds';
import { webLink } from '#/base/web_links';
import { openWebPage, type PageScope, whileOpen } from '#/navigation';
import { derived, Resource, state, Validator } from '#/state';
import { Card, FieldRow, FormRow, showActionSheet, Text } from '#/ui';
import { iconQuestion } from '#/ui/pictures';
import { Explanation } from '#/views/explanation';
import { recordType, type RecordTypeName, valueKind } from './record_types';

/**
 * The differences between the pages that use the form. They edit the records of one domain, of a template, or of many
 * domains.
 */
interface RecordFormSpec {
  readonly types: readonly RecordTypeName[];
  /** The domain whose network lines (线路) can be selected. Empty for a template and for many domains. */
  readonly ym: string;
  /** The network lines to choose from until the server has sent its own list. */
  readonly lines: readonly string[];
  /**
   * The default value and the range of an MX record's priority. Undefined if the page has no field for the priority.
   */
  readonly priority?: {
    readonly usual: number;
    readonly takes: readonly [least: number, most: number];
    readonly wrong: string;
  };
  /** The error if the value is empty. */
  readonly missing: string;
  /** Whether dots after a host name are removed from the value. By default they are kept. */
  readonly cutsDots?: boolean;
  /** The record to edit. By default the form is for a new record. */
  readonly begin?: {
    readonly host?: string;
    readonly type?: string;
    readonly value?: string;
    readonly line?: string;
    readonly mx?: number;
  };
}

/** The state of a form for one DNS record. */
export class RecordForm {
  @state accessor host: string;
  @state accessor type: RecordTypeName;
  @state accessor value: string;
  /** The network line (线路) in the server's words, not translated. */
  @state accessor line: string;
  /** The priority of an MX record. Other records have none. */
  @state accessor priority: string;
  private readonly serverLines: Resource<readonly string[]>;

  readonly rules = new Validator({
    value: () => this.wrongValue,
    priority: () => this.type === 'MX' && this.wrongPriority(),
  });

  constructor(
    private readonly page: PageScope,
    readonly spec: RecordFormSpec,
  ) {
    const { types, ym, begin = {}, priority } = spec;
    const { host = '', type, value = '', line, mx } = begin;
    this.host = host;
    this.type = types.find((each) => each === type) ?? types[0]!;
    this.value = value;
    // Only MX records have a priority. For other records, the server sends 0, so the form uses the default value
    // instead.
    this.priority = String(this.type === 'MX' && mx !== undefined ? mx : (priority?.usual ?? ''));
    this.serverLines = new Resource({
      load: async (options) => (await getDnsRecordInfo.with(options)(ym, { jxhao: ym ? undefined : '7' })).xl,
    });
    this.line = (this.hasLine && line) || this.lines[0]!;
    if (value) this.rules.touch('value');
  }

  get hasLine(): boolean {
    return !recordType(this.type).hasNoLine;
  }

  @derived get lines(): readonly string[] {
    const { value = [] } = this.serverLines;
    return value.length > 0 ? value : this.spec.lines;
  }

  /** The host names, separated by ",". */
  get hosts(): string {
    return hostsIn(this.host).join();
  }

  /** The value as it is saved: without spaces around it. With `cutsDots`, dots after a host name are removed too. */
  @derived get trimmed(): string {
    const value = this.value.trim();
    return this.spec.cutsDots && recordType(this.type).endsWithHost ? value.replace(/\.+$/, '') : value;
  }

  /** The error if the value doesn't fit the record type. */
  @derived get fault(): string | undefined {
    const { takes, wrong } = recordType(this.type);
    return takes(this.trimmed) ? undefined : t(wrong);
  }

  @derived get wrongValue(): string | undefined {
    return this.trimmed ? this.fault : t(this.spec.missing);
  }

  private wrongPriority(): string | undefined {
    const { takes: [least, most] = [0, 0], wrong = '' } = this.spec.priority ?? {};
    const priority = /^\d+$/.test(this.priority.trim()) ? Number(this.priority) : NaN;
    return priority >= least && priority <= most ? undefined : t(wrong);
  }

  async chooseType(): Promise<void> {
    const help = {
      picture: iconQuestion,
      label: t('MF记录说明'),
      onTap: () => whileOpen(this.page, openWebPage)(webLink('analysisMFLink')),
    };
    const types = this.spec.types.map((value) => ({
      value,
      label: value,
      icon: value === 'MF' ? help : undefined,
    }));
    const type = await whileOpen(this.page, showActionSheet)(types, { chosen: this.type });
    if (type) this.take(type);
  }

  private take(type: RecordTypeName): void {
    this.type = type;
    this.value = valueIn(valueKind(type), this.value) ?? '';
    if (!this.hasLine) this.line = this.lines[0]!;
    if (!this.priority.trim()) this.priority = String(this.spec.priority?.usual ?? '');
    if (this.value) this.rules.touch('value');
  }

  /** If the record has a network line that the server doesn't offer, this line can still be selected. */
  async chooseLine(): Promise<void> {
    await this.serverLines.tryLoad();
    const lines = [...new Set([...this.lines, this.line])];
    const choices = lines.map((value) => ({ value, label: tServer(value) }));
    this.line = (await whileOpen(this.page, showActionSheet)(choices, { chosen: this.line })) ?? this.line;
  }
}

interface OfProps {
  readonly of: RecordForm;
}

export const TypeRow = ({ of: form, below }: OfProps & { readonly below?: string }) => (
  <FormRow label={t('记录类型')} onTap={() => form.chooseType()} below={below}>
    {form.type}
  </FormRow>
);

export const LineRow = ({ of: form, below }: OfProps & { readonly below?: string }) => (
  <FormRow label={t('线路类型')} onTap={form.hasLine ? () => form.chooseLine() : undefined} below={below}>
    <Text tone={form.hasLine ? undefined : 'hint'}>{tServer(form.line)}</Text>
  </FormRow>
);

interface RecordRowsProps extends OfProps {
  readonly hostHint: string;
  readonly valueHint: string;
  /** The domain in the examples of the explanation. */
  readonly domain: string;
}

/** The form fields and the explanation for one record. */
export const RecordRows = ({ of: form, hostHint, valueHint, domain }: RecordRowsProps) => (
  <>
    <Card>
      <FieldRow of={form} field="host" kind="domain" label={t('主机记录')} placeholder={hostHint} />
      <TypeRow of={form} />
      <FieldRow
        of={form}
        field="value"
        kind={valueKind(form.type)}
        label={t('记录值')}
        placeholder={valueHint}
        validateOnInput
      />
      {form.type === 'MX' && (
        <FieldRow
          of={form}
          field="priority"
          label={t('MX优先级')}
          placeholder={t('填写1-50的整数')}
          kind="digits"
          validateOnInput
        />
      )}
    </Card>
    <Card>
      <LineRow of={form} />
    </Card>
    <Explanation
      titled
      of={{
        bt: t('解析说明'),
        sm: [
          t(
            '1、主机记录：就是比如你要让你的域名可以访问www.{domain} 那么需要加的主机记录就是www 如果你还想你的域名不带www的也可以访问{domain}就再加条主机记录为@的。[同时本站也支持“*”泛解析]',
            { domain },
          ),
          t('2、记录类型：保持默认A记录即可，不了解的勿乱设置！'),
          t('3、记录值：输入您要解析到的服务器IP。'),
          t('4、线路类型：无需特殊设置，请保持默认即可！'),
        ].join('<br>'),
      }}
    />
  </>
);

import { domainKeyOf, toCompareKey, toDisplayDomain } from '#/base/domain_names';
import { isDomainName } from '#/base/formats';
import { t } from '#/base/i18n';
import { cleanLine, type Columns, findWrongLine, firstLines, refusalIn, type WrongLine } from '#/base/lines';
import { nonBlankLines } from '#/base/plain_text';
import { type FormCalls, onSuccess } from './idempotent_call';
import { batch, derived, state } from './state';

/** Returns the error text for a line that can't be sent. `number` is its number, without the blank lines. */
type LineRule = (line: string, number: number) => string | false | undefined;

interface LinesSpec {
  /**
   * The form, and the calls that order its domains, such as `[this, renewDomains]`. As soon as one of these calls has
   * ordered a domain, this domain is removed from the text. Use `'nothing'` if the user may send the same domains
   * again.
   */
  readonly clearOn: FormCalls | 'nothing';
  /** The domains that the page was opened with. All of them stay, even if there are more than `max`. */
  readonly domains?: readonly string[];
  /** The maximum number of lines. Blank lines don't count. By default unlimited. */
  readonly max?: number;
  /** The maximum number of lines when a group is imported. By default `max`. */
  readonly maxImported?: number;
  /**
   * Which of several equal lines are sent. Different spellings of a domain are always equal.
   *
   * - `'first'`: only the first one. Upper and lower case are equal. This is the default.
   * - `'exact'`: only the first one, but the text after the domain is case-sensitive.
   * - `'all'`: all of them.
   */
  readonly duplicates?: 'first' | 'exact' | 'all';
  /** The kinds of the values that follow the domain in a line, such as an amount. By default, all of them are texts. */
  readonly columns?: Columns;
  /** The rule for each line, such as `mustBeDomain`. By default, only the values in `columns` are checked. */
  readonly rule?: LineRule;
}

/**
 * Returns the lines that aren't blank. Of equal lines, only the first one is returned, as the user wrote it.
 * `LinesSpec.duplicates` says which lines are equal.
 */
export function uniqueLines(text: string, repeats?: LinesSpec['duplicates']): readonly string[] {
  const lines = new Map<string, string>();
  for (const line of nonBlankLines(text)) {
    const [domain = '', ...more] = line.split('|');
    const behind = more.join('|');
    const key = `${toCompareKey(domain)}|${repeats === 'exact' ? behind : behind.toLowerCase()}`;
    if (!lines.has(key)) lines.set(key, line);
  }
  return [...lines.values()];
}

/** A group of the user's domains. */
export interface Group {
  readonly id: string;
  readonly name: string;
}

/** The rule for lines that contain only a domain. */
export const mustBeDomain: LineRule = (line) =>
  !isDomainName(line) && t('域名输入格式不正确,请删除多余换行！');

/**
 * Returns the text without the lines that begin with one of these domains. `domains` are converted with `toCompareKey`.
 */
export const linesWithout = (text: string, domains: ReadonlySet<string>): string =>
  text
    .split('\n')
    .filter((line) => !domains.has(domainKeyOf(line)))
    .join('\n');

/**
 * The text of a field for domains, one per line. The user types, pastes or imports them. On some pages, other values
 * follow the domain after a "|".
 */
export class DomainLines {
  @state accessor text = '';
  /** The group that was imported last. */
  @state accessor group: Group | undefined = undefined;
  @state accessor isImporting = false;

  constructor(private readonly spec: LinesSpec) {
    this.text = (spec.domains ?? []).map(toDisplayDomain).join('\n');
    if (spec.clearOn !== 'nothing') onSuccess(spec.clearOn, ({ targets }) => this.removeDomains(targets));
  }

  /** Removes the lines with these domains. Returns whether there were any. */
  protected removeDomains(domains: ReadonlySet<string>): boolean {
    const before = this.text;
    this.text = linesWithout(before, domains);
    return this.text !== before;
  }

  /** The lines to send, without blank lines. `LinesSpec.duplicates` says whether repeated lines are left out. */
  @derived get all(): readonly string[] {
    const { columns = [], duplicates } = this.spec;
    const lines = nonBlankLines(this.text).map((line) => cleanLine(line, columns));
    return duplicates === 'all' ? lines : uniqueLines(lines.join('\n'), duplicates);
  }

  /** The values of each line, split at "|". The first one is the domain. */
  @derived get parts(): readonly (readonly string[])[] {
    return this.all.map((line) => line.split('|').map((part) => part.trim()));
  }

  /** The number of lines that aren't blank, including repeated ones. */
  @derived get count(): number {
    return nonBlankLines(this.text).length;
  }

  /**
   * Returns an error text if the lines can't be sent, otherwise undefined. The page can check all lines together with
   * `check`. `none` is the error text if there are no lines.
   */
  validate(
    check: (lines: readonly string[]) => string | false | undefined = () => undefined,
    none = `${t('请输入您要操作的域名')}！`,
  ): string | undefined {
    return this.missing(none) || check(this.all) || this.wrongLine?.error || undefined;
  }
  /** Like `validate`, but doesn't check the lines. */
  missing(none: string): string | false {
    return this.isImporting ? t('分组域名导入中，请稍后再试！') : this.all.length === 0 && none;
  }
  /** The first line that can't be sent. Undefined if there is none. */
  @derived get wrongLine(): WrongLine | undefined {
    const { columns = [], rule } = this.spec;
    let number = 0;
    return findWrongLine(this.text, (typed) => {
      if (!typed) return undefined;
      const line = cleanLine(typed, columns);
      return rule?.(line, ++number) || refusalIn(line, columns);
    });
  }

  get max(): number {
    return this.spec.max ?? Infinity;
  }

  /** Replaces the whole text. If it has more than `max` lines, the rest is left out, and a message tells the user. */
  setText(text: string, max = this.max): void {
    this.text = firstLines(text, max);
  }

  /**
   * Replaces the text with the domains of a group. An empty group changes nothing. Returns how many domains the group
   * has, even if not all of them fit.
   */
  async importGroup(group: Group, load: (id: string) => Promise<readonly string[]>): Promise<number> {
    this.isImporting = true;
    try {
      const domains = await load(group.id);
      if (domains.length > 0)
        batch(() => {
          this.setText(domains.map(toDisplayDomain).join('\n'), this.spec.maxImported);
          this.group = group;
        });
      return domains.length;
    } finally {
      this.isImporting = false;
    }
  }
}

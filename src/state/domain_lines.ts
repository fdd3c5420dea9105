import { toCompareKey, toDisplayDomain } from '#/base/domain_names';
import { areDomainNames } from '#/base/formats';
import { t } from '#/base/i18n';
import { firstLines, nonBlankLines } from '#/base/lines';
import { type FormCalls, onSuccess } from './idempotent_call';
import { batch, derived, state } from './state';

interface LinesSpec {
  /** `[this, renewDomains]`: what was done for good leaves the lines. "nothing" where they may go again. */
  readonly clearOn: FormCalls | 'nothing';
  /** What the page was opened with. Until the user types, all of them stay, even more than `max`. */
  readonly domains?: readonly string[];
  /** More lines than this are cut off as they are typed. */
  readonly max?: number;
  /** The same for a group that is imported, where that may be longer or shorter than what is typed. */
  readonly maxImported?: number;
  /** Only lines with something in them count for `max`. */
  readonly skipBlank?: boolean;
  /**
   * What is sent of repeated lines: the first one, however the others are written; the same, but what stands behind their
   * domains tells capitals apart; or all.
   */
  readonly duplicates?: 'first' | 'exact' | 'all';
}

/** The lines with something in them, a repeated one once, as it was first written: a domain has several spellings. */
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

/** What is wrong with lines of which one is no domain: `validate` takes it as its check. */
export const invalidDomains = (lines: readonly string[]): string | false =>
  !areDomainNames(lines.join('\n')) && t('域名输入格式不正确,请删除多余换行！');

/** The lines that are about no such domain. */
export const linesWithout = (text: string, domains: ReadonlySet<string>): string =>
  text
    .split('\n')
    .filter((line) => !domains.has(toCompareKey(line.split(/[|｜]/)[0]!)))
    .join('\n');

/** Domains as a user types, pastes or imports them, one a line, with more after a "|" on some pages. */
export class DomainLines {
  @state accessor text = '';
  /** The last one that was imported. */
  @state accessor group: Group | undefined = undefined;
  @state accessor isImporting = false;

  constructor(private readonly spec: LinesSpec) {
    this.text = (spec.domains ?? []).map(toDisplayDomain).join('\n');
    if (spec.clearOn !== 'nothing') onSuccess(spec.clearOn, (domains) => this.removeDomains(domains));
  }

  protected removeDomains(domains: ReadonlySet<string>): void {
    this.text = linesWithout(this.text, domains);
  }

  /** What is to be sent. */
  @derived get all(): readonly string[] {
    const text = this.text.replaceAll('｜', '|');
    if (this.spec.duplicates === 'all') return nonBlankLines(text);
    return uniqueLines(text, this.spec.duplicates);
  }

  /** The parts of each line between its bars: the domain first. */
  @derived get parts(): readonly (readonly string[])[] {
    return this.all.map((line) => line.split('|').map((part) => part.trim()));
  }

  /** The lines with something in them, repeated ones too. */
  @derived get count(): number {
    return nonBlankLines(this.text).length;
  }

  /** What keeps the lines from being sent; `check` finds a fault of the page's own in them. */
  validate(
    check: (lines: readonly string[]) => string | false | undefined = () => undefined,
    none = `${t('请输入您要操作的域名')}！`,
  ): string | undefined {
    if (this.isImporting) return t('分组域名导入中，请稍后再试！');
    return (this.all.length === 0 ? none : check(this.all)) || undefined;
  }

  setText(text: string, max = this.spec.max ?? Infinity): void {
    const { skipBlank } = this.spec;
    const filled = skipBlank ? nonBlankLines(text) : [];
    if (!skipBlank) this.text = firstLines(text, max);
    else this.text = filled.length > max ? filled.slice(0, max).join('\n') : text;
  }

  /** Puts the domains of a group in place of what was typed; answers how many it has, also if not all of them fit. */
  async importGroup(group: Group, load: (id: string) => Promise<readonly string[]>): Promise<number> {
    this.isImporting = true;
    try {
      const domains = await load(group.id);
      batch(() => {
        this.setText(domains.join('\n'), this.spec.maxImported);
        this.group = group;
      });
      return domains.length;
    } finally {
      this.isImporting = false;
    }
  }
}

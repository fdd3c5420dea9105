import { toDisplayDomain } from '#/base/domain_names';
import { distinctLines, filledLines, firstLines } from '#/base/lines';
import { batch, derived, state } from './state';

interface LinesSpec {
  /** What the page was opened with. Until the user types, all of them stay, even more than `max`. */
  readonly domains?: readonly string[];
  /** More lines than this are cut off as they are typed. */
  readonly max?: number;
  /** Only lines with something in them count for `max`. */
  readonly skipBlank?: boolean;
  /** What is sent of repeated lines: the first one, however the others are written; one of each spelling; or all. */
  readonly repeats?: 'first' | 'spellings' | 'all';
}

/** A group of the user's domains. */
export interface Group {
  readonly id: string;
  readonly name: string;
}

/** Domains as a user types, pastes or imports them, one a line, with more after a "|" on some pages. */
export class DomainLines {
  @state accessor text = '';
  /** The last one that was imported. */
  @state accessor group: Group | undefined = undefined;
  @state accessor importing = false;

  constructor(private readonly spec: LinesSpec = {}) {
    this.text = (spec.domains ?? []).map(toDisplayDomain).join('\n');
  }

  /** What is to be sent. */
  @derived get all(): readonly string[] {
    const text = this.text.replaceAll('｜', '|');
    if (this.spec.repeats === 'all') return filledLines(text);
    if (this.spec.repeats === 'spellings') return [...new Set(filledLines(text))];
    return distinctLines(text);
  }

  /** The parts of each line between its bars: the domain first. */
  @derived get parts(): readonly (readonly string[])[] {
    return this.all.map((line) => line.split('|').map((part) => part.trim()));
  }

  /** The lines with something in them, repeated ones too. */
  @derived get count(): number {
    return filledLines(this.text).length;
  }

  type(text: string): void {
    const { max = Infinity, skipBlank } = this.spec;
    const filled = skipBlank ? filledLines(text) : [];
    if (!skipBlank) this.text = firstLines(text, max);
    else this.text = filled.length > max ? filled.slice(0, max).join('\n') : text;
  }

  /** Puts the domains of a group in place of what was typed; answers how many it has, also if not all of them fit. */
  async importGroup(group: Group, load: (id: string) => Promise<readonly string[]>): Promise<number> {
    this.importing = true;
    try {
      const domains = await load(group.id);
      batch(() => {
        this.type(domains.join('\n'));
        this.group = group;
      });
      return domains.length;
    } finally {
      this.importing = false;
    }
  }
}

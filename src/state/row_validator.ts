import type { PagedList } from './paged_list';
import { state } from './state';

/** Returns the error text. Any other result means that the field is valid. */
type Rule<Row> = (row: Row) => string | false | undefined;

/**
 * The rules for the fields of each row, for a list whose rows are edited and then sent together. The order matters:
 * each row shows only its first error.
 *
 *     readonly rules = new RowValidator(this.offers, {
 *       price: ({ ym, price }) => !price && t('请输入{name}的价格', { name: toDisplayDomain(ym) }),
 *     });
 */
export class RowValidator<Row, Field extends string> {
  /** The keys of the rows that were checked by `validate`. They show an error as long as they are invalid. */
  @state private accessor marked: ReadonlySet<string> = new Set();

  constructor(
    private readonly list: Pick<PagedList<Row, unknown>, 'key' | 'scrollTo'>,
    private readonly rules: Readonly<Record<Field, Rule<Row>>>,
  ) {}

  /**
   * Returns the first error text, and scrolls to its row. Returns undefined if all rows are valid. Call this before
   * sending, and show the text as a toast. From then on, each invalid row also marks its wrong field.
   */
  validate(rows: readonly Row[]): string | undefined {
    this.marked = new Set(rows.map(this.list.key));
    const wrong = rows.find((row) => this.firstError(row));
    if (!wrong) return undefined;
    this.list.scrollTo(this.list.key(wrong));
    return this.firstError(wrong)!.text;
  }

  /** Whether the field is marked as wrong. False before `validate` is called, and when the field is valid. */
  isWrong(field: Field, row: Row): boolean {
    return this.marked.has(this.list.key(row)) && this.firstError(row)?.field === field;
  }

  private firstError(row: Row): { readonly field: Field; readonly text: string } | undefined {
    for (const field of Object.keys(this.rules) as Field[]) {
      const text = this.rules[field](row);
      if (text) return { field, text };
    }
    return undefined;
  }
}

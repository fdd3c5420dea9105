import { computed } from '@preact/signals-core';
import { derived, state } from './state';

/**
 * The selection of a list, and the amounts that the user has typed for its rows, such as bids. When a row is removed or
 * replaced, its selection and its amount are removed or replaced together. Otherwise, a row could stay selected with a
 * wrong amount.
 * The selection stores only keys and reads the rows from the list, so the number of selected rows is always correct.
 */
export class RowSelection<Row> {
  @state private accessor keys: ReadonlySet<string> = new Set();
  @state private accessor typed: ReadonlyMap<string, string> = new Map();

  constructor(
    private readonly rows: () => readonly Row[],
    /** Returns a value for each row. Rows with the same value are selected together. */
    private readonly key: (row: Row) => string,
    readonly canSelect: (row: Row) => boolean = () => true,
    /** Whether "select all" skips the row. If this is true for all rows, "select all" selects all of them. */
    private readonly manualOnly: (row: Row) => boolean = () => false,
  ) {}

  /** The selected rows, in the order of the list. */
  @derived get selected(): readonly Row[] {
    const { keys } = this;
    if (keys.size === 0) return [];
    return this.rows().filter((row) => keys.has(this.key(row)) && this.canSelect(row));
  }

  private get selectedByAll(): readonly Row[] {
    const selectable = this.rows().filter(this.canSelect);
    const usual = selectable.filter((row) => !this.manualOnly(row));
    return usual.length > 0 ? usual : selectable;
  }

  @derived get isAllSelected(): boolean {
    if (this.selected.length === 0) return false;
    const isLeft = (row: Row) => !this.keys.has(this.key(row)) && this.canSelect(row);
    // This loop usually ends at one of the first rows. It must be fast, because the list can change with each reply.
    if (this.rows().some((row) => isLeft(row) && !this.manualOnly(row))) return false;
    return this.selected.some((row) => !this.manualOnly(row)) || !this.rows().some(isLeft);
  }

  /**
   * Whether the row is selected. A view that calls this renders again only when the result changes, not when other rows
   * are selected.
   */
  has(row: Row): boolean {
    return computed(() => this.keys.has(this.key(row)) && this.canSelect(row)).value;
  }

  toggle(row: Row): void {
    if (!this.canSelect(row)) return;
    const keys = new Set(this.keys);
    if (!keys.delete(this.key(row))) keys.add(this.key(row));
    this.keys = keys;
  }

  add(rows: readonly Row[]): void {
    this.keys = new Set([...this.keys, ...rows.map(this.key)]);
  }

  /** Returns the amount that the user has typed for this row. Undefined if there is none. */
  amountOf(row: Row): string | undefined {
    return this.typed.get(this.key(row));
  }
  type(amount: string, ...rows: readonly Row[]): void {
    this.typed = new Map([...this.typed, ...rows.map((row) => [this.key(row), amount] as const)]);
  }

  /** Deselects these rows and forgets their amounts. */
  remove(rows: readonly Row[]): void {
    const removed = new Set(rows.map(this.key));
    this.keepOnly((key) => !removed.has(key));
  }

  /** Passes the selection and the amount of a row on to the row that replaces it. The new row may have another key. */
  replace(row: Row, fresh: Row): void {
    const amount = this.amountOf(row);
    if (amount !== undefined) this.type(amount, fresh);
    if (this.keys.has(this.key(row))) this.add([fresh]);
  }

  toggleAll(): void {
    this.keys = new Set(this.isAllSelected ? [] : [...this.selected, ...this.selectedByAll].map(this.key));
  }

  /** Deselects all rows and forgets all amounts. */
  clear(): void {
    this.keepOnly(() => false);
  }

  /**
   * Removes the rows from the selection that are no longer in the list. Otherwise they would be selected if they came
   * back.
   */
  removeMissing(): void {
    const known = new Set(this.rows().filter(this.canSelect).map(this.key));
    this.keepOnly((key) => known.has(key));
  }

  private keepOnly(isKept: (key: string) => boolean): void {
    this.keys = new Set([...this.keys].filter(isKept));
    this.typed = new Map([...this.typed].filter(([key]) => isKept(key)));
  }
}

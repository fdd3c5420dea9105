import { computed } from '@preact/signals-core';
import { derived, state } from './state';

/**
 * The selection of a list. It stores only keys and reads the rows from the list, so the number of selected rows is
 * always correct.
 */
export class RowSelection<Row> {
  @state private accessor keys: ReadonlySet<string> = new Set();

  constructor(
    private readonly rows: () => readonly Row[],
    /** Rows with the same value are selected together. */
    private readonly key: (row: Row) => string,
    readonly canSelect: (row: Row) => boolean = () => true,
    /** Whether "select all" leaves out the row. If it would leave out all rows, it selects all of them. */
    private readonly manualOnly: (row: Row) => boolean = () => false,
  ) {}

  /** The selected rows, in the order of the list. */
  @derived get selected(): readonly Row[] {
    const { keys } = this;
    if (keys.size === 0) return [];
    return this.rows().filter((row) => keys.has(this.key(row)) && this.canSelect(row));
  }

  @derived private get selectedByAll(): readonly Row[] {
    const selectable = this.rows().filter(this.canSelect);
    const usual = selectable.filter((row) => !this.manualOnly(row));
    return usual.length > 0 ? usual : selectable;
  }

  @derived get isAllSelected(): boolean {
    return this.selected.length > 0 && this.selectedByAll.every((row) => this.keys.has(this.key(row)));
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

  remove(rows: readonly Row[]): void {
    const gone = new Set(rows.map(this.key));
    this.keys = new Set([...this.keys].filter((key) => !gone.has(key)));
  }

  toggleAll(): void {
    this.keys = new Set(this.isAllSelected ? [] : [...this.selected, ...this.selectedByAll].map(this.key));
  }

  clear(): void {
    this.keys = new Set();
  }

  /** Deselects the rows that are no longer in the list. Otherwise they would be selected if they came back. */
  removeMissing(): void {
    this.keys = new Set(this.selected.map(this.key));
  }
}

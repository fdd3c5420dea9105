import { computed } from '@preact/signals-core';
import { derived, state } from './state';

/** Which rows of a list are selected: kept beside the rows, so that count, "all" and the rows never disagree. */
export class RowSelection<Row> {
  @state private accessor keys: ReadonlySet<string> = new Set();

  constructor(
    private readonly rows: () => readonly Row[],
    /** Equal for rows that are selected together. */
    private readonly key: (row: Row) => string,
    readonly canSelect: (row: Row) => boolean = () => true,
    /** Selected only by itself, never with all. */
    private readonly manualOnly: (row: Row) => boolean = () => false,
  ) {}

  /** The selected rows, in the order of the list. */
  @derived get selected(): readonly Row[] {
    const { keys } = this;
    if (keys.size === 0) return [];
    return this.rows().filter((row) => keys.has(this.key(row)) && this.canSelect(row));
  }

  @derived private get selectable(): readonly Row[] {
    return this.rows().filter(this.canSelect);
  }
  @derived private get selectedByAll(): readonly Row[] {
    return this.selectable.filter((row) => !this.manualOnly(row));
  }
  /** There are rows to be selected, but none of them with all. */
  @derived get isManualOnly(): boolean {
    return this.selectable.length > 0 && this.selectedByAll.length === 0;
  }

  @derived get isAllSelected(): boolean {
    const { selected, selectedByAll, selectable } = this;
    const all = this.isManualOnly ? selectable : selectedByAll;
    return selected.length > 0 && all.every((row) => this.keys.has(this.key(row)));
  }

  /** The view of a row that asks is drawn again when its own selection changes, not at every other. */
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

  /** Forgets the rows that are no longer here, so that they don't come back selected. */
  removeMissing(): void {
    this.keys = new Set(this.selected.map(this.key));
  }
}

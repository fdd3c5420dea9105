import type { ComponentChildren } from 'preact';
import css from './side_menu.module.css';

interface SideMenuProps {
  readonly of: readonly {
    readonly name: string;
    /** Whether the menu item has a dot: the user has filled in something in this part of the form. */
    readonly marked?: boolean;
  }[];
  readonly chosen: number;
  readonly onChoose: (at: number) => void;
  /** The content of the selected part. */
  readonly children: ComponentChildren;
}

/** A menu with the parts of a long form, next to the selected part. */
export const SideMenu = ({ of: entries, chosen, onChoose, children }: SideMenuProps) => (
  <div class={css.both} data-fills>
    <div class={css.menu} role="tablist" aria-orientation="vertical">
      {entries.map(({ name, marked }, at) => (
        <button
          key={at}
          type="button"
          role="tab"
          aria-selected={at === chosen}
          class={css.entry}
          onClick={() => onChoose(at)}
        >
          <span>{name}</span>
          {marked && <i />}
        </button>
      ))}
    </div>
    {/* The `key` creates a new element for each part, so that each part starts at the top. */}
    <div key={chosen} class={css.part} role="tabpanel">
      {children}
    </div>
  </div>
);

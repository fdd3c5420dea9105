import type { ComponentChildren } from 'preact';
import css from './side_menu.module.css';

interface SideMenuProps {
  readonly of: readonly {
    readonly name: string;
    /** Something is set in this part. */
    readonly marked?: boolean;
  }[];
  readonly chosen: number;
  readonly onChoose: (at: number) => void;
  /** The chosen part. */
  readonly children: ComponentChildren;
}

/** The parts of a long form, beside the one that is in sight. */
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
    {/* Each part begins at its top. */}
    <div key={chosen} class={css.part} role="tabpanel">
      {children}
    </div>
  </div>
);

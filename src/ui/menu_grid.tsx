import type { ComponentChildren } from 'preact';
import { Button } from './button';
import css from './menu_grid.module.css';
import { Picture } from './picture';
import { iconAddRound, iconMinusStyle } from './pictures';

interface Entry {
  readonly name: string;
  readonly picture: ComponentChildren;
  /** What a tap does with the entry, where it opens nothing. */
  readonly mark?: 'add' | 'delete';
  readonly onTap: () => unknown;
}

/** Parts of the app by picture and name, four beside each other. */
export const MenuGrid = ({ of: entries }: { readonly of: readonly Entry[] }) => (
  <nav class={css.menu}>
    {entries.map(({ name, picture, mark, onTap }, at) => (
      <Button key={at} look="bare" onTap={onTap}>
        {picture}
        <span>{name}</span>
        {mark === 'add' && <Picture of={iconAddRound} size={16} />}
        {mark === 'delete' && <Picture of={iconMinusStyle} size={16} color="var(--error)" />}
      </Button>
    ))}
  </nav>
);

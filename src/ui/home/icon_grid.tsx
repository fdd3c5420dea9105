import type { ComponentChildren } from 'preact';
import { Badge } from '../basic/badge';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { iconAddRound, iconMinusStyle } from '../pictures';
import css from './icon_grid.module.css';

interface MenuItem {
  readonly text: ComponentChildren;
  /** An icon of the app, or an element such as an `Image` from the server. */
  readonly picture: ComponentChildren;
  /** The number on the item's badge. 0 by default, which shows no badge. */
  readonly count?: number;
  /** A small icon in the corner of the item, which shows that a tap adds or deletes it. By default there is none. */
  readonly mark?: 'add' | 'delete';
  readonly onTap: () => unknown;
}

interface IconGridProps {
  readonly of: readonly MenuItem[];
  /** The number of placeholders before the items while more items are loading. */
  readonly coming?: number;
  /** The number of columns. 4 by default. */
  readonly columns?: number;
  /** Whether the icons are small and on a round background. Used for actions instead of links to pages. */
  readonly round?: boolean;
  /** Whether the icons are gold, as for gold members. */
  readonly gold?: boolean;
}

/** A grid of icons with names, which open parts of the app or start actions. */
export const IconGrid = ({ of: items, coming = 0, columns = 4, round, gold }: IconGridProps) => (
  <nav
    class={round ? `${css.menu} ${css.round}` : css.menu}
    data-gold={gold}
    style={{ gridTemplateColumns: `repeat(${columns}, 1fr)` }}
  >
    {Array.from({ length: coming }, (_, at) => (
      <i key={`coming ${at}`} />
    ))}
    {items.map((item, at) => (
      <Item key={typeof item.text === 'string' ? item.text : at} {...item} size={round ? 20 : 28} />
    ))}
  </nav>
);

/** The bar at the bottom of a detail page, with the actions for the item that the page shows. */
export const ActionBar = ({ of: items }: Pick<IconGridProps, 'of'>) => (
  <footer class={css.bar}>
    {items.map((item, at) => (
      <Item key={at} {...item} size={24} />
    ))}
  </footer>
);

const Item = ({ text, picture, count = 0, mark, onTap, size }: MenuItem & { readonly size: number }) => (
  <Button variant="bare" inTurn={mark === 'delete'} onTap={onTap}>
    {typeof picture === 'string' ? <Icon of={picture} size={size} /> : picture}
    <span>{text}</span>
    <Badge of={count} />
    {mark === 'add' && <Icon of={iconAddRound} size={16} color="var(--primary)" />}
    {mark === 'delete' && <Icon of={iconMinusStyle} size={16} color="var(--error)" />}
  </Button>
);

import type { ComponentChildren } from 'preact';
import { Badge } from '../basic/badge';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { iconAddRound, iconMinusStyle } from '../pictures';
import css from './icon_grid.module.css';

interface MenuItem {
  readonly text: ComponentChildren;
  /** One of the app's own, or a view such as an `Image` of the server. */
  readonly picture: ComponentChildren;
  /** How many things wait there. */
  readonly count?: number;
  /** What a tap does with the item, where it opens nothing. */
  readonly mark?: 'add' | 'delete';
  readonly onTap: () => unknown;
}

interface IconGridProps {
  readonly of: readonly MenuItem[];
  /** How many more there will be before them, as soon as they have come. */
  readonly coming?: number;
  /** How many stand beside each other. */
  readonly columns?: number;
  /** Small pictures on a round ground, for what is done rather than opened. */
  readonly round?: boolean;
  /** The pictures are those of a member of rank. */
  readonly gold?: boolean;
}

/** Parts of the app by picture and name. */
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

/** What can be done with the thing that a page shows, at the foot of that page. */
export const ActionBar = ({ of: items }: Pick<IconGridProps, 'of'>) => (
  <footer class={css.bar}>
    {items.map((item, at) => (
      <Item key={at} {...item} size={24} />
    ))}
  </footer>
);

const Item = ({ text, picture, count = 0, mark, onTap, size }: MenuItem & { readonly size: number }) => (
  <Button variant="bare" onTap={onTap}>
    {typeof picture === 'string' ? <Icon of={picture} size={size} /> : picture}
    <span>{text}</span>
    <Badge of={count} />
    {mark === 'add' && <Icon of={iconAddRound} size={16} color="var(--primary)" />}
    {mark === 'delete' && <Icon of={iconMinusStyle} size={16} color="var(--error)" />}
  </Button>
);

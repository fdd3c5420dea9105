import { Button } from './button';
import css from './picture_menu.module.css';
import { Picture } from './picture';

interface MenuItem {
  readonly text: string;
  readonly picture: string;
  readonly onTap: () => unknown;
  /** How many things wait there. */
  readonly count?: number;
}

/** Pictures with their names: four beside each other, or all of them in the bar at the foot of a page. */
export const PictureMenu = ({
  of: items,
  columns = 4,
}: {
  readonly of: readonly MenuItem[];
  readonly columns?: number;
}) => (
  <nav class={css.menu} style={{ gridTemplateColumns: `repeat(${columns}, 1fr)` }}>
    {items.map(({ text, picture, onTap, count = 0 }) => (
      <Button key={text} look="bare" onTap={onTap}>
        <Picture of={picture} size={24} />
        {text}
        {count > 0 && <b class={css.count}>{count > 99 ? '99+' : count}</b>}
      </Button>
    ))}
  </nav>
);

/** What can be done with the thing that a page shows. */
export const ActionBar = ({ of: items }: { readonly of: readonly MenuItem[] }) => (
  <footer class={css.bar}>
    <PictureMenu of={items} columns={items.length} />
  </footer>
);

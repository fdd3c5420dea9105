import type { ComponentChildren } from 'preact';
import { t } from '#/base/texts';
import { Button } from './button';
import { Bottom } from './layout';
import css from './menus.module.css';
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

/** At the foot of the market's lists. */
export const MarketButtons = ({
  onAll,
  onFilter,
}: {
  readonly onAll: () => unknown;
  readonly onFilter: () => unknown;
}) => (
  <Bottom>
    <Button wide onTap={onAll}>
      {t('查看所有域名')}
    </Button>
    <Button wide look="plain" onTap={onFilter}>
      {t('筛选域名')}
    </Button>
  </Bottom>
);

interface Counter {
  readonly text: ComponentChildren;
  readonly count: number;
  readonly onTap: () => unknown;
}

/** Two counters that lead to what they count, above a list of the market. */
export const Counters = ({ of: counters }: { readonly of: readonly [Counter, Counter] }) => (
  <nav class={css.counters}>
    {counters.map(({ text, count, onTap }, at) => (
      <Button key={at} look="bare" onTap={onTap}>
        {text} <b>{count}</b>
      </Button>
    ))}
  </nav>
);

import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';
import { Badge } from '../basic/badge';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { iconDomainCart, iconFilter } from '../pictures';
import css from './found_list.module.css';

interface CartButtonProps {
  readonly text: string;
  readonly count: number;
  readonly onTap: () => unknown;
}

/** In the bar of a page: the cart, and how much is in it. */
export const CartButton = ({ text, count, onTap }: CartButtonProps) => (
  <Button variant="bare" onTap={onTap}>
    <span class={css.cart}>
      <Icon of={iconDomainCart} size={18} />
      {text}
      <Badge of={count} />
    </span>
  </Button>
);

/** Floats at the right edge of a list. Its last row is a `LastRow`, which can be pulled up from under it. */
export const FloatingFilter = ({ onTap }: { readonly onTap: () => unknown }) => (
  <div class={css.filter}>
    <Button variant="bare" onTap={onTap}>
      <Icon of={iconFilter} size={16} color="var(--white)" />
      {t('筛选')}
    </Button>
  </div>
);
export const LastRow = ({ children }: { readonly children: ComponentChildren }) => (
  <div class={css.last}>{children}</div>
);

/** Rows in a sheet; they scroll there. */
export const SheetRows = ({ children }: { readonly children: ComponentChildren }) => (
  <div class={css.held}>{children}</div>
);

interface SwipeToRemoveProps {
  readonly onRemove: () => unknown;
  readonly children: ComponentChildren;
}

/** A row that can be pushed aside, and so out. */
export const SwipeToRemove = ({ onRemove, children }: SwipeToRemoveProps) => (
  <div class={css.swiped}>
    <div>{children}</div>
    <button type="button" onClick={onRemove}>
      {t('移除')}
    </button>
  </div>
);

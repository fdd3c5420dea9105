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

/** The button in the top bar that opens the cart. Its badge shows the number of items. */
export const CartButton = ({ text, count, onTap }: CartButtonProps) => (
  <Button variant="bare" onTap={onTap}>
    <span class={css.cart}>
      <Icon of={iconDomainCart} size={18} />
      {text}
      <Badge of={count} />
    </span>
  </Button>
);

/**
 * A filter button that floats at the right edge of a list. Use a `LastRow` as the last row: it adds space below, so
 * that the user can scroll the last row out from under the button.
 */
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

/** A scrollable list of rows inside a sheet. */
export const SheetRows = ({ children }: { readonly children: ComponentChildren }) => (
  <div class={css.held}>{children}</div>
);

interface SwipeToRemoveProps {
  readonly onRemove: () => unknown;
  readonly children: ComponentChildren;
}

/** A row that the user swipes to the side to show the button that removes it. */
export const SwipeToRemove = ({ onRemove, children }: SwipeToRemoveProps) => (
  <div class={css.swiped}>
    <div>{children}</div>
    <button type="button" onClick={onRemove}>
      {t('移除')}
    </button>
  </div>
);

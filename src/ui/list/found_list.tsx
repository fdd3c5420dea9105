import type { ComponentChildren } from 'preact';
import { t } from '#/base/texts';
import { Button } from '../basic/button';
import { Count } from '../basic/count';
import { Picture } from '../basic/picture';
import { iconDomainCart, iconFilter } from '../pictures';
import css from './found_list.module.css';

interface CartButtonProps {
  readonly text: string;
  readonly count: number;
  readonly onTap: () => unknown;
}

/** In the bar of a page: the cart, and how much is in it. */
export const CartButton = ({ text, count, onTap }: CartButtonProps) => (
  <Button look="bare" onTap={onTap}>
    <span class={css.cart}>
      <Picture of={iconDomainCart} size={18} />
      {text}
      <Count of={count} />
    </span>
  </Button>
);

/** Floats at the right edge of a list. Its last row is a `LastRow`, which can be pulled up from under it. */
export const FloatingFilter = ({ onTap }: { readonly onTap: () => unknown }) => (
  <div class={css.filter}>
    <Button look="bare" onTap={onTap}>
      <Picture of={iconFilter} size={16} color="var(--white)" />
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

interface PushedAsideProps {
  readonly onRemove: () => unknown;
  readonly children: ComponentChildren;
}

/** A row that can be pushed aside, and so out. */
export const PushedAside = ({ onRemove, children }: PushedAsideProps) => (
  <div class={css.swiped}>
    <div>{children}</div>
    <button type="button" onClick={onRemove}>
      {t('移除')}
    </button>
  </div>
);

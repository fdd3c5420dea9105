import type { ComponentChildren } from 'preact';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { iconMinArrowRight } from '../pictures';
import css from './box_row.module.css';

interface BoxRowProps {
  readonly onTap: () => unknown;
  readonly children: ComponentChildren;
}

/** A row outside the cards of a form. A tap opens a setting that isn't part of the form. */
export const BoxRow = ({ onTap, children }: BoxRowProps) => (
  <div class={css.box}>
    <Button variant="bare" onTap={onTap}>
      {children}
      <Icon of={iconMinArrowRight} size={18} color="var(--hint)" />
    </Button>
  </div>
);

import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { icListCollapse, icListExpand, iconArrowDown, iconArrowUp } from '../pictures';
import css from './collapse.module.css';

interface CollapseProps {
  readonly title: ComponentChildren;
  /** A text next to the arrow, such as the values that are selected inside the card. */
  readonly hint?: string;
  /** Whether the card is open at first. If the value changes later, the card opens or closes. False by default. */
  readonly open?: boolean;
  readonly onToggle?: (open: boolean) => unknown;
  readonly children: ComponentChildren;
}

/** A card that shows only its title until the user taps it. */
export function Collapse({ title, hint, open: wanted = false, onToggle, children }: CollapseProps) {
  const [own, setOwn] = useState({ open: wanted, wanted });
  const open = own.wanted === wanted ? own.open : wanted;
  const toggle = () => {
    setOwn({ open: !open, wanted });
    return onToggle?.(!open);
  };
  return (
    <section class={css.fold}>
      <button type="button" aria-expanded={open} onClick={toggle}>
        <b>{title}</b>
        {hint && <span>{hint}</span>}
        <Icon
          of={open ? iconArrowUp : iconArrowDown}
          size={16}
          color={open ? 'var(--link)' : 'var(--hint)'}
        />
      </button>
      {open && <div>{children}</div>}
    </section>
  );
}

interface ExpandRowsToggleProps {
  readonly open: boolean;
  readonly onTap: () => unknown;
}

/** The button at the edge of a list that shows or hides the details of all rows. */
export const ExpandRowsToggle = ({ open, onTap }: ExpandRowsToggleProps) => (
  <div class={css.side} data-side>
    <Button variant="bare" onTap={onTap}>
      <Icon of={open ? icListExpand : icListCollapse} size={16} />
      {open ? t('收起') : t('展开')}
    </Button>
  </div>
);

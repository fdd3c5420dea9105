import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import { t } from '#/base/texts';
import { Button } from '../basic/button';
import { Picture } from '../basic/picture';
import { iconArrowDown, iconArrowUp, icListCollapse, icListExpand } from '../pictures';
import css from './fold.module.css';

interface FoldProps {
  readonly title: ComponentChildren;
  /** Beside the arrow, such as what is chosen inside. */
  readonly hint?: string;
  /** For a page that keeps it itself; else it starts as this says. */
  readonly open?: boolean;
  readonly onToggle?: (open: boolean) => unknown;
  readonly children: ComponentChildren;
}

/** A card whose content is folded away until its title is tapped. */
export function Fold({ title, hint, open: wanted = false, onToggle, children }: FoldProps) {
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
        <Picture
          of={open ? iconArrowUp : iconArrowDown}
          size={16}
          color={open ? 'var(--link)' : 'var(--hint)'}
        />
      </button>
      {open && <div>{children}</div>}
    </section>
  );
}

interface SideTabProps {
  /** Whether the rows show all their details. */
  readonly open: boolean;
  readonly onTap: () => unknown;
}

/** Stands at the edge of a list and switches its rows between their full and their short form. */
export const SideTab = ({ open, onTap }: SideTabProps) => (
  <div class={css.side} data-side>
    <Button look="bare" onTap={onTap}>
      <Picture of={open ? icListExpand : icListCollapse} size={16} />
      {open ? t('收起') : t('展开')}
    </Button>
  </div>
);

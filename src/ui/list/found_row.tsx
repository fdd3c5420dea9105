import type { ComponentChildren } from 'preact';
import { toDisplayDomain } from '#/base/domain_names';
import { Button } from '../basic/button';
import { Checkbox } from '../basic/checkbox';
import { Icon } from '../basic/icon';
import { iconAddRound, iconMinusRound } from '../pictures';
import { DomainName } from '../text/names';
import css from './found_row.module.css';

interface FoundRowProps {
  readonly domain: string;
  readonly selected: boolean;
  /** It can't be selected. */
  readonly unavailable: boolean;
  readonly onToggle: () => void;
  /** How it stands, below its name. */
  readonly about?: ComponentChildren;
  /** What can be done about it. */
  readonly children: ComponentChildren;
}

/** A name that a search has found: a card that keeps its height, whatever is known of it by now. */
export const FoundRow = ({ domain, selected, unavailable, onToggle, about, children }: FoundRowProps) => (
  <article class={css.item} data-chosen={selected}>
    <Checkbox checked={selected} unavailable={unavailable} onTap={onToggle} label={toDisplayDomain(domain)} />
    <div class={css.name}>
      <div>
        <DomainName ellipsis name={domain} selectable />
      </div>
      {about && <p>{about}</p>}
    </div>
    <div class={css.end}>{children}</div>
  </article>
);

interface FoundActionProps {
  readonly text: string;
  /** What is sold by others has the same colours in both brands. */
  readonly variant?: 'sale' | 'market';
  readonly onTap?: () => unknown;
}

export const FoundAction = ({ text, variant, onTap }: FoundActionProps) => (
  <div class={variant && css[variant]}>
    <Button variant="plain" size="small" onTap={onTap}>
      {text}
    </Button>
  </div>
);

interface CartSwitchProps {
  readonly on: boolean;
  readonly label: string;
  readonly onTap: () => unknown;
}

/** Puts something into the cart, or takes it out again. */
export const CartSwitch = ({ on, label, onTap }: CartSwitchProps) => (
  <Button variant="bare" label={label} onTap={onTap}>
    <span class={css.cart}>
      <Icon of={on ? iconMinusRound : iconAddRound} size={22} color={on ? 'var(--subtitle)' : undefined} />
    </span>
  </Button>
);

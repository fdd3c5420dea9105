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
  /** Whether the domain can't be selected. */
  readonly unavailable: boolean;
  readonly onToggle: () => void;
  /** The status of the domain, shown below its name. */
  readonly about?: ComponentChildren;
  /** The buttons for the domain. */
  readonly children: ComponentChildren;
}

/** A domain in the results of a search. The card has the same height before and after the status has loaded. */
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
  /**
   * The colour of the button. `sale` and `market` are for domains that other people sell: these colours are the same in
   * both brands.
   */
  readonly variant?: 'sale' | 'market';
  readonly onTap?: () => unknown;
}

export const FoundAction = ({ text, variant, onTap }: FoundActionProps) => (
  <div class={variant ? `${css.action} ${css[variant]}` : css.action}>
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

/** A button that adds an item to the cart, or removes it. */
export const CartSwitch = ({ on, label, onTap }: CartSwitchProps) => (
  <Button variant="bare" preventDoubleTap label={label} onTap={onTap}>
    <span class={css.cart}>
      <Icon of={on ? iconMinusRound : iconAddRound} size={22} color={on ? 'var(--subtitle)' : undefined} />
    </span>
  </Button>
);

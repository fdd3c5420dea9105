import type { ComponentChildren } from 'preact';
import { toDisplayDomain } from '#/base/domain_names';
import { Button } from '../basic/button';
import { Check } from '../basic/check';
import { Picture } from '../basic/picture';
import { iconAddRound, iconMinusRound } from '../pictures';
import { DomainName } from '../text/names';
import css from './found_row.module.css';

interface FoundRowProps {
  readonly domain: string;
  readonly chosen: boolean;
  /** It can't be ticked. */
  readonly refused: boolean;
  readonly onTick: () => void;
  /** How it stands, below its name. */
  readonly about?: ComponentChildren;
  /** What can be done about it. */
  readonly children: ComponentChildren;
}

/** A name that a search has found: a card that keeps its height, whatever is known of it by now. */
export const FoundRow = ({ domain, chosen, refused, onTick, about, children }: FoundRowProps) => (
  <article class={css.item} data-chosen={chosen}>
    <Check on={chosen} refused={refused} onTap={onTick} label={toDisplayDomain(domain)} />
    <div class={css.name}>
      <div>
        <DomainName short name={domain} selectable />
      </div>
      {about && <p>{about}</p>}
    </div>
    <div class={css.end}>{children}</div>
  </article>
);

interface FoundActionProps {
  readonly text: string;
  /** What is sold by others has the same colours in both brands. */
  readonly look?: 'sale' | 'market';
  readonly onTap?: () => unknown;
}

export const FoundAction = ({ text, look, onTap }: FoundActionProps) => (
  <div class={look && css[look]}>
    <Button look="plain" size="small" onTap={onTap}>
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
  <Button look="bare" label={label} onTap={onTap}>
    <span class={css.cart}>
      <Picture of={on ? iconMinusRound : iconAddRound} size={22} color={on ? 'var(--subtitle)' : undefined} />
    </span>
  </Button>
);

import { toDisplayDomain } from '#/base/domain_names';
import { Icon } from '../basic/icon';
import { icSearchHotBidding, icSearchHotRush } from '../pictures';
import css from './hot_names.module.css';

const PICTURES = { rush: icSearchHotRush, bidding: icSearchHotBidding } as const;

interface HotNamesProps {
  readonly variant: keyof typeof PICTURES;
  readonly title: string;
  readonly of: readonly { readonly name: string; readonly onTap: () => unknown }[];
}

/** Domains that are popular today. */
export const HotNames = ({ variant, title, of: names }: HotNamesProps) => (
  <section class={`${css.card} ${css[variant]}`}>
    <h2>
      <Icon of={PICTURES[variant]} />
      {title}
    </h2>
    <div>
      {names.map(({ name, onTap }) => (
        <button key={name} type="button" onClick={onTap}>
          {toDisplayDomain(name)}
        </button>
      ))}
    </div>
  </section>
);

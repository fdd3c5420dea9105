import { toDisplayDomain } from '#/base/domain_names';
import { Picture } from '../basic/picture';
import { icSearchHotBidding, icSearchHotRush } from '../pictures';
import css from './hot_names.module.css';

const PICTURES = { rush: icSearchHotRush, bidding: icSearchHotBidding } as const;

interface HotNamesProps {
  readonly look: keyof typeof PICTURES;
  readonly title: string;
  readonly of: readonly { readonly name: string; readonly onTap: () => unknown }[];
}

/** Domains that many people look at today. */
export const HotNames = ({ look, title, of: names }: HotNamesProps) => (
  <section class={`${css.card} ${css[look]}`}>
    <h2>
      <Picture of={PICTURES[look]} />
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

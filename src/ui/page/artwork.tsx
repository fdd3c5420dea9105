import { currentBrand } from '#/base/settings';
import { Icon } from '../basic/icon';
import { waves } from '../pictures';
import css from './artwork.module.css';

interface ArtworkProps {
  /** `art` is strong, under few words; on `paper` a whole page can stand; `gold` is dark, for members of rank. */
  readonly variant: 'art' | 'paper' | 'gold';
  /** In pixels below the system's bar; without it down to the lower edge. */
  readonly height?: number;
  /**
   * From where the waves go out, in pixels below the system's bar: the dot after a name or a greeting. Below 0, x counts
   * from the right edge. Where nothing greets, there are none.
   */
  readonly dot?: readonly [x: number, y: number];
  /** Nothing stands right before the dot, so the waves go out to all sides. */
  readonly whole?: boolean;
}

/** The ground of the few pages that greet: a dot and its waves, which leave the words before it alone. */
export const Artwork = ({ variant, height, dot, whole }: ArtworkProps) => (
  <div class={css.ground} data-look={variant} style={{ '--height': height && `${height}px` }}>
    {dot && (
      <div class={css.waves} data-whole={whole} style={{ '--x': across(dot[0]), '--y': `${dot[1]}px` }}>
        <Icon of={waves} size={660} />
      </div>
    )}
  </div>
);

const across = (x: number) => (x < 0 ? `(100% + ${x}px)` : `${x}px`);

/** The name and its dot. */
export const Logo = () => <b class={css.logo}>{currentBrand() === 'korvan' ? 'Korvan' : 'Sorvi'}</b>;

import { currentBrand } from '#/base/settings';
import { Icon } from '../basic/icon';
import { waves } from '../pictures';
import css from './artwork.module.css';

interface ArtworkProps {
  /**
   * The colours of the artwork. `art` has strong colours, for a short title. `paper` is light enough for the content of
   * a whole page. `gold` is dark, for gold members.
   */
  readonly variant: 'art' | 'paper' | 'gold';
  /** The height below the status bar, in pixels. By default the artwork fills its container. */
  readonly height?: number;
  /**
   * The centre of the waves, in pixels from the left edge and from the status bar. A negative x counts from the right
   * edge. By default there are no waves.
   */
  readonly dot?: readonly [x: number, y: number];
  /**
   * Whether the waves spread to all sides. By default they spread only to the right, so that they don't cover the text
   * on the left.
   */
  readonly whole?: boolean;
}

/** The decorated background of a few pages, such as the home page: a dot with waves around it. */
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

/** The name of the brand, followed by a dot. */
export const Logo = () => <b class={css.logo}>{currentBrand() === 'korvan' ? 'Korvan' : 'Sorvi'}</b>;

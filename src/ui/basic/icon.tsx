import { t } from '#/base/i18n';
import css from './icon.module.css';

interface IconProps {
  /** The source text of an SVG, from `#/ui/pictures`. */
  readonly of: string;
  /**
   * The size in pixels: one number for a square, or width and height. `full` fills the parent element. By default 20.
   */
  readonly size?: number | readonly [width: number, height: number] | 'full';
  /**
   * The colour of the whole icon. By default, the icon uses the colour of the surrounding text and the accent colour.
   */
  readonly color?: string;
}

/**
 * A picture that is part of the app. Screen readers ignore it: a text next to it, or the `label` of its button, says
 * what it means.
 */
export function Icon({ of: svg, size = 20, color }: IconProps) {
  const side = size === 'full' ? '100%' : size;
  const [width, height] = typeof side === 'object' ? side : [side, side];
  return (
    <i
      class={css.picture}
      style={{ width, height, color, '--accent': color }}
      aria-hidden
      dangerouslySetInnerHTML={{ __html: inOwnLanguage(svg) }}
    />
  );
}

const inOwnLanguage = (svg: string) =>
  svg.replace(/(<text[^>]*>)([^<]+)/g, (_, open: string, words: string) => open + t(words));

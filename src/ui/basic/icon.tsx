import { t } from '#/base/i18n';
import css from './icon.module.css';

interface IconProps {
  /** Its SVG, from `#/ui/pictures`. */
  readonly of: string;
  /** In pixels: both sides, or width and height. A `full` one fills what it stands in. */
  readonly size?: number | readonly [width: number, height: number] | 'full';
  /** In place of the colour of the text around it, and of the accent in it. */
  readonly color?: string;
}

/** Artwork of the app. Beside a text it says nothing of its own; alone in a button, the button has a label. */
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

import type { ComponentChildren, Ref } from 'preact';
import { t } from '#/base/i18n';
import { iconDropDown, iconDropUp } from '../pictures';
import css from './chips.module.css';
import { Icon } from './icon';

interface ChipSectionProps {
  readonly title: string;
  /** A button at the end of the title line. */
  readonly end: ComponentChildren;
  readonly children: ComponentChildren;
}

/** Chips under a title, for example the latest searches. */
export const ChipSection = ({ title, end, children }: ChipSectionProps) => (
  <section class={css.section}>
    <header>
      <b>{title}</b>
      {end}
    </header>
    {children}
  </section>
);

interface ChipsProps {
  /** The space between two chips in a line, in pixels. 6 by default. */
  readonly gap?: number;
  readonly box?: Ref<HTMLDivElement>;
  readonly children: ComponentChildren;
}

/** Places chips next to each other, on as many lines as they need. */
export const Chips = ({ gap, box, children }: ChipsProps) => (
  <div ref={box} class={css.chips} style={{ columnGap: gap }}>
    {children}
  </div>
);

interface ChipProps {
  /** Whether the chip is selected. Undefined for a chip that can't be selected. */
  readonly selected?: boolean;
  /** Whether the chip is blue on a pale background, for example because it opens another page. */
  readonly tinted?: boolean;
  readonly onTap: () => unknown;
  readonly children: ComponentChildren;
}

export const Chip = ({ selected, tinted, onTap, children }: ChipProps) => (
  <button
    type="button"
    class={tinted ? `${css.chip} ${css.tinted}` : css.chip}
    aria-pressed={selected}
    onClick={onTap}
  >
    <span>{children}</span>
  </button>
);

/** The last chip of a collapsible list. A tap shows all chips, or only the first chips again. */
export const ExpandChip = ({ folded, onTap }: { readonly folded: boolean; readonly onTap: () => void }) => (
  <button type="button" class={css.chip} aria-label={folded ? t('展开') : t('收起')} onClick={onTap}>
    <Icon of={folded ? iconDropDown : iconDropUp} size={12} />
  </button>
);

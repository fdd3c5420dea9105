import type { ComponentChildren, Ref } from 'preact';
import { t } from '#/base/i18n';
import { iconDropDown, iconDropUp } from '../pictures';
import css from './chips.module.css';
import { Icon } from './icon';

interface ChipSectionProps {
  readonly title: string;
  /** A button at the end of the title. */
  readonly end: ComponentChildren;
  readonly children: ComponentChildren;
}

/** Chips under a title, such as searches to do again. */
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
  readonly gap?: number;
  readonly box?: Ref<HTMLDivElement>;
  readonly children: ComponentChildren;
}

/** Short texts to tap, one after another, in as many lines as they need. */
export const Chips = ({ gap, box, children }: ChipsProps) => (
  <div ref={box} class={css.chips} style={{ gap }}>
    {children}
  </div>
);

interface ChipProps {
  /** For one that can be chosen: whether it is. */
  readonly selected?: boolean;
  /** Leads on: blue on a pale ground. */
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

/** The last chip, where only the first ones are in sight. */
export const ExpandChip = ({ folded, onTap }: { readonly folded: boolean; readonly onTap: () => void }) => (
  <button type="button" class={css.chip} aria-label={folded ? t('展开') : t('收起')} onClick={onTap}>
    <Icon of={folded ? iconDropDown : iconDropUp} size={12} />
  </button>
);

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

interface PinnedChipsProps<Item> {
  /** The items for each choice, such as the banks for each payment method. Choices without items can be left out. */
  readonly sets: Readonly<Record<string, readonly Item[]>>;
  /** The selected choice. The chips show the items of this choice. */
  readonly value: string | undefined;
  readonly chip: (item: Item) => ComponentChildren;
  /** The space between two chips in a line, in pixels. 6 by default. */
  readonly gap?: number;
  readonly children: ComponentChildren;
}

/**
 * Shows `children`, a long list of choices, and below it the chips for the selected choice. The chips stay at the
 * bottom of the screen while the user scrolls through the choices.
 *
 * The space for the chips is always high enough for the largest set. So a tap on a choice doesn't move or cover the
 * choices.
 */
export const PinnedChips = <Item,>({ sets, value, chip, gap, children }: PinnedChipsProps<Item>) =>
  Object.values(sets).every(({ length }) => length === 0) ? (
    <>{children}</>
  ) : (
    <div>
      {children}
      <div class={css.pinned} style={{ visibility: value && sets[value]?.length ? undefined : 'hidden' }}>
        {Object.entries(sets).map(([choice, items]) => (
          <div key={choice} style={{ visibility: choice === value ? undefined : 'hidden' }}>
            <Chips gap={gap}>{items.map(chip)}</Chips>
          </div>
        ))}
      </div>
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

/**
 * The last chip of a list that can be collapsed. If the list is collapsed, a tap shows all chips. Otherwise, a tap
 * collapses the list.
 */
export const ExpandChip = ({ folded, onTap }: { readonly folded: boolean; readonly onTap: () => void }) => (
  <button
    type="button"
    class={css.chip}
    aria-label={folded ? t('展开') : t('收起')}
    aria-expanded={!folded}
    onClick={onTap}
  >
    <Icon of={folded ? iconDropDown : iconDropUp} size={12} />
  </button>
);

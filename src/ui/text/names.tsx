import type { ComponentChildren } from 'preact';
import { toAsciiDomain, toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { amountText } from '#/base/money';
import { Button } from '../basic/button';
import { domainLookUps } from './look_ups';
import css from './names.module.css';
import { SelectableText } from './selectable_text';
import type { Tone } from './text';
import { textWidth } from './text_width';

interface DomainNameProps {
  /** The domain as the server writes it, maybe in Punycode. It is shown in Unicode. */
  readonly name: string;
  readonly size?: number;
  /** Whether the name stays on one line, as in a list. A name that is too long is cut in the middle. */
  readonly ellipsis?: boolean;
  /** Whether "l" is shown as "L", which looks less like "1". The pages of the markets do this. */
  readonly capitalL?: boolean;
  /**
   * Whether a long press copies the domain and shows a menu to look it up. A domain with a Punycode form is copied in
   * Punycode.
   */
  readonly selectable?: boolean;
  /** Called when the user taps a `selectable` name. The element around the name doesn't get this tap. */
  readonly onTap?: () => unknown;
}

/**
 * Names that are longer than this are cut in the middle. All other names are cut before their ending. Measured by
 * `textWidth`.
 */
const LONG = 9;

/**
 * A domain name in large, bold letters. A long name wraps to the next line, if possible after a hyphen. If it is cut
 * instead, the ending such as ".com" stays visible, because the price depends on it.
 */
export function DomainName({ name, size = 16, ellipsis, capitalL, selectable, onTap }: DomainNameProps) {
  const display = toDisplayDomain(name);
  const shown = capitalL ? display.replaceAll('l', 'L') : display;
  const dot = shown.indexOf('.');
  const [own, ending] = dot < 0 ? [shown, ''] : [shown.slice(0, dot), shown.slice(dot)];
  const isLong = ellipsis && textWidth(own) > LONG;
  const start = isLong ? [...own].slice(0, /[\u2e80-\uffff]/.test(own) ? 3 : 8).join('') : own;
  const lastWord = own.lastIndexOf('-') + 1;
  const words = (
    <b
      class={ellipsis ? `${css.domain} ${css.short}` : css.domain}
      style={{ fontSize: size, lineHeight: Math.round(size * 1.4) / size }}
      title={shown}
      aria-label={shown} // without this label, a screen reader would read the parts of the name separately
    >
      {ellipsis ? (
        <>
          <span class={isLong ? css.start : undefined}>{start}</span>
          {isLong && (
            <span dir="rtl">
              <bdi dir="ltr">{own.slice(start.length)}</bdi>
            </span>
          )}
          <i>{ending}</i>
        </>
      ) : (
        <>
          {own.slice(0, lastWord)}
          <span class={css.whole}>
            {own.slice(lastWord)}
            <wbr />
            <i>{ending}</i>
          </span>
        </>
      )}
    </b>
  );
  if (!selectable) return words;
  return (
    <SelectableText whole={toAsciiDomain(name)} menu={domainLookUps()} onTap={onTap}>
      {words}
    </SelectableText>
  );
}

interface AmountProps {
  /** The amount. If it is unknown, "--" is shown. */
  readonly value: number | string | undefined;
  /** The font size. Use 24 only for one amount on each page. */
  readonly size?: number;
  /** The currency sign. "¥" is shown before the amount, "元" after it. */
  readonly unit?: '¥' | '元';
  readonly tone?: Tone;
}

export function Amount({ value, size = 16, unit = '¥', tone = 'amount' }: AmountProps) {
  const sign = <small>{t(unit)}</small>;
  return (
    <b class={css.amount} style={{ fontSize: size, color: `var(--${tone})` }}>
      {unit === '¥' && sign}
      {amountText(value)}
      {unit === '元' && sign}
    </b>
  );
}

/**
 * The colour for a kind of state. Green: successful. Orange: needs attention soon. Blue: in progress. Red: failed.
 * Grey: inactive.
 */
export type TagTone = 'success' | 'warning' | 'link' | 'error' | 'content' | 'rest' | 'primary';

interface TagProps {
  readonly tone?: TagTone;
  /** Whether the text is struck through, because the state has ended or will end soon. */
  readonly gone?: boolean;
  /** Called when the user taps the label, to open a page about the state. */
  readonly onTap?: () => unknown;
  readonly children: ComponentChildren;
}

/** A small coloured label that shows a state. */
export function Tag({ tone = 'content', gone, onTap, children }: TagProps) {
  const tag = (
    <em
      class={gone ? `${css.tag} ${css.gone}` : css.tag}
      style={{ color: `var(--${tone})`, background: `var(--${tone}-tint)` }}
    >
      {children}
    </em>
  );
  if (!onTap) return tag;
  return (
    <div class={css.tapped}>
      <Button variant="bare" onTap={onTap}>
        {tag}
      </Button>
    </div>
  );
}

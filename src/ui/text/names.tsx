import type { ComponentChildren } from 'preact';
import { toAsciiDomain, toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { formatAmount, formatPriceWithCommas } from '#/base/money';
import { Button } from '../basic/button';
import { domainLookUps } from './look_ups';
import css from './names.module.css';
import { SelectableText } from './selectable_text';
import type { Tone } from './text';
import { textWidth } from './text_width';

interface DomainNameProps {
  /** As the server writes it; shown in its own script. */
  readonly name: string;
  readonly size?: number;
  /** One line of a row, as in lists of many: a name that has no room is cut in its middle. */
  readonly ellipsis?: boolean;
  /** Writes "l" as "L", as the markets do. */
  readonly capitalL?: boolean;
  /** A long press copies it as the server writes it, and offers to look it up. */
  readonly selectable?: boolean;
  /** A tap on a `selectable` one opens something else than what it stands in. */
  readonly onTap?: () => unknown;
}

/** From so much room on, names of one kind differ at their end, as "international-…" do. */
const LONG = 9;

/**
 * The loudest thing on a screen. It goes on in the next line where its room ends; and where it is cut, it keeps its ending,
 * which decides the price.
 */
export function DomainName({ name, size = 16, ellipsis, capitalL, selectable, onTap }: DomainNameProps) {
  const display = toDisplayDomain(name);
  const shown = capitalL ? display.replaceAll('l', 'L') : display;
  const dot = shown.indexOf('.');
  const [own, ending] = dot < 0 ? [shown, ''] : [shown.slice(0, dot), shown.slice(dot)];
  const cut = own.length - (ellipsis && textWidth(own) > LONG ? (own > '\u2e7f' ? 3 : 8) : 0);
  const words = (
    <b
      class={ellipsis ? `${css.domain} ${css.short}` : css.domain}
      style={{ fontSize: size, lineHeight: Math.round(size * 1.4) / size }}
      title={shown}
      aria-label={shown} // its parts would be read apart
    >
      <span>{own.slice(0, cut)}</span>
      {cut < own.length && <span>{own.slice(cut)}</span>}
      {!ellipsis && <wbr />}
      <i>{ending}</i>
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
  readonly value: number | string;
  /** One of 24 a screen. */
  readonly size?: number;
  /** "¥" stands before the amount, "元" behind it. */
  readonly unit?: '¥' | '元';
  readonly tone?: Tone;
}

export function Amount({ value, size = 16, unit = '¥', tone = 'amount' }: AmountProps) {
  const sign = <small>{t(unit)}</small>;
  return (
    <b class={css.amount} style={{ fontSize: size, color: `var(--${tone})` }}>
      {unit === '¥' && sign}
      {typeof value === 'number' ? formatAmount(value) : formatPriceWithCommas(value)}
      {unit === '元' && sign}
    </b>
  );
}

/** Green is won or well, orange soon, blue under way, red failed, grey at rest. */
export type TagTone = 'success' | 'warning' | 'link' | 'error' | 'content' | 'rest' | 'primary';

interface TagProps {
  readonly tone?: TagTone;
  /** No longer true of the thing, or soon. */
  readonly gone?: boolean;
  /** Opens what the state is about. */
  readonly onTap?: () => unknown;
  readonly children: ComponentChildren;
}

/** Says in what state something is. */
export function Tag({ tone = 'content', gone, onTap, children }: TagProps) {
  const tag = (
    <em
      class={gone ? `${css.tag} ${css.gone}` : css.tag}
      data-tone={tone}
      style={{ color: `var(--${tone})` }}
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

// Lets the app run in web views before Chromium 111. Only these load this file.
import 'core-js/es';
import './functions';
import type { Has } from './styles';

/** Replaces the style sheet with the one for old web views. */
export async function supportOldWebView(): Promise<void> {
  const newer = document.querySelector<HTMLLinkElement>('link[rel=stylesheet]')!;
  const link = newer.cloneNode() as HTMLLinkElement;
  link.href = newer.href.replace(/css$/, 'old.css');
  newer.replaceWith(link);
  await new Promise((done) => (link.onload = done));
  if (!CSS.supports('top: min(0px, 0px)')) replaceMin(link.sheet!);
  if (!CSS.supports('top: revert')) replaceGaps(link.sheet!); // `revert` is as old as `gap`
  const root = document.documentElement;
  const marks = JSON.parse(JSON.parse(getComputedStyle(root).getPropertyValue('--has'))) as readonly Has[];
  /** Sets the attributes that replace `:has` in the style sheet. */
  const update = () => {
    for (const [at, [subject, inside]] of marks.entries())
      for (const own of document.querySelectorAll(subject))
        own.toggleAttribute(
          `has-${at}`,
          inside.some((selector) => has(own, selector)),
        );
  };
  new MutationObserver(update).observe(root, {
    childList: true,
    subtree: true,
    attributeFilter: ['hidden', 'aria-expanded'],
  });
  for (const change of ['focusin', 'focusout']) addEventListener(change, update);
  // The brand is known later than this function is called.
  new MutationObserver(() => mixColours(link.sheet!)).observe(root, { attributeFilter: ['data-brand'] });
}

/** Before version 79, Chromium doesn't know `min` and `clamp`. Their first value also fits. */
function replaceMin({ cssRules }: CSSStyleSheet): void {
  for (const rule of cssRules)
    if (rule instanceof CSSStyleRule)
      for (const name of rule.style) {
        const value = rule.style.getPropertyValue(name);
        if (MIN.test(value)) rule.style.setProperty(name, value.replace(MIN, 'calc($1)'));
      }
}
const PART = String.raw`(?:[^(),]|\((?:[^()]|\([^()]*\))*\))+`;
const MIN = new RegExp(`\\b(?:min|clamp)\\((${PART})(?:,${PART})+\\)`);

/**
 * Before version 84, `gap` has no effect in a flexbox, and before version 83, a button can't be a grid. Replaces `gap`
 * with margins, and the grid with a column. If a part has margins of its own, they count instead.
 */
function replaceGaps(sheet: CSSStyleSheet): void {
  const rules: string[] = [];
  const separate = (box: string, { gap, flexDirection, flexWrap }: Partial<CSSStyleDeclaration>) => {
    const [row, column = row] = gap!.split(' ');
    const add = (part: string, margin: string) => rules.push(`${append(box, part)} { margin-${margin} }`);
    if (flexWrap === 'wrap') {
      add('', `bottom: calc(-1 * ${row})`);
      add(' > *', `bottom: ${row}`);
      add(' > :not(:last-child)', `right: ${column}`);
    } else if (flexDirection === 'column') {
      add(' > * + *', `top: ${row}`);
    } else {
      add(' > * + *', `left: ${column}`);
      // A line or an icon before a text. An icon without a text has a label.
      add('::before', `right: ${column}`);
      add(':not([aria-label]) > i:only-child', `right: ${column}`);
    }
  };
  // `Row` and `Column` have their styles in an attribute. Larger gaps are left out, because each rule takes time.
  for (let px = 1; px <= 24; px++) {
    const own = `[style*=' gap: ${px}px']`;
    const gap = `${px}px`;
    separate(`${own}[style*='direction: row']`, { gap });
    separate(`${own}[style*='direction: column']`, { gap, flexDirection: 'column' });
    separate(`${own}[style*=' wrap;']`, { gap, flexWrap: 'wrap' });
  }
  for (const rule of sheet.cssRules) {
    if (!(rule instanceof CSSStyleRule)) continue;
    const { selectorText, style } = rule;
    const { display, gap, justifyItems } = style;
    if (display.endsWith('flex') && gap) separate(selectorText, style);
    if (display !== 'grid') continue;
    const button = append(selectorText, ':-webkit-any(button)');
    rules.push(
      `${button} { display: flex; flex-direction: column; align-items: ${justifyItems || 'stretch'}; justify-content: center }`,
    );
    if (gap) separate(button, { gap, flexDirection: 'column' });
  }
  // At the start of the style sheet, so that they don't override other rules.
  for (const rule of rules.reverse()) sheet.insertRule(rule);
}
/** Appends `part` to each selector of a list. */
const append = (selectors: string, part: string) => selectors.replace(/,(?![^(]*\))|$/g, `${part}$&`);

function has(own: Element, inside: string): boolean {
  const [, way, sibling] = /^:scope([+~])(.*)/.exec(inside) ?? [];
  if (!sibling) return !!own.querySelector(inside);
  let next = own.nextElementSibling;
  while (way === '~' && next && !next.matches(sibling)) next = next.nextElementSibling;
  return !!next?.matches(sibling);
}

/** Calculates the shades of the brand's colour, which the style sheet defines with `color-mix`. */
function mixColours({ cssRules }: CSSStyleSheet): void {
  const root = document.documentElement;
  const now = getComputedStyle(root);
  for (const rule of cssRules)
    if (rule instanceof CSSStyleRule && rule.selectorText.startsWith(':root'))
      for (const name of rule.style) {
        const value = now.getPropertyValue(name);
        if (name.startsWith('--') && value.includes('color-mix'))
          root.style.setProperty(
            name,
            value.replace(/color-mix\(in (\w+), ?(\S+) ([\d.]+)%, ?([#\w]+)\)/g, mix),
          );
      }
}

function mix(_: string, space: string, color: string, percent: string, other: string): string {
  const from = channels(color);
  // With black, this is close to a mix in `oklab`. With white, both ways look alike.
  const part = (Number(percent) / 100) ** (space === 'oklab' && other === 'black' ? 1.25 : 1);
  if (other === 'transparent') return `rgba(${from.join()}, ${part})`;
  return `rgb(${channels(other)
    .map((to, at) => Math.round(to + (from[at]! - to) * part))
    .join()})`;
}

const pen = document.createElement('canvas').getContext('2d')!;
function channels(color: string): readonly number[] {
  pen.fillStyle = color;
  return pen.fillStyle.match(/\w\w/g)!.map((digits) => parseInt(digits, 16));
}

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

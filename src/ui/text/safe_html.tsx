import { type ComponentChildren, h } from 'preact';
import { useMemo } from 'preact/hooks';
import { displayIdnDomainInText } from '#/base/domain_names';
import { parseWebUrl } from '#/base/own_hosts';
import { settings } from '#/base/settings';
import { Link } from './link';
import { followLink } from './links';
import css from './safe_html.module.css';
import { Text, type Tone } from './text';

/** How the tags of the server's texts are drawn; of any other tag only the text inside is. */
const TAGS: Readonly<Record<string, string>> = {
  p: 'p',
  div: 'div',
  br: 'br',
  b: 'b',
  strong: 'b',
  em: 'em',
  i: 'em',
  u: 'u',
  font: 'span',
  span: 'span',
  ul: 'ul',
  ol: 'ol',
  li: 'li',
  table: 'table',
  tr: 'tr',
  th: 'th',
  td: 'td',
  ...Object.fromEntries([1, 2, 3, 4, 5, 6].map((level) => [`h${level}`, 'h3'])),
};
/** Their text was never meant to be read. */
const MUTE = ['script', 'style'];

/** Gets the address and all attributes of the link that was tapped; what it leads to is never opened by itself. */
export type OnLink = (address: string, attributes: Readonly<Record<string, string>>) => unknown;

interface HtmlOptions {
  /** Without it, a link opens what it leads to. */
  readonly onLink?: OnLink;
  readonly linkTone?: Tone;
  /** Domains that the text names: they are shown as people read them, while links keep them as they are. */
  readonly domains?: string;
  /** Shows its pictures too: for what the registrar itself has written. */
  readonly pictures?: boolean;
}

interface SafeHtmlProps extends HtmlOptions {
  /** HTML or plain text. Insert values into a text of your own through `escapeHtml`. */
  readonly text: string;
  readonly tone?: Tone;
  readonly size?: number;
  /** Height of a line. */
  readonly lineHeight?: number;
}

/** Shows a text of the server, which may hold HTML: a few tags and colours, and links as taps. Nothing else shows HTML. */
export function SafeHtml({ text, tone = 'subtitle', size = 14, lineHeight, ...options }: SafeHtmlProps) {
  const html = useMemo(
    () => (isHtml(text) ? new DOMParser().parseFromString(text, 'text/html').body : undefined),
    [text],
  );
  if (!html) return <Text {...{ tone, size, lineHeight }}>{shown(text, options)}</Text>;
  return (
    <div
      class={css.formatted}
      style={{ color: `var(--${tone})`, fontSize: size, lineHeight: lineHeight ? `${lineHeight}px` : 1.6 }}
    >
      {parts(html, options)}
    </div>
  );
}

/** It has tags, or characters that are written as HTML does, as `escapeHtml` leaves them. */
const isHtml = (text: string) => /<[^>]+>|&#?\w+;/.test(text);

/** The text alone, for a line that shows no markup. */
export const htmlToText = (html: string): string =>
  new DOMParser().parseFromString(html, 'text/html').body.textContent;

/** A part of a text for `SafeHtml` in a colour of its own. */
export const inTone = (tone: Tone, part: string | number): string =>
  `<font color="var(--${tone})">${part}</font>`;

/** A value as it goes into a text with tags: it can bring none of its own. */
export const escapeHtml = (value: string | number) =>
  String(value).replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);

/** The server's plain blue is that of a link. */
const colorOf = (color: string): string => (/^(?:blue|#00f|#0000ff)$/i.test(color) ? 'var(--link)' : color);

const shown = (text: string, { domains = '' }: HtmlOptions) => displayIdnDomainInText(text, domains);

const parts = (element: Element, options: HtmlOptions): ComponentChildren[] =>
  [...element.childNodes].map((node) => {
    if (!(node instanceof Element))
      return node.nodeType === Node.TEXT_NODE ? shown(node.textContent!, options) : null;
    const name = node.localName;
    if (MUTE.includes(name)) return null;
    if (name === 'a') return link(node, options);
    if (name === 'img') return options.pictures && picture(node);
    const tag = TAGS[name];
    if (!tag) return parts(node, options);
    // Of all styles only the colour counts, and being set as one, it can be nothing else.
    const color = colorOf(node.getAttribute('color') ?? (node as HTMLElement).style.color);
    const look = node.classList.contains('text-danger') ? css.danger : isWhole(tag, node) && css.whole;
    return h(
      tag,
      { class: look || undefined, style: { color } },
      tag === 'br' ? undefined : parts(node, options),
    );
  });

/** A cell of a table that holds a name, a price or a day, and no sentence. */
const isWhole = (tag: string, { textContent: text }: Element): boolean =>
  /^t[hd]$/.test(tag) && text.split(/\p{Script=Han}/u).length <= 12 && text.trim().split(/\s+/).length <= 4;

/** Its address may be one on the registrar's site. */
function picture(element: Element) {
  const src = element.getAttribute('src') ?? '';
  const address = URL.canParse(src, settings.API_URL) ? new URL(src, settings.API_URL).href : '';
  return parseWebUrl(address) && <img src={address} alt={element.getAttribute('alt') ?? ''} />;
}

function link(element: Element, { onLink = followLink, linkTone, domains, pictures }: HtmlOptions) {
  const attributes = Object.fromEntries([...element.attributes].map(({ name, value }) => [name, value]));
  return (
    <Link tone={linkTone} underlined onTap={() => onLink(attributes.href ?? '', attributes)}>
      {parts(element, { domains, pictures })}
    </Link>
  );
}

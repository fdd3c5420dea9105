import { type ComponentChildren, h } from 'preact';
import { useMemo } from 'preact/hooks';
import { displayIdnDomainInText } from '#/base/domain_names';
import { parseWebUrl } from '#/base/own_hosts';
import { settings } from '#/base/settings';
import { keepTogether } from './keep_together';
import { Link } from './link';
import { followLink } from './links';
import css from './safe_html.module.css';
import { Text, type Tone } from './text';

/** The element that is rendered for each HTML tag of the server's texts. For other tags, only the content is shown. */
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
/** The content of these tags is never shown. */
const MUTE = ['script', 'style'];

/**
 * Called when the user taps a link, with the address and all attributes of the link. The link doesn't open by itself
 * then.
 */
export type OnLink = (address: string, attributes: Readonly<Record<string, string>>) => unknown;

interface HtmlOptions {
  /** Called when the user taps a link. By default, the link opens its address. */
  readonly onLink?: OnLink;
  readonly linkTone?: Tone;
  /** The domains that the text contains. They are shown in Unicode. The addresses of links don't change. */
  readonly domains?: string;
  /** Whether pictures are shown. Only for texts that the registrar has written. */
  readonly pictures?: boolean;
}

interface SafeHtmlProps extends HtmlOptions {
  /** HTML or plain text. Use `escapeHtml` for values that you insert into it. */
  readonly text: string;
  readonly tone?: Tone;
  readonly size?: number;
  /** The line height in pixels. */
  readonly lineHeight?: number;
}

/**
 * Shows a text from the server, which may contain HTML. It supports a few tags, colours and links. No other component
 * renders HTML.
 */
export function SafeHtml({ text, tone = 'subtitle', size = 14, lineHeight, ...options }: SafeHtmlProps) {
  const html = useMemo(() => (hasTags(text) ? bodyOf(text) : undefined), [text]);
  if (!html) return <Text {...{ tone, size, lineHeight }}>{shown(htmlToText(text), options)}</Text>;
  return (
    <div
      class={css.formatted}
      style={{ color: `var(--${tone})`, fontSize: size, lineHeight: lineHeight ? `${lineHeight}px` : 1.6 }}
    >
      {parts(html, options)}
    </div>
  );
}

export const hasTags = (text: string): boolean => /<[a-z/!][^>]*>/i.test(text);
const bodyOf = (html: string): HTMLElement => new DOMParser().parseFromString(html, 'text/html').body;

/**
 * Returns the text without HTML tags, for places that can't show them. In a text without tags, only character references
 * such as "&amp;" are decoded. Its line breaks and a single "<" stay.
 */
export const htmlToText = (text: string): string =>
  hasTags(text)
    ? bodyOf(text).textContent
    : text.replace(/&#?\w+;/g, (reference) => bodyOf(`<body>${reference}`).textContent);

/** Returns HTML that shows a part of a text in another colour. For `SafeHtml`. */
export const inTone = (tone: Tone, part: string | number): string =>
  `<font color="var(--${tone})">${part}</font>`;

/** Escapes a value for a text with HTML, so that the value can't add tags. */
export const escapeHtml = (value: string | number) =>
  String(value).replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);

/** Replaces the plain blue of the server's texts by the app's colour for links. */
const colorOf = (color: string): string => (/^(?:blue|#00f|#0000ff)$/i.test(color) ? 'var(--link)' : color);

const shown = (text: string, { domains = '' }: HtmlOptions) =>
  keepTogether(displayIdnDomainInText(text, domains));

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
    // Only the colour of the `style` attribute is used. The other CSS in the attribute is ignored.
    const color = colorOf(node.getAttribute('color') ?? (node as HTMLElement).style.color);
    const look = node.classList.contains('text-danger') ? css.danger : isWhole(tag, node) && css.whole;
    return h(
      tag,
      {
        class: look || undefined,
        style: { color },
        colSpan: node.getAttribute('colspan') ?? undefined,
        rowSpan: node.getAttribute('rowspan') ?? undefined,
      },
      tag === 'br' ? undefined : parts(node, options),
    );
  });

/** Whether a table cell contains a short value and not a sentence. Short values are names, prices and dates. */
const isWhole = (tag: string, { textContent: text }: Element): boolean =>
  /^t[hd]$/.test(tag) && text.split(/\p{Script=Han}/u).length <= 12 && text.trim().split(/\s+/).length <= 4;

/** The address may be relative to the registrar's website. */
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

import { t } from '#/base/texts';

/** How a line with an offer can be written, each with what stands behind the domain in its example. */
const FORMATS = {
  '格式1：域名': '',
  '格式2：域名|砍价价格': '|888',
  '格式3：域名|砍价价格|备注': '|888|砍价信息备注',
} as const;
const formats = () => Object.keys(FORMATS) as (keyof typeof FORMATS)[];

export const exampleLines = (): string =>
  formats()
    .map((format) => `${t(format)}<br>${t('例如：')}example.com${t(FORMATS[format])}`)
    .join('<br>');

/** The formats that a text with tags explains, without its examples; our own when it names none. */
export function offerLine(text: string): string {
  const lines = text
    .replace(/<br\s*\/?>|<\/(?:p|div|li)>/gi, '\n')
    .replace(/<[^>]+>/g, '')
    .replace(/&nbsp;|[ \t]+/g, ' ')
    .split(/\r?\n/)
    .map((line) => line.trim());
  const named = lines.filter((line) => /^格式\s*\d+\s*[：:]/.test(line));
  return (named.length > 0 ? named : formats().map((format) => t(format))).join('\n');
}

import { type ReadonlySignal, signal } from '@preact/signals-core';
import type { Choice } from './record';

/** In the order in which a device's own language is looked for. */
export const LANGUAGES = ['zh-CN', 'en-US', 'zh-HK'] as const;
export type Language = (typeof LANGUAGES)[number];

const shown = signal<Language>('zh-CN');
/** The language of the screen: whatever shows a text follows it. Links to web pages carry it too. */
export const language: ReadonlySignal<Language> = shown;

/** Loaded with the language, because most users never need its tables. */
let traditional: typeof import('./traditional') | undefined;

export async function loadLanguage(own: Language): Promise<void> {
  if (own === 'zh-HK') traditional ??= await import('./traditional');
  shown.value = own;
}

type Names<T extends string> = T extends `${string}{${infer Name}}${infer Rest}` ? Name | Names<Rest> : never;
type Values<T extends string> = [Names<T>] extends [never] ? [] : [values: Record<Names<T>, string | number>];

/** A text for the user. It is written once, in simplified Chinese, where it is used: `t('已选择{count}个', { count })`. */
export function t<T extends string>(text: T, ...[values]: Values<T>): string {
  const own = language.value === 'zh-HK' ? traditional!.toTraditional(text) : text;
  return values ? own.replace(/\{(\w+)\}/g, (_, name: Names<T>) => String(values[name])) : own;
}

/** A text whose form in another language isn't the usual one. English has only few texts of its own. */
export const byLanguage = (
  forms: { readonly 'zh-CN': string } & Readonly<Partial<Record<Language, string>>>,
) => forms[language.value] ?? t(forms['zh-CN']);

/** A text of the server, which writes simplified Chinese: under zh-HK character by character, by a table of its own. */
export const tServer = (text: string): string =>
  language.value === 'zh-HK' ? traditional!.serverTextToTraditional(text) : text;

/** A choice that the server names, as the screen shows it: `choices.map(tChoice)`. */
export const tChoice = ({ value, label }: Choice): Choice => ({ value, label: tServer(label) });

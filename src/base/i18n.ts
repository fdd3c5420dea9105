import { type ReadonlySignal, signal } from '@preact/signals-core';
import type { Choice } from './record';

/** The languages of the app. If several of them fit the language of the device, the app uses the first of these. */
export const LANGUAGES = ['zh-CN', 'en-US', 'zh-HK'] as const;
export type Language = (typeof LANGUAGES)[number];

const shown = signal<Language>('zh-CN');
/** The current language of the app. All texts on the screen change with it. Links to web pages contain it too. */
export const language: ReadonlySignal<Language> = shown;

/** The conversion to traditional Chinese. Loaded only for zh-HK, because most users never need its large tables. */
let traditional: typeof import('./traditional') | undefined;

export async function loadLanguage(own: Language): Promise<void> {
  if (own === 'zh-HK') traditional ??= await import('./traditional');
  shown.value = own;
}

type Names<T extends string> = T extends `${string}{${infer Name}}${infer Rest}` ? Name | Names<Rest> : never;
type Values<T extends string> = [Names<T>] extends [never] ? [] : [values: Record<Names<T>, string | number>];

/**
 * Returns a text for the user in the current language. The code contains each text in simplified Chinese:
 * `t('已选择{count}个', { count })`.
 */
export function t<T extends string>(text: T, ...[values]: Values<T>): string {
  const own = language.value === 'zh-HK' ? traditional!.toTraditional(text) : text;
  return values ? own.replace(/\{(\w+)\}/g, (_, name: Names<T>) => String(values[name])) : own;
}

/** Converts the texts of a constant table with `t`, and returns them as HTML with one text per line. */
export const tLines = (texts: readonly string[]): string => texts.map((text) => t(text)).join('<br>');

/**
 * Returns the text from `forms` for the current language. If `forms` has no text for this language, returns the result
 * of `t`. Only few texts have an English form.
 */
export const byLanguage = (
  forms: { readonly 'zh-CN': string } & Readonly<Partial<Record<Language, string>>>,
) => forms[language.value] ?? t(forms['zh-CN']);

/**
 * Converts a text from the server, which is in simplified Chinese. For zh-HK, each character is converted alone, with a
 * table that is used only here.
 */
export const tServer = (text: string): string =>
  language.value === 'zh-HK' ? traditional!.serverTextToTraditional(text) : text;

/** Converts the label of a choice that comes from the server: `choices.map(tChoice)`. */
export const tChoice = ({ value, label }: Choice): Choice => ({ value, label: tServer(label) });

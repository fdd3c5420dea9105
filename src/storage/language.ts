import { type Language, language, LANGUAGES, loadLanguage } from '#/base/i18n';
import { log } from '#/base/log';
import { currentBrand } from '#/base/settings';
import { preferences } from './preferences';

export type LanguageType = 'system' | 'zhCN' | 'zhHK' | 'enUS';

const CHOICE = 'resource_module_key_language_setting';
const CHOICES: Readonly<Record<Exclude<LanguageType, 'system'>, Language>> = {
  zhCN: 'zh-CN',
  zhHK: 'zh-HK',
  enUS: 'en-US',
};

/** Loads the language for the start. Korvan always starts in simplified Chinese, but the user's choice stays stored. */
export async function setDefaultLanguage(): Promise<void> {
  const stored = preferences.getString(CHOICE);
  if (currentBrand() === 'korvan') await loadLanguage('zh-CN');
  else if (stored) await loadLanguage(ofCountry(stored) ?? 'zh-CN');
  else await loadLanguage(nearestLanguage(new Intl.DateTimeFormat().resolvedOptions().locale));
  log(`当前语言为：${language.value}`);
}

/** Resolves when the choice is stored on the device. */
export async function setLanguage(type: LanguageType): Promise<void> {
  if (type === 'system') {
    const removed = preferences.remove(CHOICE);
    await setDefaultLanguage();
    await removed;
  } else {
    await loadLanguage(CHOICES[type]);
    await preferences.setString(CHOICE, language.value);
  }
}

/** Returns which language the user has chosen. By default `system`. Undefined if the stored choice is unknown. */
export function currentLanguageType(): LanguageType | undefined {
  const stored = preferences.getString(CHOICE);
  if (!stored) return 'system';
  const chosen = ofCountry(stored);
  return (['zhCN', 'zhHK', 'enUS'] as const).find((type) => CHOICES[type] === chosen);
}

const countryOf = (locale: string): string => locale.slice(locale.lastIndexOf('-') + 1);
const ofCountry = (locale: string): Language | undefined =>
  LANGUAGES.find((each) => countryOf(each) === countryOf(locale));

/**
 * Returns the supported language that fits the device's locale best. The language is more important than the country.
 */
export function nearestLanguage(locale: string): Language {
  const { language: code, region } = new Intl.Locale(locale);
  const related = LANGUAGES.filter((each) => each.startsWith(`${code}-`));
  const candidates = related.length > 0 ? related : LANGUAGES;
  return candidates.find((each) => countryOf(each) === region) ?? candidates[0]!;
}

/*
 * Lets the user choose the language of the app. The choice stays in `selectedLanguage` until it is
 * saved, so leaving the page without saving changes nothing. The button for saving is disabled
 * while the choice equals the language at the opening of the page.
 */
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { action, state } from '#/state';
import { currentLanguageType, type LanguageType, setLanguage } from '#/storage';
import { Card, FormPage, RadioGroup, withLoading } from '#/ui';

/** The name of each language is written in that language. English isn't offered. */
const LANGUAGES: readonly { readonly value: LanguageType; readonly label: string }[] = [
  { value: 'system', label: '跟随系统' },
  { value: 'zhCN', label: '简体中文' },
  { value: 'zhHK', label: '繁體中文（香港）' },
];

class LanguageChangeLogic extends PageLogic {
  /**
   * Read once, when the page opens. It must be declared before `selectedLanguage`, which starts
   * with its value.
   */
  readonly initialLanguage = currentLanguageType();
  @state accessor selectedLanguage = this.initialLanguage;

  @action async save(): Promise<void> {
    // The page closes after the change has succeeded. If the change rejects, `close` isn't
    // reached.
    await withLoading(t('切换中...'), setLanguage(this.selectedLanguage ?? 'system'));
    this.close();
  }
}

export default page(LanguageChangeLogic, function LanguageChangePage({ logic }) {
  return (
    <FormPage
      title={t('多语言')}
      submit={{
        text: t('保存'),
        onTap: () => logic.save(),
        disabled: logic.selectedLanguage === logic.initialLanguage,
      }}
    >
      <Card>
        <RadioGroup
          variant="rows"
          choices={LANGUAGES}
          value={logic.selectedLanguage}
          onChoose={(language) => (logic.selectedLanguage = language)}
        />
      </Card>
    </FormPage>
  );
});

import { getOfferSettings, type OfferSettings, setOfferSettings } from '#/api/offers';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { action, Draft, Validator } from '#/state';
import { Card, FieldRow, FormPage, inTone, ResourceView, SafeHtml, showAnswer, toast } from '#/ui';

type Setting = Exclude<keyof OfferSettings, 'uid'>;

const SETTINGS: readonly Setting[] = ['kjzdty', 'kjzuidj', 'kjbl'];

export class OfferSettingsLogic extends PageLogic {
  readonly settings = new Draft({ load: getOfferSettings });
  readonly rules = new Validator({
    // The server has defaults for the other two settings. It could read an empty threshold as 0, and accept all offers.
    kjzdty: () =>
      !!this.settings.value?.kjzdty && !this.settings.current?.kjzdty && t('请输入自动同意砍价阈值'),
  });

  @action async submit(): Promise<void> {
    const { value, current } = this.settings;
    if (!value || !current) return;
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const changed = SETTINGS.filter((key) => current[key] !== value[key]);
    if (changed.length === 0) return toast(t('您还没有修改数据'));
    const answer = await this.whileOpen(setOfferSettings)(
      Object.fromEntries(changed.map((key) => [key, current[key]])),
    );
    this.settings.markSaved(current);
    showAnswer(answer);
  }
}

/** Lets a seller set which offers buyers can make. */
export default page(OfferSettingsLogic, function OfferSettingsPage({ logic }) {
  const { settings, rules } = logic;
  return (
    <FormPage
      title={t('砍价设置')}
      submit={{ text: t('确认设置'), onTap: () => logic.submit(), disabled: !settings.value }}
    >
      <ResourceView of={settings} noPull fields={[2, 2, 3]}>
        {() => (
          <>
            <Card>
              <FieldRow
                of={settings}
                field="kjbl"
                label={t('砍价可接受报价百分比')}
                placeholder={t('请输入比例')}
                kind="percent"
                maxLength={3}
                after="%"
              />
              <Note>
                {t(
                  '若买家提交的报价低于您当前可接受报价的比例，则不允许提交砍价，默认50%（如您不愿意接受他人砍价请设置100%）',
                )}
              </Note>
            </Card>
            <Card>
              <FieldRow
                of={settings}
                field="kjzuidj"
                label={t('砍价最低发布价格')}
                kind="yuan"
                maxLength={8}
                after={t('元')}
              />
              <Note>{t('当域名发布价格低于此价格时，不允许提交砍价，不限制请设置为0')}</Note>
            </Card>
            <Card>
              <FieldRow
                of={settings}
                rules={rules}
                field="kjzdty"
                label={t('自动同意砍价阈值设置')}
                placeholder={t('请输入自动同意砍价阈值')}
                kind="percent"
                maxLength={3}
                after="%"
              />
              <Note>
                {t(
                  '若需系统自动处理砍价，可设置"自动同意砍价阈值"；例如域名原价100元，设为80% 则买家报价≥80元时自动同意，低于80元需手动确认；无需此功能请设为100',
                )}
              </Note>
            </Card>
          </>
        )}
      </ResourceView>
    </FormPage>
  );
});

const Note = ({ children }: { readonly children: string }) => (
  <SafeHtml text={`${inTone('error', '*')} ${children}`} size={12} tone="content" />
);

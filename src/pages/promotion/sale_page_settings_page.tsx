/*
 * Edits the settings of the user's sale page: contact details, the template and whether visitors
 * are sent on to the fixed-price listing. A draft holds the loaded settings together with the
 * edits; the rows change the draft, and `submit` sends it as a whole after a check and a
 * confirmation. Then the settings are loaded again, so the form shows what the server has stored.
 */
import { getSalePageSettings, type SalePageSettings, setSalePageSettings } from '#/api/promotion/sale_pages';
import { t } from '#/base/i18n';
import { goBackTo, open, page, PageLogic } from '#/navigation';
import { action, Draft, reloadIfUnknown, Validator } from '#/state';
import {
  Card,
  ChoiceRow,
  FieldRow,
  FormPage,
  FormRow,
  Link,
  RadioGroup,
  ResourceView,
  showAnswer,
  showConfirm,
  Tag,
  type TagTone,
  toast,
} from '#/ui';
import { Explanation } from '#/views/explanation';
import { salePageEdit, salePageList } from './routes';

const STATES: Readonly<Record<number, readonly [text: string, tone: TagTone]>> = {
  0: ['未开通', 'content'],
  1: ['正常运行', 'success'],
  2: ['已关闭', 'error'],
};

export class SalePageSettingsLogic extends PageLogic {
  readonly settings = new Draft({
    load: async (options) => {
      const settings = await getSalePageSettings.with(options)();
      // The draft starts with a template that exists. With `mbid` "7" and the templates "3" and
      // "5", it starts with "3". Without any templates, `mbid` stays as the server sent it.
      return { ...settings, mbid: templateOf(settings) };
    },
    reloadOnShow: true, // the user can open another page from here and add templates
  });
  /**
   * Since loading fills in an id whenever there are templates, an empty `mbid` normally means that
   * the user has none yet.
   */
  readonly rules = new Validator({ mbid: () => !this.settings.current?.mbid && t('请选择出售页模板') });

  @action async submit(): Promise<void> {
    const { settings } = this;
    if (!settings.current) return;
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    // Taken once, before the dialog opens, and used for the request and for `markSaved`. Reading
    // the draft again after the reply could mark edits as saved that were made in the meantime and
    // not sent.
    const { current } = settings;
    if (!(await this.whileOpen(showConfirm)(t('确定操作吗？')))) return;
    const answer = await reloadIfUnknown(this.whileOpen(setSalePageSettings)(current), () =>
      settings.refresh(),
    );
    showAnswer(answer);
    settings.markSaved(current);
    await settings.refresh();
  }
}

/** Returns the id of the selected template. If this template no longer exists, returns the first one. */
const templateOf = ({ mbid, csy }: SalePageSettings): string =>
  csy.length === 0 || csy.some(({ id }) => id === mbid) ? mbid : csy[0]!.id;

/** The settings of the sale page that visitors of the user's domains see: contact details and template. */
export default page(SalePageSettingsLogic, function SalePageSettingsPage({ logic }) {
  // The label of the button depends on the loaded state: if `zt` is 0, which STATES shows as not
  // opened yet, it offers to open the sale page. In other states, and before loading, it offers a
  // change.
  const { value, current } = logic.settings;
  return (
    <FormPage
      title={t('出售页设置')}
      action={{ text: t('管理'), onTap: () => open(salePageList) }}
      submit={{
        text: value?.zt === 0 ? t('开通') : t('修改'),
        onTap: () => logic.submit(),
        disabled: !current,
      }}
    >
      <ResourceView of={logic.settings} noPull fields={[4, 2, 2, 1, 2]}>
        {() => <Settings logic={logic} now={current!} />}
      </ResourceView>
    </FormPage>
  );
});

interface SettingsProps {
  readonly logic: SalePageSettingsLogic;
  readonly now: SalePageSettings;
}

/**
 * `now` is the edited state, so a choice shows at once, before it is saved. `tma` is a boolean in
 * the draft, but the radio group works with 1 and 0: `Number` converts it for display, and `tma
 * === 1` converts it back. Among the links in the explanation, only NEW_TEMPLATE has an effect.
 */
function Settings({ logic: { settings, rules }, now }: SettingsProps) {
  // A state that isn't in the table, such as 3, shows "--" in the neutral tone. Without the
  // fallback, destructuring undefined would throw.
  const [text, tone] = STATES[now.zt] ?? ['--', 'content'];
  return (
    <>
      <Card>
        <FormRow label={t('出售页状态')}>
          <Tag tone={tone}>{t(text)}</Tag>
        </FormRow>
        <FieldRow
          of={settings}
          field="qqhm"
          kind="code"
          label={t('出售页QQ号')}
          placeholder={t('请输入您的QQ号')}
        />
        <FieldRow
          of={settings}
          field="tel"
          label={t('出售页手机号码')}
          placeholder={t('请输入您的手机号码')}
          kind="phone"
          maxLength={11}
        />
        <FieldRow
          of={settings}
          field="email"
          label={t('出售页邮箱')}
          placeholder={t('请输入邮箱')}
          kind="email"
        />
      </Card>
      <Card>
        <FormRow label={t('选择出售页模板')}>
          <Link onTap={() => goBackTo(salePageList)}>{t('模板管理')}</Link>
        </FormRow>
        <ChoiceRow
          choices={now.csy.map(({ id, mc }) => ({ value: id, label: mc }))}
          value={now.mbid}
          onChoose={(mbid) => settings.change({ mbid })}
          error={rules.error('mbid')}
        />
      </Card>
      <Card>
        <FormRow
          label={t('是否跳转至一口价')}
          below={t('如果域名存在一口价列表中，将自动跳转至一口价详情页，如果不想跳转，请设置为否。')}
        >
          <RadioGroup
            choices={{ 是: 1, 否: 0 }}
            value={Number(now.tma)}
            onChoose={(tma) => settings.change({ tma: tma === 1 })}
          />
        </FormRow>
      </Card>
      <Card>
        <FormRow label={t('上次更新时间')}>{now.gxsj}</FormRow>
      </Card>
      <Explanation of="csysz" titled onLink={(link) => link === NEW_TEMPLATE && open(salePageEdit, {})} />
    </>
  );
}

/** The server's explanation contains this link, which opens the page for a new template. */
const NEW_TEMPLATE = '/user/#/chushouye_add';

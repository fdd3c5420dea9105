/*
 * Shows the registrant templates of the account as a paged list that can be searched, and lets the
 * user look up a domain count, choose the default template, and delete one template or a
 * selection. The logic class holds the list, and each card calls its actions with the card's own
 * template. Actions on a single template write their result into the loaded rows, so the card
 * changes without waiting for a reload. Other pages learn about a new default or a deletion
 * through `registrantTemplatesChanged`, on which this list reloads too.
 */
import {
  canDelete,
  deleteRegistrantTemplate,
  getRegistrantTemplates,
  getTemplateDomainCount,
  type RegistrantTemplate,
  setDefaultRegistrantTemplate,
} from '#/api/registrants';
import { t, tServer } from '#/base/i18n';
import { registrantTemplatesChanged } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { action, PagedList, reloadIfUnknown } from '#/state';
import {
  confirmAndRun,
  Link,
  List,
  ListHeader,
  ListSearch,
  Page,
  RecordCard,
  showAnswer,
  showConfirm,
  Switch,
  Tip,
  toast,
  type Tone,
} from '#/ui';
import { registrantTemplateAdd, registrantTemplateDetail } from './routes';

interface Template extends RegistrantTemplate {
  /** The number of domains that use the template. Undefined until the user taps "查询". */
  readonly count?: string;
}

/**
 * `mr` holds the server's Chinese text, not a boolean, so it is compared before any translation.
 * `makeDefault()` writes the same two texts back into the rows.
 */
const isDefault = ({ mr }: Template): boolean => mr === '是';

export class RegistrantTemplateManageLogic extends PageLogic {
  readonly templates = new PagedList<Template, { readonly sou: string }>({
    load: getRegistrantTemplates,
    // `patch()` and `remove()` find their row by this key, so the actions pass them the template's
    // `id`.
    key: ({ id }) => id,
    itemName: '模板',
    query: { sou: '' },
    canSelect: canDelete,
    reloadOn: [registrantTemplatesChanged],
  });

  /**
   * Stores the count in the row itself. The card tests it with `??`, so a count of "0" is shown as
   * a value, and only an undefined count shows the link.
   */
  @action async count({ id }: Template): Promise<void> {
    this.templates.patch(id, { count: await this.whileOpen(getTemplateDomainCount)(id) });
  }

  @action async makeDefault(template: Template): Promise<void> {
    if (isDefault(template)) return toast(t('已是默认模板！'));
    if (!(await this.whileOpen(showConfirm)(t('确定要设置当前模板为默认模板吗？')))) return;
    const { id } = template;
    showAnswer(
      await reloadIfUnknown(this.whileOpen(setDefaultRegistrantTemplate)(id), () => this.templates.refresh()),
      t('设置成功'),
    );
    // Rewrites `mr` in all loaded rows, because a new default also ends the old one. If A is the
    // default and the user chooses B, A becomes "否" and B becomes "是".
    this.templates.change((rows) => rows.map((row) => ({ ...row, mr: row.id === id ? '是' : '否' })));
    registrantTemplatesChanged.publish();
  }

  @action async remove({ id }: Template): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('真的要删除该模板吗？')))) return;
    const answer = await reloadIfUnknown(this.whileOpen(deleteRegistrantTemplate)(id), () =>
      this.templates.refresh(),
    );
    showAnswer(answer, t('删除成功'));
    // The row goes only if the server answers with code 1. With other codes it stays in the list.
    if (answer.code === 1) this.templates.remove(id);
    registrantTemplatesChanged.publish();
  }

  @action async removeSelected(selected: readonly Template[]): Promise<void> {
    const run = await confirmAndRun(
      this,
      selected,
      ({ id }, options) => deleteRegistrantTemplate.with(options)(id),
      {
        question: t('确定要批量删除选中模板吗？'),
        done: t('操作成功'),
        stopAtFailure: true,
      },
    );
    // `stopAtFailure` can end the run with some templates already deleted, so the topic depends on
    // the effects of the run, not on its full success. The refresh below doesn't depend on them.
    if (run.hasEffects) registrantTemplatesChanged.publish();
    await this.templates.refresh();
  }
}

/**
 * The registrant templates of the account. A template contains the data of a person or company that domains can be
 * registered to.
 */
export default page(RegistrantTemplateManageLogic, function RegistrantTemplateManagePage({ logic }) {
  const { templates } = logic;
  const words = t('搜索模板名称');
  return (
    <Page
      title={
        <ListSearch
          of={templates}
          field="sou"
          placeholder={words}
          question={{ title: words, placeholder: words, kind: 'text' }}
        />
      }
      action={{ text: t('新增'), onTap: () => open(registrantTemplateAdd) }}
    >
      <Tip>
        {t(
          '每个账户只能设置一个默认模板，设置前，模板必须先通过审核。如果没有设置默认模板，域名解析权限将被暂时关闭。',
        )}
      </Tip>
      <ListHeader of={templates} />
      <List
        of={templates}
        row={(template) => <TemplateCard template={template} logic={logic} />}
        batch={{
          text: t('批量删除'),
          emptyText: t('请选择模板！'),
          disabled: templates.rows.length > 0 && !templates.rows.some(canDelete),
          onTap: (selected) => logic.removeSelected(selected),
        }}
      />
    </Page>
  );
});

/** The color of the state, by `zt`: 0 under review, 1 approved. All other states are shown as errors. */
const TONES: Readonly<Record<number, Tone>> = { 0: 'warning', 1: 'success' };
/**
 * The `zt` for which the card leaves out the default switch. It has no entry in `TONES`, so its
 * state is shown as an error.
 */
const CANT_BE_DEFAULT = 3;

interface TemplateCardProps {
  readonly template: Template;
  readonly logic: RegistrantTemplateManageLogic;
}

function TemplateCard({ template, logic }: TemplateCardProps) {
  const { id, mbmc, lx, xm, email, zt, zt_txt, count } = template;
  return (
    <RecordCard
      of={logic.templates}
      row={template}
      title={mbmc}
      state={{ text: tServer(zt_txt), tone: TONES[zt] ?? 'error' }}
      onTap={() => open(registrantTemplateDetail, id)}
      facts={[
        { name: t('模板编号'), value: id },
        { name: t('模板类型'), value: tServer(lx) },
        { name: t('联系人'), value: xm },
        {
          name: t('域名数量'),
          value: count ?? <Link onTap={() => logic.count(template)}>{t('查询')}</Link>,
        },
        { name: t('邮箱'), value: email, wide: true },
        zt !== CANT_BE_DEFAULT && {
          name: t('默认设置'),
          value: (
            <Switch
              checked={isDefault(template)}
              onTap={() => logic.makeDefault(template)}
              label={t('默认设置')}
            />
          ),
          wide: true,
        },
      ]}
      actions={[canDelete(template) && { text: t('删除'), onTap: () => logic.remove(template) }]}
    />
  );
}

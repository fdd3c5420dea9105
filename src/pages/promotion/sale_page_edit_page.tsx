import { addSalePage, getSalePageDetail, SalePageDetail, saveSalePage } from '#/api/promotion/sale_pages';
import { t } from '#/base/i18n';
import { unescapeHtml } from '#/base/plain_text';
import { page, PageLogic } from '#/navigation';
import { action, Draft, Validator } from '#/state';
import { Card, FieldRow, FormPage, ResourceView, showAnswer, showConfirm, toast } from '#/ui';
import { Explanation } from '#/views/explanation';

export class SalePageEditLogic extends PageLogic<{ readonly id?: string }> {
  readonly template = new Draft({
    load: async (options) => {
      const { id } = this.args;
      if (!id) return SalePageDetail.parse({});
      const template = await getSalePageDetail.with(options)(id);
      const { nr } = template;
      return { ...template, nr: nr.includes('<') ? nr : unescapeHtml(nr) };
    },
  });
  /**
   * The name of the last added template. The form stays open after the template was added. So the user has to confirm
   * before a template with the same name is added again.
   */
  private added = '';
  readonly rules = new Validator({ mc: () => !this.template.current?.mc.trim() && t('请输入模板名称') });

  reset(): void {
    this.template.change({ mc: '', sm: '', nr: '' });
  }

  @action async submit(): Promise<void> {
    const { current } = this.template;
    if (!current) return; // not loaded yet: saving now would empty the template
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const [mc, sm, nr] = [current.mc, current.sm, current.nr].map((text) => text.trim()) as [
      string,
      string,
      string,
    ];
    const { id } = this.args;
    if (mc === this.added && !(await this.whileOpen(showConfirm)(t('上次操作已经成功。确定要重新提交吗？'))))
      return;
    this.added = ''; // if no reply comes, the HTTP client asks the user before it sends this again
    const reply = await (id
      ? this.whileOpen(saveSalePage)({ id, mc, sm, nr })
      : this.whileOpen(addSalePage)({ mc, sm, nr }));
    if (!id) this.added = mc;
    showAnswer(reply, t('修改成功！'));
  }
}

/**
 * Edits a template for the sale page that visitors of the user's domains see. The HTML can contain variables, such as
 * `{domain}`.
 */
export default page(SalePageEditLogic, function SalePageEditPage({ logic }) {
  const { template, rules } = logic;
  const isNew = !logic.args.id;
  const fields = { of: template, rules } as const;
  return (
    <FormPage
      title={isNew ? t('添加出售页模板') : t('修改出售页模板')}
      action={{ text: t('重设'), onTap: () => logic.reset() }}
      submit={{
        text: isNew ? t('添加') : t('修改'),
        onTap: () => logic.submit(),
        disabled: !template.current,
      }}
    >
      <ResourceView of={template} noPull fields={[2, 6, 2]}>
        {() => (
          <>
            <Card>
              <FieldRow
                {...fields}
                field="mc"
                kind="text"
                label={t('模板名称')}
                placeholder={t('请输入模板名称（必填）')}
              />
              <FieldRow {...fields} field="sm" kind="text" label={t('模板简介')} />
            </Card>
            <Card>
              <FieldRow
                {...fields}
                field="nr"
                kind="text"
                label={t('页面代码')}
                placeholder={t('请输入页面代码')}
                lines={6}
                help={variables()}
              />
            </Card>
            <Explanation of="tjcsymb" titled onLink={() => undefined} />
          </>
        )}
      </ResourceView>
    </FormPage>
  );
});

const variables = () =>
  [
    `${t('支持HTML/JS/CSS代码')}，${t('可用变量如下:')}`,
    `{domain} = ${t('域名')}`,
    `{qq} = ${t('您的QQ号码')}`,
    `{tel} = ${t('您的电话号码')}`,
    `{email} = ${t('您的电子邮箱')}`,
  ].join('\n');

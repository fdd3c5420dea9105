import { addSalePage, getSalePageDetail, SalePageDetail, saveSalePage } from '#/api/promotion/sale_pages';
import { unescaped } from '#/base/plain_text';
import { t } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { action, Draft, Rules } from '#/state';
import { ask, Card, FieldRow, FormPage, LoadedView, say, toast } from '#/ui';
import { Explanation } from '#/views/explanation';

export class SalePageEditLogic extends PageLogic<{ readonly id?: string }> {
  readonly template = new Draft({
    load: async (manner) => {
      const { id } = this.args;
      if (!id) return SalePageDetail.of({});
      const template = await getSalePageDetail.with(manner)(id);
      const { nr } = template;
      return { ...template, nr: nr.includes('<') ? nr : unescaped(nr) };
    },
    until: this.closed,
  });
  /** The page stays after it has added one: another tap would add the same again. */
  private added = '';
  readonly rules = new Rules({ mc: () => !this.template.now?.mc.trim() && t('请输入模板名称') });

  reset(): void {
    this.template.change({ mc: '', sm: '', nr: '' });
  }

  @action async submit(): Promise<void> {
    const { now } = this.template;
    if (!now) return; // else it would be saved empty
    const wrong = this.rules.check();
    if (wrong) return toast(wrong);
    const [mc, sm, nr] = [now.mc, now.sm, now.nr].map((text) => text.trim()) as [string, string, string];
    const { id } = this.args;
    if (mc === this.added && !(await this.own(ask)(t('上次操作已经成功。确定要重新提交吗？')))) return;
    this.added = ''; // after a lost answer, the next try is asked about anyway
    const reply = await (id
      ? this.own(saveSalePage)({ id, mc, sm, nr })
      : this.own(addSalePage)({ mc, sm, nr }));
    if (!id) this.added = mc;
    say(reply, t('修改成功！'));
  }
}

/** Writes a page for visitors, with places for the domain and its seller. */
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
        disabled: !template.now,
      }}
    >
      <LoadedView of={template} still fields={[2, 6, 2]}>
        {() => (
          <>
            <Card>
              <FieldRow {...fields} by="mc" name={t('模板名称')} hint={t('请输入模板名称（必填）')} />
              <FieldRow {...fields} by="sm" name={t('模板简介')} hint={t('请输入模板简介')} />
            </Card>
            <Card>
              <FieldRow
                {...fields}
                by="nr"
                name={t('页面代码')}
                hint={t('请输入页面代码')}
                lines={6}
                advice={variables()}
              />
            </Card>
            <Explanation of="tjcsymb" titled onLink={() => undefined} />
          </>
        )}
      </LoadedView>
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

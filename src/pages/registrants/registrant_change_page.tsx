import { getRegistrantTemplateChoices } from '#/api/options';
import { changeRegistrants } from '#/api/registrants';
import { isDomainName } from '#/base/formats';
import { t } from '#/base/i18n';
import { registrantTemplatesChanged } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { action, ChoiceResource, DomainLines, Validator } from '#/state';
import { Card, ChoiceResourceRow, Column, FormPage, FormRow, Link, Text, Tip, toast } from '#/ui';
import { Explanation } from '#/views/explanation';
import { GroupDomainsInput } from '#/views/group_domains_input';
import { registrantChangeResult, registrantTemplateAdd, registrantTemplateManage } from './routes';

const MOST = 50;

export class RegistrantChangeLogic extends PageLogic<readonly string[]> {
  readonly domains = new DomainLines({
    clearOn: [this, changeRegistrants],
    domains: this.args,
    max: 100,
    duplicates: 'all',
    rule: (line) => !isDomainName(line.split('|')[0]!) && t('域名输入格式不正确'),
  });
  readonly templates = new ChoiceResource({
    load: async (options) => {
      const templates = await getRegistrantTemplateChoices.with(options)();
      if (templates.length === 0) toast(t('暂无模板数据！'));
      return templates;
    },
    reloadOn: [registrantTemplatesChanged],
  });
  readonly rules = new Validator({
    domains: () =>
      this.domains.validate(
        ({ length }) =>
          this.domains.wrongLine?.error ?? (length > MOST && t('最多只能输入 {count} 行', { count: MOST })),
      ),
    template: () => !this.templates.selected && t('请选择模板！'),
  });

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const { all: domains, group } = this.domains;
    await this.open(registrantChangeResult, {
      domains,
      mbid: this.templates.selected!.value,
      fzid: group?.id ?? '',
    });
  }
}

/** Changes the registrant of many domains by selecting another template. */
export default page(RegistrantChangeLogic, function RegistrantChangePage({ logic }) {
  const { domains, templates, rules } = logic;
  return (
    <FormPage
      title={t('批量过户模板')}
      action={{ text: t('管理模板'), onTap: () => open(registrantTemplateManage) }}
      submit={{ text: t('确认'), onTap: () => logic.submit() }}
    >
      <Tip>{t('请务必填写真实的信息，如因信息不真实而造成域名被停止解析甚至被删除，责任自负！')}</Tip>
      <GroupDomainsInput of={domains} placeholder={t('每行一个域名')} error={rules.error('domains')} />
      <Card>
        <FormRow label={t('选择模板')}>
          <Link onTap={() => open(registrantTemplateAdd)}>{t('添加')}</Link>
        </FormRow>
        <ChoiceResourceRow of={templates} placeholder={t('请选择模板！')} error={rules.error('template')} />
      </Card>
      <Explanation of="mbgh" titled />
      <Column padding={[12, 28]}>
        <Text tone="error" size={12}>
          {t('域名过户前，请及时检查变更域名ICP备案信息！')}
        </Text>
      </Column>
    </FormPage>
  );
});

import { abandonRenewal } from '#/api/domain/detail';
import { t } from '#/base/i18n';
import { myDomainsChanged } from '#/base/topics';
import { webLink } from '#/base/web_links';
import { openWebPage, page, PageLogic } from '#/navigation';
import { action, DomainLines, state, Validator } from '#/state';
import { Card, FormPage, Highlight, RadioGroup, sendAndReload, toast } from '#/ui';
import { Explanation } from '#/views/explanation';
import { GroupDomainsInput } from '#/views/group_domains_input';

/** The two operations of this page, with their labels. */
const AbandonRenewType = { cancel: '取消放弃续费', abandon: '放弃续费' } as const;
type AbandonRenewType = keyof typeof AbandonRenewType;

export class AbandonRenewLogic extends PageLogic<readonly string[]> {
  readonly domains = new DomainLines({ clearOn: 'nothing', domains: this.args, max: 300 });
  @state accessor type: AbandonRenewType = 'abandon';
  readonly rules = new Validator({ domains: () => this.domains.validate() });

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const sending = this.whileOpen(abandonRenewal)(this.domains.all, { isOff: this.type === 'cancel' });
    await sendAndReload(sending, () => myDomainsChanged.publish());
  }
}

export default page(AbandonRenewLogic, function AbandonRenewPage({ logic }) {
  const terms = `《${t('域名注册服务条款')}》`;
  return (
    <FormPage title={t('批量放弃续费')} submit={{ text: t('确定'), onTap: () => logic.submit() }}>
      <GroupDomainsInput
        of={logic.domains}
        placeholder={t('请输入域名，每行一个，最多300个')}
        error={logic.rules.error('domains')}
      />
      <Card>
        <RadioGroup
          variant="rows"
          choices={(Object.keys(AbandonRenewType) as AbandonRenewType[]).map((value) => ({
            value,
            text: AbandonRenewType[value],
          }))}
          value={logic.type}
          onChoose={(type) => (logic.type = type)}
        />
        <Highlight
          text={
            logic.type === 'cancel'
              ? t('操作成功后域名将显示在我的域名列表')
              : t('我同意放弃域名续费及所有权，我已了解并清楚') + terms
          }
          marks={[{ text: terms, onTap: () => openWebPage(webLink('domainRegisterServeLink')) }]}
          tone="error"
        />
      </Card>
      <Explanation of="plfqxf" titled />
    </FormPage>
  );
});

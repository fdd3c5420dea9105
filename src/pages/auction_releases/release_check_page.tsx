/*
 * Collects up to 2000 domains and passes them on for checking. No request is made here: `submit`
 * validates the input and opens the result page with the list as its argument, and that page runs
 * the checks.
 */
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { DomainLines, Validator } from '#/state';
import { FormPage, Tip, toast } from '#/ui';
import { GroupDomainsInput } from '#/views/group_domains_input';
import { releaseCheckResult } from './routes';

export class ReleaseCheckLogic extends PageLogic {
  readonly domains = new DomainLines({ clearOn: 'nothing', max: 2000 });
  readonly rules = new Validator({ domains: () => this.domains.validate() });

  submit(): unknown {
    // A message from `validate` means that the input can't be used. It is shown as a toast and the
    // page stays open.
    const wrong = this.rules.validate();
    return wrong ? toast(wrong) : this.open(releaseCheckResult, this.domains.all);
  }
}

/** The form for the domains to check. The result shows whether they can be sold by release auction. */
export default page(ReleaseCheckLogic, function ReleaseCheckPage({ logic }) {
  return (
    <FormPage title={t('域名发布检测')} submit={{ text: t('开始检测'), onTap: () => logic.submit() }}>
      <Tip>
        {t(
          '提醒：本检测工具仅检测您需要发布的域名如注册时间、被墙等属性是否符合发布条件。不保证100%可以发布成功，请知悉。',
        )}
      </Tip>
      <GroupDomainsInput
        of={logic.domains}
        placeholder={t('请输入要检测的域名，每行一个')}
        lines={10}
        error={logic.rules.error('domains')}
      />
    </FormPage>
  );
});

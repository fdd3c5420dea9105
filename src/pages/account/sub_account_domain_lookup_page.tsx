/*
 * Finds out which accounts own the domains that the user has typed. The logic checks the input,
 * sends the whole list in one call, and joins the reply to the typed domains before it opens the
 * result page.
 */
import { findSubAccountDomains, type SubAccountDomain } from '#/api/account/sub_accounts';
import { toCompareKey } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { action, DomainLines, Validator } from '#/state';
import { DomainLinesInput, FormPage, toast } from '#/ui';
import { subAccountDomainLookupResult } from './routes';

/**
 * Returns each domain with the id of the account that owns it, in the order of `domains`. The id is "--" if the server
 * hasn't found the domain.
 */
export function buildLookupResultItems(domains: readonly string[], found: readonly SubAccountDomain[]) {
  // Both sides go through toCompareKey, so domains match by key and not by exact spelling. If the
  // reply has a key twice, the later entry wins. Example: 'a.com' and 'b.com' are typed, and only
  // 'a.com' is found, for account 7. The rows then have the ids '7' and '--'.
  const holders = new Map(found.map(({ ym, uid }) => [toCompareKey(ym.trim()), uid]));
  return domains.map((domain) => ({ domain, uid: holders.get(toCompareKey(domain)) ?? '--' }));
}

export class SubAccountDomainLookupLogic extends PageLogic {
  readonly domains = new DomainLines({ clearOn: 'nothing' });
  readonly rules = new Validator({
    domains: () => this.domains.validate(undefined, t('请输入域名，一行一个')),
  });

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    // The request and the rows use the same list, read once before the wait.
    const { all } = this.domains;
    const found = await this.whileOpen(findSubAccountDomains)(all);
    // Only an empty reply stops here. A partial reply still opens the result page.
    if (found.length === 0) return toast(t('没有查询到域名'));
    await this.open(subAccountDomainLookupResult, { items: buildLookupResultItems(all, found) });
  }
}

export default page(SubAccountDomainLookupLogic, function SubAccountDomainLookupPage({ logic }) {
  return (
    <FormPage title={t('查域名账户')} submit={{ text: t('立即查询'), onTap: () => logic.submit() }}>
      <DomainLinesInput
        of={logic.domains}
        placeholder={t('请输入域名，每行一个')}
        lines={16}
        error={logic.rules.error('domains')}
      />
    </FormPage>
  );
});

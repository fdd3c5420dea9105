import { toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { ExpandableText } from '#/ui';

/** Names the domains that the server has left out because they don't meet the conditions. */
export const SkippedDomainsNotice = ({ of: domains = [] }: { readonly of?: readonly string[] }) =>
  domains.length > 0 ? (
    <ExpandableText>
      {t('已自动过滤 {count} 个不符合条件的域名：{names}', {
        count: domains.length,
        names: domains.map(toDisplayDomain).join('、'),
      })}
    </ExpandableText>
  ) : null;

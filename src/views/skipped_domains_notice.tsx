import { t } from '#/base/i18n';
import { Tip } from '#/ui';

/** Says how many domains the server has left out because they don't meet the conditions. */
export const SkippedDomainsNotice = ({ count = 0 }: { readonly count?: number }) =>
  count > 0 ? <Tip>{t('已自动过滤 {count} 个不符合条件的域名。', { count })}</Tip> : null;

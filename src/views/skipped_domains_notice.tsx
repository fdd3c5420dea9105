import { t } from '#/base/i18n';
import { Tip } from '#/ui';

/** Says that the server has taken fewer domains than were handed to it. */
export const SkippedDomainsNotice = ({ count = 0 }: { readonly count?: number }) =>
  count > 0 ? <Tip>{t('已自动过滤 {count} 个不符合条件的域名。', { count })}</Tip> : null;

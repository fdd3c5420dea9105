/*
 * Supplies the menu items that look up a marked domain through `followLink`; the last one first
 * trims the name and stops with a message if it has invalid characters.
 */
import { hasInvalidChars } from '#/base/formats';
import { t } from '#/base/i18n';
import { domainOverviewLink, domainWhoIsLink } from '#/base/web_links';
import { toast } from '../basic/screen';
import { followLink } from './links';
import type { SelectionMenuItem } from './selectable_text';

/** The menu items that look up a domain, or the selected part of its name. */
export const domainLookUps = (): readonly SelectionMenuItem[] => [
  { label: 'WHOIS', onTap: (name) => followLink(domainWhoIsLink(name)) },
  { label: t('综合信息'), onTap: (name) => followLink(domainOverviewLink(name)) },
  { label: t('查注册'), onTap: findOutWhetherFree },
];

function findOutWhetherFree(marked: string): void {
  const name = marked.trim();
  if (hasInvalidChars(name)) return toast(t('域名格式不正确'));
  // The "/app/" prefix makes `followLink` open this address inside the app.
  void followLink(`/app/user/domain/query?data=${encodeURIComponent(name)}`);
}

import { domainSynthesizeInfoLink, domainWhoIsLink } from '#/base/links';
import { t } from '#/base/texts';
import { followLink } from './links';
import { toast } from './screen';
import type { SelectionMenuItem } from './selectable';

const LABEL = String.raw`(?:xn--)?[a-z0-9\u4e00-\u9fff](?:[a-z0-9\u4e00-\u9fff-]{0,61}[a-z0-9\u4e00-\u9fff])?`;
const DOMAIN = new RegExp(String.raw`^${LABEL}(?:\.${LABEL})*$`, 'i');
const LONGEST = 253;

/** What can be learned of a domain, or of a part of its name, that is marked in a text. */
export const lookUps = ({ register = true } = {}): readonly SelectionMenuItem[] => [
  { label: 'WHOIS', onTap: (name) => followLink(domainWhoIsLink(name)) },
  { label: t('综合信息'), onTap: (name) => followLink(domainSynthesizeInfoLink(name)) },
  ...(register ? [{ label: t('查注册'), onTap: findOutWhetherFree }] : []),
];

/** No domain, and no label of one either. */
export const isInvalidChars = (name: string): boolean => name.length > LONGEST || !DOMAIN.test(name);

function findOutWhetherFree(marked: string): void {
  const name = marked.trim();
  if (isInvalidChars(name)) return toast(t('域名格式不正确'));
  void followLink(`/app/user/domain/query?data=${encodeURIComponent(name)}`);
}

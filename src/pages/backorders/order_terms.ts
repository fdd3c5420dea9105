import { t } from '#/base/texts';
import { webLink } from '#/base/web_links';

/** The terms by which domains are ordered, for a `Consent`. */
export const orderTerms = () => [
  { text: t('《域名预订抢注服务协议》'), url: webLink('domainReserveRushServiceProtocolLink') },
];

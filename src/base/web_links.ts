import { language } from './i18n';
import { currentBrand, settings } from './settings';

/**
 * Paths of help articles, agreements and other pages on the API's host. If there are two, the first is for Korvan and
 * the second for Sorvi.
 */
const PATHS = {
  accountOwnerLink: ['help/90.htm', 'help/490.htm'],
  accountOwnerUpdateServiceProtocolLink: ['help/91.htm', 'help/216.htm'],
  actualBidLink: 'help/313.htm',
  advancedVipServiceAgreementLink: ['help/329.htm', 'help/486.htm'],
  analysisMFLink: 'help/385.htm',
  applyAgentLink: 'agent.htm?isapp=1&lang={lang}',
  chargePage: ['help/244.htm', 'help/349.htm'],
  declaredHelpLink: 'help/526.htm',
  deleteLx: 'help/64.htm',
  domainAppealHelpUrl: ['help/257.htm', 'help/533.htm'],
  domainBidRuleLink: 'help/89.htm?fs=app',
  domainBrokerServiceProtocolLink: ['help/282.htm', 'help/318.htm'],
  domainEntrustBuyProtocolLink: 'help/283.htm',
  domainExchangeRuleLink: 'help/163.htm',
  domainIntoCommitment: 'user/style/res/关于外部域名入库转入功能使用承诺函.docx',
  domainPUSHServiceProtocolLink: 'help/297.htm',
  domainRegisterServeLink: ['help/197.htm?fs=app', 'help/319.htm?fs=app'],
  domainReserveRushServiceProtocolLink: ['help/335.htm', 'help/316.htm'],
  domainSignServiceProtocol: ['help/354.htm', 'help/359.htm'],
  domainTemplateServiceLink: ['help/115.htm', 'help/320.htm'],
  downloadInvoiceGrantBook: 'user/style/res/授权委托书.doc',
  entrustBidLink: 'help/35.htm',
  fixedPriceDealProtocolLink: ['help/387.htm', 'help/284.htm'],
  fixedPriceDealRuleLink: ['help/388.htm', 'help/317.htm'],
  /** The folder with the icons of the home menu. */
  homeMenuPath: 'pub/app/images/home_menus',
  /** The agreement for auctions. */
  jpzhxyUrl: ['help/214.htm', 'help/322.htm'],
  licenseProtocolLink: 'wap/baxx.html',
  mfaBindIntroLink: 'help/328.htm',
  newRegRule: ['help/425.htm', 'help/428.htm'],
  newsPricePUSHLink: 'news/push_price.htm',
  outDomainEntryProtocolLink: ['help/155.htm', 'help/327.htm'],
  partnerLink: 'help/491.htm',
  permissionList: ['wap/qxlb.html', 'waphk/qxlb.html?lang={lang}'],
  personInfoList: 'wap/xxsjqd.html',
  pricePUSHQuestionsLink: ['help/67.htm', 'help/430.htm'],
  privacyServiceProtocolLink: ['wap/yinsi.html', 'waphk/yinsi.html?lang={lang}'],
  privacyServiceSimpleProtocolLink: ['wap/yszy.html', 'waphk/yszy.html?lang={lang}'],
  realNameProtocolLink: 'wap/smrz.html?lang={lang}',
  seniorMemberAuthorityLink: 'help/33.htm',
  /** The page for big clients of release auctions. */
  sfdkhLink: 'sfdkh.htm',
  sfpmDkhXy: ['help/353.htm', 'help/361.htm'],
  shopSignIntroLink: 'dpqy.htm?isapp=1&lang={lang}',
  subAccountProtocolLink: ['help/207.htm', 'help/531.htm'],
  thirdSDKIntroLink: ['wap/sdk.html', 'waphk/sdk.html?lang={lang}'],
  userServiceProtocolLink: ['wap/yhfw.html', 'waphk/yhfw.html?lang={lang}'],
  webUrl: 'user/#/index',
  ykjKanjiaLink: 'help/469.htm',
  /** The agreement for release auctions. */
  ymsfpmxy: ['help/352.htm', 'help/360.htm'],
} as const;

/** Returns the address of a page for the current brand and language. */
export function webLink(page: keyof typeof PATHS): string {
  const path = PATHS[page];
  const own = typeof path === 'string' ? path : path[currentBrand() === 'korvan' ? 0 : 1];
  return settings.API_URL + own.replace('{lang}', language.value);
}

export const newsLink = (id: string): string => `${settings.API_URL}news/${encodeURIComponent(id)}.htm`;
export const domainWhoIsLink = (domain: string): string =>
  `${settings.API_URL}whois/${encodeURIComponent(domain)}`;
/** The page that signs the user in at Hanlo and redirects them there, so that they can pay out their money. */
export const payoutLink = (): string => `${settings.API_URL}user_main/js_login`;
/** The search engine's report on the safety of a domain. */
export const domainBaiduCheckLink = (domain: string): string =>
  `${settings.API_URL}waibu/az.htm?fs=24&ym=${encodeURIComponent(domain)}`;

// Links to other sites.

export const pointsShopLink = (): string => settings.POINTS_MALL_URL;
/** The history of a domain. Without a domain, the front page of the history site. */
export const domainOverviewLink = (domain = ''): string =>
  `${settings.HISTORY_URL}overview?kvapp=1${domain && `&domain=${encodeURIComponent(domain)}`}`;
/**
 * The history site's report on a domain: whether it is blocked in China (`qiang`), or can no longer get an ICP filing
 * (`bahmd`).
 */
export const domainReportLink = (report: 'qiang' | 'bahmd', domain: string): string =>
  `${settings.HISTORY_URL}${report}/${encodeURIComponent(domain)}`;
/** A page that checks whether a domain is safe to visit. */
export const domainSafetyLink = (domain: string): string =>
  `${settings.SAFETY_CHECK_URL}check.html?url=${encodeURIComponent(domain)}`;
export const domainBaiduLink = (domain: string): string =>
  `${settings.SEARCH_URL}?wd=${encodeURIComponent(`www.${domain}`)}`;

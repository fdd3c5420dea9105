import { t } from './i18n';
import { currentBrand, settings } from './settings';
import { webLink } from './web_links';

// Texts that differ between the brands and are shown on several pages. Texts with HTML tags are for `SafeHtml`.

const isKorvan = (): boolean => currentBrand() === 'korvan';
const webDomain = (): string => (isKorvan() ? settings.KORVAN_DOMAIN : settings.SORVI_DOMAIN);

export const commonSearchHint = (): string =>
  t('域名包含，如{word}/{domain}', { word: isKorvan() ? 'korvan' : 'sorvi', domain: webDomain() });

export const pushNotice = (): string =>
  isKorvan()
    ? `<br><font color='red'>${t('3、提醒：域名如有ICP备案，请先完成注销ICP备案后在出售，严禁已备案域名出售！')}</font>`
    : '';

export const domainPushQuestion = (): string =>
  isKorvan() ? t('《带价PUSH常见问题》') : t('《PUSH域名常见问题》');

export const domainPushAgreeProtocol = (): string =>
  `${t('对不起，请同意《域名PUSH服务协议》《域名PUSH说明》')}${domainPushQuestion()}！`;

/**
 * Korvan's sellers sign a contract, and Sorvi's sellers open a shop. So Sorvi always shows "店铺" (shop), and Korvan
 * shows `text`.
 */
export const shopTerm = (text = ''): string => (isKorvan() ? text : t('店铺'));
export const shopSign = (): string => shopTerm(t('签约'));
export const shopTitle = (): string => (isKorvan() ? t('签约设置') : t('设置我的店铺'));
export const signTitle = (): string => (isKorvan() ? t('卖家签约') : t('店铺签约'));

/**
 * Returns what a seller must know before signing, as HTML. Two of its links are actions: "zxqy" opens the customer
 * service, "ckqy" shows the details.
 */
export function shopSignPage(): string {
  const red = (text: string) => `<font color='red'>${text}</font>`;
  const action = (name: string, text: string) => `<a href='${name}' data-lx='action'>${text}</a>`;
  const agreement = isKorvan() ? t('《签约服务协议》') : t('《签约店铺服务协议》');
  const mode = t(
    '自即日起推出<strong>签约模式</strong>，对于签约店铺，我们将优先域名一口价排名，让您的域名始终得到更多曝光，关于<strong>签约开通升级</strong>请点击',
  );
  const ask = `${action('zxqy', t('【咨询签约】'))}${t('联系官网客服咨询详情。')}${action('ckqy', t('点击查看详情'))}`;
  const points = isKorvan()
    ? [
        t(
          '自即日起，原开通的店铺默认等级为普通店铺，普通店铺将不再支持发布/修改/上架域名，并无法再新开普通店铺。',
        ),
        mode + ask,
        t('签约之前请您先进行手机号码认证、实名认证并绑定账户所有者；'),
        t(
          '签约成功将无法再变更账户所有者，所以在签约之前请确定您是签约[个人签约]，还是[企业签约]，根据您自身的选择及时变更账户所有者；',
        ),
        t(
          '一旦签约成功，原开通店铺保证金会自动退还到您的账号余额，您可以用于消费；同时会<strong>扣除相应的服务费用</strong>。',
        ),
      ]
    : [
        mode + ask,
        t(
          '签约之前请您先进行实名认证并绑定账户所有者，签约店铺成功将无法再变更账户所有者，所以在签约之前请确定您是签约[个人签约店铺]，还是[企业签约店铺]，根据您自身的选择及时变更账户所有者。',
        ),
      ];
  return [
    red(t('请务必先阅读下方')),
    `<a href='${webLink('domainSignServiceProtocol')}' data-lx='url'>${agreement}</a>`,
    red(t('，如因未阅读导致的后果自行承担!')),
    ...points.map((point, i) => `<br>${i + 1}.${point}`),
  ].join('');
}

import { t } from '#/base/i18n';
import { brandName, byBrand } from '#/base/settings';
import { page, PageLogic } from '#/navigation';
import { Card, Column, Page, Text } from '#/ui';

const PRECAUTIONS = [
  '1、域名购买后系统会自动把域名转移给您，卖家无需再次确认，请您在购买前，仔细核实并确认各类信息（包括但不限于过期时间、简介内容）；',
  '2、本站分析的第三方数据仅供参考，无法准确认定该域名在第三方平台的情况，您在购买前，须自行核查该域名是否有被拦截（包括但不限定于被360、QQ、微信拦截）、被墙、在备案黑名单等情况；',
  '3、请您知悉并理解，您在{site}平台进行域名交易的对象仅限于“域名”本身，不包含域名的任何其它附加价值。此外，域名购买成功后您应积极配合相关监管部门的审查工作。如因交易域名的附加价值所产生的任何纠纷均与本平台无关；',
  '4、您知悉，部分域名会因注册商限制注册或抢注得标60天后才能转出；',
  '5、请不要将购买的域名用于制作钓鱼诈骗色情等网站，一旦发现，本站将封锁域名及账户，所产生的相关法律责任由您自行承担；',
  '6、本站不承担由域名购买所引起的一切经济及法律责任；',
  '7、您同意，一经购买，本站将不会向您退还任何款项；',
  '8、如您不同意以上事项，请勿购买，一经购买则默认表示您同意上述事项。',
];

const siteName = () => byBrand({ korvan: t('{brand}网', { brand: brandName() }), sorvi: brandName() });

export default page(PageLogic, function BuyPrecautionsPage() {
  return (
    <Page title={t('购买注意事项')}>
      <Card>
        <Column gap={10}>
          {PRECAUTIONS.map((text) => (
            <Text key={text} lineHeight={22}>
              {t(text).replace('{site}', siteName())}
            </Text>
          ))}
          <Text tone="error-text" lineHeight={22}>
            {t(
              '安全提示：请勿相信任何利用本站域名交易规则漏洞进行交易赚取差价的言论，请勿相信任何形式的网络刷单、兼职或返利等，谨防网络诈骗！',
            )}
          </Text>
        </Column>
      </Card>
    </Page>
  );
});

import { buyListing } from '#/api/market/buying';
import { makeOffers } from '#/api/offers';
import { getFollowedNames } from '#/api/portfolio/follows';
import { checkNotProtected } from '#/api/security/protection';
import { toDisplayDomain } from '#/base/domain_names';
import { isDomainName } from '#/base/formats';
import { t } from '#/base/i18n';
import { lineFormatsIn } from '#/base/plain_text';
import { uniqueByDomain } from '#/base/unique_by_domain';
import { webLink } from '#/base/web_links';
import { open, openWebPage, page, PageLogic } from '#/navigation';
import { action, derived, DomainLines, state, Validator } from '#/state';
import {
  Button,
  Card,
  copyToClipboard,
  DomainLinesInput,
  FormPage,
  HelpButton,
  Icon,
  Link,
  RadioGroup,
  Row,
  showTips,
  Text,
  Tip,
  toast,
} from '#/ui';
import { iconInfo } from '#/ui/pictures';
import { Explanation } from '#/views/explanation';
import { batchOffer } from '../offers/routes';
import type { PurchaseParams } from './params';
import { buyConfirm, myBought } from './routes';

export class BuyDomainsLogic extends PageLogic<PurchaseParams | undefined> {
  readonly domains = new DomainLines({
    clearOn: [this, buyListing, makeOffers],
    domains: this.args?.list,
    columns: ['yuan'],
    rule: (line) => this.wrongIn(line),
  });
  /** Whether the user makes offers instead of paying the asking price. */
  @state accessor bargains = this.args?.mode === 'bargain';
  readonly rules = new Validator({
    domains: () => this.domains.validate(undefined, t('请输入要购买的域名，每行一个！')),
  });

  /**
   * When the user makes offers, a line can also contain an amount and a remark: "example.com|888|remark". If a domain
   * is entered twice, only its first line counts.
   */
  @derived private get lines(): readonly string[] {
    const { all } = this.domains;
    return this.bargains ? uniqueByDomain(all, domainOf) : all;
  }
  private wrongIn(line: string): string | false {
    const name = this.bargains ? domainOf(line) : line;
    return !isDomainName(name) && t('域名格式不正确，请检查{line}附近输入', { line: toDisplayDomain(name) });
  }

  @action async importFollowed(): Promise<void> {
    const followed = await this.whileOpen(getFollowedNames)();
    if (followed.length > 0) this.domains.setText(followed.map(toDisplayDomain).join('\n'));
    toast(t('已导入{count}个域名！', { count: followed.length }));
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const { bargains, lines: list } = this;
    if (bargains) await this.whileOpen(checkNotProtected)();
    await this.open(bargains ? batchOffer : buyConfirm, { list, key: 'ym' });
  }
}

const domainOf = (line: string): string => line.split('|')[0]!.trim();

/** Lets the user enter the domains to buy, or to make offers for. */
export default page(BuyDomainsLogic, function BuyDomainsPage({ logic }) {
  const { domains, bargains } = logic;
  return (
    <FormPage
      title={t('批量购买域名')}
      action={{ text: t('管理'), onTap: () => open(myBought) }}
      consent={
        <Row justify="center" padding={[4, 0]}>
          <Text size={12} tone="error-text">
            {t('请注意：这里提交购买后，进入到购买确认页面，并非立即购买')}
          </Text>
        </Row>
      }
      submit={{ text: bargains ? t('下一步') : t('确定'), onTap: () => logic.submit() }}
    >
      <Tip>
        {t('这里批量购买只针对“一口价”出售的域名，所以购买前请先到“一口价“出售列表查询需要购买的域名。')}
      </Tip>
      <Card title={t('购买方式')}>
        <RadioGroup
          choices={[
            { value: 'direct', text: '一口价直接购买' },
            { value: 'bargain', text: '一口价砍价购买', extra: <AboutBargains /> },
          ]}
          value={bargains ? 'bargain' : 'direct'}
          onChoose={(way) => (logic.bargains = way === 'bargain')}
        />
      </Card>
      <DomainLinesInput
        of={domains}
        placeholder={t('请输入要购买的域名，每行一个')}
        lines={12}
        onImport={() => logic.importFollowed()}
        importText={t('导入我关注的域名')}
        error={logic.rules.error('domains')}
      >
        {bargains && (
          <Row gap={4}>
            <Icon of={iconInfo} size={14} color="var(--link)" />
            <Text size={13}>
              <Link onTap={showFormats}>{t('支持的格式')}</Link>
            </Text>
          </Row>
        )}
      </DomainLinesInput>
    </FormPage>
  );
});

const AboutBargains = () => (
  <HelpButton tone="content" label={t('砍价说明')} onTap={() => openWebPage(webLink('ykjKanjiaLink'))} />
);

/** The formats of a line with an offer. Each value is the text that follows "example.com" in the example. */
const FORMATS = {
  '格式1：域名': '',
  '格式2：域名|砍价价格': '|888',
  '格式3：域名|砍价价格|备注': '|888|砍价信息备注',
};
const exampleLines = (): string =>
  Object.entries(FORMATS)
    .map(([format, more]) => `${t(format)}<br>${t('例如：')}example.com${t(more)}`)
    .join('<br>');

/**
 * Explains the formats of a line, with the server's text if there is one. The button copies only the formats, without
 * the examples.
 */
function showFormats(): unknown {
  let shown = '';
  const copyFormats = () =>
    copyToClipboard(lineFormatsIn(shown) || lineFormatsIn(exampleLines()), t('内容已复制，您可以去粘贴了！'));
  return showTips(
    <Explanation of="ykjkjgmsm" fallback={exampleLines()} onShown={(text) => (shown = text)} />,
    {
      bottom: () => (
        <Row padding={12}>
          <Button wide onTap={copyFormats}>
            {t('一键复制')}
          </Button>
        </Row>
      ),
    },
  );
}

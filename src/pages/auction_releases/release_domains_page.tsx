/*
 * Lets the user type domains for a release auction, optionally with price, day, time slot and cost
 * on the same line. `next` validates the lines and passes them to `setUpReleases` together with
 * the chosen publish action. The shop loads separately and decides what the page shows about fees
 * and upgrades. Choosing another sale type replaces this page and takes only the domain names
 * along.
 */
import { useRef } from 'preact/hooks';
import { payFeeAndPublish, publishReleases } from '#/api/auction_releases/releases';
import { getOwnShop, isBigClient, mayRelease } from '#/api/shops/own_shop';
import { t } from '#/base/i18n';
import type { Columns } from '#/base/lines';
import { bigClientUpgraded } from '#/base/topics';
import { webLink } from '#/base/web_links';
import { open, openWebPage, page, PageLogic } from '#/navigation';
import { showCustomerService } from '#/services/customer_service';
import { action, DomainLines, Resource, state, Validator } from '#/state';
import {
  Button,
  Card,
  Collapse,
  copyToClipboard,
  FlowPicture,
  Footer,
  FormPage,
  FormRow,
  Icon,
  inTone,
  Link,
  ResourcePart,
  SafeHtml,
  showTips,
  Text,
  toast,
} from '#/ui';
import { domainReleaseBgSfpm, domainReleaseIconFee, iconWarning } from '#/ui/pictures';
import { GroupDomainsInput } from '#/views/group_domains_input';
import { FilingNotice, PublishActionRow, PublishAction, SaleTypeRow, SaleWay } from '#/views/publish_rows';
import { sellDomains } from '../selling/routes';
import { followRule, publishRules } from './release_rules';
import { bigClientUpgrade, releaseCheck, releases } from './routes';
import { setUpReleases } from './set_up_releases';

/** The explanations of the line formats. Each has an example of the text that follows the domain. */
const FORMATS = [
  ['格式1：域名', ''],
  ['格式2：域名|保留价', '|888'],
  ['格式3：域名|保留价|释放时间', '|888|2024-08-02'],
  ['格式4：域名|保留价|释放时间|结拍时段|成本价', '|888|2024-08-02|21:00-21:59|88'],
  ['格式5：域名|保留价|释放时间|成本价', '|888|2024-08-02|88'],
] as const;

/**
 * Decides which values in a line are amounts: the reserve price and the costs. If the line has no time slot, the costs
 * come directly after the day: see `FORMATS`. All other values are sent as typed.
 */
const amountsOnly: Columns = ([, , slot = '', cost]) =>
  cost === undefined && !/[:：点點时時-]/.test(slot)
    ? ['amount', 'text', 'amount']
    : ['amount', 'text', 'text', 'amount'];

export class ReleaseDomainsLogic extends PageLogic<{ readonly domains: readonly string[] }> {
  /**
   * `amountsOnly` looks at the third value after the domain. In `|888|2024-08-02|88` it is `88`,
   * with no fourth value and no time character, so it is treated as a cost. In
   * `|888|2024-08-02|21:00-21:59` the colon marks it as a time slot, so it stays text.
   */
  readonly domains = new DomainLines({
    clearOn: [this, publishReleases, payFeeAndPublish],
    domains: this.args.domains,
    max: 2000,
    columns: amountsOnly,
  });
  /**
   * The user's shop, with the fee rate for auctions. Empty if the server refuses the request: the account may have no
   * shop.
   */
  readonly shop = new Resource({
    load: (options) => getOwnShop.with({ ...options, returnRefusal: true })(),
    reloadOn: [bigClientUpgraded],
  });
  @state accessor publishAction: PublishAction = 'publish';
  readonly rules = new Validator({
    domains: () => this.domains.validate(undefined, t('请输入您要操作的域名')),
  });

  /**
   * Also false while the shop hasn't loaded or when the server has refused it, because `value` is
   * empty then.
   */
  get isOpen(): boolean {
    return !!this.shop.value && mayRelease(this.shop.value);
  }
  get isBigClient(): boolean {
    // `isOpen` must come first: it proves that `shop.value` is set. A big client without the
    // permission to release therefore counts as false here.
    return this.isOpen && isBigClient(this.shop.value!);
  }

  /** Opens the page for the other sale types, with the typed domains. */
  chooseSaleType(type: SaleWay): void {
    // This is the type of the current page, so there is nothing to open.
    if (type === 'publishReleaseAuction') return;
    // The first part of each line is the domain. Prices, days and costs are dropped, because the
    // other page gets only names.
    const data = this.domains.parts.map(([domain]) => domain!);
    // During an import the list may be incomplete, so the page isn't replaced. The `!` relies on
    // `validate` returning a message for as long as the import runs.
    if (this.domains.isImporting) toast(this.domains.validate()!);
    else this.replace(sellDomains, { data, saleType: type === 'price' ? '1' : '2' });
  }

  @action async next(): Promise<void> {
    const wrong = this.rules.validate();
    // Nothing is set up until the lines pass validation.
    if (wrong) return toast(wrong);
    // `publishAction` holds a key of `PublishAction`. The `value` of that entry is what gets
    // passed on, not the key itself.
    await setUpReleases(this, PublishAction[this.publishAction].value, this.domains.all);
  }
}

/** Asks for the domains that the user wants to sell by release auction. */
export default page(ReleaseDomainsLogic, function ReleaseDomainsPage({ logic }) {
  // The target of the link in the fee row, which scrolls down to the card with the auction rules.
  const rules = useRef<HTMLDivElement>(null);
  // The keys must match the `href` values in `notes`. A tap on an address without an entry here
  // does nothing.
  const links: Readonly<Record<string, () => unknown>> = {
    sign: () => openWebPage(webLink('shopSignIntroLink')),
    bigClient: () => openWebPage(webLink('sfdkhLink')),
    fbjc: () => open(releaseCheck),
  };
  return (
    <FormPage
      title={t('发布释放拍卖')}
      action={{ text: t('查看'), onTap: () => open(releases, { type: 'releaseIng' }) }}
      submit={{ text: t('下一步'), onTap: () => logic.next() }}
    >
      <Collapse title={t('温馨提示')} open>
        <SafeHtml text={notes()} size={12} tone="content" onLink={(address) => links[address]?.()} />
      </Collapse>
      <Card>
        <SaleTypeRow value="publishReleaseAuction" onChoose={(type) => logic.chooseSaleType(type)} />
      </Card>
      <Card>
        <FormRow label={t('拍卖类型')}>
          <Text>
            Tessly<Text tone="hint">{t('(不可修改)')}</Text>
          </Text>
        </FormRow>
        <FormRow label={t('释放手续费')}>
          <ResourcePart of={logic.shop}>
            {() => <Fee logic={logic} onMore={() => rules.current!.scrollIntoView({ behavior: 'smooth' })} />}
          </ResourcePart>
        </FormRow>
      </Card>
      <GroupDomainsInput
        of={logic.domains}
        placeholder={t('有格式要求，可点击支持的格式查看 每行一个，最多2000个')}
        error={logic.rules.error('domains')}
      >
        <Button variant="link" onTap={showFormats}>
          <Icon of={iconWarning} size={14} /> {t('支持的格式')}
        </Button>
      </GroupDomainsInput>
      <Card>
        <PublishActionRow value={logic.publishAction} onChoose={(value) => (logic.publishAction = value)} />
        <FilingNotice lead={t('提醒：')} />
      </Card>
      <Collapse title={t('拍卖流程示意图')}>
        <FlowPicture of={domainReleaseBgSfpm} label={t('拍卖流程示意图')} />
      </Collapse>
      <div ref={rules}>
        <Card title={t('拍卖须知')}>
          <SafeHtml
            size={12}
            tone="content"
            text={publishRules(logic.isOpen && !logic.isBigClient)}
            onLink={(address) =>
              address === 'bigClientUpgrade' ? showCustomerService() : followRule(address)
            }
          />
        </Card>
      </div>
    </FormPage>
  );
});

/**
 * A function, not a constant, so that the texts are translated on each render. The third note puts
 * only its warning in the error tone; the advice and the link after it keep the normal one.
 */
const notes = () =>
  [
    t('1. 释放拍卖只能发布本站管理的域名，非本站管理的域名请先入库或转入本站。'),
    `${t('2. 发布释放拍卖，需要先开通签约！')}<a href="sign">${t('点击查看详情')}</a> <a href="bigClient">${t('大客户介绍')}</a>`,
    `3. ${inTone(
      'error-text',
      t('请不要提交被墙、被污染、被hold的域名！注册不满7天，到期时间不足30天的域名不能释放！'),
    )}${t('建议先检测域名是否满足释放条件，再确认是否入库或转入本站释放拍卖')} <a href="fbjc">${t('前往检测')}</a>`,
  ].join('<br>');

/**
 * `Fee` takes the whole logic and reads its getters while rendering, so the rate and the client
 * status come from the same shop.
 */
interface FeeProps {
  readonly logic: ReleaseDomainsLogic;
  readonly onMore: () => unknown;
}

/** Shows the auctioneer's share of the sale price, in percent. */
function Fee({ logic: { shop, isOpen, isBigClient: isBig }, onMore }: FeeProps) {
  const upgrade = <Link onTap={() => open(bigClientUpgrade)}>{t('大客户')}</Link>;
  // `isOpen` guarantees that the shop is there. An empty rate stands for a user who may not
  // release.
  const rate = isOpen ? shop.value!.pmsxf : '';
  // A shop without a rate ends up here too, and sees the same prompt with the upgrade link.
  if (!rate)
    return (
      <span>
        {t('未开通权限，点击')}
        {upgrade}
      </span>
    );
  // Big clients get an icon beside the rate. Others get a link to the rules and one to the
  // upgrade, so a rate of 20 reads "20%" followed by both links.
  return (
    <>
      {rate}%
      {isBig ? (
        <Icon of={domainReleaseIconFee} size={20} />
      ) : (
        <>
          <Link onTap={onMore}>{t('了解详情')}</Link>
          {upgrade}
        </>
      )}
    </>
  );
}

/**
 * Shows the line formats in a sheet that has a button for copying all of them.
 */
function showFormats(): Promise<unknown> {
  // Makes two lines per format. The second format gives its translated description, then the
  // example `example.com|888`. The first has an empty suffix, so its example is the bare domain.
  const lines = FORMATS.flatMap(([format, example]) => [t(format), `${t('例如：')}example.com${example}`]);
  // Copies the same lines as shown, but joined with line breaks instead of `<br>`, so that no
  // markup gets into the clipboard.
  const copyAll = () => copyToClipboard(lines.join('\n'), t('内容已复制，您可以去粘贴了！'));
  return showTips(lines.join('<br>'), {
    bottom: () => (
      <Footer>
        <Button wide onTap={copyAll}>
          {t('一键复制')}
        </Button>
      </Footer>
    ),
  });
}

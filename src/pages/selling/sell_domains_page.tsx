/*
 * Takes the domains that a user wants to sell, has the server check them, and opens the drafts
 * page with the rows that come back. The sale type steers the path: an auction leaves for its own
 * page with bare domains, while the other types stay here. A sale to a single buyer also needs a
 * uid, which is then written into each draft. The publish action decides the `czfs` sent to the
 * server and the period that the drafts start with.
 */
import { getListingDrafts, LONG_SELL, NO_EDIT } from '#/api/selling/publish';
import { missingFrom } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { webLink } from '#/base/web_links';
import { open, openWebPage, page, PageLogic } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import { action, DomainLines, state, Validator } from '#/state';
import { Card, FieldRow, FormPage, Tip, toast } from '#/ui';
import { GroupDomainsInput } from '#/views/group_domains_input';
import { FilingNotice, PublishActionRow, PublishAction, SALE_TYPES, SaleTypeRow } from '#/views/publish_rows';
import { releaseDomains } from '../auction_releases/routes';
import { listingDrafts, myListings } from './routes';

interface PublishDomainArgs {
  readonly data: readonly string[];
  readonly saleType: '1' | '2' | '3';
}

/**
 * Shared by the input, its check and the hint, so that all three name the same limit. 2000 lines
 * pass the check, and 2001 don't.
 */
const MOST = 2000;

export class SellDomainsLogic extends PageLogic<PublishDomainArgs> {
  readonly domains = new DomainLines({
    clearOn: 'nothing',
    domains: this.args.data,
    max: MOST,
    columns: ['yuan'],
  });
  /**
   * The argument counts from 1 and the array from 0: "2" picks index 1, and `submit` adds the 1
   * again to send "2" as `csfs`. The order of `SALE_TYPES` is therefore part of what the server is
   * told.
   */
  @state accessor saleType = SALE_TYPES[Number(this.args.saleType) - 1]!;
  @state accessor publishAction: PublishAction = 'publish';
  /** The id of the only account that can buy the domains. */
  @state accessor uid = '';
  readonly rules = new Validator({
    domains: () =>
      this.domains.validate(() => {
        const { count } = this.domains;
        return count > MOST && t('每次最多处理{most}条,您当前输入了{count}条!', { most: MOST, count });
      }),
    uid: () => this.saleType === 'orient' && !this.uid.trim() && t('请填写定向UID！'),
  });

  /**
   * The auction type is never stored here, because choosing it leaves the page at once.
   */
  choose(saleType: (typeof SALE_TYPES)[number]): void {
    if (saleType === 'publishReleaseAuction') this.release();
    else this.saleType = saleType;
  }

  /** Auctions have their own page. It opens with the domains that the user has entered. */
  private release(): void {
    // The domains aren't complete during an import, so the user gets a message instead of the
    // auction page. Otherwise only the first column of each line goes along, and a price typed
    // after the domain is dropped.
    if (this.domains.isImporting) toast(this.domains.validate()!);
    else this.replace(releaseDomains, { domains: this.domains.parts.map(([domain]) => domain!) });
  }

  /** Sends the domains to the server, and continues with the domains that the server accepts. */
  @action async submit(): Promise<void> {
    // Needed although `choose` never stores the auction type: the page can be opened with
    // `saleType` "3", which sets it from the start.
    if (this.saleType === 'publishReleaseAuction') return this.release();
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const { all: lines, group } = this.domains;

    const dx_uid = this.uid.trim();
    const czfs = PublishAction[this.publishAction].value;
    const check = this.whileOpen(getListingDrafts.with({ loading: '加载中...' }));
    const rows = await check({
      xgfs: '1',
      czfs,
      fzid: group?.id ?? '',
      csfs: String(SALE_TYPES.indexOf(this.saleType) + 1),
      ymlb: lines,
      dx_uid,
    });
    this.count(lines.length, rows.length);
    // `period` and `directed` are spread after the row, so they replace what the server sent in
    // those fields. The uid is added only for "orient", since one typed earlier stays in its field
    // when the user switches to another type.
    const period = this.publishAction === 'publish' ? LONG_SELL : NO_EDIT;
    const directed = this.saleType === 'orient' ? { dx_uid } : {};
    await this.open(listingDrafts, {
      czfs,
      data: rows.map((row) => ({ ...row, period, ...directed })),
      leftOut: missingFrom(rows, lines),
    });
  }

  private count(sent: number, taken: number): void {
    const isGood = taken >= 2;
    trackEvent('domain_publish_sell', { label: isGood ? 'success' : 'fail' });
    trackEvent('domain_publish_sell', {
      totalCount: sent,
      successCount: Number(isGood),
      failCount: Number(!isGood),
      attributes: { operate_way: t(PublishAction[this.publishAction].name) },
    });
  }
}

/** Lets the user enter the domains to sell, and choose how to sell them. */
export default page(SellDomainsLogic, function SellDomainsPage({ logic }) {
  const { rules, saleType } = logic;
  return (
    <FormPage
      title={t('批量发布域名')}
      action={{ text: t('查看'), onTap: () => open(myListings, { data: 0 }) }}
      submit={{ text: t('下一步'), onTap: () => logic.submit() }}
    >
      <Tip onLink={() => openWebPage(webLink('shopSignIntroLink'))}>
        {`${t('域名发布支持一口价，与释放拍卖两种方式，一口价暂时只能发布本站管理的域名。')}<a href="more">${t('了解更多详情')}</a>`}
      </Tip>
      <Card>
        <SaleTypeRow value={saleType} onChoose={(type) => logic.choose(type)} />
      </Card>
      <GroupDomainsInput of={logic.domains} placeholder={hint()} error={rules.error('domains')} />
      <Card>
        <PublishActionRow value={logic.publishAction} onChoose={(value) => (logic.publishAction = value)} />
        {saleType === 'orient' && (
          <FieldRow
            of={logic}
            field="uid"
            label={t('定向UID')}
            placeholder={t('请填写定向UID')}
            kind="digits"
            help={t('发布后只有指定账户可以购买')}
          />
        )}
      </Card>
      <Card title={t('提醒')}>
        <FilingNotice />
      </Card>
    </FormPage>
  );
});

/**
 * A function, so that the texts are translated at render and not once when the module loads.
 */
const hint = () =>
  [
    t('请输入域名，每行一个，最多{most}个', { most: MOST }),
    t('格式1：域名'),
    t('格式2：域名|价格'),
    t('格式3：域名|价格|简介'),
  ].join('\n');

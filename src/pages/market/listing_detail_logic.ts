import {
  canMakeOffer,
  checkListedDomain,
  type DomainCheck,
  getListingDetail,
  isOnSale,
  type ListingDetail,
  ownOffer,
} from '#/api/market/details';
import { Listing } from '#/api/market/listings';
import { Failure } from '#/base/failure';
import { t, tServer } from '#/base/i18n';
import { domainBaiduCheckLink, domainReportLink, domainSafetyLink } from '#/base/web_links';
import { openWebPage, PageLogic } from '#/navigation';
import { Refused } from '#/network/request';
import { toggleFollowed } from '#/services/listing_sync';
import { purchaseList } from '#/services/purchase_list';
import { ensureSignedIn, openAfterSignIn } from '#/services/user';
import { action, derived, type LoadOptions, Resource, state } from '#/state';
import { showAnswer, toast } from '#/ui';
import {
  icSafeCheckBaidu,
  icSafeCheckBan,
  icSafeCheckBeian,
  icSafeCheckQq,
  icSafeCheckWx,
} from '#/ui/pictures';
import { offerForListing } from '../offers/routes';
import { purchaseOf } from './params';
import { buyConfirm, purchaseListManage } from './routes';

interface Args {
  readonly data: string;
  readonly kanjia?: string;
  readonly kjqian?: string;
}

interface Check {
  readonly title: string;
  readonly picture: string;
  /**
   * The name of the safety check in requests to the server. Undefined if the server can't run the check. A tap then
   * opens the web page of `report`, which runs the check.
   */
  readonly ask?: DomainCheck;
  /** Returns the address of the web page with the detailed result. */
  readonly report?: (ym: string) => string;
}

/** The safety checks that the user can run for the domain of a listing. */
export const SafeCheck = {
  baidu: { title: '百度检测', picture: icSafeCheckBaidu, report: domainBaiduCheckLink },
  qq: { title: 'QQ检测', picture: icSafeCheckQq, ask: 'qqjc', report: domainSafetyLink },
  wx: { title: '微信检测', picture: icSafeCheckWx, ask: 'weixin' },
  ban: {
    title: '被墙检测',
    picture: icSafeCheckBan,
    ask: 'qiang',
    report: (ym: string) => domainReportLink('qiang', ym),
  },
  beian: {
    title: '备案黑名单',
    picture: icSafeCheckBeian,
    ask: 'beian_hmd',
    report: (ym: string) => domainReportLink('bahmd', ym),
  },
} satisfies Readonly<Record<string, Check>>;
export type SafeCheck = keyof typeof SafeCheck;

interface Finding {
  readonly state: 'asked' | 'failed' | 'known';
  readonly text: string;
}

export class ListingDetailLogic extends PageLogic<Args> {
  readonly listing = new Resource({ load: (options) => this.load(options), reloadOnShow: true });
  @state accessor findings: Readonly<Partial<Record<SafeCheck, Finding>>> = {};

  @derived get isOnSale(): boolean {
    const { value } = this.listing;
    return !!value && isOnSale(value);
  }
  @derived get isAside(): boolean {
    return purchaseList.has(this.args.data);
  }

  @action async toggleFollow(): Promise<void> {
    const { value } = this.listing;
    if (!value) return;
    await toggleFollowed(this, { ...value, id: this.args.data });
    this.listing.patch({ gz: value.gz === 1 ? 0 : 1 });
  }

  /** Adds the listing to the purchase list, or removes it. */
  @action async toggleAside(): Promise<void> {
    await ensureSignedIn();
    const { value } = this.listing;
    const id = Number(this.args.data);
    if (!value || !Number.isSafeInteger(id)) return toast(t('失败'));
    const { qian: jg, uid: sid } = value;
    const wasAside = this.isAside;
    if (wasAside) await purchaseList.remove(this.args.data);
    else await purchaseList.add(Listing.parse({ ...value, id, jg, sid, jj_icon2: [], mj_sj: '' }));
    toast(this.isAside === wasAside ? t('失败') : t('操作成功'));
  }

  @action async showAside(): Promise<void> {
    await this.whileOpen(openAfterSignIn)(purchaseListManage);
  }

  buy(): Promise<unknown> {
    const { ym } = this.listing.value!; // the button is only there once the listing has loaded
    return this.open(buyConfirm, purchaseOf([{ id: this.args.data, ym }]));
  }

  @action async offer(listing: ListingDetail): Promise<void> {
    const { ym: domain, qian: price, kjbl, ykjkj_dongbl } = listing;
    await this.open(offerForListing, {
      id: this.args.data,
      domain,
      price,
      last_kj_qian: ownOffer(listing)?.qian ?? '',
      kjbl: String(kjbl),
      kjdjbl: String(ykjkj_dongbl),
      kjqian: this.args.kjqian ?? '',
    });
  }

  /**
   * Runs a safety check for the domain on the server. If the server has already run the check, or can't run it, opens
   * the web page with the report instead. A check without a report runs only once, even if it fails.
   */
  @action async check(which: SafeCheck): Promise<void> {
    const ym = this.listing.value?.ym ?? '';
    const { ask, report }: Check = SafeCheck[which];
    const found = this.findings[which];
    if (!ask || found?.state === 'known') return void this.whileOpen(openWebPage)(report?.(ym));
    if (found && !report) return;
    const find = (finding: Finding) => (this.findings = { ...this.findings, [which]: finding });
    find({ state: 'asked', text: t('检测中...') });
    try {
      const { msg } = await this.whileOpen(checkListedDomain)(ask, this.args.data);
      find({ state: 'known', text: tServer(msg) || t('检测完成') });
    } catch (error) {
      if (!(error instanceof Failure)) throw error;
      find({ state: 'failed', text: t('未获取到检测信息') });
    }
  }

  private async load(options: LoadOptions): Promise<ListingDetail> {
    const isFirst = !this.listing.value;
    try {
      const listing = await getListingDetail.with(options)(this.args.data);
      if (!listing.ym) throw new Failure(t('加载失败'));
      if (isFirst && this.args.kanjia === '1' && canMakeOffer(listing)) void this.offer(listing);
      return listing;
    } catch (error) {
      // Without data from the server there is nothing to show, so the page closes.
      if (isFirst && error instanceof Refused) {
        showAnswer(error.reply);
        this.close();
      }
      throw error;
    }
  }
}

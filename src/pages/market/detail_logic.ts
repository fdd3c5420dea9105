import {
  canShowKanjia,
  detectOnePriceDomain,
  getOnePriceDetails,
  type OnePriceDetails,
  realData,
  type ReqOperate,
} from '#/api/market/details';
import { addOnePriceFollow, cancelOnePriceFollow, OnePriceData } from '#/api/market/listings';
import { Failure, Interrupted } from '#/base/failure';
import { hkString, t } from '#/base/texts';
import { NotifyDomainFocusEvent } from '#/base/topics';
import {
  domainBaiDuCheckLink,
  domainReportLink,
  domainSafetyLink,
  domainSynthesizeInfoLink,
} from '#/base/web_links';
import { open, PageLogic, toWeb } from '#/navigation';
import { purchaseList } from '#/services/purchase_list';
import { checkUserIsLogin, signedIn } from '#/services/user';
import { type LoadManner, action, derived, follow, Loaded, state } from '#/state';
import { say, toast } from '#/ui';
import { kanjiaSubmit } from '../offers/routes';
import { shopHome } from '../shops/routes';
import { dpBuyConfirm, dpBuyList } from './routes';

interface Args {
  readonly data: string;
  readonly kanjia?: string;
  readonly kjqian?: string;
}

interface Check {
  readonly title: string;
  /** What the server is asked; without it there is only a page of the web. */
  readonly ask?: ReqOperate;
  /** Says more, once the server has found something. */
  readonly report?: (ym: string) => string;
}

/** How safe a domain is. */
export const CHECKS = {
  baidu: { title: '百度检测' },
  qq: { title: 'QQ检测', ask: 'qqjc', report: domainSafetyLink },
  wx: { title: '微信检测', ask: 'weixin' },
  ban: { title: '被墙检测', ask: 'qiang', report: (ym: string) => domainReportLink('qiang', ym) },
  beian: { title: '备案黑名单', ask: 'beian_hmd', report: (ym: string) => domainReportLink('bahmd', ym) },
} satisfies Readonly<Record<string, Check>>;
export type SafetyCheck = keyof typeof CHECKS;

interface Finding {
  readonly state: 'asked' | 'failed' | 'known';
  readonly text: string;
}

export class DetailLogic extends PageLogic<Args> {
  readonly listing = new Loaded({ load: (manner) => this.load(manner), freshFor: 0 });
  @state accessor findings: Readonly<Partial<Record<SafetyCheck, Finding>>> = {};

  override opened(): void {
    // Maybe the page was opened for an offer; whatever comes of it, the next load makes no other.
    let offers = this.args.kanjia === '1';
    follow(
      () => this.listing.value,
      (listing) => {
        if (offers && listing && canShowKanjia(listing)) void this.offer();
        if (listing) offers = false;
      },
      this.closed,
    );
  }

  @derived get isOnSale(): boolean {
    return this.listing.value?.zt === '0';
  }
  @derived get isAside(): boolean {
    return purchaseList.has(this.args.data);
  }

  @action async toggleFollow(): Promise<void> {
    const { value } = this.listing;
    if (!value) return;
    const follows = value.gz === 1;
    await (follows ? cancelOnePriceFollow : addOnePriceFollow)(this.args.data);
    toast(follows ? t('取消关注成功') : t('关注成功'));
    this.listing.patch({ gz: follows ? 0 : 1 });
    NotifyDomainFocusEvent.send({ domain: value.ym, followed: !follows });
  }

  /** Puts the listing on the purchase list, or takes it off. */
  @action async toggleAside(): Promise<void> {
    await signedIn();
    const id = Number(this.args.data);
    const { value } = this.listing;
    if (!value || !Number.isSafeInteger(id)) return toast(t('失败'));
    const { qian: jg, uid: sid } = value;
    if (this.isAside) await purchaseList.remove(this.args.data);
    else if (!(await purchaseList.add(OnePriceData.of({ ...value, id, jg, sid, jj_icon2: [], mj_sj: '' }))))
      return toast(t('失败'));
    toast(t('操作成功'));
  }

  @action async showAside(): Promise<void> {
    await signedIn();
    await open(dpBuyList);
  }

  @action async buy(): Promise<void> {
    await checkUserIsLogin();
    await open(dpBuyConfirm, { list: [this.args.data], key: 'id', mode: '' });
  }

  @action async offer(): Promise<void> {
    const { value } = this.listing;
    if (!value) return;
    const { ym: domain, qian: price, kjbl, ykjkj_dongbl } = value;
    await open(kanjiaSubmit, {
      id: this.args.data,
      domain,
      price,
      last_kj_qian: realData(value)?.qian ?? '',
      kjbl: String(kjbl),
      kjdjbl: String(ykjkj_dongbl),
      kjqian: this.args.kjqian ?? '',
    });
  }

  openShop(): Promise<void> {
    const { mjid = '', uid = '', dpurl = '' } = this.listing.value ?? {};
    return open(shopHome, { dpid: mjid || uid, dpurl });
  }
  openOverview(): Promise<unknown> {
    return toWeb(domainSynthesizeInfoLink(this.listing.value?.ym));
  }

  /** Asks the server once; what it has found leads on to a report, if there is one. */
  @action async check(which: SafetyCheck): Promise<void> {
    const ym = this.listing.value?.ym ?? '';
    const { ask, report }: Check = CHECKS[which];
    const found = this.findings[which];
    if (!ask) return void toWeb(domainBaiDuCheckLink(ym));
    if (found?.state === 'known') return void toWeb(report?.(ym));
    if (found?.state === 'failed' && !report) return;
    this.find(which, { state: 'asked', text: t('检测中...') });
    try {
      const { msg } = await detectOnePriceDomain.with({ signal: this.closed })(ask, this.args.data);
      this.find(which, { state: 'known', text: hkString(msg) || t('检测完成') });
    } catch (error) {
      if (!(error instanceof Failure)) throw error;
      this.find(which, { state: 'failed', text: t('未获取到检测信息') });
    }
  }
  private find(which: SafetyCheck, finding: Finding): void {
    this.findings = { ...this.findings, [which]: finding };
  }

  /** When there is nothing to show, the user hears why, and the page goes. Later failures leave what is there. */
  private async load(manner: LoadManner): Promise<OnePriceDetails> {
    try {
      const listing = await getOnePriceDetails.with(manner)(this.args.data);
      if (!listing.ym) throw new Failure(t('加载失败'));
      return listing;
    } catch (error) {
      if (this.listing.value || manner.signal.aborted || !(error instanceof Failure)) throw error;
      say({ msg: error.message });
      this.close();
      throw new Interrupted();
    }
  }
}

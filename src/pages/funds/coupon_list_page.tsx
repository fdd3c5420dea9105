import { type Coupon, couponTitle, getCouponChoices, getCoupons, pushCoupons } from '#/api/funds/coupons';
import { hkString, t } from '#/base/texts';
import { Logic, page, PageLogic, Tabs } from '#/navigation';
import { Refused } from '#/network/request';
import { action, follow, Loaded, orReload, PagedList, Rules, state } from '#/state';
import {
  ask,
  bound,
  Column,
  Field,
  List,
  ListChoice,
  ListHead,
  ListSearch,
  Page,
  RecordCard,
  Row,
  say,
  TabView,
  toast,
} from '#/ui';

const TONES: Readonly<Record<string, 'warning' | 'content' | 'primary'>> = {
  未使用: 'warning',
  已过期: 'content',
  已作废: 'content',
  使用中: 'primary',
};
const couponTone = ({ zt_txt }: Pick<Coupon, 'zt_txt'>) => TONES[zt_txt] ?? 'success';

/** What the server wants for the coupons that can still be used, and for those that can't. */
interface CouponTab {
  readonly title: string;
  readonly zt: string;
  readonly yhqfs: string;
}
const VALID: CouponTab = { title: '有效', zt: '0', yhqfs: '' };
const INVALID: CouponTab = { title: '无效', zt: '', yhqfs: '2' };

interface CouponFilter {
  readonly sou: string;
  readonly lx: string;
  readonly zt: string;
}

class CouponTabLogic extends Logic<CouponTab> {
  readonly options = new Loaded({ load: (manner) => getCouponChoices.with(manner)(this.args.yhqfs) });
  readonly coupons = new PagedList<Coupon, CouponFilter>({
    load: (paging, query, manner) =>
      getCoupons.with(manner)(paging, { ...query, zt: query.zt || this.args.zt, yhqfs: this.args.yhqfs }),
    key: ({ id, yhq }) => yhq || id,
    unit: '优惠券',
    selectable: ({ push, yhq }) => this.args === VALID && push === 1 && yhq !== '',
    query: { sou: '', lx: '', zt: '' },
    keepTicks: true,
    until: this.closed,
  });

  /** Begins anew, with the words for which the other tab was searched. */
  begin(sou: string): void {
    const { coupons } = this;
    coupons.ticks.clear();
    coupons.query = { sou, lx: '', zt: '' };
    [coupons.past, coupons.stale] = [true, true];
  }
}

/** Who is to get coupons. */
class CouponReceiver {
  @state accessor uid = '';
  @state accessor email = '';
  readonly rules = new Rules({
    uid: () => !this.uid.trim() && t('请输入转入账户ID'),
    email: () => !this.email.trim() && t('请输入转入账户邮箱'),
  });

  isNamed(): boolean {
    const wrong = this.rules.check();
    if (wrong) toast(wrong);
    return !wrong;
  }
}

export class CouponListLogic extends PageLogic {
  readonly tabs = new Tabs(this, [VALID, INVALID], CouponTabLogic);

  override opened(): void {
    let words = '';
    follow(
      () => this.tabs.logic,
      (tab) => {
        tab.begin(words);
        return () => {
          words = tab.coupons.query.sou;
        };
      },
      this.closed,
    );
  }

  /** Gives them away. While the server refuses, the user can mend what was typed. */
  @action async transfer(chosen: readonly Coupon[]): Promise<void> {
    const { coupons } = this.tabs.logic;
    const to = new CouponReceiver();
    const question = {
      title: t('将{count}张优惠券转给他人', { count: chosen.length }),
      ok: t('确认'),
      onOk: () => to.isNamed(),
    };
    while (await this.own(ask)(<CouponReceiverFields of={to} />, question)) {
      try {
        const codes = chosen.map(({ yhq }) => yhq);
        const giving = this.own(pushCoupons)(codes, { uid: to.uid.trim(), email: to.email.trim() });
        const answer = await orReload(giving, () => coupons.refresh());
        say(answer);
        if (answer.code < 1) continue;
        coupons.ticks.remove(chosen);
        return await coupons.refresh();
      } catch (error) {
        if (!(error instanceof Refused) || this.closed.aborted) throw error;
      }
    }
  }
}

export default page(CouponListLogic, function CouponListPage({ logic }) {
  const hint = t('请输入您要搜索的域名/券码');
  return (
    <Page
      title={<ListSearch of={logic.tabs.logic.coupons} by="sou" hint={hint} question={{ title: hint }} />}
    >
      <TabView of={logic.tabs} title={({ title }) => t(title)}>
        {(tab) => <Coupons of={tab} logic={logic} />}
      </TabView>
    </Page>
  );
});

interface CouponsProps {
  readonly of: CouponTabLogic;
  readonly logic: CouponListLogic;
}

function Coupons({ of: { args: tab, coupons, options }, logic }: CouponsProps) {
  const isValid = tab === VALID;
  return (
    <>
      <ListHead title={t('数量')} of={coupons}>
        <Row gap={12}>
          <ListChoice of={coupons} by="lx" all={t('类型')} choices={options} />
          <ListChoice of={coupons} by="zt" all={t('状态')} choices={options} />
        </Row>
      </ListHead>
      <List
        cards
        of={coupons}
        row={(coupon) => <CouponCard of={coupon} list={isValid ? coupons : undefined} />}
        batch={
          isValid
            ? {
                text: t('转给他人'),
                none: t('请先选择要转给他人的优惠券'),
                onTap: (chosen) => logic.transfer(chosen),
              }
            : undefined
        }
      />
    </>
  );
}

interface ItemProps {
  readonly of: Coupon;
  /** With it, the coupon can be chosen. */
  readonly list: CouponTabLogic['coupons'] | undefined;
}

function CouponCard({ of: coupon, list }: ItemProps) {
  const { zt_txt, push, dqsj, yhq, zcs, gxsj } = coupon;
  return (
    <RecordCard
      of={list}
      row={coupon}
      title={hkString(couponTitle(coupon))}
      state={{ text: hkString(zt_txt), tone: couponTone(coupon) }}
      facts={[
        { name: t('转赠'), value: push === 1 ? t('支持') : t('不支持') },
        { name: t('过期时间'), value: dqsj, wide: true },
        { name: t('券码'), value: yhq + (zcs && `(${hkString(zcs)})`), wide: true },
        { name: t('更新时间'), value: gxsj, wide: true },
      ]}
    />
  );
}

const CouponReceiverFields = ({ of: to }: { readonly of: CouponReceiver }) => (
  <Column gap={12} pad={[8, 0]}>
    <Field {...bound(to, 'uid')} kind="digits" hint={t('请输入要转入账户ID')} first />
    <Field {...bound(to, 'email')} hint={t('请输入要转入账户邮箱')} />
  </Column>
);

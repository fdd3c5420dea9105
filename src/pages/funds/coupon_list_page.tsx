import { type Coupon, couponTitle, getCouponChoices, getCoupons, pushCoupons } from '#/api/funds/coupons';
import { t, tServer } from '#/base/i18n';
import { Logic, page, PageLogic, Tabs } from '#/navigation';
import { Refused } from '#/network/request';
import { action, PagedList, reloadIfUnknown, Resource, state, Validator, watch } from '#/state';
import {
  bindField,
  Column,
  Field,
  List,
  ListFilter,
  ListHeader,
  ListSearch,
  Page,
  RecordCard,
  showAnswer,
  showConfirm,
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

/**
 * A tab for coupons that can be used, or for those that can't. `zt` and `yhqfs` are the request fields that select
 * them.
 */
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
  readonly options = new Resource({ load: (options) => getCouponChoices.with(options)(this.args.yhqfs) });
  readonly coupons = new PagedList<Coupon, CouponFilter>({
    load: (paging, query, options) =>
      getCoupons.with(options)(paging, { ...query, zt: query.zt || this.args.zt, yhqfs: this.args.yhqfs }),
    key: ({ id, yhq }) => yhq || id,
    itemName: '优惠券',
    canSelect: ({ push, yhq }) => this.args === VALID && push === 1 && yhq !== '',
    query: { sou: '', lx: '', zt: '' },
  });

  /**
   * Called when the user switches to this tab. Clears its selection and its filters. Then reloads it with `sou`, the
   * search text of the previous tab.
   */
  begin(sou: string): void {
    const { coupons } = this;
    coupons.selection.clear();
    coupons.query = { sou, lx: '', zt: '' };
    [coupons.isPreviousData, coupons.isStale] = [true, true];
  }
}

/** The form for the account that receives the coupons. */
class CouponReceiver {
  @state accessor uid = '';
  @state accessor email = '';
  readonly rules = new Validator({
    uid: () => !this.uid.trim() && t('请输入转入账户ID'),
    email: () => !this.email.trim() && t('请输入转入账户邮箱'),
  });

  isNamed(): boolean {
    const wrong = this.rules.validate();
    if (wrong) toast(wrong);
    return !wrong;
  }
}

export class CouponListLogic extends PageLogic {
  readonly tabs = new Tabs(this, [VALID, INVALID], CouponTabLogic);

  override onOpen(): void {
    let words = '';
    watch(
      () => this.tabs.logic,
      (tab) => {
        tab.begin(words);
        return () => {
          words = tab.coupons.query.sou;
        };
      },
      this.closeSignal,
    );
  }

  /** Gives the selected coupons to another account. If the server refuses, the form opens again with the typed text. */
  @action async transfer(selected: readonly Coupon[]): Promise<void> {
    const { coupons } = this.tabs.logic;
    const to = new CouponReceiver();
    const question = {
      title: t('将{count}张优惠券转给他人', { count: selected.length }),
      ok: t('确认'),
      onOk: () => to.isNamed(),
    };
    while (await this.whileOpen(showConfirm)(<CouponReceiverFields of={to} />, question)) {
      try {
        const codes = selected.map(({ yhq }) => yhq);
        const giving = this.whileOpen(pushCoupons)(codes, { uid: to.uid.trim(), email: to.email.trim() });
        const answer = await reloadIfUnknown(giving, () => coupons.refresh());
        showAnswer(answer);
        if (answer.code < 1) continue;
        return await coupons.refresh();
      } catch (error) {
        if (!(error instanceof Refused) || this.closeSignal.aborted) throw error;
      }
    }
  }
}

export default page(CouponListLogic, function CouponListPage({ logic }) {
  const hint = t('请输入您要搜索的域名/券码');
  return (
    <Page
      title={
        <ListSearch of={logic.tabs.logic.coupons} field="sou" placeholder={hint} question={{ title: hint }} />
      }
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
      <ListHeader title={t('数量')} of={coupons}>
        <ListFilter of={coupons} field="lx" allText={t('类型')} choices={options} />
        <ListFilter of={coupons} field="zt" allText={t('状态')} choices={options} />
      </ListHeader>
      <List
        of={coupons}
        row={(coupon) => <CouponCard of={coupon} list={isValid ? coupons : undefined} />}
        batch={
          isValid
            ? {
                text: t('转给他人'),
                emptyText: t('请先选择要转给他人的优惠券'),
                onTap: (selected) => logic.transfer(selected),
              }
            : undefined
        }
      />
    </>
  );
}

interface ItemProps {
  readonly of: Coupon;
  /** The list in which the coupon can be selected. Undefined if it can't be selected. */
  readonly list: CouponTabLogic['coupons'] | undefined;
}

function CouponCard({ of: coupon, list }: ItemProps) {
  const { zt_txt, push, dqsj, yhq, zcs, gxsj } = coupon;
  return (
    <RecordCard
      of={list}
      row={coupon}
      title={tServer(couponTitle(coupon))}
      state={{ text: tServer(zt_txt), tone: couponTone(coupon) }}
      facts={[
        { name: t('转赠'), value: push === 1 ? t('支持') : t('不支持') },
        { name: t('过期时间'), value: dqsj, wide: true },
        { name: t('券码'), value: yhq + (zcs && `(${tServer(zcs)})`), wide: true },
        { name: t('更新时间'), value: gxsj, wide: true },
      ]}
    />
  );
}

const CouponReceiverFields = ({ of: to }: { readonly of: CouponReceiver }) => (
  <Column gap={12} padding={[8, 0]}>
    <Field {...bindField(to, 'uid')} kind="digits" placeholder={t('请输入要转入账户ID')} autoFocus />
    <Field {...bindField(to, 'email')} kind="email" placeholder={t('请输入要转入账户邮箱')} />
  </Column>
);

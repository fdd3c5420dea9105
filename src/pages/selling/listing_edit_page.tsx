/*
 * Edits the price, fee payer, period, groups and other fields of a listing draft and hands the
 * result back to the opener as a set of changes. The one thing that input alters is `edit`, which
 * holds the touched fields. The displayed listing is derived by laying `edit` over the opened
 * draft with the loaded fee, and the fields, the rules and the guarantee card read that derived
 * listing. Saving loads the fee if a buyer's price was typed, checks the rules, then closes the
 * page with the changes.
 */
import { isPriceGuaranteed } from '#/api/market/guarantee';
import {
  getBuyerSurcharges,
  ListingDraft,
  mustKeepGuarantee,
  NO_EDIT,
  SELL_PERIODS,
} from '#/api/selling/publish';
import { addDays, formatDate, nowInChina, parseDate } from '#/base/dates';
import { toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { digits } from '#/base/record';
import { page, PageLogic } from '#/navigation';
import { action, derived, Resource, state, Validator } from '#/state';
import {
  askDate,
  Card,
  Chip,
  Chips,
  ChoiceRow,
  FieldRow,
  FormPage,
  FormRow,
  inTone,
  RadioGroup,
  SafeHtml,
  showConfirm,
  Switch,
  Text,
  toast,
  useAutoLoad,
} from '#/ui';
import { groupManage } from '../portfolio/routes';
import { FeeNotes } from './fee_notes';
import { askGroups, groupIdsOf, groupNames, showGroups } from './groups';
import { applyTo, buyerPrice, editable, numberIn } from './listing_edit';
import type { ListingChange } from './params';

/** The minimum duration of a price guarantee. */
const LEAST_DAYS = 30;

/**
 * Opening the page with a draft edits that listing, and opening it without one edits several. With
 * several, `row` is an empty draft, so values derived from it say nothing about the real listings.
 */
export class ListingEditLogic extends PageLogic<ListingDraft | undefined, ListingChange> {
  /**
   * A key that is missing or undefined means that the field is untouched, and `applyTo` then keeps
   * the value of the row. An empty string is a change, except for the prices of several listings,
   * which `save` drops.
   */
  @state private accessor edit: ListingChange = {};
  /** The listing before the changes. Empty if the user edits several listings at once. */
  readonly row = editable(this.args ?? ListingDraft.parse({}));
  /** The buyer's fee, as a fraction of the price. */
  readonly fee = new Resource({ load: getBuyerSurcharges });
  readonly groups = groupNames();

  readonly isBatch = !this.args;
  /**
   * A broken rule gives its message, and a rule that holds gives a falsy value. The fee payer,
   * price and period may stay open for several listings, where open means unchanged. The guarantee
   * date is checked in both cases.
   */
  readonly rules = new Validator({
    guaranteedUntil: () => isPriceGuaranteed(this.now) && !this.now.bjsj && t('请选择日期'),
    feeCode: () => !this.isBatch && !this.now.sxf_cd && t('请选择手续费'),
    // An empty field counts as 0 and fails too. This also stops a save when a buyer's price was
    // typed but can't be converted, because `salePrice` is then empty.
    salePrice: () => !this.isBatch && numberIn(this.salePrice) < 1 && t('请输入出售价格'),
    period: () => !this.isBatch && !this.hasPeriod && t('请选择出售周期'),
  });

  /** The listing with the user's changes. */
  @derived get now(): ListingDraft {
    // Until the fee is loaded, `applyTo` calculates with a fee of 0. A sale price derived from a
    // buyer's price is provisional for that time, and the `salePrice` getter hides it if the buyer
    // pays the fee.
    return applyTo(this.edit, this.row, this.fee.value);
  }
  private get hasPeriod(): boolean {
    // A period with one of these ids counts as not chosen, so a single listing can't be saved with
    // it.
    return !!this.now.period && ![NO_EDIT.id, '-99', ''].includes(this.now.period.id);
  }
  /** What the buyer pays. Undefined if it is unknown who pays the fee, or how high the fee is. */
  private get buyerPays(): number | undefined {
    // The code must be tested here, because `buyerPrice` looks at it only when the fee is missing.
    // With a known fee and no payer chosen, it would still return an amount.
    return this.now.sxf_cd ? buyerPrice(this.now, this.fee.value) : undefined;
  }

  /**
   * Shows the price of the listing unless the user is typing a buyer's price. Then the derived
   * price appears only if it can be trusted to include the fee: with no payer chosen, `applyTo`
   * passes a buyer's price of 500 through as a sale price of 500, so the field stays empty.
   */
  get salePrice(): string {
    const isTyped = this.edit.buyPrice === undefined;
    return isTyped || (this.edit.buyPrice && this.buyerPays !== undefined) ? this.now.qian : '';
  }
  /**
   * At most one of the two prices is set, so each setter clears the other. The field typed last
   * decides, and the other one is calculated from it.
   */
  set salePrice(salePrice: string) {
    this.set({ salePrice, buyPrice: undefined });
  }
  /**
   * Returns the typed text as it is, so that the field doesn't change while the user types.
   * Otherwise calculates the amount from the sale price, and shows an amount of 0 as empty.
   */
  get buyPrice(): string {
    return this.edit.buyPrice ?? (this.buyerPays ? String(this.buyerPays) : '');
  }
  /**
   * The sale price has to be cleared here, because `applyTo` prefers it and would ignore the new
   * buyer's price.
   */
  set buyPrice(buyPrice: string) {
    this.set({ buyPrice, salePrice: undefined });
  }
  get cost(): string {
    return this.now.zu;
  }
  set cost(cost: string) {
    this.set({ cost });
  }
  get remark(): string {
    return this.now.jj;
  }
  set remark(remark: string) {
    this.set({ remark });
  }

  /**
   * Whether the price is guaranteed. Undefined if the user edits several listings and hasn't chosen yet, because the
   * listings can differ.
   */
  get isGuaranteed(): boolean | undefined {
    return this.isBatch ? this.edit.isGuaranteed : isPriceGuaranteed(this.now);
  }

  /**
   * Merges into a new object. A key passed as undefined overwrites the earlier value, which is how
   * the price setters clear each other.
   */
  set(change: ListingChange): void {
    this.edit = { ...this.edit, ...change };
  }

  /**
   * Called when the user leaves the field for the buyer's price. This price is the seller's price plus a fee, so some
   * amounts are impossible. Replaces such an amount with the next lower possible amount.
   */
  settleBuyPrice(): void {
    // `applyTo` turns the typed amount into a sale price, and `buyerPrice` turns that back into an
    // amount. While no payer is chosen, or the buyer pays a fee that isn't loaded, the text stays
    // as typed.
    if (this.edit.buyPrice && this.buyerPays !== undefined) this.buyPrice = String(this.buyerPays);
  }

  /**
   * Whether the guarantee may be switched off depends on `row`, the listing as it was opened, so a
   * guarantee that was switched on during this edit can be switched off again.
   */
  guarantee(isGuaranteed: boolean): void {
    if (!isGuaranteed && mustKeepGuarantee(this.row)) return toast(t('当前保价域名暂不支持关闭保价'));
    // Without this return, tapping the selected choice again would reset the automatic renewal.
    if (isGuaranteed && isPriceGuaranteed(this.now)) return;
    // The dates are compared as text, which works as long as both begin with the year. An empty
    // date sorts first, so the earliest allowed day replaces it. A later date that is already
    // known is kept.
    const [least, known] = [formatDate(leastDate()), this.edit.guaranteedUntil ?? this.row.bjsj];
    this.set({ isGuaranteed, autoRenew: false, guaranteedUntil: known > least ? known : least });
  }

  async chooseDate(): Promise<void> {
    const value = parseDate(`${this.now.bjsj.slice(0, 10)} 00:00:00`);
    const date = await this.whileOpen(askDate)({ title: t('保价截止时间'), value, min: leastDate() });
    // Closing the picker without a date keeps the earlier choice.
    if (date) this.set({ guaranteedUntil: formatDate(date) });
  }

  async turnDirected(): Promise<void> {
    // The first tap makes this true, and `applyTo` then empties `dx_uid`. The next tap makes it
    // false, which brings back the UID of the row, so only the removal asks for confirmation.
    const isForAll = !this.edit.isForAll;
    if (!isForAll || (await this.whileOpen(showConfirm)(t('确定取消定向一口价吗？')))) this.set({ isForAll });
  }

  /**
   * Lets the user choose groups. If there are none yet, or if they can't be loaded, opens the page on which the user can
   * create groups.
   */
  async chooseGroups(): Promise<void> {
    const names = await this.groups.tryLoad();
    if (!names?.size) {
      await this.open(groupManage);
      // Reloads the names so that groups created on that page appear here. The user then has to
      // tap the row again to choose among them.
      return this.groups.refresh();
    }
    const groupIds = await this.whileOpen(askGroups)(names, groupIdsOf(this.now.zuid));
    // An empty choice is still an array and removes the listing from its groups, while a cancelled
    // dialog changes nothing. `applyTo` joins the ids, so 3 and 8 become "3|8".
    if (groupIds) this.set({ groupIds });
  }

  @action async save(): Promise<void> {
    // This must come before the validation. The sale price of a typed buyer's price can depend on
    // the fee, and without it the price rule would reject the listing.
    if (this.edit.buyPrice) await this.fee.tryLoad();
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    if (!this.isBatch) {
      const { edit, salePrice, isGuaranteed } = this;
      // Passes on the converted sale price instead of the buyer's price, so the caller can use
      // `applyTo` without knowing the fee.
      return this.close({ ...edit, salePrice, buyPrice: undefined, isGuaranteed });
    }
    // The buyer's price of several listings stays unconverted, because the conversion depends on
    // the fee code, which can come from the individual listing.
    const { salePrice, buyPrice } = this.edit;
    // For several listings, an empty price means no change. Other fields can be emptied.
    const edit = { ...this.edit, salePrice: salePrice || undefined, buyPrice: buyPrice || undefined };
    // Keys can be present with the value undefined, for example after a price was typed and
    // deleted, so counting the keys wouldn't do.
    if (Object.values(edit).every((value) => value === undefined)) return toast(t('请至少修改一项'));
    this.close(edit);
  }
}

/**
 * Calculated at each call, so the limit moves on if the page stays open past midnight in China.
 */
const leastDate = () => addDays(nowInChina(), LEAST_DAYS);

/** Edits one listing, or sets some fields of several listings. Returns the changes without sending them. */
export default page(ListingEditLogic, function ListingEditPage({ logic }) {
  const { now, rules, row, isBatch, groups } = logic;
  // If the buyer pays the fee, the buyer's price stays empty until this has loaded. If the seller
  // pays, it doesn't need the fee.
  useAutoLoad(logic.fee);
  useAutoLoad(groups);
  return (
    <FormPage
      title={isBatch ? t('批量修改') : toDisplayDomain(row.ym)}
      submit={{ text: t('保存'), onTap: () => logic.save() }}
    >
      <Card>
        <ChoiceRow
          label={
            <>
              {t('手续费')} <FeeNotes />
            </>
          }
          error={rules.error('feeCode')}
          choices={{ 买家承担: '0', 卖家承担: '1' }}
          value={now.sxf_cd || undefined}
          onChoose={(feeCode) => logic.set({ feeCode })}
        />
        <FieldRow
          of={logic}
          field="salePrice"
          label={t('出售价格')}
          kind="yuan"
          maxLength={8}
          after={t('元')}
        />
        <FieldRow
          of={logic}
          field="buyPrice"
          label={t('买家购买价格')}
          kind="yuan"
          maxLength={9}
          after={t('元')}
          onBlur={() => logic.settleBuyPrice()}
        />
        {digits(row.dx_uid) > 0 && (
          <FormRow label={`${t('定向UID')}：${row.dx_uid}`}>
            <Switch checked={now.dx_uid !== ''} onTap={() => logic.turnDirected()} label={t('定向UID')} />
          </FormRow>
        )}
      </Card>
      <Card>
        <FormRow
          label={t('出售周期')}
          error={rules.error('period')}
          below={
            <Chips gap={10}>
              {SELL_PERIODS.map((period) => (
                <Chip
                  key={period.id}
                  selected={period.id === now.period?.id}
                  onTap={() => logic.set({ period })}
                >
                  {t(period.text)}
                </Chip>
              ))}
            </Chips>
          }
        >
          {t(now.period?.text || '--')}
        </FormRow>
      </Card>
      <Guarantee logic={logic} />
      <Card>
        <FormRow label={t('出售分组')} onTap={() => logic.chooseGroups()}>
          {groups.value?.size ? (
            showGroups(groupIdsOf(now.zuid), groups.value)
          ) : (
            <Text tone="link">{t('添加分组')}</Text>
          )}
        </FormRow>
        <FieldRow
          of={logic}
          field="cost"
          label={t('成本价格')}
          kind="amount"
          maxLength={11}
          after={t('元')}
        />
        <FieldRow of={logic} field="remark" kind="text" label={t('域名备注')} lines={3} maxLength={500} />
      </Card>
    </FormPage>
  );
});

/**
 * While `isGuaranteed` is undefined, neither choice is selected and the rows for the date and the
 * renewal are hidden.
 */
function Guarantee({ logic }: { readonly logic: ListingEditLogic }) {
  const { now, rules, row, isGuaranteed } = logic;
  // The choice changes its tone if the guarantee can't be switched off, but it still reacts to a
  // tap: `guarantee` then explains the refusal in a toast.
  const off = <Text tone={mustKeepGuarantee(row) ? 'help' : 'title'}>{t('不开启')}</Text>;
  return (
    <Card>
      <FormRow
        label={t('是否保价')}
        below={
          <SafeHtml
            size={12}
            lineHeight={20}
            text={[
              inTone(
                'error-text',
                t(
                  '1、保价截止时间选择后生效期间，域名不可下架，不可修改售价、不可关闭保价功能，且禁止push和转出操作。',
                ),
              ),
              t('2、保价域名不支持买家发起砍价，仅限一口价成交。'),
              t('3、选择“固定结束时间”，到期后自动恢复普通一口价域名状态。'),
              t('4、保价状态生效后，域名将展示保价绿标，可在一口价列表被买家筛选查看。'),
            ].join('<br>')}
          />
        }
      >
        <RadioGroup
          choices={[
            { value: 0, label: off },
            { value: 1, label: t('开启保价') },
          ]}
          value={isGuaranteed === undefined ? undefined : Number(isGuaranteed)}
          onChoose={(on) => logic.guarantee(on === 1)}
        />
      </FormRow>
      {isGuaranteed && (
        <>
          <FormRow
            label={t('保价截止时间')}
            error={rules.error('guaranteedUntil')}
            onTap={() => logic.chooseDate()}
          >
            {now.bjsj.slice(0, 10) || <Text tone="hint">{t('请选择日期')}</Text>}
          </FormRow>
          <FormRow label={t('自动续期')} below={t('开启后，到期后将自动延续30天保价状态')}>
            <Switch
              checked={now.dx_fs === '3'}
              onTap={() => logic.set({ autoRenew: now.dx_fs !== '3' })}
              label={t('自动续期')}
            />
          </FormRow>
        </>
      )}
    </Card>
  );
}

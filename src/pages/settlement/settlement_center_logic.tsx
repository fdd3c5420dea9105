import { type BankAccount, currencyText, displayName } from '#/api/settlement/bank_accounts';
import { type CryptoWallet, settleOrders } from '#/api/settlement/settlement';
import { t } from '#/base/i18n';
import { parseDecimal } from '#/base/money';
import { PageLogic } from '#/navigation';
import { user } from '#/services/user';
import { action, derived, onSuccess, reloadIfUnknown, state, Validator } from '#/state';
import { preferences } from '#/storage';
import {
  askPhrase,
  escapeHtml,
  FormRow,
  inTone,
  showActionSheet,
  showAnswer,
  showConfirm,
  Text,
  toast,
} from '#/ui';
import { iconPayBit, svSettlementIconHanlo, svSettlementIconYhk, ykjIconBuyAccount } from '#/ui/pictures';
import { upgradeGoldAccount } from '../agents/routes';
import type { ChosenOrders } from './params';
import { bankAccountEdit, bankAccountList, cryptoWalletBind, settlementOrderSelect } from './routes';
import { SettlementAccount } from './settlement_account';

/** Sorvi's payout methods. `fs` is the server's code for each. */
export const SettlementMethod = {
  balance: { fs: '99', name: '结算到余额', icon: ykjIconBuyAccount },
  hl: { fs: '1', name: '结算到汉罗', icon: svSettlementIconHanlo },
  crypto: { fs: '98', name: '结算到数字货币', icon: iconPayBit },
  bank: { fs: '97', name: '结算到银行卡', icon: svSettlementIconYhk },
} as const;
export type SettlementMethod = keyof typeof SettlementMethod;
export const METHODS = Object.keys(SettlementMethod) as readonly SettlementMethod[];

const NOTHING: ChosenOrders = { orderIds: [], amountText: '' };
const LONGEST_REMARK = 500;

export class SettlementCenterLogic extends PageLogic {
  readonly account = new SettlementAccount(this);
  /** The method that the user selected last. It is saved on the device. Undefined if there is none. */
  @state private accessor wanted = METHODS.find(
    (method) => SettlementMethod[method].fs === preferences.getString('kv_jsfs'),
  );
  @state accessor chosen = NOTHING;
  @state accessor remark = '';
  @state private accessor payeeId = '';

  readonly rules = new Validator({
    remark: () => this.remark.trim().length > LONGEST_REMARK && t('备注最多500个字符！'),
    chosen: () => this.chosen.orderIds.length === 0 && t('请选择结算订单!'),
  });

  override async onOpen(): Promise<void> {
    onSuccess([this, settleOrders], ({ targets }) =>
      this.chosen.orderIds.some((id) => targets.has(id)) ? this.forgetOrders() : false,
    );
    await user.getOverview(); // loads whether the user is a gold member, because `method` depends on it
  }

  /**
   * The selected method. Bank accounts are only for gold members: for other users, the method is the balance instead.
   * Their choice stays saved in case they become gold members.
   */
  @derived get method(): SettlementMethod {
    const isRefused = this.wanted === 'bank' && user.overview !== undefined && !user.isAgent;
    return (!isRefused && this.wanted) || 'balance';
  }
  private get info() {
    return this.account.info.value;
  }
  /** The selected bank account. Undefined if the server no longer returns it. */
  @derived get payee(): BankAccount | undefined {
    return this.info?.jsyhkxx.find(({ id }) => id === this.payeeId);
  }
  @derived get wallet(): CryptoWallet | undefined {
    return (this.info?.isbdszhb === 1 && this.info.szhbsz) || undefined;
  }
  /** A note on the limits or the subsidy of the selected method. */
  @derived get amountLimitTip(): string {
    const percent = parseDecimal(this.info?.jsyebt ?? '') ?? 0; // without a percentage, there is no subsidy
    if (this.method === 'balance' && percent > 0)
      return t('一口价/PUSH域名/域名拍卖，可享受发布价格{percent}%的额外补贴。', { percent });
    if (this.method === 'crypto') return t('结算限额：最低300美金，当日累计最高10000美金。');
    return this.method === 'bank' ? t('结算限额：单次最低1500美金，当月累计最高70000美金。') : '';
  }

  @action async chooseMethod(method: SettlementMethod): Promise<void> {
    if (method === 'bank' && !(await this.isGold())) return;
    this.wanted = method;
    await preferences.setString('kv_jsfs', SettlementMethod[method].fs);
  }

  /**
   * Returns whether the user is a gold member. If not, shows a dialog with a link to the upgrade, because only gold
   * members can get payouts to bank accounts.
   */
  private async isGold(): Promise<boolean> {
    if ((await user.getOverview({ loading: '' })).isdl === 1) return true;
    const link = `<a href="${upgradeGoldAccount.path}">${t('【升级金牌】')}</a>`;
    await this.whileOpen(showConfirm)(
      t('结算至银行卡功能仅限金牌用户使用，立即升级金牌解锁更多权益！') + link,
      {
        title: t('温馨提示'),
        closesOnLink: true,
      },
    );
    return false;
  }

  @action async chooseOrders(): Promise<void> {
    const { jsyebt = '', huilv = '' } = this.info ?? {};
    const method = SettlementMethod[this.method].fs;
    this.chosen = (await this.open(settlementOrderSelect, { jsyebt, method, huilv })) ?? this.chosen;
  }

  @action async choosePayee(): Promise<void> {
    const payees = this.info?.jsyhkxx ?? [];
    if (payees.length === 0) return toast(t('暂无可用收款信息'));
    const choices = payees.map((payee) => ({ value: payee.id, label: displayName(payee) }));
    this.payeeId =
      (await this.whileOpen(showActionSheet)(choices, {
        title: t('请选择收款人信息'),
        chosen: this.payeeId,
      })) ?? this.payeeId;
  }
  @action async addPayee(): Promise<void> {
    if (await this.open(bankAccountEdit, { mode: 'add' })) await this.account.info.refresh();
  }
  @action async managePayees(): Promise<void> {
    await this.open(bankAccountList);
    await this.account.info.refresh();
  }
  /** Returns whether the user has bound a wallet and the page has loaded it. */
  async bindWallet(): Promise<boolean> {
    if (!(await this.open(cryptoWalletBind))) return false;
    const { info } = this.account;
    await info.refresh();
    return !info.failed;
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    // These values are read before the user confirms the payout. So the request contains what the user has confirmed,
    // even if the form changes meanwhile.
    const { method, chosen, payee, remark } = this;
    if (!(await this.confirm[method](payee))) return;
    const settle = this.whileOpen(settleOrders.with({ returnRefusal: true }));
    const sending = settle(SettlementMethod[method].fs, chosen.orderIds, {
      qbid: method === 'bank' ? payee?.id : undefined,
      bz2: remark.trim(),
    });
    const reply = await reloadIfUnknown(sending, () => this.forgetOrders());
    if (reply.code < 1) return showAnswer({ msg: reply.msg }, t('提交失败，请稍后重试'));
    showAnswer(reply);
    [this.payeeId, this.remark] = ['', ''];
  }
  /**
   * Clears the selected orders after a payout, or after a lost reply. The user has to select again from the remaining
   * orders.
   */
  private forgetOrders(): Promise<void> {
    this.chosen = NOTHING;
    this.rules.reset();
    return this.account.info.refresh();
  }

  /**
   * Asks the user to confirm the payout. Each method has its own question. Resolves to false if the user declines, or
   * if the wallet or bank account for the method is missing.
   */
  private readonly confirm: Readonly<Record<SettlementMethod, (payee?: BankAccount) => Promise<boolean>>> = {
    balance: () => {
      const phrase = t('我确认结算到余额');
      return this.whileOpen(askPhrase)({
        title: t('温馨提示'),
        about: t(
          '您提交的结算订单，确定结算到余额后，只能在本站消费使用，无法再次结算。请在下方输入框输入"{phrase}"以完成操作：',
          { phrase: inTone('error', phrase) },
        ),
        placeholder: t('请输入：') + phrase,
        phrase,
      });
    },
    hl: () => this.whileOpen(showConfirm)(t('确定要转汉罗结算吗？')),
    crypto: async () => {
      const { wallet } = this;
      if (wallet) {
        return this.whileOpen(showConfirm)(reviewOf(wallet), {
          title: t('温馨提示'),
          closesOnLink: true,
          // After the user has changed the wallet, `submit()` starts again and asks about the new wallet.
          onLink: async () => (await this.bindWallet()) && this.submit(),
        });
      }
      const question = t('请先绑定钱包地址后再提交数字账户结算。');
      if (await this.whileOpen(showConfirm)(question, { title: t('温馨提示'), ok: t('去绑定') }))
        await this.bindWallet();
      return false;
    },
    bank: async (payee) => {
      if (!(await this.isGold())) return false;
      if (payee)
        return this.whileOpen(showConfirm)(<BankReview of={payee} />, {
          title: t('温馨提示'),
          ok: t('确认提交'),
        });
      const question = t('请先选择收款信息后再提交银行卡结算。');
      if (await this.whileOpen(showConfirm)(question, { title: t('温馨提示'), ok: t('添加收款信息') }))
        await this.addPayee();
      return false;
    },
  };
}

const reviewOf = ({ qbdz, bz, wl }: CryptoWallet) =>
  [
    t('您提交的结算订单，财务将会在5个工作日内审核处理完成，节假日可能会有延迟，确定结算到以下数字账户吗？'),
    `<b>${escapeHtml(qbdz || '--')}</b> <a href="">[${t('换绑')}]</a>`,
    `${t('币种：')}${escapeHtml(bz || '--')} ${t('网络：')}${escapeHtml(wl || '--')}`,
  ].join('<br>');

const BankReview = ({ of: payee }: { readonly of: BankAccount }) => (
  <>
    <FormRow label={t('收款人')}>{payee.xm || '--'}</FormRow>
    <FormRow label={t('收款币种')}>{currencyText(payee) || '--'}</FormRow>
    <FormRow label={t('收款账号')}>{payee.yhzhhm || '--'}</FormRow>
    <Text size={12} tone="subtitle">
      {t('提交后将进入审核流程，预计 5-7 个工作日内完成处理，节假日可能延迟。')}
    </Text>
  </>
);

import {
  type CryptoCurrency,
  type CryptoWallet,
  getSettlementOverview,
  setCryptoWallet,
} from '#/api/settlement/settlement';
import { t, tLines } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { action, derived, Resource, state, Validator } from '#/state';
import {
  Card,
  Chip,
  Chips,
  ChoiceRow,
  closeIfUnknown,
  EmptyState,
  FieldRow,
  FormPage,
  FormRow,
  ResourceView,
  showAnswer,
  showConfirm,
  Text,
  toast,
} from '#/ui';
import { imgNoData } from '#/ui/pictures';
import { showNotes } from '#/views/notes';

type Wallet = Pick<CryptoWallet, 'bz' | 'wl' | 'qbdz'>;

export class CryptoWalletBindLogic extends PageLogic<void, boolean> {
  readonly info = new Resource({ load: getSettlementOverview });
  /** The fields that the user has changed. All other fields have the values of the bound wallet. */
  @state private accessor chosen: Partial<Wallet> = {};

  readonly rules = new Validator({
    bz: () => !this.currency && t('请选择币种'),
    wl: () => !this.network && t('请选择网络'),
    address: () => !this.address && t('请输入您的钱包地址'),
  });

  get currencies(): readonly CryptoCurrency[] {
    return this.info.value?.szqbpz ?? [];
  }
  @derived private get bound(): CryptoWallet | undefined {
    const { isbdszhb, szhbsz } = this.info.value ?? {};
    return (isbdszhb === 1 && szhbsz) || undefined;
  }
  /**
   * The selected currency. By default the currency of the bound wallet. If the server no longer offers this currency,
   * the first currency in the list. `network` follows the same rule.
   */
  @derived get currency(): CryptoCurrency | undefined {
    const wanted = this.chosen.bz ?? this.bound?.bz;
    return this.currencies.find(({ bz }) => bz === wanted) ?? this.currencies[0];
  }
  @derived get network(): string {
    const { wl: networks = [] } = this.currency ?? {};
    const wanted = this.chosen.wl ?? this.bound?.wl;
    return networks.find((each) => each === wanted) ?? networks[0] ?? '';
  }
  /**
   * The typed address. By default the address of the bound wallet, but only for the same currency and network: money
   * that is sent over another network is lost.
   *
   * The field has several lines, and a pasted address can contain line breaks. So all white space is removed.
   */
  @derived get address(): string {
    const { bound, currency, network, chosen } = this;
    const isSame = bound?.bz === currency?.bz && bound?.wl === network;
    return (chosen.qbdz ?? (isSame ? bound!.qbdz : '')).replace(/\s/g, '');
  }
  set address(qbdz: string) {
    this.chosen = { ...this.chosen, qbdz };
  }

  chooseCurrency(bz: string): void {
    if (bz !== this.currency?.bz) this.chosen = { ...this.chosen, bz, wl: '' };
  }
  chooseNetwork(wl: string): void {
    this.chosen = { ...this.chosen, wl };
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const { currency, network, address } = this;
    if (!(await this.whileOpen(showConfirm)(t('您是否确定操作?'), { title: t('重要提示') }))) return;
    const wallet = { bz: currency!.bz, wl: network, qbdz: address };
    const reply = await closeIfUnknown(this.whileOpen(setCryptoWallet)(wallet), this);
    showAnswer(reply);
    if (reply.code === 1) this.close(true);
  }
}

/** Binds the crypto wallet for payouts. */
export default page(CryptoWalletBindLogic, function CryptoWalletBindPage({ logic }) {
  return (
    <FormPage
      title={t('添加钱包地址')}
      action={{ text: t('温馨提示'), onTap: () => showNotes({ bt: t('温馨提示'), sm: tLines(NOTES) }) }}
      submit={{ text: t('确定'), onTap: () => logic.submit(), disabled: !logic.currency }}
    >
      <ResourceView of={logic.info} noPull fields={[3, 2, 2]}>
        {() =>
          logic.currency ? (
            <WalletForm logic={logic} />
          ) : (
            <EmptyState title={t('暂无可用钱包配置')} picture={imgNoData} />
          )
        }
      </ResourceView>
    </FormPage>
  );
});

function WalletForm({ logic }: { readonly logic: CryptoWalletBindLogic }) {
  const { currencies, currency, network, rules } = logic;
  return (
    <>
      <Card>
        <ChoiceRow
          label={t('币种')}
          title={t('币种')}
          choices={currencies.map(({ bz }) => ({ value: bz, label: bz }))}
          value={currency?.bz}
          onChoose={(bz) => logic.chooseCurrency(bz)}
          disabled={currencies.length < 2}
        />
        <FormRow
          label={t('网络')}
          error={rules.error('wl')}
          below={
            <Chips gap={10}>
              {currency?.wl.map((wl) => (
                <Chip key={wl} selected={wl === network} onTap={() => logic.chooseNetwork(wl)}>
                  {wl}
                </Chip>
              ))}
            </Chips>
          }
        />
      </Card>
      <Card>
        <FieldRow
          of={logic}
          field="address"
          kind="code"
          label={t('钱包地址')}
          placeholder={t('请输入您的钱包地址')}
          lines={2}
          maxLines={4}
        />
      </Card>
      <Card title={t('注意')}>
        <Text tone="warning-text" size={13}>
          {t('请核对币种、网络、地址全文是否正确（钱包信息错误，用户自行承担损失）')}
        </Text>
      </Card>
    </>
  );
}

const NOTES = [
  '1、地址由字母数字组成，填写时务必逐字符核对全文，任何地址填写错误将导致资产永久丢失！',
  '2、不同区块链网络地址不通用，请确认网络选择正确。',
  '3、如钱包生成新地址，请及时更新最新地址接收，别用过期地址。',
];

import { useState } from 'preact/hooks';
import { unbindHanlo } from '#/api/account/bindings';
import {
  getSettlementOverview,
  setSettlementType,
  type SettlementOverview,
} from '#/api/settlement/settlement';
import { SETTLEMENT_TYPES, type SettlementType, settlementTypes } from '#/api/settlement/ways';
import { t, tServer } from '#/base/i18n';
import { byBrand, currentBrand } from '#/base/settings';
import { sleep } from '#/base/sleep';
import { settlementCancelled } from '#/base/topics';
import { payoutLink } from '#/base/web_links';
import { open, type PageScope, whileOpen } from '#/navigation';
import { action, reloadIfUnknown, Resource } from '#/state';
import {
  answerText,
  askText,
  Column,
  Divider,
  FormRow,
  FormSheet,
  Icon,
  Link,
  RadioGroup,
  Row,
  sendAndReload,
  showAnswer,
  showSheet,
  Tag,
  Text,
  type Total,
  Totals,
} from '#/ui';
import { settlementIconAuto, settlementIconHand } from '#/ui/pictures';
import { webview } from '../web/routes';
import { hanloAccountBind } from './routes';

/** How long Korvan's server still returns a Hanlo account after the user has unbound it. */
const FORGETTING_MS = { korvan: 1000, sorvi: 0 };

/**
 * What the settlement pages of both brands have in common: the totals, the settlement type and the bound Hanlo account.
 */
export class SettlementAccount {
  readonly info = new Resource({ load: getSettlementOverview, reloadOn: [settlementCancelled] });
  /** The last reason for unbinding the Hanlo account. Korvan fills it in when the user opens the dialog again. */
  private reason = '';

  /** `onUnbound` is called after the Hanlo account was unbound, to reload other data. */
  constructor(
    readonly page: PageScope,
    private readonly onUnbound: () => unknown = () => undefined,
  ) {}

  get hanloId(): string {
    const { hlid = '' } = this.info.value?.jsddtj ?? {};
    return Number(hlid.replace(/\D/g, '')) > 0 ? hlid : '';
  }

  @action async changeType(): Promise<void> {
    const { value: info } = this.info;
    const type = await whileOpen(this.page, chooseType)(info);
    if (!type || SETTLEMENT_TYPES[type].jsfs === info?.jsfs) return;
    await sendAndReload(whileOpen(this.page, setSettlementType)(type), () => this.info.refresh());
  }

  @action async bindHanlo(): Promise<void> {
    if (await whileOpen(this.page, open)(hanloAccountBind)) await this.info.refresh();
  }

  /** Opens Hanlo's own page, where the user can pay out the money that is already at Hanlo. */
  settleAtHanlo(): Promise<unknown> {
    return whileOpen(this.page, open)(webview, {
      url: payoutLink(),
      setheader: true,
      setcookie: true,
    });
  }

  @action async unbindHanlo(): Promise<void> {
    await whileOpen(
      this.page,
      askText,
    )({
      kind: 'text',
      shape: 'dialog',
      title: t('解绑汉罗信息'),
      about: t('解绑汉罗账户可能会影响结算，请确认是否解绑？如需解绑，请填写解绑原因。'),
      placeholder: t('请输入解绑原因'),
      value: byBrand({ korvan: this.reason, sorvi: '' }),
      lines: 4,
      ok: t('解绑'),
      validate: (typed) => this.sendUnbinding(typed.trim()),
    });
  }

  /**
   * Asks the server to unbind the Hanlo account. Returns the error message if the server refuses: the dialog then stays
   * open. Returns undefined after a success: the dialog then closes.
   */
  private async sendUnbinding(reason: string): Promise<string | undefined> {
    this.reason = reason;
    if (!reason) return t('请输入解绑原因');
    const reply = await reloadIfUnknown(whileOpen(this.page, unbindHanlo)(reason), () => this.info.refresh());
    if (reply.code < 1) return answerText(reply);
    showAnswer(reply);
    void this.forgetHanlo(); // also runs if the user has closed the dialog before the reply
    return undefined;
  }
  private async forgetHanlo(): Promise<void> {
    await sleep(byBrand(FORGETTING_MS));
    await Promise.all([this.info.refresh(), this.onUnbound()]);
  }
}

/** Asks how new orders are settled from now on. Resolves to undefined if the user closes the sheet. */
function chooseType(info: SettlementOverview | undefined): Promise<SettlementType | undefined> {
  const types = settlementTypes();
  const current = types.find((type) => SETTLEMENT_TYPES[type].jsfs === info?.jsfs);
  const first = current ?? byBrand({ korvan: undefined, sorvi: types[0] });
  return showSheet<SettlementType>(
    t('设置结算方式'),
    (close) => <Types {...{ types, current, first }} rate={info?.jsyebt ?? '5'} onOk={close} />,
    { height: 'content' },
  );
}

interface TypesProps {
  readonly types: readonly SettlementType[];
  readonly current: SettlementType | undefined;
  readonly first: SettlementType | undefined;
  /** The subsidy in percent for money that stays in the balance. */
  readonly rate: string;
  readonly onOk: (type?: SettlementType) => void;
}

function Types({ types, current, first, rate, onOk }: TypesProps) {
  const [chosen, setChosen] = useState(first);
  return (
    <FormSheet submit={{ text: t('确定修改'), onTap: () => onOk(chosen) }}>
      <Column padding={[0, 16]}>
        <RadioGroup
          variant="rows"
          choices={types.map((type) => ({
            value: type,
            label: (
              <Column padding={[10, 0]} gap={4}>
                <Row gap={8}>
                  <Icon of={type === 'manual' ? settlementIconHand : settlementIconAuto} size={22} />
                  <b>{SETTLEMENT_TYPES[type].title(rate)}</b>
                  {type === current && <Tag tone="primary">{t('正在使用')}</Tag>}
                </Row>
                <Text size={12} tone="subtitle">
                  {SETTLEMENT_TYPES[type].desc(rate)}
                </Text>
              </Column>
            ),
          }))}
          value={chosen}
          onChoose={setChosen}
        />
      </Column>
    </FormSheet>
  );
}

interface TotalOf extends Omit<Total, 'value'> {
  readonly of: keyof SettlementOverview['jsddtj'];
}

const TOTALS: Readonly<Record<'korvan' | 'sorvi', readonly TotalOf[]>> = {
  korvan: [
    { name: '结算总金额', of: 'zqian' },
    { name: '待结算', of: 'qianx', note: '待推送+汉罗待结算' },
    { name: '待推送', of: 'qian', note: '待推送汉罗+待手动推送' },
    { name: '汉罗待结算', of: 'hlqian' },
    { name: '已结算', of: 'jsqian', note: '包含汉罗已结算' },
    { name: '汉罗已结算', of: 'hljsqian' },
  ],
  sorvi: [
    { name: '结算总金额', of: 'zqian' },
    { name: '待结算', of: 'qianx', note: '待推送+汉罗待结算' },
    { name: '待推送汉罗', of: 'qian', note: '待推送汉罗/余额/数字账户/银行卡+待手动推送' },
  ],
};

interface OfProps {
  readonly of: SettlementAccount;
}

/** Korvan never translates the notes into traditional Chinese. */
const noteIn = (note: string) => (currentBrand() === 'sorvi' ? t(note) : note);

export const SettlementTotals = ({ of: { info } }: OfProps) => (
  <Totals
    of={byBrand(TOTALS).map(({ of, note, ...total }) => ({
      ...total,
      note: note && noteIn(note),
      value: info.value?.jsddtj[of],
    }))}
  />
);

/** The row for the Hanlo account, with links to bind it, to unbind it and to open Hanlo. */
export const HanloRow = ({ of: account }: OfProps) =>
  account.hanloId ? (
    <FormRow label={t('汉罗ID')}>
      <Text ellipsis grow align="end">
        {account.hanloId}
      </Text>
      <Link onTap={() => account.settleAtHanlo()}>{t('前往结算')}</Link>
      <Divider />
      <Link onTap={() => account.unbindHanlo()}>{t('解绑')}</Link>
    </FormRow>
  ) : (
    <FormRow
      label={t('汉罗ID')}
      onTap={() => account.bindHanlo()}
      below={currentBrand() === 'sorvi' && t('目前仅支持绑定一个［汉罗］账号KEY')}
    >
      <Text tone="link">{t('立即绑定')}</Text>
    </FormRow>
  );

/** Returns the server's name for the settlement type, for example manual or automatic. */
export const typeText = ({ info }: SettlementAccount): string => tServer(info.value?.jsfstxt ?? '');

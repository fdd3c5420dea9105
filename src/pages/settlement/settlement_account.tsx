import { useState } from 'preact/hooks';
import { unbindHanlo } from '#/api/account/bindings';
import {
  getSettlementOverview,
  setSettlementType,
  type SettlementOverview,
} from '#/api/settlement/settlement';
import { SETTLEMENT_TYPES, type SettlementType, settlementTypes } from '#/api/settlement/ways';
import { t, tServer } from '#/base/i18n';
import { byBrand, currentBrand, settings } from '#/base/settings';
import { sleep } from '#/base/sleep';
import { settlementCancelled } from '#/base/topics';
import { open, type PageScope, whileOpen } from '#/navigation';
import { action, reloadIfUnknown, Resource } from '#/state';
import {
  askText,
  Column,
  Divider,
  FormRow,
  FormSheet,
  Icon,
  Link,
  RadioGroup,
  Row,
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

/** So long does Korvan's server take until it no longer names an account that was unbound. */
const FORGETTING_MS = { korvan: 1000, sorvi: 0 };

/** What sellers of both brands have: what their sales have brought, where that goes by itself, and an account at Hanlo. */
export class SettlementAccount {
  readonly info: Resource<SettlementOverview>;
  /** Why the account at Hanlo is to be unbound. Korvan keeps it, when the user thinks again. */
  private reason = '';

  /** `onUnbound` loads what else has changed. */
  constructor(
    private readonly page: PageScope,
    private readonly onUnbound: () => unknown = () => undefined,
  ) {
    this.info = new Resource({
      load: getSettlementOverview,
      signal: page.closeSignal,
      reloadOn: [settlementCancelled],
    });
  }

  get hanloId(): string {
    const { hlid = '' } = this.info.value?.jsddtj ?? {};
    return Number(hlid.replace(/\D/g, '')) > 0 ? hlid : '';
  }

  @action async changeType(): Promise<void> {
    const { value: info } = this.info;
    const type = await whileOpen(this.page, chooseType)(info);
    if (!type || SETTLEMENT_TYPES[type].jsfs === info?.jsfs) return;
    showAnswer(
      await reloadIfUnknown(whileOpen(this.page, setSettlementType)(type), () => this.info.refresh()),
    );
    await this.info.refresh();
  }

  @action async bindHanlo(): Promise<void> {
    if (await whileOpen(this.page, open)(hanloAccountBind)) await this.info.refresh();
  }

  /** Hanlo's own page, where its money goes on from there. */
  settleAtHanlo(): Promise<unknown> {
    return whileOpen(this.page, open)(webview, {
      url: `${settings.API_URL}user_main/js_login`,
      setheader: true,
      setcookie: true,
    });
  }

  @action async unbindHanlo(): Promise<void> {
    await whileOpen(
      this.page,
      askText,
    )({
      kind: 'dialog',
      title: t('解绑汉罗信息'),
      about: t('解绑汉罗账户可能会影响结算，请确认是否解绑？如需解绑，请填写解绑原因。'),
      placeholder: t('请输入解绑原因'),
      value: byBrand({ korvan: this.reason, sorvi: '' }),
      lines: 4,
      ok: t('解绑'),
      validate: (typed) => this.sendUnbinding(typed.trim()),
    });
  }

  /** Answers what is wrong. */
  private async sendUnbinding(reason: string): Promise<string | undefined> {
    this.reason = reason;
    if (!reason) return t('请输入解绑原因');
    const reply = await reloadIfUnknown(whileOpen(this.page, unbindHanlo)(reason), () => this.info.refresh());
    // Korvan closes the question before it asks the server, and has no word of its own for a refusal.
    if (reply.code < 1) return tServer(reply.msg) || byBrand({ korvan: undefined, sorvi: t('操作失败') });
    showAnswer(reply);
    void this.forgetHanlo(); // also when the question was left meanwhile
    return undefined;
  }
  private async forgetHanlo(): Promise<void> {
    await sleep(byBrand(FORGETTING_MS));
    await Promise.all([this.info.refresh(), this.onUnbound()]);
  }
}

/** Where the money of sales goes by itself from now on; nothing when the user leaves it. */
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
  /** What the registrar adds to money that stays with it, in percent. */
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

interface Of {
  readonly of: SettlementAccount;
}

/** Korvan's stay in simplified characters. */
const noteIn = (note: string) => (currentBrand() === 'sorvi' ? t(note) : note);

export const SettlementTotals = ({ of: { info } }: Of) => (
  <Totals
    of={byBrand(TOTALS).map(({ of, note, ...total }) => ({
      ...total,
      note: note && noteIn(note),
      value: info.value?.jsddtj[of],
    }))}
  />
);

/** The row of a card in which the account at Hanlo is bound, unbound and visited. */
export const HanloRow = ({ of: account }: Of) =>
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

/** Where the money goes by itself, as the server calls it. */
export const typeText = ({ info }: SettlementAccount): string => tServer(info.value?.jsfstxt ?? '');

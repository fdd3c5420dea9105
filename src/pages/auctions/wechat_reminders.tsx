import { useContext, useState } from 'preact/hooks';
import { getAccountSettings } from '#/api/account/account';
import type { AuctionDetail } from '#/api/auctions/auctions';
import { getWechatReminders, setWechatReminders, type WechatReminder } from '#/api/bids/bids';
import { toDisplayDomain } from '#/base/domain_names';
import { hkString, t } from '#/base/texts';
import { Here, open, own, type Place } from '#/navigation';
import { action, Draft, Loaded } from '#/state';
import { Card, FormRow, FormSheet, Link, LoadedPart, say, showSheet, Switch, Text, useLoading } from '#/ui';
import { wechatBind } from '../account/routes';

const codeOf = ({ lx, fs }: WechatReminder): string => `${lx}_${fs}`;

interface ReminderProps {
  readonly auction: Pick<AuctionDetail, 'id' | 'ym' | 'jssj'>;
  readonly onSaved: () => void;
}

/** Lets the user choose when WeChat tells of an auction's end. */
export const askWechatReminders = (auction: ReminderProps['auction']): Promise<void> =>
  showSheet<undefined>(
    t('添加微信提醒'),
    (close) => <WechatReminderFields auction={auction} onSaved={() => close()} />,
    { height: 'content', ground: true },
  );

export class WechatReminderForm {
  /** By their codes. They come anew after a refusal, or once an account is bound: what is chosen stays. */
  readonly options = new Draft<Readonly<Record<string, WechatReminder>>>({
    load: async (manner) => {
      const all = await getWechatReminders.with(manner)(this.props.auction.id);
      return Object.fromEntries(all.map((each) => [codeOf(each), each]));
    },
  });
  readonly account = new Loaded({
    load: ({ signal }) => getAccountSettings.with({ signal, quiet: true })(),
  });

  constructor(
    private readonly sheet: Place,
    private readonly props: ReminderProps,
  ) {}

  toggle(option: WechatReminder): void {
    this.options.change({ [codeOf(option)]: { ...option, is_sz: option.is_sz === 1 ? 0 : 1 } });
  }

  @action async bind(): Promise<void> {
    if ((await own(this.sheet, open)(wechatBind, { type: '0' })) !== true) return;
    void this.options.refresh();
    await this.account.refresh();
  }

  /** Sets exactly what is chosen: before that is known, it would drop everything. */
  @action async submit(): Promise<void> {
    const { now } = this.options;
    if (!now) return;
    const chosen = Object.values(now).filter(({ is_sz }) => is_sz === 1);
    const answer = await own(this.sheet, setWechatReminders)(this.props.auction.id, chosen);
    say(answer);
    if (answer.code === 1) this.props.onSaved();
    else await this.options.refresh();
  }
}

function WechatReminderFields(props: ReminderProps) {
  const sheet = useContext(Here);
  const [reminder] = useState(() => new WechatReminderForm(sheet, props));
  const { account, options } = reminder;
  useLoading(account);
  const { ym, jssj } = props.auction;
  return (
    <FormSheet submit={{ text: t('确定添加'), onTap: () => reminder.submit(), disabled: !options.value }}>
      <Card>
        <FormRow name={t('竞价域名')}>{toDisplayDomain(ym)}</FormRow>
        <FormRow name={t('结束时间')}>{jssj}</FormRow>
        <FormRow name={t('微信')}>
          {account.value?.wxrz === 1 ? (
            <Text tone="help">{t('已绑定')}</Text>
          ) : (
            <Link tone="primary" onTap={() => reminder.bind()}>
              {t('去绑定')}
            </Link>
          )}
        </FormRow>
      </Card>
      <Card>
        <FormRow name={t('提醒时间')}>
          <Text tone="content">{t('支持多选')}</Text>
        </FormRow>
        <LoadedPart of={options}>
          {() =>
            Object.values(options.now!).map((option) => {
              const name = hkString(option.mc);
              return (
                <FormRow key={codeOf(option)} name={name}>
                  <Switch on={option.is_sz === 1} onTap={() => reminder.toggle(option)} label={name} />
                </FormRow>
              );
            })
          }
        </LoadedPart>
      </Card>
    </FormSheet>
  );
}

import { useContext, useState } from 'preact/hooks';
import { getAccountSettings } from '#/api/account/account';
import type { AuctionDetail } from '#/api/auctions/auctions';
import { getWechatReminders, setWechatReminders, type WechatReminder } from '#/api/bids/bids';
import { toDisplayDomain } from '#/base/domain_names';
import { t, tServer } from '#/base/i18n';
import { open, PageContext, type PageScope, whileOpen } from '#/navigation';
import { action, createFor, Draft, Resource } from '#/state';
import {
  Card,
  FormRow,
  FormSheet,
  Link,
  ResourcePart,
  showAnswer,
  showSheet,
  Switch,
  Text,
  useAutoLoad,
} from '#/ui';
import { wechatBind } from '../account/routes';

const codeOf = ({ lx, fs }: WechatReminder): string => `${lx}_${fs}`;

interface ReminderProps {
  readonly auction: Pick<AuctionDetail, 'id' | 'ym' | 'jssj'>;
  readonly onSaved: () => void;
}

/** Lets the user choose when they get a WeChat message before the auction ends. */
export const askWechatReminders = (auction: ReminderProps['auction']): Promise<void> =>
  showSheet<undefined>(
    t('添加微信提醒'),
    (close) => <WechatReminderFields auction={auction} onSaved={() => close()} />,
    { height: 'content', ground: true },
  );

export class WechatReminderForm {
  /**
   * The reminders that the user can turn on or off. The keys come from `codeOf()`. The reminders reload if the server
   * refuses to save them, and after the user has bound a WeChat account. A reload keeps the user's changes.
   */
  readonly options = new Draft<Readonly<Record<string, WechatReminder>>>({
    load: async (options) => {
      const all = await getWechatReminders.with(options)(this.props.auction.id);
      return Object.fromEntries(all.map((each) => [codeOf(each), each]));
    },
  });
  readonly account = new Resource({
    load: (options) => getAccountSettings.with({ ...options, quiet: true })(),
  });

  constructor(
    readonly page: PageScope,
    private readonly props: ReminderProps,
  ) {}

  toggle(option: WechatReminder): void {
    this.options.change({ [codeOf(option)]: { ...option, is_sz: option.is_sz === 1 ? 0 : 1 } });
  }

  @action async bind(): Promise<void> {
    if ((await whileOpen(this.page, open)(wechatBind, { type: '0' })) !== true) return;
    this.account.patch({ wxrz: 1 });
    void this.options.refresh();
    await this.account.refresh();
  }

  /**
   * The request replaces all reminders of the auction. So it is only sent if the possible reminders are known. Otherwise,
   * it would delete the current ones.
   */
  get canSubmit(): boolean {
    return Object.keys(this.options.current ?? {}).length > 0;
  }

  @action async submit(): Promise<void> {
    if (!this.canSubmit) return;
    const selected = Object.values(this.options.current!).filter(({ is_sz }) => is_sz === 1);
    const answer = await whileOpen(this.page, setWechatReminders)(this.props.auction.id, selected);
    showAnswer(answer);
    if (answer.code === 1) this.props.onSaved();
    else await this.options.refresh();
  }
}

function WechatReminderFields(props: ReminderProps) {
  const sheet = useContext(PageContext);
  const [reminder] = useState(() => createFor(sheet, () => new WechatReminderForm(sheet, props)));
  const { account, options } = reminder;
  useAutoLoad(account);
  const { ym, jssj } = props.auction;
  return (
    <FormSheet
      submit={{ text: t('确定添加'), onTap: () => reminder.submit(), disabled: !reminder.canSubmit }}
    >
      <Card>
        <FormRow label={t('竞价域名')}>{toDisplayDomain(ym)}</FormRow>
        <FormRow label={t('结束时间')}>{jssj}</FormRow>
        <FormRow label={t('微信')}>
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
        <FormRow label={t('提醒时间')}>
          <Text tone="content">{t('支持多选')}</Text>
        </FormRow>
        <ResourcePart of={options} height={200}>
          {() =>
            Object.values(options.current!).map((option) => {
              const name = tServer(option.mc);
              return (
                <FormRow key={codeOf(option)} label={name}>
                  <Switch checked={option.is_sz === 1} onTap={() => reminder.toggle(option)} label={name} />
                </FormRow>
              );
            })
          }
        </ResourcePart>
      </Card>
    </FormSheet>
  );
}

import {
  type Channel,
  channelOf,
  clearUsualChannel,
  getChannels,
  setUsualChannel,
  usualChannelId,
} from '#/api/backorders/orders';
import { t, tServer } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { action, derived, reloadIfUnknown, Resource } from '#/state';
import {
  Amount,
  confirmAndSend,
  escapeHtml,
  Icon,
  inTone,
  NoData,
  Page,
  RecordCard,
  ResourceView,
  Row,
  showAnswer,
  showConfirm,
} from '#/ui';
import { iconSelectOffCircle, icRadioChecked } from '#/ui/pictures';
import { channelName } from './channel_offer';

interface Args {
  /** The id of the channel that is selected at first. Can be empty. */
  readonly data: string;
  /** Says what is selected at first if `data` is empty: "0" for the default channel, "1" for no channel. */
  readonly isEdit: '0' | '1';
}

export class BackorderChannelLogic extends PageLogic<Args, Channel> {
  readonly offer = new Resource({ load: getChannels });

  @derived get usual(): string {
    return this.offer.value ? usualChannelId(this.offer.value) : '';
  }
  @derived get chosen(): Channel | undefined {
    const { data, isEdit } = this.args;
    return this.offer.value && channelOf(this.offer.value, data || (isEdit === '1' ? '' : this.usual));
  }

  /** Makes a channel the user's default. Then closes the page and returns the channel. */
  @action async makeUsual(channel: Channel): Promise<void> {
    const name = inTone('error', `[${escapeHtml(channelName(channel))}]`);
    if (!(await this.whileOpen(showConfirm)(t('是否选择{name}，以后进入将默认选中该通道！', { name }))))
      return;
    showAnswer(
      await reloadIfUnknown(this.whileOpen(setUsualChannel)(channel.id), () => this.offer.refresh()),
    );
    this.close(channel);
  }

  @action async forgetUsual(): Promise<void> {
    await this.whileOpen(confirmAndSend)(
      t('您是否要恢复成本站默认选择？'),
      () => this.whileOpen(clearUsualChannel)(),
      this.offer,
    );
  }
}

/**
 * Lists the channels through which domains can be ordered. A tap on a channel closes the page and returns the channel.
 */
export default page(BackorderChannelLogic, function BackorderChannelPage({ logic }) {
  return (
    <Page title={t('预订通道')}>
      <ResourceView of={logic.offer}>
        {({ ydtd }) =>
          ydtd.length === 0 ? (
            <NoData />
          ) : (
            ydtd.map((channel) => <ChannelCard key={channel.id} channel={channel} logic={logic} />)
          )
        }
      </ResourceView>
    </Page>
  );
});

/** Allows line breaks between two domain endings, but not inside an ending. */
const endings = (all: string): string =>
  all
    .replace(/(?<=[^\p{L}\p{N}.])(?=\.)/gu, '\u200b')
    .replace(/(?<=[.\p{Script=Han}])(?=\p{Script=Han})/gu, '\u2060');

interface ItemProps {
  readonly channel: Channel;
  readonly logic: BackorderChannelLogic;
}

function ChannelCard({ channel, logic }: ItemProps) {
  const { id, cglsm, qian, qian1, jk, hz } = channel;
  const isChosen = channel === logic.chosen;
  return (
    <RecordCard
      chosen={isChosen}
      title={channelName(channel)}
      note={tServer(cglsm)}
      state={
        <Row gap={10}>
          <Amount value={qian} />
          <Icon
            of={isChosen ? icRadioChecked : iconSelectOffCircle}
            size={18}
            color={isChosen ? 'var(--primary)' : 'var(--help)'}
          />
        </Row>
      }
      facts={[
        { name: t('抢注商'), value: jk + t('个') },
        { name: t('预订保证金'), value: <Amount value={qian1} size={13} tone="title" /> },
        { name: t('支持后缀'), value: endings(tServer(hz)), wide: true },
      ]}
      actions={[
        id === logic.usual
          ? { text: t('取消默认通道'), onTap: () => logic.forgetUsual() }
          : { text: t('设置默认通道'), onTap: () => logic.makeUsual(channel) },
      ]}
      onTap={() => logic.close(channel)}
    />
  );
}

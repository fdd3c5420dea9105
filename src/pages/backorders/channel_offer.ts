import { type Channel, channelOf, type Channels, getChannels, usualChannelId } from '#/api/backorders/orders';
import { t } from '#/base/i18n';
import { derived, Resource, state } from '#/state';

/** How a channel is called: "3号通道". */
export const channelName = ({ px }: Pick<Channel, 'px'>): string => px + t('号通道');

/** The channels through which domains can be ordered, of which one is taken: the usual one until another is wanted. */
export class ChannelOffer extends Resource<Channels> {
  @state private accessor wanted = '';

  constructor() {
    super({ load: getChannels });
  }

  /** Nothing when the server offers none that could be meant. */
  @derived get chosen(): Channel | undefined {
    const { value } = this;
    return value && channelOf(value, this.wanted, usualChannelId(value));
  }

  /** Before the offer is known, any may be wanted; later one that isn't offered changes nothing. */
  want(id: string): void {
    if (!this.value || channelOf(this.value, id)) this.wanted = id;
  }
}

import { type Channel, channelOf, type Channels, getChannels, usualChannelId } from '#/api/backorders/orders';
import { t } from '#/base/i18n';
import { derived, Resource, state } from '#/state';

/** Returns the name that the user sees, such as "3号通道". */
export const channelName = ({ px }: Pick<Channel, 'px'>): string => px + t('号通道');

/**
 * The channels through which domains can be ordered, and which of them is selected. By default, it is the user's
 * default channel.
 */
export class ChannelOffer extends Resource<Channels> {
  @state private accessor wanted = '';

  constructor() {
    super({ load: getChannels });
  }

  /**
   * Undefined until the channels have loaded. Also undefined if the server offers neither the wanted channel nor the
   * default one.
   */
  @derived get chosen(): Channel | undefined {
    const { value } = this;
    return value && channelOf(value, this.wanted, usualChannelId(value));
  }

  /**
   * Selects a channel. Before the channels have loaded, any id is accepted. After that, an id that the server doesn't
   * offer is ignored.
   */
  want(id: string): void {
    if (!this.value || channelOf(this.value, id)) this.wanted = id;
  }
}

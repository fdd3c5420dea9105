/*
 * Lets the user check several draft orders, edit or remove them, and place them together.
 * `written` holds the orders as the user left them. `known` adds the ids, names and prices from
 * the loaded channels and groups, and it is what the list shows and what `submit` checks and
 * places. Edits, removals and placed orders change `written` alone, and the list follows from it.
 */
import { getBackorderGroups, getChannels, placeBackorder } from '#/api/backorders/orders';
import { toCompareKey, toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { requireUnprotected } from '#/services/require_unprotected';
import { user } from '#/services/user';
import { action, derived, onSuccess, PagedList, Resource, RowValidator, state } from '#/state';
import {
  Amount,
  Button,
  Column,
  Consent,
  ConsentCheckbox,
  List,
  Page,
  RecordCard,
  Row,
  showConfirm,
  Text,
  toast,
  useAutoLoad,
} from '#/ui';
import { channelName } from './channel_offer';
import type { BatchBackorderParams, DraftBackorder } from './params';
import { backorderTerms, placeBackorders } from './place_backorders';
import { batchBackorderEdit } from './routes';

interface Order extends DraftBackorder {
  /** The index of the order in the original list. The domain can't be the key, because it can be in the list twice. */
  readonly id: string;
  /** The price of the channel. Undefined if the channel isn't known. */
  readonly price?: string;
}

export class BatchBackorderLogic extends PageLogic<BatchBackorderParams> {
  readonly channels = new Resource({ load: getChannels });
  readonly groups = new Resource({ load: getBackorderGroups });
  readonly consent = new Consent(backorderTerms);
  readonly orders = new PagedList({ rows: () => this.known, key: ({ id }) => id });
  readonly rules = new RowValidator(this.orders, {
    // Checks the looked-up orders, so an order that names its channel only by `px` passes once the
    // channels have loaded. An empty `channelId` is the error.
    channel: ({ domain, channelId }) =>
      !channelId && t('请选择[{name}]的预订通道', { name: toDisplayDomain(domain) }),
  });
  /** The orders as the user has typed or edited them. */
  @state private accessor written: readonly Order[] = this.args.list.map((order, at) => ({
    ...order,
    id: String(at),
  }));

  override onOpen(): void {
    // Takes placed orders out of the list. Domains are compared by `toCompareKey`, so if a domain
    // is in the list twice, both rows go. The result tells whether any row was removed.
    onSuccess([this, placeBackorder], ({ targets }) => {
      const before = this.written;
      this.written = before.filter(({ domain }) => !targets.has(toCompareKey(domain)));
      return this.written.length < before.length;
    });
  }

  /** The orders with the ids of their channels and groups. A group that doesn't exist is removed. */
  @derived private get known(): readonly Order[] {
    const { value: offer } = this.channels;
    const { value: groups } = this.groups;
    return this.written.map((order) => {
      // The id comes first because an edit replaces `channel` with a display name: "3号通道" never
      // equals a `px` of 3. Only an order without an id is matched by its `px`.
      const channel = offer?.ydtd.find(({ id, px }) =>
        order.channelId ? id === order.channelId : px === order.channel,
      );
      // If several groups have the same trimmed label, the last one is used.
      const group = groups?.findLast(({ label }) => label.trim() === order.group);
      // Until the channels or groups have loaded, their spreads add nothing, so the names in the
      // order stay visible. Once the groups are there, a group without a match becomes empty. The
      // price is undefined as long as no channel matches.
      return {
        ...order,
        ...(channel && { channelId: channel.id, channelName: channelName(channel) }),
        price: channel?.qian,
        ...(groups && { group: group?.label.trim() ?? '', groupId: group?.value ?? '' }),
      };
    });
  }

  @action async edit(order: Order): Promise<void> {
    const edited = await this.open(batchBackorderEdit, order);
    if (!edited) return;
    // The page returns a `DraftBackorder`, whose type has no `id`, so the old one is put back.
    // Rows are matched by id, so another order for the same domain keeps its own settings.
    this.written = this.written.map((each) => (each.id === order.id ? { ...edited, id: order.id } : each));
  }

  @action async remove({ id }: Order): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('确定删除此条记录吗？')))) return;
    // Removes by id, so a second row with the same domain stays.
    this.written = this.written.filter((each) => each.id !== id);
  }

  @action async submit(): Promise<void> {
    // Both loads must come before `known` is read. Otherwise an order that names its channel by
    // `px` would have no `channelId` yet and would be reported as wrong.
    await this.channels.getOrLoad();
    await this.groups.tryLoad();
    // One snapshot is used to the end: the orders that were validated are the ones that are placed
    // after the confirmation.
    const orders = this.known;
    // Wrong rows are reported before a missing consent, because `??` reads `missing` only if the
    // validation finds nothing.
    const wrong = this.rules.validate(orders) ?? this.consent.missing;
    if (wrong) return toast(wrong);
    if (!(await this.whileOpen(showConfirm)(t('您是否确定批量提交预订？')))) return;
    await requireUnprotected(this);
    await placeBackorders(this, orders, { text: t('加载中...') });
  }
}

/** Shows several orders before they are placed. Each has its own channel, remark, group and budget. */
export default page(BatchBackorderLogic, function BatchBackorderPage({ logic }) {
  const { orders, channels, groups, consent } = logic;
  useAutoLoad(channels);
  useAutoLoad(groups);
  return (
    <Page
      title={t('批量预订')}
      bottom={
        orders.rows.length > 0 && (
          <Column grow>
            <ConsentCheckbox of={consent} />
            <Row gap={10}>
              <Button variant="plain" wide onTap={() => logic.close()}>
                {t('上一步')}
              </Button>
              <Button wide onTap={() => logic.submit()}>
                {t('确定')}
              </Button>
            </Row>
          </Column>
        )
      }
    >
      <List of={orders} row={(order) => <BackorderCard order={order} logic={logic} />} />
    </Page>
  );
});

interface ItemProps {
  readonly order: Order;
  readonly logic: BatchBackorderLogic;
}

/**
 * Draws an order from `known`. A channel or group that isn't set shows a hint, and the price is
 * left out while the channel name is an empty string. Only agents see the budget.
 */
function BackorderCard({ order, logic }: ItemProps) {
  const { domain, channelName: channel, price, group, remark, budget } = order;
  const missing = (text: string) => <Text tone="hint">{text}</Text>;
  return (
    <RecordCard
      domain={domain}
      facts={[
        {
          name: t('预订通道'),
          value: channel || missing(t('请选择预订通道')),
          wide: true,
          error: logic.rules.isWrong('channel', order),
        },
        channel !== '' && { name: t('抢注价格'), value: <Amount value={price} size={13} />, wide: true },
        { name: t('分组'), value: group || missing(t('请选择分组')), wide: true },
        { name: t('备注'), value: remark || '--', wide: true },
        user.isAgent && {
          name: t('离线竞价预算'),
          value: budget ? <Amount value={budget} unit="元" size={13} tone="error" /> : t('未设置'),
          wide: true,
        },
      ]}
      actions={[
        { text: t('删除'), onTap: () => logic.remove(order) },
        { text: t('编辑'), onTap: () => logic.edit(order), primary: true },
      ]}
    />
  );
}

/*
 * Shows the sellers or shops that the user has collected, and lets the user add, remove, annotate
 * and sort them. Sorting happens on the client through `transformRows`, while searching goes
 * through the list's query. Every change is sent to the server first, and the list is then
 * reloaded instead of being edited locally. Requests use the real `uid`, whereas text on screen
 * goes through `idOf`, which respects a seller's wish to stay hidden.
 */
import {
  type CollectedShop,
  creditText,
  getCollectedShops,
  remarkText,
  setShopRemark,
} from '#/api/shops/own_shop';
import { collectShop, uncollectShop } from '#/api/shops/shops';
import { shopTerm } from '#/base/brand_texts';
import { parseDayOrTime } from '#/base/dates';
import { t } from '#/base/i18n';
import { int } from '#/base/record';
import { byBrand } from '#/base/settings';
import { open, page, PageLogic } from '#/navigation';
import { action, BatchRun, PagedList, perItem, reloadIfUnknown, state } from '#/state';
import {
  askText,
  escapeHtml,
  List,
  ListHeader,
  ListSearch,
  Page,
  RecordCard,
  Row,
  runBatch,
  sendAndReload,
  showActionSheet,
  showAnswer,
  showConfirm,
  SortMenu,
} from '#/ui';
import { icRemarkEdit } from '#/ui/pictures';
import { askRemark } from '#/views/ask_remark';
import { shopHome } from './routes';

/** Returns the seller's id, or stars if the seller hides it. */
const idOf = ({ uid, mjid_yin }: CollectedShop): string => (mjid_yin === '1' ? '***' : uid);

const credit = ({ m_xinyong }: CollectedShop): number => int(m_xinyong);
/**
 * A time that can't be parsed counts as 0, the start of 1970, so such shops come first in
 * ascending order and last in descending order.
 */
const since = ({ sj }: CollectedShop): number => parseDayOrTime(sj)?.getTime() ?? 0;

/**
 * Without `compare` the rows keep the order in which the server sent them. `title` is the same for
 * the orders of one menu.
 */
interface Order {
  readonly label: string;
  readonly title: string;
  readonly compare?: (a: CollectedShop, b: CollectedShop) => number;
}
/**
 * The default must stay at index 0, because the initial `order` and the fallback of each menu read
 * that position. With credits 5 for `a` and 3 for `b`, the ascending comparison gives 2, so `b`
 * comes first; the descending one gives -2, so `a` does.
 */
const ordersBy = (title: string, name: string, of: (shop: CollectedShop) => number): readonly Order[] => [
  { label: '默认排序', title },
  { label: `${name}升序`, title, compare: (a, b) => of(a) - of(b) },
  { label: `${name}降序`, title, compare: (a, b) => of(b) - of(a) },
];
/**
 * Both lists are built once for the module. The page finds the menu that owns the current order
 * with `includes`, which compares by identity, so rebuilding them on each rendering would lose the
 * choice.
 */
const BY_CREDIT = ordersBy('卖家信用', '信用', credit);
const BY_TIME = ordersBy('注册时间', '注册时间', since);

export class CollectedShopListLogic extends PageLogic {
  readonly shops = new PagedList({
    load: getCollectedShops,
    // A row is identified by seller and shop address, so two shops of one seller remain separate
    // rows. They share a `selectionKey`, because collecting and removing work with the `uid`
    // alone.
    key: ({ uid, dpurl }) => `${uid} ${dpurl}`,
    selectionKey: ({ uid }) => uid,
    itemName: byBrand({ korvan: '卖家', sorvi: '店铺' }),
    query: { sou: '' },
  });
  /**
   * The selected sort order. `BY_CREDIT` and `BY_TIME` are two separate menus, but only one order can be selected. The
   * other menu shows its default.
   */
  @state accessor order: Order = BY_CREDIT[0]!;

  /**
   * `toSorted` returns a copy, so the rows passed in keep the server's order and choosing the
   * default restores it. Rows with equal values also stay in that order, since the sort is stable.
   */
  sort(order: Order): void {
    this.order = order;
    const { compare } = order;
    this.shops.transformRows = (shops) => (compare ? shops.toSorted(compare) : shops);
  }

  @action async cancel(wanted: CollectedShop): Promise<void> {
    // The id is escaped because it becomes part of the message text. For a hidden seller the
    // question shows stars, but the request below still uses the real `uid`.
    if (!(await this.whileOpen(showConfirm)(t('确定要取消收藏{id}吗？', { id: escapeHtml(idOf(wanted)) }))))
      return;
    await reloadIfUnknown(this.whileOpen(uncollectShop)(wanted.uid), () => this.shops.refresh());
    showAnswer({ msg: '' }, t('取消成功'));
    await this.shops.refresh();
  }

  @action async chooseOperation(selected: readonly CollectedShop[]): Promise<void> {
    if (!(await this.whileOpen(showActionSheet)({ 批量取消: true }))) return;
    // Sends one request per selected row, with up to 10 running at the same time.
    const run = new BatchRun({
      items: selected,
      concurrency: 10,
      send: perItem(({ uid }, options) => uncollectShop.with({ ...options, quiet: true })(uid)),
    });
    await runBatch(run, {
      done: t('当前收藏的{shop}清空成功', { shop: shopTerm(t('卖家')) }),
      failed: t('清空失败，请重试'),
      text: t('清空中...'),
    });
    // Reloads after the whole run and not after each request. Shops whose removal failed are then
    // still in the list.
    await this.shops.refresh();
  }

  @action async remark(wanted: CollectedShop): Promise<void> {
    const question = { value: wanted.bz, placeholder: t('请输入备注'), maxLength: 100 };
    const text = await this.whileOpen(askRemark)(idOf(wanted), question);
    // Undefined means dismissed. An empty remark is still sent.
    if (text === undefined) return;
    await sendAndReload(this.whileOpen(setShopRemark)(wanted.uid, text), () => this.shops.refresh());
  }

  @action async add(): Promise<void> {
    const seller = shopTerm(t('卖家'));
    // The same sentence serves as the placeholder and as the error for an input that is blank.
    const wanted = t('请输入要收藏的{shop}ID', { shop: seller });
    const uid = await this.whileOpen(askText)({
      kind: 'code',
      shape: 'dialog',
      title: t('添加收藏{shop}', { shop: seller }),
      placeholder: wanted,
      validate: (text) => (text.trim() ? undefined : wanted),
    });
    if (uid === undefined) return;
    // Validation only checks the trimmed text and doesn't change it, so it is trimmed again here:
    // an input of 123 with spaces around it is sent as 123.
    await sendAndReload(this.whileOpen(collectShop)(uid.trim()), () => this.shops.refresh());
  }
}

export default page(CollectedShopListLogic, function CollectedShopListPage({ logic }) {
  const { shops, order } = logic;
  const seller = shopTerm(t('卖家'));
  // Draws one of the two menus. After a choice in `BY_TIME`, that menu shows it and the
  // `BY_CREDIT` menu goes back to its first entry.
  const menu = (orders: readonly Order[]) => (
    <SortMenu
      of={orders}
      chosen={orders.includes(order) ? order : orders[0]!}
      onChoose={(chosen) => logic.sort(chosen)}
    />
  );
  return (
    <Page
      title={
        <ListSearch
          of={shops}
          field="sou"
          placeholder={t('搜索收藏的{shop}ID', { shop: seller })}
          question={{ kind: 'code', title: t('搜索') }}
        />
      }
      action={{ text: t('添加'), onTap: () => logic.add() }}
    >
      <ListHeader title={`${seller}${t('名称')}`} of={shops}>
        <Row gap={8}>
          {menu(BY_CREDIT)}
          {menu(BY_TIME)}
        </Row>
      </ListHeader>
      <List
        of={shops}
        row={(each) => <CollectedShopCard shop={each} logic={logic} />}
        batch={{
          text: t('批量操作'),
          emptyText: t('请至少选择一条数据'),
          onTap: (selected) => logic.chooseOperation(selected),
        }}
      />
    </Page>
  );
});

interface ItemProps {
  readonly shop: CollectedShop;
  readonly logic: CollectedShopListLogic;
}

/**
 * The note and the `dpid` passed to the shop page both come from `idOf`, so for a hidden seller
 * both are stars and `dpurl` tells which shop to open.
 */
function CollectedShopCard({ shop: own, logic }: ItemProps) {
  const { dpmc, dpurl, sj } = own;
  return (
    <RecordCard
      of={logic.shops}
      row={own}
      title={dpmc}
      note={`ID：${idOf(own)}`}
      onTap={() => open(shopHome, { dpid: idOf(own), dpurl })}
      facts={[
        { name: `${shopTerm()}${t('注册时间')}`, value: sj, wide: true },
        { name: t('卖家信用'), value: creditText(own), wide: true },
        { name: t('备注'), value: remarkText(own), wide: true },
      ]}
      actions={[
        { text: t('设置备注'), picture: icRemarkEdit, onTap: () => logic.remark(own) },
        { text: t('取消收藏'), onTap: () => logic.cancel(own), primary: true },
      ]}
    />
  );
}

import { getUnreadCount } from '#/api/messages/account';
import { getUnreadServiceMessages } from '#/api/messages/site_messages';
import { Debounce } from '#/base/debounce';
import { ignoreFailure } from '#/base/failure';
import { t } from '#/base/i18n';
import { currentBrand } from '#/base/settings';
import { serviceMessagesCounted, serviceMessagesRead, SocketEvent } from '#/base/topics';
import { open, page, PageLogic, PageTab, type Route, type TabPage, Tabs } from '#/navigation';
import { appUpdate } from '#/services/app_update';
import { user } from '#/services/user';
import { derived, state, watch } from '#/state';
import { MainTabs, toast } from '#/ui';
import {
  tabDiscover,
  tabDiscoverSel,
  tabHome,
  tabHomeSel,
  tabMessage,
  tabMessageSel,
  tabMine,
  tabMineSel,
} from '#/ui/pictures';
import { mine } from '../account/routes';
import { discover, home } from '../home/routes';
import { conversationList } from '../messages/routes';
import { discoverTab, homeTab, messageTab, mineTab } from './routes';

interface TabModel extends TabPage {
  readonly title: string;
  readonly picture: string;
  readonly chosenPicture: string;
  /** The route that shows the main page with this tab. */
  readonly tab: Route<void>;
}

const HOME: TabModel = {
  title: '首页',
  picture: tabHome,
  chosenPicture: tabHomeSel,
  tab: homeTab,
  load: home.load,
};
const MESSAGE: TabModel = {
  title: '消息',
  picture: tabMessage,
  chosenPicture: tabMessageSel,
  tab: messageTab,
  load: conversationList.load,
};
const DISCOVER: TabModel = {
  title: '发现',
  picture: tabDiscover,
  chosenPicture: tabDiscoverSel,
  tab: discoverTab,
  load: discover.load,
};
const MINE: TabModel = {
  title: '我的',
  picture: tabMine,
  chosenPicture: tabMineSel,
  tab: mineTab,
  load: mine.load,
};
const TABS = [HOME, MESSAGE, DISCOVER, MINE];

/** A page in a main tab. When it closes itself, the home tab opens. */
class MainTab extends PageTab<TabModel> {
  override close(): void {
    void this.open(homeTab);
  }
}

const POLL_MS = 10_000;
const NEWS_MS = 1000;
const LEAVE_MS = 2000;

export class TabLogic extends PageLogic {
  readonly tabs = new Tabs(this, TABS, MainTab, this.asked);
  /**
   * The number of unread messages from the customer service. The number of unread messages on the message server is
   * `socketMsgCount`.
   */
  @state accessor kfMsgCount = 0;
  @state accessor socketMsgCount = 0;

  /**
   * The number of all unread messages that the user can open. In Korvan, messages from the customer service only count
   * if the server has sent an address for it. Without this address, the user can't open them.
   */
  @derived get unread(): number {
    if (!user.isSignedIn) return 0;
    const hasService = currentBrand() === 'sorvi' || !!user.overview?.kefudz;
    return this.socketMsgCount + (hasService ? this.kfMsgCount : 0);
  }

  private readonly news = new Debounce(NEWS_MS, this.closeSignal);
  private triedToLeaveAt = -Infinity;

  override onOpen(): void {
    // The address of this page changes when the user taps a tab, and when a link opens a tab. The page then shows the
    // tab of the new address.
    watch(
      () => this.asked,
      (at) => this.show(at),
      this.closeSignal,
    );

    this.every(POLL_MS, () => this.poll());
    SocketEvent.messageUnreadCount.subscribe(
      (count) => this.count({ socketMsgCount: count }),
      this.closeSignal,
    );
    serviceMessagesRead.subscribe(() => this.fetchUnreadCounts(), this.closeSignal);
    void appUpdate.checkUpdate();
  }

  /** The user must go back twice within `LEAVE_MS` to leave the app. */
  override canLeave(): boolean {
    const now = performance.now(); // unlike `Date.now()`, it never goes back
    if (now - this.triedToLeaveAt <= LEAVE_MS) return true;
    this.triedToLeaveAt = now;
    toast(t('再滑一次退出应用'));
    return false;
  }

  /** The index of the tab that the address names. By default the first tab. */
  private get asked(): number {
    const at = TABS.findIndex(({ tab }) => tab.path === this.entry.path);
    return Math.max(0, at);
  }

  private show(at: number): void {
    const { tabs } = this;
    if (at === tabs.chosen) return;
    tabs.choose(at);
    if (TABS[at] === MESSAGE) void this.fetchUnreadCounts();
  }

  private async poll(): Promise<void> {
    if (user.isSignedIn) await this.fetchUnreadCounts();
    else this.count({ kfMsgCount: 0, socketMsgCount: 0 });
  }

  /** Loads both numbers of unread messages. If a number can't be loaded, its last value stays. */
  private async fetchUnreadCounts(): Promise<void> {
    const ofService = ignoreFailure(this.whileOpen(getUnreadServiceMessages)());
    const [kfMsgCount, socketMsgCount] = await Promise.all([ofService, getUnreadCount()]);
    this.count({ kfMsgCount, socketMsgCount });
  }

  private count({
    kfMsgCount = this.kfMsgCount,
    socketMsgCount = this.socketMsgCount,
  }: Partial<Pick<TabLogic, 'kfMsgCount' | 'socketMsgCount'>>): void {
    this.kfMsgCount = kfMsgCount;
    this.socketMsgCount = socketMsgCount;
    this.news.run(() => serviceMessagesCounted.publish(kfMsgCount));
  }
}

export default page(TabLogic, function TabPage({ logic }) {
  const { tabs } = logic;
  return (
    <MainTabs
      of={TABS.map((tab, at) => ({
        ...tab,
        title: t(tab.title),
        place: tabs.logics[at],
        count: tab === MESSAGE ? logic.unread : 0,
        gold: tab === MINE && user.isSignedIn && user.isAgent,
      }))}
      chosen={tabs.chosen}
      onChoose={(at) => open(TABS[at]!.tab)}
    />
  );
});

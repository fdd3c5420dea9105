/*
 * Shows a list of named entries that each start one feature, with a simulation of the biometric
 * sign-in above it and a live socket log below it. The entries are plain functions in one table,
 * and the page turns each into a row. Most need no state of the page; the environment and proxy
 * entries instead write to the stored preferences. Their messages ask for a restart of the app.
 */
import { UnprovenRecharge } from '#/api/funds/history';
import { currentBrand, settings } from '#/base/settings';
import { socketLogged } from '#/base/topics';
import { domainOverviewLink } from '#/base/web_links';
import { open, openWebPage, page, PageLogic, resetTo } from '#/navigation';
import { session } from '#/network/client';
import {
  accountPopups,
  remindOfUnpaidDomains,
  remindOfUnprovenRecharge,
  showOfferNotice,
} from '#/services/account_popups';
import { appUpdate } from '#/services/app_update';
import { requestUi } from '#/services/network_ui';
import { showTestNotification } from '#/services/notifications';
import { state } from '#/state';
import { preferences } from '#/storage';
import {
  Column,
  Field,
  Icon,
  ListRow,
  LogBox,
  Page,
  Row,
  showActionSheet,
  showAlert,
  showConfirm,
  Text,
  toast,
} from '#/ui';
import { logoKorvanCorner, logoSorviCorner } from '#/ui/pictures';
import { rechargeVerify } from '../funds/routes';
import { allMenus } from '../home/routes';
import { allListings } from '../market/routes';
import { BiometricSimulation, BiometricSimulationPanel } from './app_test_biometry';
import { tab } from './routes';

/** Lets developers start single features by hand. Its texts are for developers only, so they aren't translated. */
class AppTestLogic extends PageLogic {
  /**
   * Belongs to this logic object, so a simulated binding is forgotten with it and has to be
   * repeated on the next visit.
   */
  readonly biometry = new BiometricSimulation(this);
  @state accessor log = '';

  /**
   * Each line is put after a line break, so the lines a and b give a log that starts with an empty
   * line. Passing closeSignal ties the subscription to the life of this page.
   */
  override onOpen(): void {
    socketLogged.subscribe((line) => {
      this.log += `\n${line}`;
    }, this.closeSignal);
  }
}

const none = () => undefined;

/**
 * The key is the title, the React key and the name of the row at once, so it must be unique. Rows
 * appear in the order written here, but a key that is a whole number, such as '1', would move to
 * the front. The table is built while the module loads; it can name changeEnvironment and
 * setProxy, which stand further down, because function declarations are hoisted. As const arrow
 * functions they would throw here.
 */
const ENTRIES: Readonly<Record<string, () => unknown>> = {
  测试本地推送: showTestNotification,
  测试cookie注入: () => openWebPage('user/#/agent_7'),
  测试: () => openWebPage(domainOverviewLink()),
  测试toast: () => requestUi.toast('<span>hello</span>'),
  环境切换: changeEnvironment,
  测试客服: () => openWebPage(settings.TEST_CHAT_URL),
  金牌成交记录: () =>
    open(allListings, {
      data: { returnParams: { map: { zt: '1', cjsj: '1' }, list: [] }, isFilter: false },
    }),
  代理配置: setProxy,
  版本更新测试: () => appUpdate.checkUpdate({ isManual: true }),
  本地测试客服html下载: () => openWebPage('app_test.html'),
  测试超时自动登录: () => toast('您已超时退出登录，返回主界面开启自动登录'),
  // This really ends the session of the current user. The toast waits until that is done.
  测试过期自动登录: async () => {
    await session.clear();
    toast('您的账号已过期，请退出APP，重新打开测试自动登录');
  },
  首页全部菜单: () => open(allMenus),
  // Entries with `none` do nothing. The app has no log file to delete or to export, and the panel above already
  // simulates the biometric sign-in.
  本地日志删除: none,
  本地日志导出: none,
  // The page gets a record parsed from an empty object, so no real recharge is needed to open it.
  充值验证: () => open(rechargeVerify, UnprovenRecharge.parse({})),
  测试弹窗队列: () => {
    resetTo(tab); // the pop-ups open only above the main page
    accountPopups.reset();
    // None of the three calls is awaited, so they start one right after another and their pop-ups
    // can meet in the queue.
    void remindOfUnpaidDomains();
    void remindOfUnprovenRecharge(100);
    void showOfferNotice();
  },
  '测试弹窗队列-reset同类': () => {
    resetTo(tab);
    // Each timeout is a task of its own, run in the order 100, 200. The second reset therefore
    // comes after the first reminder has been started, which one common task with a single reset
    // wouldn't show.
    for (const amount of [100, 200])
      setTimeout(() => {
        accountPopups.reset();
        void remindOfUnprovenRecharge(amount);
      });
  },
  模拟绑定生物认证: none,
};

/**
 * Stores the chosen environment. The app itself doesn't read this value, because it takes its servers only from the
 * settings.
 */
async function changeEnvironment(): Promise<void> {
  const logo = currentBrand() === 'korvan' ? logoKorvanCorner : logoSorviCorner;
  const row = (label: string) => (
    <Row gap={10} justify="center">
      <Icon of={logo} size={30} />
      {label}
    </Row>
  );
  const chosen = await showActionSheet([
    { value: 'prod', label: row('澜川 - 正式环境 - Prod') },
    { value: 'test', label: row('澜川 - 测试环境 - Test') },
    { value: 'reset', label: '重置开发环境' },
  ]);
  // Without a choice the stored environment stays as it is.
  if (!chosen) return;
  const isReset = chosen === 'reset';
  // The word 'reset' is never stored: it removes the key. Choosing 'test' stores 'test'. The write
  // is awaited because the alert below tells the user to kill the app, which could otherwise
  // happen before the value is stored.
  await (isReset ? preferences.remove('env_change_key') : preferences.setString('env_change_key', chosen));
  const changed = isReset ? '开发环境已重置！' : `环境已切换为[${chosen}环境]`;
  void showAlert(`${changed}\n请手动杀掉App进程，并重新打开！`);
}

/**
 * A draft of the proxy settings that starts with the stored values. The dialog edits only this
 * object, so cancelling it leaves the preferences untouched.
 */
class ProxyAddress {
  @state accessor ip = preferences.getString('proxy_ip');
  @state accessor port = preferences.getString('proxy_port');
}

async function setProxy(): Promise<void> {
  const proxy = new ProxyAddress();
  if (!(await showConfirm(<ProxyFields of={proxy} />, { title: '代理配置' }))) return;
  // Both writes must succeed before the toast appears. If one fails, the toast is skipped, but the
  // other value may already be stored.
  await Promise.all([
    preferences.setString('proxy_ip', proxy.ip),
    preferences.setString('proxy_port', proxy.port),
  ]);
  toast('代理设置成功，请重启 APP');
}

const ProxyFields = ({ of: proxy }: { readonly of: ProxyAddress }) => (
  <Column gap={12}>
    <Field kind="domain" value={proxy.ip} placeholder="请输入代理ip" onInput={(ip) => (proxy.ip = ip)} />
    <Field
      kind="domain"
      value={proxy.port}
      placeholder="请输入代理端口"
      onInput={(port) => (proxy.port = port)}
    />
  </Column>
);

export default page(AppTestLogic, function AppTestPage({ logic }) {
  return (
    <Page title="测试页面">
      <BiometricSimulationPanel of={logic.biometry} />
      {Object.entries(ENTRIES).map(([title, run]) => (
        <ListRow key={title} row={title} name={title} onTap={run}>
          <Text>{title}</Text>
        </ListRow>
      ))}
      <LogBox text={logic.log} />
    </Page>
  );
});

/*
 * Runs eleven checks one after the other, from the app's version to the servers, and turns the
 * outcome into a text to copy. `startCheck` resets the list and calls `checkAll`, which passes
 * each step through `check`. That method times the step, catches its error and updates the row on
 * the screen through `show`. On the way the steps collect details in `facts`, which `report` later
 * joins with the rows. Results of early steps decide whether later ones are skipped.
 */
import { brandName, byBrand, settings } from '#/base/settings';
import { PageLogic } from '#/navigation';
import { host } from '#/platform/host';
import { action, state } from '#/state';
import { copyToClipboard, toast } from '#/ui';
import {
  addressOf,
  askApi,
  errorText,
  type Finding,
  interfacesText,
  networkTypeText,
  openSite,
  shakeHands,
  within,
} from './network_probes';

export type NetworkDiagnosticStatus = 'waiting' | 'running' | 'success' | 'failed' | 'skipped';

export const STATUS_TEXTS: Readonly<Record<NetworkDiagnosticStatus, string>> = {
  waiting: '等待中',
  running: '检测中',
  success: '正常',
  failed: '异常',
  skipped: '已跳过',
};

export interface NetworkDiagnosticItem {
  readonly title: string;
  readonly status: NetworkDiagnosticStatus;
  readonly message: string;
  /**
   * Set when a step has ended, in whole milliseconds. Steps that are waiting, running or skipped
   * have none.
   */
  readonly durationMs?: number;
}

/**
 * The facts about the device in the report, by label. The values here are placeholders until the app has read the real
 * values.
 */
const FACTS = {
  版本: '-',
  手机名称: '-',
  手机型号: '-',
  设备厂商: '-',
  系统版本: '-',
  真机状态: '-',
  网络类型: '未检测',
  本机网络接口: '-',
  'API Host': '-',
};

/**
 * The position of a title is the number of its step in `checkAll`, so both must change together.
 * It's a function because the brand's name is part of some titles.
 */
const titles = (): readonly string[] => [
  '客户端信息',
  '设备信息',
  '本地网络状态',
  '本机网络接口',
  'API 环境',
  '当前 API TLS 握手',
  '当前配置 API',
  `${brandName()}官网 TLS 握手`,
  `${brandName()}官网`,
  `${brandName()} API TLS 握手`,
  `${brandName()}生产 API`,
];

/**
 * Checks step by step whether the device can reach the registrar's servers, and writes a report for the customer
 * service.
 */
export class NetworkDiagnosticsLogic extends PageLogic {
  @state accessor items: readonly NetworkDiagnosticItem[] = [];
  @state accessor isChecking = false;
  @state accessor reportText = '';
  /**
   * Each change replaces this object with a copy. Changing it in place would also alter the shared
   * `FACTS`.
   */
  private facts = FACTS;
  private startedAt = new Date();

  /**
   * The report is written in `finally`, so there is one even if the checks stop with an error.
   * `isChecking` becomes false after that, which means the report is ready once the buttons are
   * enabled again.
   */
  @action async startCheck(): Promise<void> {
    this.isChecking = true;
    this.reportText = '';
    this.startedAt = new Date();
    this.items = titles().map((title) => ({ title, status: 'waiting', message: '' }));
    try {
      await this.checkAll();
    } finally {
      this.reportText = this.report();
      this.isChecking = false;
    }
  }

  async copyReport(): Promise<void> {
    // The text is empty before the first check and while a check runs.
    if (!this.reportText) return toast('请先完成网络检测');
    await copyToClipboard(this.reportText, '检测信息已复制');
  }

  private async checkAll(): Promise<void> {
    await this.check(0, '正在读取版本信息', () => this.readApp());
    await this.check(1, '正在读取手机型号和系统版本', () => this.readDevice());
    // False if the device has no network, but also if the connection type couldn't be read in
    // time. In both cases the server checks below are skipped.
    const isOnline = await this.check(2, '正在读取网络连接类型', () => this.readConnections());
    // The step that normally fills in this fact is skipped without a network, so its value has to
    // be set here.
    if (!isOnline) this.facts = { ...this.facts, 本机网络接口: '无可用网络' };
    await this.check(3, '正在读取本机 IP 信息', () => this.readInterfaces(), {
      unless: !isOnline && '当前设备无可用网络，已跳过本机接口读取',
    });

    const { API_URL, SITE_URL, PUBLIC_API_URL } = settings;
    const api = addressOf(API_URL);
    const hasApi = await this.check(4, '正在解析 API Host', async () => {
      // The host goes into the facts even if the step fails. Then the report shows "-".
      this.facts = { ...this.facts, 'API Host': api?.hostname ?? '-' };
      return api
        ? { good: true, message: `Host：${api.hostname}，环境：prod` }
        : { good: false, message: 'API Host 解析失败' };
    });
    const site = addressOf(SITE_URL);
    const publicApi = addressOf(PUBLIC_API_URL);
    const offline = !isOnline;
    // The steps for the current API need a network and a valid address. The steps for the website
    // and the public API need just the network, because they use addresses of their own.
    await this.tryServer(5, api, shakeHands, 'TLS 探测', offline || !hasApi);
    await this.tryServer(6, api, askApi, '接口探测', offline || !hasApi);
    await this.tryServer(7, site, shakeHands, 'TLS 探测', offline);
    await this.tryServer(8, site, openSite, '官网探测', offline);
    await this.tryServer(9, publicApi, shakeHands, 'TLS 探测', offline);
    await this.tryServer(
      10,
      publicApi,
      (url) => this.whileOpen(askApi)(url, 'PUBLIC_API_URL'),
      '接口探测',
      offline,
    );
  }

  /**
   * Runs one server check through `check`, with the texts that belong to `what`. That argument
   * must be one of the three keys of the table below.
   */
  private async tryServer(
    at: number,
    url: URL | undefined,
    job: (url: URL) => Promise<Finding>,
    what: string,
    skips: boolean,
  ): Promise<void> {
    const why = what === '官网探测' ? '当前设备无可用网络' : '本地网络或 API Host 异常';
    const doing = {
      'TLS 探测': '正在解析 DNS 并进行 TLS 握手',
      接口探测: '正在解析 DNS 并请求业务接口',
      官网探测: '正在解析 DNS 并请求官网',
    }[what]!;
    // An address that can't be parsed is a failure, but a skipped step is reported as skipped,
    // whatever its address. After this line `url` is missing only if the step is skipped, and then
    // `job` isn't called. That makes `url!` below valid.
    if (!url && !skips) return this.show(at, { status: 'failed', message: `${titles()[at]} 地址解析失败` });
    await this.check(at, doing, () => job(url!), {
      unless: skips && `${why}，已跳过${what.replace('TLS', ' TLS')}`,
    });
  }

  /**
   * Runs one step and shows its state. Returns whether it has succeeded. An error in a step doesn't stop the later
   * steps.
   */
  private async check(
    at: number,
    doing: string,
    job: () => Promise<Finding>,
    { unless }: { readonly unless?: string | false } = {},
  ): Promise<boolean> {
    // A skipped step counts as not succeeded, so the steps that depend on it are skipped too.
    if (unless) {
      this.show(at, { status: 'skipped', message: unless });
      return false;
    }
    // `performance.now()` isn't affected by changes of the system's clock, unlike `Date`.
    const start = performance.now();
    this.show(at, { status: 'running', message: doing });
    let finding: Finding;
    try {
      finding = await job();
    } catch (error) {
      finding = { good: false, message: errorText(error) };
    }
    const durationMs = Math.round(performance.now() - start);
    this.show(at, { status: finding.good ? 'success' : 'failed', message: finding.message, durationMs });
    return finding.good;
  }

  private show(at: number, change: Omit<NetworkDiagnosticItem, 'title'>): void {
    // Makes a new array and a new item, so that the assignment to the state is noticed. The title
    // stays, and so does each field that `change` doesn't name.
    this.items = this.items.with(at, { ...this.items[at]!, ...change });
  }

  private async readApp(): Promise<Finding> {
    // Written before the host is asked. If the call throws, the report contains this value. The
    // other readers prepare their facts in the same way.
    this.facts = { ...this.facts, 版本: 'unknown(unknown)' };
    const { versionName, buildNumber } = await host.app();
    this.facts = { ...this.facts, 版本: `${versionName}(${buildNumber})` };
    return { good: true, message: `版本 ${versionName}(${buildNumber})，android` };
  }

  private async readDevice(): Promise<Finding> {
    const unread = '读取失败';
    // Keeps the facts from before the failure texts are set. The final object is built from these.
    const { facts } = this;
    this.facts = { ...facts, 手机名称: unread, 手机型号: unread, 系统版本: unread };
    const { name, model, manufacturer, brand: make, release, sdk, isPhysical } = await host.device();
    const vendor = `${manufacturer} ${make}`.trim();
    const system = `Android ${release} (SDK ${sdk})`;
    const kind = isPhysical ? '真机' : '模拟器';
    this.facts = {
      ...facts,
      手机名称: name,
      手机型号: model,
      设备厂商: vendor,
      系统版本: system,
      真机状态: kind,
    };
    return { good: true, message: `${vendor} ${model}，设备名：${name}，系统：${system}，${kind}` };
  }

  private async readConnections(): Promise<Finding> {
    this.facts = { ...this.facts, 网络类型: '检测失败' };
    const kinds = await within(host.connections());
    const 网络类型 = networkTypeText(kinds);
    this.facts = { ...this.facts, 网络类型 };
    return kinds.includes('none')
      ? { good: false, message: '当前设备无可用网络' }
      : { good: true, message: `当前网络：${网络类型}` };
  }

  private async readInterfaces(): Promise<Finding> {
    this.facts = { ...this.facts, 本机网络接口: '读取失败' };
    const interfaces = await within(host.networkInterfaces());
    const text = interfacesText(interfaces);
    this.facts = { ...this.facts, 本机网络接口: text };
    return interfaces.length === 0
      ? { good: false, message: '未读取到非回环网络接口' }
      : { good: true, message: text };
  }

  private report(): string {
    const { API_URL, SITE_URL, PUBLIC_API_URL } = settings;
    // The version has its own line above the platform, so it's taken out of the facts that are
    // listed below.
    const { 版本, ...facts } = this.facts;
    const two = (part: number) => String(part).padStart(2, '0');
    const at = this.startedAt;
    // `getMonth` counts from 0. January gives 0, so it becomes 1 and then "01".
    const day = [at.getFullYear(), two(at.getMonth() + 1), two(at.getDate())].join('-');
    const time = [at.getHours(), at.getMinutes(), at.getSeconds()].map(two).join(':');
    // The parts of a step's line are joined after the empty ones are dropped. A skipped step has
    // no duration, so its line has just the title with the status and the message.
    return [
      '网络检测信息',
      `检测时间：${day} ${time}`,
      `APP：${byBrand({ korvan: 'korvan', sorvi: 'sorvi' })}`,
      '环境：prod',
      `版本：${版本}`,
      '平台：android',
      ...Object.entries(facts).map(([name, value]) => `${name}：${value}`),
      `当前 API：${API_URL}`,
      `${brandName()}官网：${SITE_URL}`,
      `${brandName()}生产 API：${PUBLIC_API_URL}`,
      '检测接口路径：app/get_appjson',
      '检测结果：',
      ...this.items.map(({ title, status, durationMs, message }) =>
        [`- ${title}：${STATUS_TEXTS[status]}`, durationMs !== undefined && `耗时：${durationMs}ms`, message]
          .filter(Boolean)
          .join('，'),
      ),
    ].join('\n');
  }
}

import type { SliderCaptcha } from './captcha';
import { unlockForm } from './endpoints/security/protection';
import { done, type Form, type Reply, refused } from './reply';
import type { Account } from './world';

/**
 * The codes that demand a captcha. With -113, the app repeats the request with the solved captcha. With -401, the app
 * repeats the request twice: first with the solved captcha, then without it.
 */
export type CaptchaDemand = -113 | -401;
/** -101 means that the user has to set up operation protection. The other codes mean that the user has to unlock it. */
export type UnlockDemand = -101 | -102 | -103 | -310 | -320;

/**
 * The requests that are refused while operation protection is on. Apps send `main/if_mmbh` before other protected
 * operations.
 */
const PROTECTED = [
  'main/if_mmbh',
  'user_ym/push',
  'user_ym/zhuanchu_add',
  'user_ym/dns_gai',
  'user_ym/jiexi_add',
  'user_ym/jiexi_edit',
  'user_ym/jiexi_del',
  'user_ym/jiexi_stop',
  'user_ym/jiexi_pl',
  'user_ym/jiexi_kong',
];

/** A step that the server requires before it handles a request: a captcha, or unlocking the operation protection. */
export class Demands {
  private readonly captchas = new Map<string, { readonly code: CaptchaDemand; passes: number }>();
  private readonly locks = new Map<string, UnlockDemand>(PROTECTED.map((path) => [path, -102]));

  constructor(private readonly captcha: SliderCaptcha) {}

  /**
   * Sets the step that the sandbox requires before it handles a request with this path. Without `code`, the sandbox
   * requires no step.
   */
  set(path: string, code?: CaptchaDemand | UnlockDemand): void {
    this.captchas.delete(path);
    this.locks.delete(path);
    if (code === -113 || code === -401) this.captchas.set(path, { code, passes: 0 });
    else if (code) this.locks.set(path, code);
  }

  /** Returns the refusal if the request doesn't meet a demand, otherwise undefined. */
  check(path: string, form: Form, account?: Account): Reply | undefined {
    return this.checkCaptcha(path, form) ?? this.checkLock(this.locks.get(path), account);
  }

  private checkCaptcha(path: string, { token }: Form): Reply | undefined {
    const demand = this.captchas.get(path);
    if (!demand) return undefined;
    const { code } = demand;
    const solved = this.captcha.accepts(token);
    if (solved && code === -113) return undefined;
    if (solved) {
      demand.passes++;
      return { ...done, msg: 'ok' };
    }
    if (demand.passes === 0) return refused('请完成安全验证', code);
    demand.passes--;
    return undefined;
  }

  private checkLock(demand: UnlockDemand | undefined, account?: Account): Reply | undefined {
    if (!demand || !account || account.protection === 'off') return undefined;
    if (account.protection === 'unset')
      return refused('您还没设置操作保护，设置后才能继续操作此功能！', -101);
    return { ...refused('请先解除操作保护', demand), ...unlockForm(account) };
  }
}

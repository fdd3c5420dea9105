import type { OwnShop } from '#/api/shops/own_shop';
import { t } from '#/base/i18n';
import type { Tone } from '#/ui';

/** Where the owner of a shop can go from here. */
type Target = 'sign' | 'service' | 'contract' | 'agreement';

interface Signing {
  /** Where the request stands; nothing while there is none. */
  readonly state?: string;
  readonly tone?: Tone;
  readonly text: string;
  readonly target: Target;
  /** With an upgrade at hand, the contract stands in place of a state. */
  readonly papers?: { readonly text: string; readonly target: Target };
}

/** By `lx`: someone wants to open a shop, or a better one. */
const REQUESTS: Readonly<Record<string, 'application' | 'upgrade'>> = { 0: 'application', 1: 'upgrade' };

/** How the signing of a shop stands, and what its owner can do next. */
export function signingOf({ lx, qyzt, qyht }: Pick<OwnShop, 'lx' | 'qyzt' | 'qyht'>): Signing {
  const papers = qyht
    ? ({ text: t('查看合同'), target: 'contract' } as const)
    : ({ text: t('查看协议'), target: 'agreement' } as const);
  const request = REQUESTS[String(Number(lx) || 0)];
  if (!request) return papers;
  const isUpgrade = request === 'upgrade';
  switch (qyzt) {
    case 2:
      return {
        state: t('失败'),
        tone: 'error-text',
        text: isUpgrade ? t('重新升级') : t('重新签约'),
        target: 'sign',
      };
    case 3:
      return { state: t('审核中'), tone: 'warning-text', text: t('咨询签约'), target: 'service' };
    case 4:
      return { state: t('签约中'), tone: 'warning-text', text: t('签署合同'), target: 'contract' };
    case 5:
      return { state: qyht && isUpgrade ? t('合同审核中') : t('审核中'), tone: 'warning-text', ...papers };
    default:
      return { text: t('升级'), target: 'sign', papers };
  }
}

/** What a shop is that can't be set up: closed, blocked, or not open yet; nothing for one that can. */
export function closedAs({ kai, zt }: Pick<OwnShop, 'kai' | 'zt'>, shop: string): string | undefined {
  if (!kai) return t('暂未开通') + shop;
  if (zt === 0) return undefined;
  return zt === 2 ? shop + t('已封锁') : t('重新开通') + shop;
}

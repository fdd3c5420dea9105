import type { OwnShop } from '#/api/shops/own_shop';
import { t } from '#/base/i18n';
import type { Tone } from '#/ui';

/** The pages that the owner of a shop can open from the shop's settings. */
type SigningPage = 'sign' | 'service' | 'contract' | 'agreement';

interface Signing {
  /** The state of the owner's request for a contract. Undefined if there is no request. */
  readonly state?: string;
  readonly tone?: Tone;
  readonly text: string;
  readonly target: SigningPage;
  /** A link to the contract. Only set if an upgrade is possible. The page then shows this link instead of `state`. */
  readonly papers?: { readonly text: string; readonly target: SigningPage };
}

/** What the owner can request, by `lx`: a new shop or an upgrade. With any other value, there is nothing to request. */
const REQUESTS: Readonly<Record<string, 'application' | 'upgrade'>> = { 0: 'application', 1: 'upgrade' };

/** Returns the state of the shop's contract, and what the owner can do next. */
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

/** Returns why a shop has no settings: it is closed, blocked, or not open yet. Undefined if it has settings. */
export function closedAs({ kai, zt }: Pick<OwnShop, 'kai' | 'zt'>, shop: string): string | undefined {
  if (!kai) return t('暂未开通') + shop;
  if (zt === 0) return undefined;
  return zt === 2 ? shop + t('已封锁') : t('重新开通') + shop;
}

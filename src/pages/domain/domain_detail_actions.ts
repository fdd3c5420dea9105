import type { DomainDetail } from '#/api/domain/detail';
import type { MyDomain } from '#/api/portfolio/domains';
import { addDays, daysUntil, nowInChina, parseDayOrTime } from '#/base/dates';
import { t, tServer } from '#/base/i18n';
import { DOMAIN_STATES } from '#/views/domain_states';

/**
 * The texts of the actions beside the expiry date. `wait` is no link: it only says that the registration is still
 * running.
 */
export const ACTIONS = {
  resume: '取消放弃续费',
  renew: '续费',
  renewNow: '立即续费',
  redeem: '我要赎回',
  pay: '支付',
  certify: '实名认证',
  retry: '重试',
  wait: '正在注册,马上就好.',
} as const;
export type DomainDetailInlineAction = keyof typeof ACTIONS;

type Detail = Pick<DomainDetail, 'zdxf' | 'dqsj' | 'zt' | 'gh'>;
/**
 * The domain's row in the list of domains. It can be newer than the details: after the user has abandoned the renewal,
 * the details may still show the old state.
 */
type Row = Pick<MyDomain, 'zdxf'> | undefined;

/**
 * Whether the domain has expired. The whole day of the expiry counts as expired, because the domain no longer belongs
 * to its owner on this day.
 */
const isExpired = ({ dqsj }: Pick<Detail, 'dqsj'>): boolean => (daysUntil(dqsj) ?? 1) <= 0;

const REDEMPTION_DAYS = 30;

function renewalOf({ zdxf, dqsj }: Detail): DomainDetailInlineAction | undefined {
  if (zdxf === 2) return 'resume';
  const expiry = parseDayOrTime(dqsj);
  if (!expiry) return undefined;
  const now = nowInChina();
  if (now < expiry) return 'renew';
  return now < addDays(expiry, REDEMPTION_DAYS) ? 'renewNow' : 'redeem';
}

/**
 * Whether the page offers to manage the domain. It must be registered, not expired, and without a running registrant
 * change. If its renewal was abandoned, the domain can always be managed.
 */
export function hasDomainDetailPcManageEntry(detail: Detail, row: Row): boolean {
  if (detail.zdxf === 2 || row?.zdxf === '2') return true;
  return !DOMAIN_STATES[detail.zt]?.action && detail.gh !== 1 && !isExpired(detail);
}

export function buildDomainDetailInlineAction(
  detail: Detail,
  row: Row,
): DomainDetailInlineAction | undefined {
  if (hasDomainDetailPcManageEntry(detail, row)) return renewalOf(detail);
  const action = DOMAIN_STATES[detail.zt]?.action;
  if (action) return action === 'nothing' ? undefined : action;
  return isExpired(detail) ? renewalOf(detail) : undefined;
}

/**
 * Returns the tags of the status: first the main state, then one character for each running operation or special state.
 */
export const buildDomainDetailStatusSegments = ({
  zt,
  zttxt,
  xfzt,
  maizt,
  jx_ting,
}: Pick<DomainDetail, 'zt' | 'zttxt' | 'xfzt' | 'maizt' | 'jx_ting'>) =>
  [
    { code: zt, text: tServer(zttxt) },
    xfzt === '1' && { code: 9981, text: t('续') },
    maizt === 1 && { code: 9998, text: t('售') },
    maizt === 2 && { code: 9974, text: t('拍') },
    jx_ting === 1 && { code: 9982, text: t('停') },
  ].filter((segment) => segment !== false);

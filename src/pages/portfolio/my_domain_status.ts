import type { MyDomain } from '#/api/portfolio/domains';
import { daysUntil } from '#/base/dates';
import { t, tServer } from '#/base/i18n';
import { DOMAIN_STATES } from '#/views/domain_states';

/** One part of a domain's status. `code` is a key of `DOMAIN_STATES`. `label` is a short form of one character. */
interface MyDomainStatusSegment {
  readonly code: number;
  readonly text: string;
  readonly label?: string;
}

const segment = (code: number, label?: string): MyDomainStatusSegment => ({
  code,
  text: t(DOMAIN_STATES[code]!.text!),
  label: label && t(label),
});

/** Returns what a row of the list shows as tags: first the main state, then running operations and settings. */
export function buildMyDomainStatusSegments(domain: MyDomain): readonly MyDomainStatusSegment[] {
  const own = { code: domain.zt, text: tServer(domain.zt_txt) };
  const all = [...mainSegments(domain, own), ...marks(domain)];
  const different = all.filter(({ text }, i) => all.findIndex((other) => other.text === text) === i);
  return different.length > 0 ? different : [own];
}

function mainSegments(domain: MyDomain, own: MyDomainStatusSegment): readonly MyDomainStatusSegment[] {
  const { zt, gh, jxzt, maizt, pmzt } = domain;
  const named = own.text ? [own] : [];
  const expired = expiredSegment(domain);
  if (expired) return [expired];
  if (zt !== 0) return maizt === 1 ? [...named, segment(9998)] : named;
  if (gh === 1) return [segment(9999)];
  if (jxzt === 1) return [segment(0)];
  const offers = [
    ...(maizt === 1 || maizt === 11 ? [segment(9998)] : []),
    ...(pmzt === 1 ? [segment(9974)] : []),
  ];
  return offers.length > 0 ? offers : named;
}

/**
 * Compares the expiry date with today, because the server's state can be out of date. An expired domain can still be
 * renewed for some days, for example for 30 days if `xf_tian` is -30. After that, the domain can only be redeemed.
 */
function expiredSegment({ dqsj, xf_tian }: MyDomain): MyDomainStatusSegment | undefined {
  const days = daysUntil(dqsj);
  if (days === undefined || days >= 1) return undefined;
  return segment(days > xf_tian ? 9994 : 9993);
}

function marks({ zt, xfzt, zjkzt, zdxf, ifbh }: MyDomain): readonly MyDomainStatusSegment[] {
  const turn = { code: 88, text: t('转'), label: t('转') };
  return [
    zt === 88 && turn,
    xfzt === 1 ? segment(9981, '续') : zjkzt === 1 && segment(9883, '转'),
    zdxf === '2' && segment(2, '弃'),
    ifbh === '1' && segment(9988, '保'),
  ].filter((mark) => mark !== false);
}

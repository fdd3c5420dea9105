import type { MyDomainsListData } from '#/api/portfolio/domains';
import { daysUntil } from '#/base/dates';
import { hkString, t } from '#/base/texts';
import type { TagTone } from '#/ui';

/** What the server's codes for the states of a domain mean. */
const STATES: Readonly<Record<number, readonly [text: string, tone: TagTone]>> = {
  0: ['正常', 'success'],
  2: ['放弃续费', 'warning'],
  8: ['正在注册', 'link'],
  9: ['注册失败', 'error'],
  53: ['已锁定', 'content'],
  77: ['PUSH中', 'link'],
  88: ['转出中', 'link'],
  99: ['转入原注册商', 'warning'],
  100: ['待付款', 'warning'],
  456: ['欠款锁定', 'error'],
  999: ['其它', 'content'],
  9883: ['转接口中', 'link'],
  9966: ['拍卖中(未出售)', 'link'],
  9967: ['出售中(未拍卖)', 'link'],
  9973: ['可拍卖', 'success'],
  9974: ['拍卖中', 'link'],
  9975: ['可PUSH', 'success'],
  9977: ['可出售', 'success'],
  9978: ['转出限制中的域名', 'content'],
  9979: ['交易限制中的域名', 'content'],
  9980: ['模板过户失败', 'error'],
  9981: ['续费中', 'link'],
  9982: ['停止解析', 'content'],
  9983: ['模板未生效', 'warning'],
  9984: ['模板过户中', 'link'],
  9985: ['模板已生效', 'success'],
  9986: ['DNS已生效', 'success'],
  9988: ['保护中的域名', 'content'],
  9989: ['未解析', 'warning'],
  9990: ['已解析', 'success'],
  9992: ['即将到期', 'warning'],
  9993: ['赎回期', 'warning'],
  9994: ['已到期', 'error'],
  9995: ['DNS未生效', 'warning'],
  9996: ['DNS修改中', 'link'],
  9997: ['未出售', 'warning'],
  9998: ['出售中', 'link'],
  9999: ['过户中', 'link'],
};

export const toneOf = (code: number): TagTone => STATES[code]?.[1] ?? 'success';

/** One thing that holds of a domain, by its code; with a `label`, one character is enough to say it. */
interface MyDomainStatusSegment {
  readonly code: number;
  readonly text: string;
  readonly label?: string;
}

const segment = (code: number, label?: string): MyDomainStatusSegment => ({
  code,
  text: t(STATES[code]![0]),
  label: label && t(label),
});

/** What a row of the list says of its domain: where it stands, and then what else is under way or set. */
export function buildMyDomainStatusSegments(domain: MyDomainsListData): readonly MyDomainStatusSegment[] {
  const own = { code: domain.zt, text: hkString(domain.zt_txt) };
  const all = [...mainSegments(domain, own), ...marks(domain)];
  const different = all.filter(({ text }, i) => all.findIndex((other) => other.text === text) === i);
  return different.length > 0 ? different : [own];
}

function mainSegments(
  domain: MyDomainsListData,
  own: MyDomainStatusSegment,
): readonly MyDomainStatusSegment[] {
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

/** The server's state may lag behind the calendar. Later than `xf_tian` days, only a redemption helps. */
function expiredSegment({ dqsj, xf_tian }: MyDomainsListData): MyDomainStatusSegment | undefined {
  const days = daysUntil(dqsj);
  if (days === undefined || days >= 1) return undefined;
  return segment(days > xf_tian ? 9994 : 9993);
}

function marks({ zt, xfzt, zjkzt, zdxf, ifbh }: MyDomainsListData): readonly MyDomainStatusSegment[] {
  const turn = { code: 88, text: t('转'), label: t('转') };
  return [
    zt === 88 && turn,
    xfzt === 1 ? segment(9981, '续') : zjkzt === 1 && segment(9883, '转'),
    zdxf === '2' && segment(2, '弃'),
    ifbh === '1' && segment(9988, '保'),
  ].filter((mark) => mark !== false);
}

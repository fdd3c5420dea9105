import { open } from '#/navigation';
import { releases } from '#/pages/auction_releases/routes';
import { domainProtect, interfaceMoves } from '#/pages/domain/routes';
import { abandonRenew, renewList } from '#/pages/renewal/routes';
import { myListingsSearch } from '#/pages/selling/routes';
import { transferOutList } from '#/pages/transfers/routes';
import type { TagTone } from '#/ui';

interface DomainState {
  /** The name of the state. Undefined if only the server has a text for the state. */
  readonly text?: string;
  readonly tone: TagTone;
  /**
   * The next step for a domain whose registration isn't finished. Such a domain can't be managed yet. Undefined for
   * registered domains.
   */
  readonly action?: 'pay' | 'certify' | 'retry' | 'wait' | 'nothing';
  /** Opens the page that manages this state. `name` is the domain. */
  readonly page?: (name: string) => unknown;
}

/** The states of a domain, by the server's codes. */
export const DOMAIN_STATES: Readonly<Record<number, DomainState>> = {
  0: { text: '正常', tone: 'success' },
  2: { text: '放弃续费', tone: 'warning', page: (name) => open(abandonRenew, [name]) },
  8: { text: '正在注册', tone: 'link', action: 'wait' },
  9: { text: '注册失败', tone: 'error', action: 'retry' },
  51: { tone: 'success', action: 'nothing' },
  52: { tone: 'success', action: 'nothing' },
  53: { text: '已锁定', tone: 'content' },
  77: { text: 'PUSH中', tone: 'link' },
  88: { text: '转出中', tone: 'link', page: () => open(transferOutList) },
  90: { tone: 'success', action: 'certify' },
  91: { tone: 'success', action: 'wait' },
  99: { text: '转入原注册商', tone: 'warning' },
  100: { text: '待付款', tone: 'warning', action: 'pay' },
  111: { tone: 'success', action: 'wait' },
  456: { text: '欠款锁定', tone: 'error' },
  999: { text: '其它', tone: 'content' },
  9883: { text: '转接口中', tone: 'link', page: () => open(interfaceMoves) },
  9966: { text: '拍卖中(未出售)', tone: 'link' },
  9967: { text: '出售中(未拍卖)', tone: 'link' },
  9973: { text: '可拍卖', tone: 'success' },
  9974: { text: '拍卖中', tone: 'link', page: () => open(releases, { type: 'auctionIng' }) },
  9975: { text: '可PUSH', tone: 'success' },
  9977: { text: '可出售', tone: 'success' },
  9978: { text: '转出限制中的域名', tone: 'content' },
  9979: { text: '交易限制中的域名', tone: 'content' },
  9980: { text: '模板过户失败', tone: 'error' },
  9981: { text: '续费中', tone: 'link', page: () => open(renewList) },
  9982: { text: '停止解析', tone: 'content' },
  9983: { text: '模板未生效', tone: 'warning' },
  9984: { text: '模板过户中', tone: 'link' },
  9985: { text: '模板已生效', tone: 'success' },
  9986: { text: 'DNS已生效', tone: 'success' },
  9988: { text: '保护中的域名', tone: 'content', page: (name) => open(domainProtect, [name]) },
  9989: { text: '未解析', tone: 'warning' },
  9990: { text: '已解析', tone: 'success' },
  9992: { text: '即将到期', tone: 'warning' },
  9993: { text: '赎回期', tone: 'warning' },
  9994: { text: '已到期', tone: 'error' },
  9995: { text: 'DNS未生效', tone: 'warning' },
  9996: { text: 'DNS修改中', tone: 'link' },
  9997: { text: '未出售', tone: 'warning' },
  9998: { text: '出售中', tone: 'link', page: (name) => open(myListingsSearch, { data: 0, keywords: name }) },
  9999: { text: '过户中', tone: 'link' },
};

export const domainStateTone = (code: number): TagTone => DOMAIN_STATES[code]?.tone ?? 'success';

/*
 * Gives the result page its title and button, and its logic the event to track, for each type of
 * operation. `OPERATED` is a `Record` over `OperateResultType`, so a type that is added to the
 * union without an entry here doesn't compile. The handlers are functions, so a route is opened at
 * a tap and not while the table is built.
 */
import { open, openInPlaceOf } from '#/navigation';
import type { TraceEventKey } from '#/services/analytics';
import { dnsTemplateManage, nameServerSetList } from '../dns/routes';
import { interfaceMoves } from '../domain/routes';
import { myBought } from '../market/routes';
import { registrantTemplateManage } from '../registrants/routes';
import { renewList } from '../renewal/routes';
import { myListings } from '../selling/routes';
import { transferInList, transferOutList } from '../transfers/routes';
import type { OperateResultType } from './params';
import { groupManage, myDomains, operateResult, remarkManage } from './routes';

/**
 * The texts are stored untranslated. The page passes `verb` and the text of `next` through `t`
 * when it draws them.
 */
interface Operated {
  /** The name of the operation. The title of the page begins with it. */
  readonly verb: string;
  /** The button in the title bar, which opens a related page. By default there is none. */
  readonly next?: { readonly text: string; readonly onTap: () => unknown };
  /**
   * Without a value, the logic tracks the event as "ignore". This applies to `offer`, for example.
   */
  readonly trace?: TraceEventKey;
}

/**
 * 0 is the index of the first tab in `TABS`, which shows all domains.
 */
const myDomainList = () => open(myDomains, 0);
/**
 * Shared by `rollout` and `intoRegister`, so a change here affects both.
 */
const outList = { text: '转出列表', onTap: () => open(transferOutList) };
const saleList = {
  text: '出售列表',
  // Names the pages whose place the sale list takes: this result page and a `myListings` page that
  // may already be open below it. The other handlers use a plain `open`.
  onTap: () => openInPlaceOf([myListings, operateResult], myListings, { data: 0 }),
};

/** The texts, the related page and the trace event for each type of operation. */
export const OPERATED: Readonly<Record<OperateResultType, Operated>> = {
  register: { verb: '注册', next: { text: '我的域名', onTap: myDomainList }, trace: 'domain_register' },
  modify: { verb: '修改', next: { text: '模板管理', onTap: myDomainList } },
  submit: {
    verb: '提交',
    next: { text: '转入列表', onTap: () => open(transferInList) },
    trace: 'domain_into',
  },
  renewal: { verb: '续费', next: { text: '续费列表', onTap: () => open(renewList) }, trace: 'domain_renew' },
  advance: { verb: '预订', trace: 'domain_order' },
  offer: { verb: '出价' },
  rollout: { verb: '提交', next: outList, trace: 'domain_out' },
  interface: { verb: '提交', next: { text: '转接口列表', onTap: () => open(interfaceMoves) } },
  registrar: { verb: '提交', next: { text: '查看列表', onTap: myDomainList } },
  dns: { verb: '修改', next: { text: 'DNS管理', onTap: () => open(nameServerSetList) } },
  template: {
    verb: '修改',
    next: { text: '管理模板', onTap: () => open(registrantTemplateManage) },
    trace: 'domain_change',
  },
  note: { verb: '修改', next: { text: '管理', onTap: () => open(remarkManage) } },
  publish: { verb: '提交', next: saleList },
  group: { verb: '分组', next: { text: '管理', onTap: () => open(groupManage) } },
  shelves: { verb: '修改', next: saleList },
  intoRegister: { verb: '提交', next: outList, trace: 'domain_back_registrar' },
  parse: { verb: '批量域名解析', next: { text: '管理模板', onTap: () => open(dnsTemplateManage) } },
  clear: { verb: '批量清空' },
  change: { verb: '批量修改域名密码' },
  offlineBid: { verb: '离线竞价设置' },
  bulkDomainProtect: { verb: '批量设置域名保护' },
  fixedPrice: { verb: '一口价购买', next: { text: '查看', onTap: () => open(myBought) } },
};

import { type MyDomain, WAITS_FOR_PAYMENT } from '#/api/portfolio/domains';
import { payForDomain } from '#/api/registration';
import { t } from '#/base/i18n';
import { myDomainsChanged } from '#/base/topics';
import { open, type PageScope, type Route } from '#/navigation';
import { requireUnprotected } from '#/services/require_unprotected';
import { BatchRun, perItem, tapOn } from '#/state';
import { runBatch, toast } from '#/ui';
import { releaseDomains } from '../auction_releases/routes';
import { nameServerUpdate } from '../dns/routes';
import { domainProtect } from '../domain/routes';
import { domainPush } from '../push/routes';
import { registrantChange } from '../registrants/routes';
import { abandonRenew, renewDomain } from '../renewal/routes';
import { myListingsSearch, sellDomains } from '../selling/routes';
import { transferOut } from '../transfers/routes';
import { batchExport, batchSetGroup, batchSetRemark, newDomainDelete } from './routes';

type Chosen = readonly MyDomain[];
type Operation = (chosen: Chosen, page: PageScope) => unknown;

const namesOf = (chosen: Chosen): readonly string[] => [...new Set(chosen.map(({ ym }) => ym))];

/** Returns an operation that opens `page` with the names of the selected domains. */
const to =
  (page: Route<readonly string[]>): Operation =>
  (chosen) =>
    open(page, namesOf(chosen));

export const OPERATIONS: Readonly<Record<string, Operation>> = {
  批量出售: (chosen) => open(sellDomains, { data: namesOf(chosen), saleType: '1' }),
  发布拍卖: (chosen) => open(releaseDomains, { domains: namesOf(chosen) }),
  查询出售: (chosen) => open(myListingsSearch, { data: 0, keywords: namesOf(chosen).join(',') }),
  批量续费: to(renewDomain),
  批量付款: pay,
  批量PUSH: (chosen) => open(domainPush, { ym: namesOf(chosen).join(','), id: '' }),
  批量转出: (chosen) => open(transferOut, { index: 0, domains: namesOf(chosen) }),
  批量过户模板: to(registrantChange),
  批量设置分组: (chosen) => open(batchSetGroup, { data: namesOf(chosen) }),
  批量修改DNS: to(nameServerUpdate),
  批量放弃续费: to(abandonRenew),
  批量设置域名备注: to(batchSetRemark),
  批量设置域名保护: to(domainProtect),
  批量导出: to(batchExport),
};

/** The batch operations for new domains, which can still be returned to the registry. */
export const NEW_OPERATIONS: typeof OPERATIONS = {
  批量删除: to(newDomainDelete),
  批量导出: to(batchExport),
};

/**
 * Pays for the selected unpaid domains, one after another. Payments that have started continue after the page is
 * closed.
 * The domains are divided into blocks of ten. If a payment fails, the remaining domains of its block stay unpaid. The
 * next block is still sent.
 */
async function pay(chosen: Chosen, page: PageScope): Promise<void> {
  await requireUnprotected(page);
  const unpaid = namesOf(chosen.filter(({ zt, ym }) => zt === WAITS_FOR_PAYMENT && ym));
  if (unpaid.length === 0) return toast(t('未找到可付款的项'));

  const run = new BatchRun({
    items: unpaid,
    send: perItem((name, options) => payForDomain.with(options)(name)),
    idempotentCall: payForDomain,
    tap: tapOn(page.closeSignal),
    stopAtFailure: true,
    blockSize: 10,
    changes: [myDomainsChanged],
  });
  await runBatch(run, { done: t('操作完成，请自行查看结果'), text: t('加载中...') });
}

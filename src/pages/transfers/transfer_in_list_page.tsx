import {
  getTransferInStates,
  getTransfersIn,
  refreshTransferIn,
  type TransferIn,
  writeToHolder,
} from '#/api/transfers/in';
import { toCompareKey } from '#/base/domain_names';
import { eachOnce } from '#/base/each_once';
import { hkString, t } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { action, BatchRun, each, Loaded, orReload, PagedList } from '#/state';
import {
  RecordCard,
  Amount,
  List,
  textOf,
  ListChoice,
  Link,
  ListSearch,
  batchTold,
  say,
  type Tone,
  ask,
  ListHead,
  Page,
} from '#/ui';

const isOpen = ({ zt }: TransferIn): boolean => zt === 0;
/** By `zt`. */
const TONES: Readonly<Record<number, Tone>> = { 0: 'error', 1: 'success' };

export class TransferInListLogic extends PageLogic {
  readonly states = new Loaded({ load: getTransferInStates });
  readonly transfers = new PagedList({
    load: getTransfersIn,
    key: ({ id, ym }) => `${id} ${ym}`,
    query: { zt: '', sou: '' },
    selectable: isOpen,
    alike: ({ ym }) => toCompareKey(ym),
  });

  @action async update({ id }: TransferIn): Promise<void> {
    say(await orReload(this.own(refreshTransferIn)(id), () => this.transfers.refresh()));
    await this.transfers.refresh();
  }

  /** Looks up the holder's address, or writes to it once more. */
  @action async mail({ ym }: TransferIn): Promise<void> {
    say(await orReload(this.own(writeToHolder)(ym), () => this.transfers.refresh()));
    await this.transfers.refresh();
  }

  @action async updateChosen(chosen: readonly TransferIn[]): Promise<void> {
    if (!(await this.own(ask)(t('确定要批量操作吗？')))) return;
    const run = new BatchRun({
      items: eachOnce(chosen, ({ id }) => id), // one request may be for several domains
      send: each(({ id }) => refreshTransferIn(id)),
      until: this.closed,
    });
    await batchTold(run);
    await this.transfers.refresh();
  }
}

export default page(TransferInListLogic, function TransferInListPage({ logic }) {
  const { transfers, states } = logic;
  return (
    <Page title={<ListSearch of={transfers} by="sou" hint={t('搜索转入的域名')} />}>
      <ListHead of={transfers}>
        <ListChoice of={transfers} by="zt" all={t('所有状态')} choices={states} />
      </ListHead>
      <List
        cards
        of={transfers}
        row={(transfer) => <TransferInCard transfer={transfer} logic={logic} />}
        batch={{ text: t('批量更新'), onTap: (chosen) => logic.updateChosen(chosen) }}
      />
    </Page>
  );
});

interface IntoCardProps {
  readonly transfer: TransferIn;
  readonly logic: TransferInListLogic;
}

function TransferInCard({ transfer, logic }: IntoCardProps) {
  const { ym, zt, zt_txt, qian, sj } = transfer;
  return (
    <RecordCard
      of={logic.transfers}
      row={transfer}
      domain={ym}
      state={{ text: textOf(hkString(zt_txt)), tone: TONES[zt] ?? 'content' }}
      facts={[
        { name: t('费用'), value: <Amount value={qian} size={13} /> },
        { name: t('提交时间'), value: sj, wide: true },
        {
          name: t('邮箱'),
          value: <Email transfer={transfer} onTap={() => logic.mail(transfer)} />,
          wide: true,
        },
      ]}
      actions={[
        isOpen(transfer) && { text: t('状态更新'), onTap: () => logic.update(transfer), strong: true },
      ]}
    />
  );
}

/** The holder's address or, as long as the transfer waits for it, what can be done to reach them. */
function Email({ transfer, onTap }: { readonly transfer: TransferIn; readonly onTap: () => unknown }) {
  const { whoisemail, whoisemailzt } = transfer;
  if (!isOpen(transfer)) return <>{whoisemail || '--'}</>;
  if (whoisemailzt === 1) return <>--</>;
  const isUnknown = whoisemailzt === 0 || whoisemailzt === 2;
  return <Link onTap={onTap}>{isUnknown ? t('立即获取') : t('更新    重发')}</Link>;
}

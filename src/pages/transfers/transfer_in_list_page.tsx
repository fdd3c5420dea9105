/*
 * Shows the transfers in, with a search field, a state filter and updates for one row or for a
 * selection. The two single-row actions go through `sendAndReload`, and the batch update reloads
 * the list itself at the end, so changed states come from the server and aren't computed here.
 * Whether a transfer is still running decides if its row can be selected, if it has an update
 * button and what its email field shows.
 */
import {
  getTransferInStates,
  getTransfersIn,
  refreshTransferIn,
  type TransferIn,
  writeToHolder,
} from '#/api/transfers/in';
import { toCompareKey } from '#/base/domain_names';
import { t, tServer } from '#/base/i18n';
import { uniqueByDomain } from '#/base/unique_by_domain';
import { page, PageLogic } from '#/navigation';
import { action, PagedList, Resource } from '#/state';
import {
  Amount,
  confirmAndRun,
  htmlToText,
  Link,
  List,
  ListFilter,
  ListHeader,
  ListSearch,
  Page,
  RecordCard,
  sendAndReload,
  type Tone,
} from '#/ui';

/**
 * Only state 0 counts as running. This one test controls the selection, the update button and the
 * email link, so they can't disagree.
 */
const isOpen = ({ zt }: TransferIn): boolean => zt === 0;
/** The color of the state, by `zt`: 0 running, 1 done. */
const TONES: Readonly<Record<number, Tone>> = { 0: 'error', 1: 'success' };

export class TransferInListLogic extends PageLogic {
  readonly states = new Resource({ load: getTransferInStates });
  readonly transfers = new PagedList({
    load: getTransfersIn,
    // One transfer can have several rows with the same id, so the id alone isn't unique. Transfer
    // 7 with two domains gives the keys "7 a.com" and "7 b.com".
    key: ({ id, ym }) => `${id} ${ym}`,
    query: { zt: '', sou: '' },
    canSelect: isOpen,
    // The selection is tracked by the domain in its comparable form, not by the row key above.
    selectionKey: ({ ym }) => toCompareKey(ym),
  });

  @action async update({ id }: TransferIn): Promise<void> {
    // The request uses the id, so it concerns the whole transfer and not just the tapped row. The
    // full reload then brings all of its rows up to date.
    await sendAndReload(this.whileOpen(refreshTransferIn)(id), () => this.transfers.refresh());
  }

  /** Asks the server to find the holder's email address, or to send the email to the holder again. */
  @action async mail({ ym }: TransferIn): Promise<void> {
    // Unlike the state update, this request is made for a domain and not for a transfer id.
    await sendAndReload(this.whileOpen(writeToHolder)(ym), () => this.transfers.refresh());
  }

  @action async updateSelected(selected: readonly TransferIn[]): Promise<void> {
    // A transfer can have several rows, but needs only one request.
    const requests = uniqueByDomain(selected, ({ id }) => id);
    // Each remaining entry becomes a request of its own. The signal ties the batch to this page,
    // so closing the page can stop it.
    await confirmAndRun(this, requests, ({ id }, options) => refreshTransferIn.with(options)(id), {
      question: t('确定要批量操作吗？'),
      signal: this.closeSignal,
    });
    // Awaited after the batch, so that the list shows the states from after the requests.
    await this.transfers.refresh();
  }
}

export default page(TransferInListLogic, function TransferInListPage({ logic }) {
  const { transfers, states } = logic;
  return (
    <Page title={<ListSearch of={transfers} field="sou" placeholder={t('搜索转入的域名')} />}>
      <ListHeader of={transfers}>
        <ListFilter of={transfers} field="zt" allText={t('所有状态')} choices={states} />
      </ListHeader>
      <List
        of={transfers}
        row={(transfer) => <TransferInCard transfer={transfer} logic={logic} />}
        batch={{ text: t('批量更新'), onTap: (selected) => logic.updateSelected(selected) }}
      />
    </Page>
  );
});

interface IntoCardProps {
  readonly transfer: TransferIn;
  readonly logic: TransferInListLogic;
}

/**
 * Draws one row. The server's state text can contain HTML and is turned into plain text first. A
 * state without an entry in `TONES` gets the neutral tone "content".
 */
function TransferInCard({ transfer, logic }: IntoCardProps) {
  const { ym, zt, zt_txt, qian, sj } = transfer;
  return (
    <RecordCard
      of={logic.transfers}
      row={transfer}
      domain={ym}
      state={{ text: htmlToText(tServer(zt_txt)), tone: TONES[zt] ?? 'content' }}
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
        isOpen(transfer) && { text: t('状态更新'), onTap: () => logic.update(transfer), primary: true },
      ]}
    />
  );
}

/**
 * The holder's email address. While the transfer is running, a link is displayed instead. A tap on the link finds the
 * address or sends the email again.
 */
function Email({ transfer, onTap }: { readonly transfer: TransferIn; readonly onTap: () => unknown }) {
  const { whoisemail, whoisemailzt } = transfer;
  // A transfer that isn't running has no link any more, so this case comes before the email states
  // are looked at.
  if (!isOpen(transfer)) return <>{whoisemail || '--'}</>;
  if (whoisemailzt === 1) return <>--</>;
  // The states 0 and 2 offer to get the address. State 1 was handled above, so every other value,
  // such as 3, offers to update it or send the email again.
  const isUnknown = whoisemailzt === 0 || whoisemailzt === 2;
  return <Link onTap={onTap}>{isUnknown ? t('立即获取') : t('更新    重发')}</Link>;
}

/*
 * Lists the requests for transfers out, with filters by way, registrar and state. A single request
 * can be resent, confirmed or cancelled from its card, while a selection first chooses its change
 * from a sheet. Both paths call functions that take the request's id, announce that the user's
 * domains have changed and reload the list, because the new state is known only to the server.
 */
import {
  cancelTransferOut,
  canSelect,
  canSendAgain,
  confirmTransferOut,
  getTransferOutRegistrars,
  getTransferOutStates,
  getTransfersOut,
  resendTransferCode,
  resendTransferCodeInBatch,
  type TransferOut,
} from '#/api/transfers/out';
import { t, tServer } from '#/base/i18n';
import { myDomainsChanged } from '#/base/topics';
import { uniqueByDomain } from '#/base/unique_by_domain';
import { page, PageLogic } from '#/navigation';
import { action, BatchRun, PagedList, perItem, Resource } from '#/state';
import {
  confirmAndSend,
  List,
  ListFilter,
  ListHeader,
  ListSearch,
  Page,
  RecordCard,
  runBatch,
  showActionSheet,
  showAlert,
} from '#/ui';
import { OUT_WAYS } from './transfer_out_ways';

/**
 * The tones for the known values of `zt`. A value without an entry, such as 3, gets the tone
 * "content" from the function below.
 */
const TONES: Readonly<Record<number, 'warning' | 'error' | 'link' | 'success'>> = {
  0: 'warning',
  1: 'warning',
  2: 'error',
  5: 'link',
  7: 'link',
  9: 'link',
  10: 'success',
};
const transferOutTone = ({ zt }: Pick<TransferOut, 'zt'>) => TONES[zt] ?? 'content';

/**
 * The single changes are passed around as functions of this type, so a new one must accept the id
 * in the same way as `cancelTransferOut`.
 */
type Change = typeof cancelTransferOut;
/**
 * The keys are the texts of the choices, and the chosen value is the API function itself.
 * Resending has a separate function for batches, different from the one on the cards.
 */
const BATCH_CHANGES = { 批量取消请求: cancelTransferOut, 批量重发转移码: resendTransferCodeInBatch };

export class TransferOutListLogic extends PageLogic {
  readonly requests = new PagedList({
    load: getTransfersOut,
    // Rows of one request share the id, so the domain is added to make the key unique.
    key: ({ id, ym }) => `${id} ${ym}`,
    query: { zt: '', zcs: '', fs: '', sou: '' },
    canSelect,
    // Here the id alone is used. Request 7 with a.com and b.com has two row keys but a single
    // selection key, so both rows count as one selected request.
    selectionKey: ({ id }) => id,
  });
  readonly registrars = new Resource({ load: getTransferOutRegistrars });
  readonly states = new Resource({ load: getTransferOutStates });

  /**
   * Shared by all changes on a card. The caller decides which API function runs, and the
   * confirmation and the reload stay the same.
   */
  @action async change({ id }: TransferOut, change: Change): Promise<void> {
    // Publishes the change as well as reloading, since other lists of the user's domains don't see
    // this page's own refresh.
    const refresh = () => {
      myDomainsChanged.publish();
      return this.requests.refresh();
    };
    await this.whileOpen(confirmAndSend)(t('确定操作吗？'), () => this.whileOpen(change)(id), { refresh });
  }

  @action async changeSelected(selected: readonly TransferOut[]): Promise<void> {
    const change = await this.whileOpen(showActionSheet)(BATCH_CHANGES);
    // Without a choice there is no batch and no reload.
    if (!change) return;
    // `perItem` turns the function for one request into one for a group, so every id is sent
    // separately. The topic is handed to the run here, while `change` publishes it by itself.
    const run = new BatchRun({
      items: uniqueByDomain(selected, ({ id }) => id), // a transfer can have several rows, but needs only one request
      send: perItem(({ id }, options) => change.with(options)(id)),
      idempotentCall: change,
      signal: this.closeSignal,
      changes: [myDomainsChanged],
    });
    await runBatch(run);
    // Waits for the batch to end, so that the rows show the states that result from it.
    await this.requests.refresh();
  }
}

export default page(TransferOutListLogic, function TransferOutListPage({ logic }) {
  const { requests, registrars, states } = logic;
  return (
    <Page title={<ListSearch of={requests} field="sou" placeholder={t('搜索申请转出的域名')} />}>
      <ListHeader of={requests}>
        <ListFilter
          of={requests}
          field="fs"
          allText={t('转出方式')}
          choices={OUT_WAYS.map(({ name, fs }) => ({ value: fs, text: name }))}
        />
        <ListFilter of={requests} field="zcs" allText={t('注册商')} choices={registrars} />
        <ListFilter of={requests} field="zt" allText={t('状态')} choices={states} />
      </ListHeader>
      <List
        of={requests}
        row={(request) => <TransferOutCard request={request} logic={logic} />}
        batch={{ text: t('批量操作'), onTap: (selected) => logic.changeSelected(selected) }}
      />
    </Page>
  );
});

interface OutCardProps {
  readonly request: TransferOut;
  readonly logic: TransferOutListLogic;
}

function TransferOutCard({ request, logic }: OutCardProps) {
  const { ym, zt, zt_txt, fs, zcs, sj, zc_sm, qxok, code } = request;
  // Resending the code and confirming the transfer are offered under the same condition, which
  // comes from the API module.
  const waits = canSendAgain(request);
  // Builds a button for one change. In the list of actions below, a condition that isn't met
  // leaves `false` in place of the button.
  const act = (text: string, change: Change) => ({ text, onTap: () => logic.change(request, change) });
  return (
    <RecordCard
      of={logic.requests}
      row={request}
      domain={ym}
      state={{ text: tServer(zt_txt), tone: transferOutTone(request) }}
      facts={[
        { name: t('转出方式'), value: tServer(fs) },
        { name: t('注册商'), value: tServer(zcs) },
        { name: t('提交时间'), value: sj, wide: true },
        { name: t('转出原因'), value: tServer(zc_sm), wide: true },
      ]}
      actions={[
        waits && act(t('重新发送'), resendTransferCode),
        waits && act(t('我已转出'), confirmTransferOut),
        qxok === 1 && act(t('取消请求'), cancelTransferOut),
        zt === 2 && { text: t('查看失败原因'), onTap: () => showAlert(tServer(code)) },
      ]}
    />
  );
}

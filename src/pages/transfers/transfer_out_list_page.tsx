import {
  canSelect,
  type TransferOutAction,
  canSendAgain,
  changeTransferOut,
  type TransferOut,
  getTransfersOut,
  getTransferOutRegistrars,
  getTransferOutStates,
} from '#/api/transfers/out';
import { eachOnce } from '#/base/each_once';
import { hkString, t } from '#/base/texts';
import { myDomainsChanged } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { action, BatchRun, each, Loaded, PagedList } from '#/state';
import {
  RecordCard,
  List,
  ListChoice,
  Row,
  askOne,
  ListSearch,
  askAndSend,
  batchTold,
  tell,
  ListHead,
  Page,
} from '#/ui';
import { OUT_WAYS } from './transfer_out_ways';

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

export class TransferOutListLogic extends PageLogic {
  readonly requests = new PagedList({
    load: getTransfersOut,
    key: ({ id, ym }) => `${id} ${ym}`,
    query: { zt: '', zcs: '', fs: '', sou: '' },
    selectable: canSelect,
    alike: ({ id }) => id,
  });
  readonly registrars = new Loaded({ load: getTransferOutRegistrars });
  readonly states = new Loaded({ load: getTransferOutStates });

  @action async operate({ id }: TransferOut, operation: TransferOutAction): Promise<void> {
    const refresh = () => {
      myDomainsChanged.send();
      return this.requests.refresh();
    };
    await this.own(askAndSend)(t('确定操作吗？'), () => this.own(changeTransferOut)([id], operation), {
      refresh,
    });
  }

  @action async operateChosen(chosen: readonly TransferOut[]): Promise<void> {
    const operation = await this.own(askOne)<TransferOutAction>({
      批量取消请求: 'cancel',
      批量重发转移码: 'plfs',
    });
    if (!operation) return;
    const run = new BatchRun({
      items: eachOnce(chosen, ({ id }) => id), // one request may be for several domains
      send: each(({ id }) => changeTransferOut([id], operation)),
      order: changeTransferOut,
      until: this.closed,
      report: () => myDomainsChanged.send(),
    });
    await batchTold(run);
    await this.requests.refresh();
  }
}

export default page(TransferOutListLogic, function TransferOutListPage({ logic }) {
  const { requests, registrars, states } = logic;
  return (
    <Page title={<ListSearch of={requests} by="sou" hint={t('搜索申请转出的域名')} />}>
      <ListHead of={requests}>
        <Row gap={8}>
          <ListChoice
            of={requests}
            by="fs"
            all={t('转出方式')}
            choices={OUT_WAYS.map(({ name, fs }) => ({ value: fs, text: name }))}
          />
          <ListChoice of={requests} by="zcs" all={t('注册商')} choices={registrars} />
          <ListChoice of={requests} by="zt" all={t('状态')} choices={states} />
        </Row>
      </ListHead>
      <List
        cards
        of={requests}
        row={(request) => <TransferOutCard request={request} logic={logic} />}
        batch={{ text: t('批量操作'), onTap: (chosen) => logic.operateChosen(chosen) }}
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
  const waits = canSendAgain(request);
  const act = (text: string, operation: TransferOutAction) => ({
    text,
    onTap: () => logic.operate(request, operation),
  });
  return (
    <RecordCard
      of={logic.requests}
      row={request}
      domain={ym}
      state={{ text: hkString(zt_txt), tone: transferOutTone(request) }}
      facts={[
        { name: t('转出方式'), value: hkString(fs) },
        { name: t('注册商'), value: hkString(zcs) },
        { name: t('提交时间'), value: sj, wide: true },
        { name: t('转出原因'), value: hkString(zc_sm), wide: true },
      ]}
      actions={[
        waits && act(t('重新发送'), 'reSend'),
        waits && act(t('我已转出'), 'out'),
        qxok === 1 && act(t('取消请求'), 'cancel'),
        zt === 2 && { text: t('查看失败原因'), onTap: () => tell(hkString(code)) },
      ]}
    />
  );
}

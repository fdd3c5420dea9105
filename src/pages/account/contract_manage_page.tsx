import { type Contract, contractAction, downloadContract, getContracts } from '#/api/account/contracts';
import { t, tServer } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { openUrl } from '#/platform/launcher';
import { action, PagedList } from '#/state';
import { List, Page, RecordCard, showAnswer, Tip, toast } from '#/ui';

/**
 * The colour for the state of a contract. The key says what the user can do with the contract: sign it, download it, or
 * nothing.
 */
const TONES = {
  sign: 'warning',
  download: 'success',
  none: 'content',
} as const satisfies Readonly<Record<ReturnType<typeof contractAction>, string>>;

export class ContractManageLogic extends PageLogic {
  readonly contracts = new PagedList({ load: getContracts, key: ({ id, htbh }) => id || htbh });

  /** Opens a contract outside the app: contracts are read and signed on another web site. */
  async show(address: string): Promise<void> {
    if (!address.trim()) return toast(t('没有可以打开的合同'));
    if (!(await this.whileOpen(openUrl)(address.trim()))) toast(t('操作失败'));
  }

  @action async download({ id }: Contract): Promise<void> {
    const answer = await this.whileOpen(downloadContract)(id);
    if (answer.code === 1) await this.show(answer.data);
    else showAnswer(answer);
  }
}

/** The contracts between the user and the registrar. */
export default page(ContractManageLogic, function ContractManagePage({ logic }) {
  return (
    <Page title={t('合同管理')}>
      <Tip>
        {t(
          '签约后，请及时完成协议签署流程，确保服务正常开启与权益保障；若您对协议内容有任何疑问，可随时联系客服获取帮助。',
        )}
      </Tip>
      <List of={logic.contracts} row={(contract) => <ContractCard of={contract} logic={logic} />} />
    </Page>
  );
});

interface ItemProps {
  readonly of: Contract;
  readonly logic: ContractManageLogic;
}

function ContractCard({ of: contract, logic }: ItemProps) {
  const { htmc, zttxt, htbh, yhqyzt, dfqyzt, tjsj, qysj, htdz } = contract;
  const kind = contractAction(contract);
  return (
    <RecordCard
      title={shown(htmc)}
      state={{ text: shown(zttxt), tone: TONES[kind] }}
      onTap={() => logic.show(htdz)}
      facts={[
        { name: t('合同编号'), value: shown(htbh), wide: true },
        { name: t('我方签约主体'), value: shown(yhqyzt), wide: true },
        { name: t('对方签约主体'), value: shown(dfqyzt), wide: true },
        { name: t('创建时间'), value: shown(tjsj), wide: true },
        { name: t('签约时间'), value: shown(qysj), wide: true },
      ]}
      actions={[
        kind === 'sign' && { text: t('签署'), primary: true, onTap: () => logic.show(htdz) },
        kind === 'download' && { text: t('下载'), onTap: () => logic.download(contract) },
      ]}
    />
  );
}

const shown = (text: string): string => tServer(text.trim()) || '--';

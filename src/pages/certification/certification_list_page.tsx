import {
  type Certification,
  deleteCertification,
  getCertifications,
} from '#/api/certification/certification';
import { t, tServer } from '#/base/i18n';
import { currentBrand } from '#/base/settings';
import { page, PageLogic } from '#/navigation';
import { action, PagedList } from '#/state';
import { confirmAndSend, List, Page, RecordCard, Row, showAlert, Tag, Text, type Tone } from '#/ui';
import {
  certificationAdd,
  certificationOwnerUpdate,
  certificationUpdate,
  certificationUpdateAbroad,
} from './routes';

export class CertificationListLogic extends PageLogic {
  readonly certifications = new PagedList<Certification>({
    load: (paging, _, options) => getCertifications.with(options)(paging),
    key: ({ id }) => id,
  });

  async add(): Promise<void> {
    await this.open(certificationAdd, {});
    await this.certifications.refresh(); // even if no reply came, the server may have added the certification
  }

  @action async delete({ id }: Certification): Promise<void> {
    const question = `${t('您真的要删除该条认证记录吗？')}<br><font color="red">${t('(删除后不可恢复)')}</font>`;
    await this.whileOpen(confirmAndSend)(
      question,
      () => this.whileOpen(deleteCertification)(id),
      this.certifications,
      t('删除成功'),
    );
  }

  async change(): Promise<void> {
    await this.open(certificationOwnerUpdate);
    await this.certifications.refresh();
  }

  async update(wanted: Certification): Promise<void> {
    const zjlx = wanted.zjlxid || wanted.zjlx;
    const isAbroad = currentBrand() === 'sorvi' && ['2', '4', '5'].includes(zjlx);
    await this.open(isAbroad ? certificationUpdateAbroad : certificationUpdate, {
      recordId: wanted.id,
      updateType: wanted.update_type,
      zjlx,
      currentName: wanted.mc,
      currentCompanyName: wanted.gsmc,
      currentCompanyCode: wanted.gshm,
      currentCertNo: wanted.sfzhm,
    });
    await this.certifications.refresh();
  }
}

export default page(CertificationListLogic, function CertificationListPage({ logic }) {
  return (
    <Page title={t('认证记录')} action={{ text: t('添加认证'), onTap: () => logic.add() }}>
      <List of={logic.certifications} row={(each) => <CertificationCard of={each} logic={logic} />} />
    </Page>
  );
});

interface ItemProps {
  readonly of: Certification;
  readonly logic: CertificationListLogic;
}

function CertificationCard({ of: own, logic }: ItemProps) {
  const { mc, gsmc, gshm, sfzhm, sj, gxzt, gxsm, shsm, zt, bd } = own;
  const company = gsmc.trim();
  const isWaiting = gxzt === '3';
  const why = gxzt === '2' ? gxsm : shsm;
  const actions = [
    (gxzt === '2' || zt === 2) && { text: t('查看原因'), onTap: () => showAlert(tServer(why)) },
    own.can_change === 1 && { text: t('我要变更'), onTap: () => logic.change() },
    own.can_update === 1 && { text: t('我要更新'), onTap: () => logic.update(own), primary: true },
    own.can_delete === 1 && {
      text: t('删除') + (zt === 1 && bd === 0 ? t('（不可恢复）') : ''),
      onTap: () => logic.delete(own),
    },
  ];
  return (
    <RecordCard
      title={mc.trim() || company}
      state={<State of={own} />}
      facts={[
        { name: t('公司名称'), value: company, wide: true },
        { name: t('证件号码'), value: gshm || sfzhm, wide: true },
        { name: t('提交时间'), value: sj, wide: true },
      ]}
      actions={isWaiting ? [] : actions}
    >
      {(isWaiting || !actions.some(Boolean)) && (
        <Text size={isWaiting ? 13 : 14} tone="content" align="end">
          {isWaiting ? t('证件更新审核中') : '-'}
        </Text>
      )}
    </RecordCard>
  );
}

/**
 * The texts for `zt`, the state of the certification. If an update is being approved or has failed (`gxzt`), the page
 * shows the state of the update instead.
 */
const STATES: Readonly<Record<number, readonly [string, Tone]>> = {
  1: ['认证通过', 'success'],
  2: ['审核失败', 'error'],
  3: ['已删除', 'error'],
};

function State({ of: { gxzt, zt, bd } }: { readonly of: Certification }) {
  const state = (text: string, tone: Tone) => (
    <Text size={13} tone={tone}>
      {text}
    </Text>
  );
  if (gxzt === '3') return state(t('更新审核中'), 'content');
  if (gxzt === '2') return state(t('更新失败'), 'error');
  const [text, tone] = STATES[zt] ?? ['待审核', 'warning'];
  if (zt !== 1) return state(t(text), tone);
  return (
    <Row gap={4}>
      {state(t(text), tone)}
      {bd === 1 ? (
        <Tag tone="success">{t('已绑定')}</Tag>
      ) : (
        state(bd === 2 ? t('(证件过期)') : `(${t('未绑定')})`, 'content')
      )}
    </Row>
  );
}

import {
  addTemplateCopy,
  getRegistrantTemplateDetail,
  getTemplateCopies,
  refreshTemplateCopy,
  type RegistrantTemplateDetail,
  sendEmailProof,
  type TemplateCopy,
} from '#/api/registrants';
import { t, tLines, tServer } from '#/base/i18n';
import { open, page, PageLogic } from '#/navigation';
import { action, PagedList, Resource } from '#/state';
import {
  Card,
  confirmAndSend,
  FormRow,
  Link,
  List,
  Page,
  RecordCard,
  ResourcePart,
  Row,
  showAnswer,
  Skeleton,
  Tag,
  Text,
  Tip,
  type Tone,
} from '#/ui';
import { registrantTemplateAdd } from './routes';

export class RegistrantTemplateDetailLogic extends PageLogic<string> {
  readonly template = new Resource({
    load: (options) => getRegistrantTemplateDetail.with({ ...options, quiet: true })(this.args),
  });
  /** The copies of the template at other registrars. Registrars that have no copy yet are also in the list. */
  readonly copies = new PagedList<TemplateCopy, { readonly id: string }>({
    load: (paging, query, options) => {
      // Reloads the template together with its copies, because an operation on a copy can change both.
      if (paging.page === 1 && !this.template.loading) void this.template.refresh();
      return getTemplateCopies.with(options)(paging, query);
    },
    key: ({ zcs }) => zcs,
    query: { id: this.args },
  });

  @action async sendEmail(email: string): Promise<void> {
    showAnswer(await this.whileOpen(sendEmailProof)(email));
    await this.copies.refresh();
  }

  @action async change(copy: TemplateCopy, { question, adds }: Change): Promise<void> {
    const { zt, zcs } = copy;
    const send = () =>
      adds
        ? this.whileOpen(addTemplateCopy)(this.args, zcs)
        : this.whileOpen(refreshTemplateCopy)(this.args, zt === 1, zcs);
    await this.whileOpen(confirmAndSend)(tLines(question), send, this.copies);
  }
}

/** An operation that the user can start for the template's copy at another registrar. */
interface Change {
  readonly text: string;
  readonly question: readonly string[];
  /**
   * Whether the operation adds a copy of the template. By default, the operation refreshes or retries an existing copy.
   */
  readonly adds?: true;
}
const ADD: Change = { text: '添加', question: ['确定要添加吗？'], adds: true };
const RETRY: Change = { text: '重试', question: ['确定该操作吗？'] };
const CHANGES: Readonly<Record<number, Change>> = {
  1: { ...RETRY, text: '刷新' },
  2: RETRY,
  4: RETRY,
  5: RETRY,
  6: RETRY,
  1002: {
    ...ADD,
    question: ['需支付服务费，是否确认添加？', '注意：添加后还需要人工处理，需要较长时间，请有心理准备！'],
  },
  1003: ADD,
  1004: {
    ...ADD,
    question: [
      '该注册商域名过户模板后，限制60天无法转出，是否确认添加？',
      '模板添加后系统会自动将您账户下该注册商的所有域名过户到该模板下，并限制60天转出！',
    ],
  },
};

/**
 * Returns the operation that the user can start for a copy. The state 1001 has several meanings, which only the
 * server's text tells apart. The user can add the copy only if this text is "请手动添加".
 */
const changeOf = ({ zt, zt_txt }: TemplateCopy): Change | undefined =>
  zt === 1001 && zt_txt === '请手动添加' ? ADD : CHANGES[zt];

const TONES: Readonly<Record<number, Tone>> = {
  1: 'warning',
  2: 'error',
  3: 'success',
  4: 'error',
  5: 'error',
  6: 'error',
  7: 'error',
};

/** The details of a registrant template, and the registrars whose domains can use it. */
export default page(RegistrantTemplateDetailLogic, function RegistrantTemplateDetailPage({ logic }) {
  return (
    <Page title={t('查看模板信息')} action={{ text: t('新增'), onTap: () => open(registrantTemplateAdd) }}>
      <List
        of={logic.copies}
        header={
          <ResourcePart of={logic.template} height={753} skeleton={<Skeleton of="fields" fields={[5, 10]} />}>
            {(template) => <TemplateInfo of={template} logic={logic} />}
          </ResourcePart>
        }
        sticky={<Tip persistent>{t('*您的该模板支持以下域名注册商域名过户')}</Tip>}
        empty={<></>}
        row={(copy) => <CopyCard copy={copy} logic={logic} />}
      />
    </Page>
  );
});

interface TemplateInfoProps {
  readonly of: RegistrantTemplateDetail;
  readonly logic: RegistrantTemplateDetailLogic;
}

function TemplateInfo({ of: template, logic }: TemplateInfoProps) {
  const { id, mbmc, lx, zt_txt, mr, qymc, lxr, email, email_zt } = template;
  const isVerified = email_zt === 1;
  return (
    <>
      <Card>
        <FormRow label={t('模板编号')}>{id}</FormRow>
        <FormRow label={t('模板名称')}>{mbmc}</FormRow>
        <FormRow label={t('模板类型')}>{tServer(lx)}</FormRow>
        <FormRow label={t('模板状态')}>
          <Text tone="success">{tServer(zt_txt)}</Text>
        </FormRow>
        <FormRow label={t('是否为默认模板')}>{tServer(mr)}</FormRow>
      </Card>
      <Card>
        <FormRow label={t('企业名称')}>{qymc}</FormRow>
        <FormRow label={t('联系人')}>{lxr}</FormRow>
        <FormRow
          label={t('邮箱')}
          below={
            email_zt === 0 &&
            email && (
              <Row justify="end">
                <Link onTap={() => logic.sendEmail(email)}>{t('发送验证邮件')}</Link>
              </Row>
            )
          }
        >
          {email} <Tag tone={isVerified ? 'success' : 'error'}>{isVerified ? t('已验证') : t('未验证')}</Tag>
        </FormRow>
        <FormRow label={t('国家代码')}>{template.guojia}</FormRow>
        <FormRow label={t('省份')}>{template.sheng}</FormRow>
        <FormRow label={t('城市')}>{template.shi}</FormRow>
        <FormRow label={t('详细地址')}>{template.dizhi}</FormRow>
        <FormRow label={t('邮编')}>{template.youbian}</FormRow>
        <FormRow label={t('电话')}>{template.dianhua}</FormRow>
        <FormRow label={t('添加时间')}>{template.sj}</FormRow>
      </Card>
    </>
  );
}

interface CopyCardProps {
  readonly copy: TemplateCopy;
  readonly logic: RegistrantTemplateDetailLogic;
}

function CopyCard({ copy, logic }: CopyCardProps) {
  const { zcs, zt, zt_txt, info, sj } = copy;
  const change = changeOf(copy);
  return (
    <RecordCard
      title={tServer(zcs)}
      state={{ text: tServer(zt_txt), tone: TONES[zt] ?? 'subtitle' }}
      facts={[
        { name: t('模板信息'), value: tServer(info), wide: true },
        { name: t('更新时间'), value: sj, wide: true },
      ]}
      actions={[change && { text: t(change.text), onTap: () => logic.change(copy, change) }]}
    />
  );
}

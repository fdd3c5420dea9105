import { addInvoiceEntrustment, uploadCompanyLicense, uploadEntrustmentLetter } from '#/api/invoices';
import { t } from '#/base/i18n';
import { webLink } from '#/base/web_links';
import { open, page, PageLogic } from '#/navigation';
import { openUrl } from '#/platform/launcher';
import { action, state, Validator } from '#/state';
import {
  Card,
  FieldRow,
  FormPage,
  FormRow,
  Link,
  SampleTiles,
  showAnswer,
  showConfirm,
  Tip,
  toast,
} from '#/ui';
import { bgSqwts, bgYyzz } from '#/ui/pictures';
import { AttachedSample, Attachments } from '#/views/attachments';
import { showNotes } from '#/views/notes';
import { invoiceEntrustmentList } from './routes';

export class InvoiceEntrustmentAddLogic extends PageLogic {
  @state accessor gsmc = '';
  @state accessor gshm = '';
  @state accessor yinhang = '';
  @state accessor yinhangzh = '';
  @state accessor gsdizhi = '';
  @state accessor gsdh = '';
  readonly letter = new Attachments(this, {
    from: 'picture',
    upload: this.whileOpen(uploadEntrustmentLetter),
    failure: t('上传失败'),
  });
  readonly licence = new Attachments(this, {
    from: 'picture',
    upload: this.whileOpen(uploadCompanyLicense),
    failure: t('上传失败'),
  });

  readonly rules = new Validator({
    gsmc: () => !this.gsmc.trim() && t('请先输入单位名称！'),
    gshm: () => !this.gshm.trim() && t('请先输入税务登记证号！'),
    yinhang: () => !this.yinhang.trim() && t('请先输入开户银行名称！'),
    yinhangzh: () => !this.yinhangzh.trim() && t('请先输入开户账户！'),
    gsdizhi: () => !this.gsdizhi.trim() && t('请先输入公司注册地址！'),
    gsdh: () => !this.gsdh.trim() && t('请先输入公司固定电话！'),
    letter: () => !this.letter.path && t('请先上传授权委托书证件照！'),
    licence: () => !this.licence.path && t('请先上传营业执照！'),
  });

  async download(): Promise<void> {
    if (await this.whileOpen(showConfirm)(t('是否下载委托授权书模板？')))
      await this.whileOpen(openUrl)(webLink('downloadInvoiceGrantBook'), 'externalApplication');
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const reply = await this.whileOpen(addInvoiceEntrustment)({
      gsmc: this.gsmc.trim(),
      gshm: this.gshm.trim(),
      yinhang: this.yinhang.trim(),
      yinhangzh: this.yinhangzh.trim(),
      gsdizhi: this.gsdizhi.trim(),
      gsdh: this.gsdh.trim(),
      zmtu1: this.letter.path,
      zmtu2: this.licence.path,
    });
    showAnswer(reply);
    this.close();
  }
}

/** Requests the right to get invoices in the name of a company. */
export default page(InvoiceEntrustmentAddLogic, function InvoiceEntrustmentAddPage({ logic }) {
  const { rules, letter, licence } = logic;
  return (
    <FormPage
      title={t('授权委托申请')}
      action={{ text: t('委托列表'), onTap: () => open(invoiceEntrustmentList) }}
      submit={{ text: t('确定'), onTap: () => logic.submit() }}
    >
      <Tip onLink={showRules}>
        {`${t('温馨提示：审核通过后，委托信息不可再次变更。')}<a>${t('了解更多规则')}</a>`}
      </Tip>
      <Card>
        <FieldRow of={logic} field="gsmc" kind="text" label={t('单位名称')} />
        <FieldRow of={logic} field="gshm" kind="code" label={t('统一社会信用代码')} />
        <FieldRow of={logic} field="yinhang" kind="text" label={t('开户银行名称')} />
        <FieldRow
          of={logic}
          field="yinhangzh"
          kind="digits"
          label={t('开户银行账号')}
          placeholder={t('请输入开户账号')}
        />
        <FieldRow of={logic} field="gsdizhi" kind="text" label={t('公司注册地址')} />
        <FieldRow
          of={logic}
          field="gsdh"
          kind="phone"
          label={t('公司联系电话')}
          placeholder={t('请输入公司固定电话或手机')}
        />
      </Card>
      <Card>
        <FormRow
          label={t('委托授权书')}
          error={rules.error('letter')}
          below={
            <SampleTiles>
              <AttachedSample
                of={letter}
                sample={bgSqwts}
                hint={t('点击上传委托书')}
                error={!!rules.error('letter')}
              />
            </SampleTiles>
          }
        >
          <Link onTap={() => logic.download()}>{t('下载模板')}</Link>
        </FormRow>
        <FormRow
          label={t('营业执照副本复印件')}
          error={rules.error('licence')}
          below={
            <SampleTiles>
              <AttachedSample
                of={licence}
                sample={bgYyzz}
                hint={t('点击上传')}
                error={!!rules.error('licence')}
              />
            </SampleTiles>
          }
        />
      </Card>
    </FormPage>
  );
});

const showRules = () =>
  showNotes({
    bt: t('关于《授权委托》：'),
    sm: [
      t('1、如果您需要代为其他主体执行有关域名、企业增值服务所涉款项结算。您可以申请授权委托。'),
      t('2、当审核通过后，在开具发票时，您可以选择代为执行的主体作为发票抬头。'),
      `3、${t('温馨提示：审核通过后，委托信息不可再次变更。')}`,
    ].join('\n'),
  });

import { type CertificationChange, requiresBackImage } from '#/api/certification/certification';
import { t } from '#/base/i18n';
import { Validator } from '#/state';
import { escapeHtml } from '#/ui';
import { bgHuzhao, bgSfz1, bgSfz2, bgYyzz } from '#/ui/pictures';
import { cardFault } from './certification_kinds';
import { CertificationUpdateForm, COMPANY_NOTICE, type Papers } from './certification_update_form';
import {
  buildCertificationUpdateSections,
  type CertificationUpdateMode,
  type CertificationUpdateSection,
  isRenewal,
  resolveCertificationUpdateMode,
  shouldValidateCertificationUpdateMainlandId,
} from './certification_update_rules';

/** The update form for documents from the mainland. Korvan uses it for all documents. */
export class CertificationUpdateLogic extends CertificationUpdateForm {
  readonly front = this.slot(() => 'personal');
  readonly back = this.slot(() => 'personal');
  readonly license = this.slot(() => 'company');

  readonly rules = new Validator({
    sm: () => this.has('reason') && !this.sm.trim() && t('请输入变更原因'),
    license: () => this.has('licenseUpload') && !this.license.path && t('请上传营业执照！'),
    gsmc: () => this.has('companyFields') && !this.gsmc.trim() && t('请输入公司名称！'),
    gshm: () => this.has('companyFields') && !this.gshm.trim() && t('请输入营业执照号码！'),
    front: () =>
      this.has('idCardUploads') &&
      !this.front.path &&
      t(this.isCompany ? '请上传身份证照片正面！' : '请上传身份证正面照片！'),
    back: () =>
      this.has('idCardUploads') &&
      !this.back.path &&
      (this.isCompany
        ? t('请上传身份证照片背面！')
        : requiresBackImage(this.document) && t('请上传身份证背面照片！')),
    xing: () => this.has('nameFields') && !this.xing.trim() && t('请输入姓！'),
    ming: () => this.has('nameFields') && !this.ming.trim() && t('请输入名！'),
    sfzhm: () => {
      if (!this.has('certNoField')) return undefined;
      if (!this.sfzhm.trim()) return t('请输入证件号码！');
      const { document, mode, updateType } = this;
      const isCard = shouldValidateCertificationUpdateMainlandId(this.sfzhm, document, mode, updateType);
      return isCard ? cardFault(this.sfzhm) : undefined;
    },
  });

  get mode(): CertificationUpdateMode {
    return resolveCertificationUpdateMode(this.document, this.args.updateType ?? '');
  }
  get isCompany(): boolean {
    return this.mode === 'companyUpdate';
  }
  private get updateType(): string {
    return this.args.updateType || (this.isCompany ? 'zhsyz_gsmc' : 'ptzj_zlgx');
  }
  get sections(): readonly CertificationUpdateSection[] {
    const sections = buildCertificationUpdateSections(this.document, this.mode, this.updateType);
    return this.tip ? ['tip', ...sections] : sections;
  }
  /** Whether the document belongs to a person and has only one side. */
  private get isSingle(): boolean {
    return !this.isCompany && !requiresBackImage(this.document);
  }
  get numberName(): string {
    return t(this.isSingle ? '证件号' : '身份证号');
  }
  /**
   * The number of a person's document never changes. But a company can get another legal representative, who has
   * another number.
   */
  get isNumberFixed(): boolean {
    return !this.isCompany;
  }

  get tip(): string {
    if (this.isCompany || !isRenewal(this.updateType)) return '';
    const name = escapeHtml(this.info.value?.name ?? '');
    const sfzhm = escapeHtml(this.info.value?.sfzhm ?? '');
    const document = this.document === 'passport' ? '护照' : '证件';
    return this.isSingle
      ? t(
          '您当前正在更新账户所有者【姓名：{name}，证件号：{sfzhm}】的{document}，请仔细核对并上传最新的证件照片！',
          { name, sfzhm, document: t(document) },
        )
      : t(
          '您当前正在更新账户所有者【姓名：{name}，身份证号：{sfzhm}】的身份证件，请仔细核对并上传最新的证件正反面照片！',
          { name, sfzhm },
        );
  }

  papers(section: CertificationUpdateSection): Papers {
    const { front, back, license, document, isCompany, isSingle } = this;
    if (section === 'licenseUpload') {
      return {
        title: t(document === 'businessLicense' ? '企业证件' : '营业执照'),
        of: [{ by: 'license', picture: license, sample: bgYyzz, hint: t('点击上传') }],
      };
    }
    const titles = { passport: '护照照片', document: '证件照片' } as Readonly<Record<string, string>>;
    return {
      title: t((!isCompany && titles[document]) || '证件照'),
      of: [
        {
          by: 'front',
          picture: front,
          sample: document === 'passport' ? bgHuzhao : bgSfz1,
          hint: t(isSingle ? '点击上传' : '点击上传人像面'),
        },
        ...(isSingle ? [] : [{ by: 'back', picture: back, sample: bgSfz2, hint: t('点击上传国徽面') }]),
      ],
    };
  }

  /** The name and the number of a person are sent even if the form doesn't show them. */
  protected get changes(): Partial<CertificationChange> {
    const { isCompany, front, back, license } = this;
    const person = {
      xing: this.xing.trim(),
      ming: this.ming.trim(),
      sfzhm: this.sfzhm.trim(),
    };
    const company = { gsmc: this.gsmc.trim(), gshm: this.gshm.trim(), sfztu3: license.path };
    return {
      type: this.updateType,
      sm: this.has('reason') ? this.sm.trim() : '',
      ...(isCompany && company),
      ...((!isCompany || this.has('nameFields')) && person),
      sfztu1: front.path,
      sfztu2: back.path,
    };
  }

  get notice(): readonly string[] {
    return this.isCompany ? COMPANY_NOTICE : PERSON_NOTICE;
  }
}

const PERSON_NOTICE = [
  '1.仅支持与账户所有者-致的、且认证类型为[个人]的身份证正反面证件进行更新。',
  '2.请确保更新的身份证证件在有效期内且到期时间大于原证件到期时间。',
  '3.请务必使用您本人证件进行认证，如因盗用他人证件进行认证导致的一切后果，责任自负!',
];

import {
  type CertificationChange,
  CertificationKind,
  type DocumentKind,
} from '#/api/certification/certification';
import { t } from '#/base/i18n';
import { Validator } from '#/state';
import { escapeHtml } from '#/ui';
import { KINDS } from './certification_kinds';
import { CertificationUpdateForm, COMPANY_NOTICE, type Papers } from './certification_update_form';
import {
  buildCertificationUpdateAbroadSections,
  type CertificationUpdateSection,
  isRenewal,
  normalizeCertificationUpdateAbroadSubmitType,
} from './certification_update_rules';

/** The documents from abroad that this form supports, and the kind of certification for each. */
const ABROAD = {
  passport: 'passport',
  document: 'document',
  businessLicense: 'companyDocument',
} as const satisfies Partial<Record<DocumentKind, CertificationKind>>;

/** The update form for documents from abroad. Each of them needs only one picture. */
export class CertificationUpdateAbroadLogic extends CertificationUpdateForm {
  readonly picture = this.slot(() => this.kind);
  readonly notice = COMPANY_NOTICE;
  readonly numberName = t('证件号');
  readonly isNumberFixed = true;

  readonly rules = new Validator({
    picture: () => !this.picture.path && t('请先上传证件照片'),
    sm: () => this.has('reason') && !this.sm.trim() && t('请输入原因'),
    xing: () => this.asks('nameFields') && !this.xing.trim() && t('请输入认证姓氏'),
    ming: () => this.asks('nameFields') && !this.ming.trim() && t('请输入认证名字'),
    gsmc: () => this.asks('companyFields') && !this.gsmc.trim() && t('请填写公司名称'),
  });

  protected override refusal(document: DocumentKind): string | undefined {
    return document in ABROAD ? undefined : t('该认证类型请使用原更新页面');
  }

  get kind(): CertificationKind {
    return ABROAD[this.document as keyof typeof ABROAD];
  }
  override get typeName(): string {
    return t(CertificationKind[this.kind].label);
  }
  get isCompany(): boolean {
    return this.document === 'businessLicense';
  }
  private get updateType(): string {
    return this.args.updateType || (this.isCompany ? 'zhsyz_gsmc' : 'zjgx');
  }
  get sections(): readonly CertificationUpdateSection[] {
    return buildCertificationUpdateAbroadSections(this.document, this.updateType);
  }
  /**
   * Whether the user has to fill in the fields of a section. If the user only renews the picture, the
   * form has no field for a reason. The name fields are still visible then, but they aren't required.
   */
  private asks(section: CertificationUpdateSection): boolean {
    return this.has(section) && this.has('reason');
  }

  get tip(): string {
    if (!isRenewal(this.updateType)) return '';
    const { name = '', sfzhm = '', gsmc = '', gshm = '' } = this.info.value ?? {};
    if (this.isCompany) {
      return t('您当前正在更新【公司：{gsmc}，执照：{gshm}】的企业证件，请仔细核对并上传最新的证件照片！', {
        gsmc: escapeHtml(gsmc),
        gshm: escapeHtml(gshm),
      });
    }
    const { title } = KINDS[this.kind];
    return t(
      '您当前正在更新【姓名：{name}，证件号：{sfzhm}】的{document}，请仔细核对并上传最新的证件照片！',
      { name: escapeHtml(name), sfzhm: escapeHtml(sfzhm), document: t(title) },
    );
  }

  papers(): Papers {
    const { title, sample } = KINDS[this.kind];
    return {
      title: t(title),
      of: [{ by: 'picture', picture: this.picture, sample, hint: t('点击上传') }],
    };
  }

  protected get changes(): Partial<CertificationChange> {
    const { document, isCompany, picture } = this;
    const type = normalizeCertificationUpdateAbroadSubmitType(document, this.updateType);
    const sm = this.has('reason') ? this.sm.trim() : '';
    if (isCompany) {
      return { type, sm, gsmc: this.gsmc.trim(), gshm: this.gshm.trim(), sfztu3: picture.path };
    }
    return {
      type,
      sm,
      xing: this.xing.trim(),
      ming: this.ming.trim(),
      sfzhm: this.sfzhm.trim(),
      sfztu1: picture.path,
      sfztu2: picture.path,
      zjlx: document === 'passport' ? '2' : '4',
    };
  }
}

import {
  addCertification,
  CertificationKind,
  readOn,
  type ReadOnPicture,
  sendHolderCode,
  uploadCertificationPicture,
} from '#/api/certification/certification';
import { t, tLines } from '#/base/i18n';
import { ageOf, splitName } from '#/base/identity';
import { byBrand, currentBrand } from '#/base/settings';
import { protectionChanged } from '#/base/topics';
import { webLink } from '#/base/web_links';
import { PageLogic } from '#/navigation';
import { user } from '#/services/user';
import { action, derived, state, Validator } from '#/state';
import { showAnswer, showConfirm, toast } from '#/ui';
import { Attachments } from '#/views/attachments';
import { showNotes } from '#/views/notes';
import { ABROAD, cardFault, isAbroad, KINDS, MAINLAND } from './certification_kinds';

export class CertificationAddLogic extends PageLogic<{ readonly type?: string }> {
  @state accessor type: CertificationKind = firstType(this.args.type);
  @state accessor gsmc = '';
  @state accessor gshm = '';
  @state accessor xing = '';
  @state accessor ming = '';
  @state accessor sfzhm1 = '';
  @state accessor sjhm = '';
  @state accessor code = '';
  /** Whether the server also creates a registrant template with this data when the certification is approved. */
  @state accessor addsTemplate = true;
  /** Whether the server requires a verified phone for the uploaded passport. */
  @state private accessor phoneAsked = false;

  readonly front = this.slot((read) => {
    // When a company is certified, the identity card is uploaded with the type `company`, just like the business
    // licence. So the server may have read the card as a business licence. Then `hm` isn't the number of an identity
    // card, and the form doesn't use it.
    if (this.type !== 'company' || ageOf(read?.hm ?? '') !== undefined) this.fillPerson(read);
  });
  readonly back = this.slot();
  readonly passport = this.slot((read) => {
    this.phoneAsked = read?.isyzsj === true;
    this.fillPerson(read);
  });
  readonly company = this.slot(({ xm = '', hm = '' } = {}) => {
    if (xm || hm) [this.gsmc, this.gshm] = [xm, hm];
  });

  private readonly holderChecks = {
    gsmc: () => this.kind.company && !this.gsmc.trim() && t('请输入公司名称！'),
    gshm: () => this.kind.company && !this.gshm.trim() && t('请输入营业执照号码！'),
    company: () => this.kind.company && !this.company.path && t('请上传营业执照照片！'),
    xing: () => this.kind.person && !this.xing.trim() && t('请输入姓！'),
    ming: () => this.kind.person && !this.ming.trim() && t('请输入名！'),
    sfzhm1: () =>
      this.kind.person &&
      (this.sfzhm1.trim() ? this.kind.card && cardFault(this.sfzhm1) : t('请输入证件号码！')),
  };
  private readonly pictureChecks = {
    front: () => {
      if (this.front.path) return undefined;
      return this.kind.card ? t('请上传身份证照片正面！') : this.type === 'document' && t('请先上传证件照片');
    },
    back: () => this.kind.card && !this.back.path && t('请上传身份证照片背面！'),
    passport: () => this.type === 'passport' && !this.passport.path && t('请上传护照照片！'),
  };
  private readonly phoneChecks = {
    sjhm: () => this.needsPhone && !this.sjhm.trim() && t('请输入手机号码！'),
    code: () => this.needsPhone && !this.code.trim() && t('请输入手机验证码'),
  };
  readonly rules = new Validator(
    byBrand({
      korvan: { ...this.holderChecks, ...this.pictureChecks, ...this.phoneChecks },
      sorvi: { ...this.holderChecks, ...this.phoneChecks, ...this.pictureChecks },
    }),
  );

  /**
   * Returns the attachments for one picture. After an upload, `take` is called with the data that the server has read
   * from the picture.
   */
  private slot(take?: (read: Partial<ReadOnPicture> | undefined) => void): Attachments {
    return new Attachments(this, {
      from: 'picture',
      upload: async (file) => {
        const scan = await this.whileOpen(uploadCertificationPicture)(this.type, file);
        if (scan.data) take?.(readOn(scan));
        return scan;
      },
    });
  }
  private fillPerson({ xm = '', hm = '' }: Partial<ReadOnPicture> = {}): void {
    if (!xm && !hm) return;
    [this.xing, this.ming] = splitName(xm);
    this.sfzhm1 = hm;
  }

  get kind() {
    return KINDS[this.type];
  }
  @derived get needsPhone(): boolean {
    return currentBrand() === 'korvan' || (this.type === 'passport' && this.phoneAsked);
  }
  get types(): readonly CertificationKind[] {
    return isAbroad(this.type) ? ABROAD : MAINLAND;
  }

  override async onOpen(): Promise<void> {
    const agreement = `<a href="${webLink('realNameProtocolLink')}">${t('《实名认证授权协议》')}</a>`;
    const question = t('当前操作需要收集您的身份信息用于身份认证，在征得您的同意后进行获取，请阅读并同意');
    if (!(await this.whileOpen(showConfirm)(question + agreement, { cancel: t('暂不提供'), ok: t('同意') })))
      this.close();
  }

  choose(type: CertificationKind): void {
    this.type = type;
    this.rules.reset();
  }

  /** Selects the default document of a region. Keeps the selected document if it already belongs to the region. */
  chooseRegion(abroad: boolean): void {
    if (abroad !== isAbroad(this.type)) this.choose(abroad ? 'passport' : 'personal');
  }

  async sendCode(): Promise<boolean> {
    const phone = this.sjhm.trim();
    if (!phone) {
      toast(t('请输入手机号码！'));
      return false;
    }
    showAnswer(await this.whileOpen(sendHolderCode)(phone));
    return true;
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const { type, gsmc, gshm, xing, ming, sfzhm1, needsPhone } = this;
    const first = type === 'passport' ? this.passport : this.front;
    const reply = await this.whileOpen(addCertification)(type, {
      sjhm: needsPhone ? this.sjhm.trim() : '',
      code: needsPhone ? this.code.trim() : '',
      jiamb: this.addsTemplate && !isAbroad(type) ? '1' : '',
      xing: xing.trim(),
      ming: ming.trim(),
      sfzhm1: sfzhm1.trim(),
      sfztu1: first.path,
      sfztu2: this.back.path,
      gsmc: gsmc.trim(),
      gshm: gshm.trim(),
      sfztu3: this.company.path,
    });
    showAnswer(reply);
    protectionChanged.publish();
    void user.refreshOverview({ login: true });
    this.close();
  }

  showIntro(): Promise<void> {
    return this.whileOpen(showNotes)({ bt: t('提示'), sm: tLines(INTRO) });
  }
}

/**
 * Returns the document that is selected first. Korvan only accepts documents from the mainland. Sorvi starts with a
 * passport by default.
 */
function firstType(name = ''): CertificationKind {
  const korvan = currentBrand() === 'korvan';
  if (name === 'company') return 'company';
  if (name === 'company_document') return korvan ? 'company' : 'companyDocument';
  if (korvan || !['', 'passport', 'document'].includes(name)) return 'personal';
  return name === 'document' ? 'document' : 'passport';
}

const INTRO = [
  '1、在身份认证页面，填写姓名、证件号码，上传证件照片，提交认证；',
  '2、请提交证件正反面照片进行身份认证(有效期内的证件)，照片请勿加水印，因为我们还需要提交到CNNIC注册局审核；',
  '3、如果账户预留的姓名和认证提交的姓名不一致，系统会自动修改客户资料中姓名为提交的认证姓名；',
  '4、单张图片大小不得超过1000k，宽高限制不超过1000px，允许上传的图片类型：jpg/gif/png；',
  '5、请提交清晰可辨别的证件原件彩色扫描件；',
  '6、提交完成后，请等待我司专员进行审核，审核结果会以邮件方式通知用户；',
  '7、根据域名实名政策要求，如本站合作商需要实名，本站会提交您的实名材料到合作商平台由合作商提交实名。',
];

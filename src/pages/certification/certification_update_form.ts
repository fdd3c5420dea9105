import {
  type CertificationChange,
  type CertificationKind,
  type DocumentKind,
  documentKind,
  fullName,
  getCurrentCertification,
  updateCertification,
  uploadCertificationPicture,
} from '#/api/certification/certification';
import { Failure } from '#/base/failure';
import { t, tLines } from '#/base/i18n';
import { splitName } from '#/base/identity';
import { PageLogic } from '#/navigation';
import { action, derived, type LoadOptions, Resource, state, type Validator } from '#/state';
import { showAnswer, toast } from '#/ui';
import { Attachments } from '#/views/attachments';
import { showNotes } from '#/views/notes';
import type { CertificationUpdateSection } from './certification_update_rules';
import type { CertificationUpdate } from './params';

/** Pictures that are uploaded together. Each shows a sample until the user has chosen a picture. */
export interface Papers {
  readonly title: string;
  readonly of: readonly {
    /** The key of the rule in `rules` that checks this picture. */
    readonly by: string;
    readonly picture: Attachments;
    readonly sample: string;
    readonly hint: string;
  }[];
}

/**
 * The base class of the forms that renew the document of a certification or change its data. The subclasses decide what
 * is shown, required and sent.
 */
export abstract class CertificationUpdateForm extends PageLogic<Partial<CertificationUpdate>> {
  /** The reason why the user changes the certified data. */
  @state accessor sm = '';
  @state accessor gsmc = '';
  @state accessor gshm = '';
  @state accessor xing = '';
  @state accessor ming = '';
  @state accessor sfzhm = '';
  /** The certified data. When it has loaded, it fills in the form. */
  readonly info = new Resource({ load: (options) => this.load(options) });

  abstract readonly rules: Pick<Validator<string>, 'validate' | 'error'>;
  abstract readonly sections: readonly CertificationUpdateSection[];
  abstract readonly isCompany: boolean;
  /** The label for the number on a person's document. */
  abstract readonly numberName: string;
  /** Whether the user can't edit the number on a person's document. */
  abstract readonly isNumberFixed: boolean;
  /** The name of the kind of document. Empty if the form doesn't show it. */
  get typeName(): string {
    return '';
  }
  /** The text that says whose document is being renewed. Empty if the update also changes other data. */
  abstract readonly tip: string;
  /** The paragraphs of the explanation that the user can open. */
  abstract readonly notice: readonly string[];
  protected abstract readonly changes: Partial<CertificationChange>;
  abstract papers(section: CertificationUpdateSection): Papers;

  /** The kind of document. Until the certified data has loaded, it comes from the arguments. */
  @derived get document(): DocumentKind {
    return documentKind(this.info.value ?? { zjlx: this.args.zjlx ?? '' });
  }
  protected has(section: CertificationUpdateSection): boolean {
    return this.sections.includes(section);
  }

  /** Returns why this form can't update a kind of document. Undefined if it can. */
  protected refusal(_document: DocumentKind): string | undefined {
    return undefined;
  }

  private async load(options: LoadOptions) {
    const { recordId, zjlx = '', ...current } = this.args;
    if (!recordId) throw new Failure(t('实名信息加载失败，请返回重试'));
    const refuse = (code: string) => {
      const why = this.refusal(documentKind({ zjlx: code }));
      if (why) throw new Failure(why);
    };
    refuse(zjlx);
    const { code, msg, data } = await getCurrentCertification.with(options)(recordId);
    if (code !== 1 || !data) throw new Failure(msg || t('实名信息加载失败，请稍后重试'));
    refuse(data.zjlx);
    const name = fullName(data) || (current.currentName ?? '');
    const gsmc = data.gsmc || (current.currentCompanyName ?? '');
    const gshm = data.gshm || (current.currentCompanyCode ?? '');
    const sfzhm = data.sfzhm || (current.currentCertNo ?? '');
    const [xing, ming] = data.xing || data.ming ? [data.xing, data.ming] : splitName(name);
    Object.assign(this, { gsmc, gshm, sfzhm, xing, ming });
    return { zjlx: data.zjlx, name, gsmc, gshm, sfzhm };
  }

  protected slot(kind: () => CertificationKind): Attachments {
    return new Attachments(this, {
      from: 'picture',
      upload: (file) => this.whileOpen(uploadCertificationPicture)(kind(), file),
    });
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const { recordId: id } = this.args;
    const reply = await this.whileOpen(updateCertification)({ id, ...this.changes });
    showAnswer(reply);
    if (reply.code === 1) this.close();
  }

  showNotice(): Promise<void> {
    return this.whileOpen(showNotes)({
      bt: t('更新说明'),
      sm: tLines(this.notice),
    });
  }
}

export const COMPANY_NOTICE = [
  '1、请按要求填写信息并上传证件照片，提交后等待审核；',
  '2、证件照片需清晰完整，禁止水印遮挡文字；',
  '3、提交完成后，请等待我司专员审核，结果会以邮件方式通知；',
  '4、如需变更账户所有者，请前往"变更账户所有者"功能。',
];

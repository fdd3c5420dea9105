import {
  applyForEntrustedInvoice,
  applyForInvoice,
  applyForSorviInvoice,
  type EntrustingCompany,
  getEntrustedInvoiceOffer,
  getInvoiceOffer,
  type InvoiceOffer,
} from '#/api/invoices';
import { t } from '#/base/i18n';
import { normalizePhone } from '#/base/input_kinds';
import { amountText, parseAmount } from '#/base/money';
import { byBrand, currentBrand } from '#/base/settings';
import { invoiceAppliedFor } from '#/base/topics';
import { PageLogic } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import { requireUnprotected } from '#/services/require_unprotected';
import { requireRealName } from '#/services/user';
import {
  action,
  derived,
  Draft,
  type LoadOptions,
  onSuccess,
  reloadIfUnknown,
  state,
  Validator,
} from '#/state';
import { ownPhoneArea, showAnswer, showConfirm, toast } from '#/ui';
import { certificationOwnerUpdate } from '../certification/routes';
import { invoiceList, sorviInvoiceList } from './routes';

/** Returns the company's tax number, and the fields that only a special invoice needs. */
const detailsOf = (company?: Omit<EntrustingCompany, 'id' | 'gsmc' | 'last'>) => ({
  gssbh: company?.gssbh ?? '',
  yinhang: company?.yinhang ?? '',
  yinhangzh: company?.yinhangzh ?? '',
  gsdizhi: company?.gsdizhi ?? '',
  gsdh: company?.gsdh ?? '',
});

/**
 * Splits a phone number from the server, for example "+852.61234567". Numbers without an area code are from mainland
 * China. An empty number gets the default area of the brand.
 */
function phoneOf(stored: string) {
  const [, area, number] = /^(\+\d+)\.(.*)$/.exec(stored) ?? [];
  // Removes a second area code. Earlier versions of the app could send the area code twice.
  if (area) return { area, dh: normalizePhone(number!, area) };
  return { area: stored ? '+86' : ownPhoneArea(), dh: stored };
}

/** The fields of the form, filled in from the last application, and the amount that can still be invoiced. */
type Form = Pick<InvoiceOffer, 'zong' | 'emaildz' | 'lx' | 'lx_txt' | 'rzid' | 'tt'> &
  ReturnType<typeof detailsOf> & {
    readonly area: string;
    readonly dh: string;
    /** The companies for which the user may request an invoice. `company` is the selected one. */
    readonly companies: readonly EntrustingCompany[];
    readonly company?: EntrustingCompany;
  };

async function loadOwner(options: LoadOptions): Promise<Form> {
  const { last, last2, ...owner } = await getInvoiceOffer.with(options)();
  const isSorvi = currentBrand() === 'sorvi';
  const phone = isSorvi ? phoneOf(last.dh) : { area: '', dh: last.dh };
  return { ...owner, ...phone, ...detailsOf(isSorvi ? last : last2), companies: [] };
}

async function loadCompanies(options: LoadOptions): Promise<Form> {
  const { tt: companies, ...info } = await getEntrustedInvoiceOffer.with(options)();
  const [company] = companies;
  const owner = { lx: 1, lx_txt: '', rzid: '', tt: '' };
  return {
    ...info,
    ...owner,
    area: '',
    dh: company?.last.dh ?? '',
    ...detailsOf(company),
    companies,
    company,
  };
}

/**
 * Requests an invoice for the account's owner. In Korvan, the parameter "1" means that the invoice is for a company
 * that has authorised the user.
 */
export class ApplyInvoiceLogic extends PageLogic<string> {
  readonly isEntrusted = currentBrand() === 'korvan' && this.args === '1';
  /** The amount in whole yuan. */
  @state accessor money = '';
  @state private accessor wantsSpecial = false;
  readonly form = new Draft({
    load: this.isEntrusted ? loadCompanies : loadOwner,
    reloadOn: [invoiceAppliedFor],
  });

  override onOpen(): void {
    // Clears the amount after a successful request. This works for all kinds of invoices, because their requests have
    // the same path.
    onSuccess([this, applyForInvoice], ({ fields }) => {
      if (fields.qian !== this.money) return false; // keeps a new amount that the user has typed meanwhile
      this.money = '';
      return true;
    });
  }

  /** The highest possible amount, in whole yuan. 0 until it is loaded, or if the server sends none. */
  @derived get most(): number {
    return Math.floor(parseAmount(this.form.value?.zong ?? '') ?? 0);
  }
  @derived get hasNumber(): boolean {
    return this.form.value?.lx === 1;
  }
  /** Whether the user requests a special invoice, with which a company can reclaim the tax. */
  @derived get isSpecial(): boolean {
    return this.wantsSpecial && this.hasNumber;
  }

  private readonly isMissing = (field: keyof ReturnType<typeof detailsOf> | 'emaildz' | 'dh') =>
    !this.form.current?.[field].trim();
  /**
   * Whether the typed phone number begins with an area code. In Sorvi this is an error, because the user selects the
   * area in its own field.
   */
  private get hasOtherArea(): boolean {
    return currentBrand() === 'sorvi' && !!this.form.current?.dh.startsWith('+');
  }
  readonly rules = new Validator({
    money: () => {
      const money = parseAmount(this.money) ?? 0;
      if (money <= 0) return t('请输入申请金额') + byBrand({ korvan: '!', sorvi: '！' });
      return (
        money > this.most &&
        t('您当前最多可开票金额为：{most}元,请重新输入！', { most: amountText(this.most) })
      );
    },
    company: () => this.isEntrusted && !this.form.current?.company && t('请先选择发票抬头！'),
    gssbh: () =>
      (this.isEntrusted || currentBrand() === 'sorvi') &&
      this.hasNumber &&
      this.isMissing('gssbh') &&
      `${t('请先输入纳税人识别号')}！`,
    emaildz: () => this.isMissing('emaildz') && t('请输入邮箱地址！'),
    dh: () =>
      (this.isMissing('dh') || this.hasOtherArea) &&
      byBrand({ korvan: t('请输入联系电话'), sorvi: `${t('请输入联系人手机号码')}！` }),
    yinhang: () => this.isSpecial && this.isMissing('yinhang') && t('请先输入开户银行名称！'),
    yinhangzh: () => this.isSpecial && this.isMissing('yinhangzh') && t('请先输入开户账户！'),
    gsdizhi: () => this.isSpecial && this.isMissing('gsdizhi') && t('请先输入公司注册地址！'),
    gsdh: () => this.isSpecial && this.isMissing('gsdh') && t('请先输入公司固定电话！'),
  });

  chooseKind(isSpecial: boolean): void {
    this.wantsSpecial = isSpecial;
  }

  /** Selects the company, and fills in its saved data. */
  chooseCompany(company: EntrustingCompany): void {
    if (company.id !== this.form.current?.company?.id) this.form.change({ company, ...detailsOf(company) });
  }

  /**
   * Lets the user change the owner of the account. Then reloads the form, because it contains the data of the old
   * owner.
   */
  @action async changeOwner(): Promise<void> {
    if (!(await this.open(certificationOwnerUpdate))) return;
    this.wantsSpecial = false;
    this.form.value = undefined;
    this.form.reset();
    await this.form.refresh();
  }

  showList(): Promise<void> {
    return this.open(byBrand({ korvan: invoiceList, sorvi: sorviInvoiceList }));
  }

  @action async submit(): Promise<void> {
    await requireRealName();
    const form = this.form.current;
    if (!form) return;
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    // Builds the request before the user is asked. So the request contains what the user confirms, even if the form
    // changes meanwhile.
    const send = this.application(form);
    if (!(await this.whileOpen(showConfirm)(t('您是否确定提交？')))) return;
    if (currentBrand() === 'korvan') await requireUnprotected(this);
    const reply = await reloadIfUnknown(send(), () => this.form.refresh());
    showAnswer(reply);
    if (!this.isEntrusted) {
      trackEvent('invoice_apply', { label: 'times' });
      trackEvent('invoice_apply', { label: reply.code === 1 ? 'success' : 'fail' });
    }
    invoiceAppliedFor.publish();
    if (!this.closeSignal.aborted) await this.showList();
  }

  private application(form: Form) {
    const [dh, emaildz, gssbh] = [form.dh.trim(), form.emaildz.trim(), form.gssbh.trim()];
    const invoice = { qian: this.money, dh, emaildz };
    if (currentBrand() === 'sorvi')
      return () =>
        this.whileOpen(applyForSorviInvoice)({ ...invoice, dh: `${form.area}.${dh}` }, form, gssbh);
    const company = this.isSpecial
      ? {
          gsdizhi: form.gsdizhi.trim(),
          gsdh: form.gsdh.trim(),
          yinhang: form.yinhang.trim(),
          yinhangzh: form.yinhangzh.trim(),
        }
      : undefined;
    return () =>
      form.company
        ? this.whileOpen(applyForEntrustedInvoice)({ ...invoice, company }, form.company)
        : this.whileOpen(applyForInvoice)({ ...invoice, company }, form, gssbh);
  }
}

/*
 * Holds the form for a bank account that receives payments, in the three modes described in
 * `EditArgs`. `load` fetches the form's configuration and, for an existing account, fills the
 * draft, the place of the bank and the files. `PAYEE_FIELDS` decides which fields are shown and
 * needed, and both `shows` and the rules read it. `submit` validates, asks for confirmation, saves
 * and then leads to the list of accounts.
 */
import {
  addressParts,
  agreements,
  BankAccountDetail,
  BankAccountForm,
  companyCerts,
  getBankAccountDetail,
  getBankAccountForm,
  personCerts,
  saveBankAccount,
  uploadBankFile,
} from '#/api/settlement/bank_accounts';
import { Failure } from '#/base/failure';
import { t } from '#/base/i18n';
import { PageLogic, type PageScope } from '#/navigation';
import type { PickedFile } from '#/platform/host';
import { action, Draft, type LoadOptions, reloadIfUnknown, state, Validator } from '#/state';
import { showAnswer, showConfirm, toast } from '#/ui';
import { Attachments, fileExtension } from '#/views/attachments';
import { BANK_STEPS, PlaceAbroad } from '#/views/place_abroad';
import { isCompany, type Payee, PAYEE_FIELDS, type PayeeField } from './payee_fields';
import { bankAccountList } from './routes';

interface EditArgs {
  readonly id?: string;
  /**
   * "add" adds an account. "bc" adds missing files to an account, whose other fields can't change. "ct" submits the
   * data of a rejected account again, as a new account.
   */
  readonly mode: 'add' | 'bc' | 'ct';
  readonly source?: string;
}

const MB = 1024 * 1024;

async function upload(file: PickedFile) {
  const reply = await uploadBankFile(file);
  if (reply.data) toast(t('上传成功'));
  return reply;
}
/**
 * Makes a validator that returns the words if the file is refused, and false if it's accepted. A
 * file of exactly `most` bytes is accepted.
 */
const unlike = (endings: readonly string[], most: number, words: string) => (file: PickedFile) =>
  (!endings.includes(fileExtension(file.name)) || file.bytes.length > most) && words;

const pictures = (page: PageScope) =>
  new Attachments(page, {
    from: 'picture',
    upload,
    max: 5,
    full: t('最多上传5个截图!'),
    validate: unlike(
      ['jpg', 'jpeg', 'gif', 'png'],
      2 * MB,
      t('单张图片大小不得超过2M，允许上传的图片类型：jpg/jpeg/gif/png'),
    ),
    failure: t('上传失败'),
  });
const DOCUMENTS = ['pdf', 'doc', 'docx'];

/**
 * In the order of the steps of `bankPlace`, whose `open` is used as the index. If `open` is 1, the
 * province is asked for.
 */
const PLACES = ['请选择开户行国家', '请选择开户行省份', '请选择开户行城市'] as const;

export class BankAccountEditLogic extends PageLogic<EditArgs, boolean> {
  readonly payee = new Draft<Payee>({ load: (options) => this.load(options) });
  /**
   * Parsing an empty object gives a configuration to work with until `load` has fetched the real
   * one.
   */
  @state accessor config = BankAccountForm.parse({});
  /** The country, province and city of the bank. */
  readonly bankPlace = new PlaceAbroad(this, BANK_STEPS);
  readonly personCerts = pictures(this);
  readonly companyCerts = pictures(this);
  readonly agreements = new Attachments(this, {
    from: 'file',
    upload,
    extensions: DOCUMENTS,
    validate: unlike(DOCUMENTS, 8 * MB, t('支持 PDF、DOC、DOCX 格式，大小不超过 8MB')),
    failure: t('上传失败'),
  });

  readonly rules = new Validator({
    ...this.asked('yhbz', 'yhzhxing', 'yhzhming', 'sfzhm', 'sjh', 'gsmc', 'gshm', 'yhzhhm', 'yhmc'),
    ...this.asked('yhgj', 'swift_code', 'aba', 'bic'),
    // A negative `open` means that no step is left to choose. The place isn't checked if just the
    // files can change.
    place: () => !this.isFixed && this.bankPlace.open >= 0 && t(PLACES[this.bankPlace.open]!),
    ...this.asked('dizhi', 'skrgj', 'youbian'),
    // Persons and companies need different certificates, so one of these two rules is idle. The
    // agreements below are needed for both, and in each mode.
    personCerts: () => !this.isCompany && !this.personCerts.path && t('请上传收款人有效证件'),
    companyCerts: () => this.isCompany && !this.companyCerts.path && t('请上传商业登记证书'),
    agreements: () => !this.agreements.path && t('请上传在线协议'),
  });

  /**
   * Makes a rule for each field. The rules read the draft when they are called, because it isn't
   * loaded yet when the validator is built.
   */
  private asked<By extends PayeeField>(...fields: readonly By[]) {
    const rule = (by: By) => () => {
      const { current } = this.payee;
      const { needed, hint } = PAYEE_FIELDS[by];
      // A field without a `needed` function is required. Spaces alone count as empty. Without a
      // loaded draft nothing is reported here, so `submit` checks for the draft itself.
      const isMissing =
        current && !this.isFixed && !current[by].trim() && (needed?.(current, this.config) ?? true);
      return isMissing && hint(current);
    };
    return Object.fromEntries(fields.map((by) => [by, rule(by)])) as Record<By, ReturnType<typeof rule>>;
  }

  private async load(options: LoadOptions): Promise<Payee> {
    const { id, mode } = this.args;
    this.config = await getBankAccountForm.with(options)();
    // A new account starts with the defaults of the schema. `dizhi` is added by hand, as it is
    // below for an existing account.
    if (!id || mode === 'add') return { ...BankAccountDetail.parse({}), dizhi: '' };
    // The options of the first request are reused, except for `loading`, which is cleared for this
    // one.
    const { data } = await getBankAccountDetail.with({ ...options, loading: undefined })(id);
    if (!data) throw new Failure(t('数据异常，请重试'));
    const { country: guojia, province: sheng, city: shi, detail: dizhi } = addressParts(data);
    // The saved address is split into its parts. The first three fill the choice of the place, and
    // the detail becomes the field `dizhi` of the draft.
    await this.bankPlace.begin({ guojia, sheng, shi });
    this.personCerts.begin(personCerts(data));
    this.companyCerts.begin(companyCerts(data));
    this.agreements.begin(agreements(data));
    return { ...data, dizhi };
  }

  get isCompany(): boolean {
    return isCompany(this.payee.current ?? { yhlx: '' });
  }
  /** Whether the user can only change the files. */
  get isFixed(): boolean {
    return this.args.mode === 'bc';
  }
  /** Whether the form shows a row for the field. */
  shows(by: PayeeField): boolean {
    const { needed, stays } = PAYEE_FIELDS[by];
    // Must be called after the draft is loaded, since `needed` gets its current value. A field
    // with `stays` is shown even when it isn't needed.
    return stays || !needed || needed(this.payee.current!, this.config);
  }

  chooseCurrency(yhbz: string): void {
    // Choosing CNY also sets the country to "CN". Choosing the same currency again does nothing,
    // so it doesn't overwrite a country that was changed since.
    if (yhbz !== this.payee.current?.yhbz) this.payee.change({ yhbz, ...(yhbz === 'CNY' && { yhgj: 'CN' }) });
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const { args, bankPlace: place, personCerts: skrzj, companyCerts: sydjzh, agreements: zxxy } = this;
    const { current: payee } = this.payee;
    // Stops without a message if the user cancels.
    if (!payee || !(await this.whileOpen(showConfirm)(t('确定操作吗?')))) return;
    const fields = Object.keys(PAYEE_FIELDS) as PayeeField[];
    // Trims each field, as the rules do when they look for missing values.
    const typed = Object.fromEntries(fields.map((by) => [by, payee[by].trim()]));
    const { guojia, sheng, shi } = place.sent;
    // Later entries override earlier ones, so the account number without spaces must follow
    // `typed`: "12 34" is sent as "1234". The address is sent as four parts joined by "|". The id
    // goes along only in the mode "bc". In the mode "ct" it's left out, so that a new account is
    // made.
    const saving = this.whileOpen(saveBankAccount)(
      {
        yhlx: payee.yhlx,
        ...typed,
        yhzhhm: payee.yhzhhm.replace(/\s/g, ''), // removes the spaces with which banks write account numbers
        ...place.sent,
        yhdz: [guojia, sheng, shi, typed.dizhi].join('|'),
        id: args.mode === 'bc' ? args.id : undefined,
      },
      { skrzj: skrzj.paths, sydjzh: sydjzh.paths, zxxy: zxxy.paths },
    );
    // If no reply comes, the list of accounts shows whether the account was saved.
    const reply = await reloadIfUnknown(saving, () => this.showList());
    showAnswer(reply);
    // With another code the form stays open, and the user can correct the data and submit again.
    if (reply.code === 1) this.showList();
  }

  /** Closes the form and shows the list of accounts. The page that opened the form gets true, so that it reloads. */
  private showList(): void {
    // The page may have been closed while the request was running. Then the list must not open on
    // top of another page.
    if (this.closeSignal.aborted) return;
    // If the list opened this form, closing is enough to return to it. Otherwise the list is
    // opened, and the result is a promise that gives true once `open` has resolved.
    const isBelow = this.args.source === 'bank_list';
    this.close(isBelow ? true : this.open(bankAccountList).then(() => true));
  }
}

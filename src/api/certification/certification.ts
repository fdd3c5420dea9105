import { t } from '#/base/i18n';
import { flag, type Infer, int, list, record, text } from '#/base/record';
import type { PickedFile } from '#/platform/host';
import type { Pagination } from '#/state/page_loader';
import { call, fileField } from '../call';
import { answerWith, pageOf } from '../replies';
import { CertifiedPhone } from './phone';

// --- Certified persons and companies ---

/**
 * The certification of a person `mc` or a company `gsmc`. `sfzhm` is the number of the identity document, and `gshm`
 * the registration number of the company. The document was submitted at `sj`. In fields such as `can_update`, 1 means
 * yes.
 */
export const Certification = record({
  /** 1: bound to the account. 2: the document has expired. */
  bd: int,
  gshm: text,
  gsmc: text,
  id: text,
  mc: text,
  sfzhm: text,
  /** Why the certification was refused. */
  shsm: text,
  sj: text,
  uid: text,
  /** The kind of document, in words. `zjlxid` is the code. */
  zjlx: text,
  /** 1: approved. 2: refused. 3: deleted. Other values: waiting for approval. */
  zt: int,
  isgx: flag,
  zjlxid: text,
  can_update: int,
  can_change: int,
  can_delete: int,
  /** "3": an update waits for approval. "2": the update was refused, and `gxsm` says why. */
  gxzt: text,
  gxsm: text,
  gx_type: text,
  gx_disable: int,
  change_type: text,
  /** The kind of update that the user can request. */
  update_type: text,
});
export type Certification = Infer<typeof Certification>;

export const getCertifications = call('user_main/renzheng_sm_list', {
  quiet: true,
  fields: ({ page, limit }: Pagination) => ({ page, limit }),
  reply: pageOf(Certification),
});

/**
 * The kinds of documents that can certify a person or a company. `zjlx` is the server's code for the kind. `picture` is
 * the name of the request field that contains the picture of the document.
 */
export const CertificationKind = {
  personal: { label: '[个人]身份证', zjlx: '1', picture: 'sfz' },
  company: { label: '[企业]营业执照', zjlx: '3', picture: 'yyzz' },
  passport: { label: '[个人]护照', zjlx: '2', picture: 'hz' },
  document: { label: '[个人]证件', zjlx: '4', picture: 'qt' },
  companyDocument: { label: '[企业]证件', zjlx: '5', picture: 'qt' },
} as const;
export type CertificationKind = keyof typeof CertificationKind;

/**
 * The data of a new certification. `sfzhm1` is the number of the identity document. `sfztu1`, `sfztu2` and `sfztu3` are
 * the paths that `uploadCertificationPicture` has returned. The other names are those of `CurrentCertification`.
 */
const NewCertification = record({
  /**
   * The phone number. `code` is the code that the user has received by SMS. Both are empty if the certification doesn't
   * need them.
   */
  sjhm: text,
  code: text,
  /** "1" if the server should also create a registrant template with this data. */
  jiamb: text,
  zjlx: text,
  xing: text,
  ming: text,
  sfzhm1: text,
  sfztu1: text,
  sfztu2: text,
  gsmc: text,
  gshm: text,
  sfztu3: text,
});

export const addCertification = call('user_main/renzheng_add', {
  idempotencyKey: ['xing', 'ming', 'gsmc', 'zjlx'],
  fields: (type: CertificationKind, holder: Partial<Omit<Infer<typeof NewCertification>, 'zjlx'>>) => ({
    ...NewCertification.parse({ ...holder, zjlx: CertificationKind[type].zjlx }),
    rzsj: '1',
  }),
});

export const sendHolderCode = call('user_main/smrenzheng_sj_sms', {
  fields: (sjhm: string) => ({ sjhm, fs: '101' }),
});

/**
 * The data that the server has read from a picture: the name `xm` and the document number `hm`. `isyzsj` says whether the
 * user must also verify a phone number.
 */
const ReadOnDocument = record({
  code: text,
  data: record({
    xm: (value) => text(value).trim(),
    hm: (value) => text(value).trim(),
    isyzsj: (value) => value === 1,
  }),
});

/** `data` in the reply is the path of the uploaded picture. */
export const uploadCertificationPicture = call('user_main/renzheng_up', {
  loading: '',
  canRetry: true,
  fields: (type: CertificationKind, file: PickedFile) => {
    const { picture } = CertificationKind[type];
    return { ...fileField(picture, file), zd: picture };
  },
  reply: answerWith(text, { sbxx: ReadOnDocument }).parse,
});

/** Returns undefined if the server couldn't read the picture. */
export const readOn = ({ sbxx }: { readonly sbxx: Infer<typeof ReadOnDocument> | null }) =>
  (sbxx?.code === '1' && sbxx.data) || undefined;
export type ReadOnPicture = NonNullable<ReturnType<typeof readOn>>;

/**
 * The current data of a certification that the user wants to update. A person has a family name `xing`, a given name
 * `ming`, and an identity document with the number `sfzhm`. A company has a name `gsmc` and a registration number
 * `gshm`.
 */
export const CurrentCertification = record({
  id: text,
  zjlx: text,
  gsmc: text,
  gshm: text,
  xing: text,
  ming: text,
  xm: text,
  sfzhm: text,
});
export type CurrentCertification = Infer<typeof CurrentCertification>;

/** The kinds of documents, with the server's codes. */
export const DocumentKind = {
  unknown: '',
  idCard: '1',
  passport: '2',
  companyLicense: '3',
  document: '4',
  businessLicense: '5',
} as const;
export type DocumentKind = keyof typeof DocumentKind;

export function documentKind({ zjlx }: { readonly zjlx: string }): DocumentKind {
  const types = Object.keys(DocumentKind) as DocumentKind[];
  return types.find((type) => DocumentKind[type] === zjlx.trim()) ?? 'unknown';
}

/** The kinds "passport" and "document" need no picture of the back. */
export const requiresBackImage = (type: DocumentKind): boolean => type !== 'passport' && type !== 'document';

export const fullName = ({ xing, ming, xm }: Pick<CurrentCertification, 'xing' | 'ming' | 'xm'>): string =>
  xing + ming || xm;

export const getCurrentCertification = call('user_main/renzheng_info', {
  fields: (id: string) => ({ id }),
  reply: answerWith(CurrentCertification).parse,
});

/**
 * The new data of a certification. `sm` is the reason for the change. If a field is empty, the server keeps the old
 * value.
 */
export const CertificationChange = record({
  id: text,
  type: text,
  sm: text,
  gsmc: text,
  gshm: text,
  xing: text,
  ming: text,
  sfzhm: text,
  sfztu1: text,
  sfztu2: text,
  sfztu3: text,
  zjlx: text,
});
export type CertificationChange = Infer<typeof CertificationChange>;

export const updateCertification = call('user_main/renzheng_gx', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  fields: (update: Partial<CertificationChange>) => {
    const { id, type, ...changes } = CertificationChange.parse(update);
    const given = Object.entries(changes).filter(([, value]) => value !== '');
    return { id, type, ...Object.fromEntries(given) };
  },
});

export const deleteCertification = call('user_main/renzheng_del', {
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ id }),
});

// --- The owner of the account ---

/**
 * A certified person. The person can become the owner of the account, except if `is_gq` is 1: then their identity
 * document has expired.
 */
export const PossibleOwner = record({ id: text, xm: text, is_gq: int });
export type PossibleOwner = Infer<typeof PossibleOwner>;

export const ownerName = ({ xm, is_gq }: Pick<PossibleOwner, 'xm' | 'is_gq'>): string =>
  is_gq === 1 ? xm + t('(已过期)') : xm;

/** `sm` is the current owner. `bgcs` is how many times the owner can still be changed. */
export const PossibleOwners = answerWith(list(PossibleOwner), { sm: text, bgcs: int });

export const getPossibleOwners = call('user_main/renzheng_bgsyz', {
  reply: PossibleOwners.parse,
});

export const changeOwner = call('user_main/renzheng_gaibd', {
  idempotencyKey: ['id'],
  fields: (id: string, sm: string, agreed: boolean) => ({ id, sm, chkagreement: agreed ? '1' : '0' }),
});

// --- The certified phone of the account ---

export const getCertifiedPhone = call('user_main/renzheng_sj', { reply: CertifiedPhone.parse });

/**
 * Sends a verification code to the new phone: by SMS if `fs` is "1", and by Telegram if `fs` is "200". A phone number
 * outside of mainland China begins with the country code and a dot.
 */
export const sendNewPhoneCode = call('user_main/renzheng_sj_sms', {
  fields: (sjhm: string, fs: string) => ({ sjhm, fs }),
});

export const changeCertifiedPhone = call('user_main/renzheng_sj_set', {
  idempotencyKey: 'repeatable',
  fields: (sjhm: string, code: string, { rz }: Pick<CertifiedPhone, 'rz'>) => ({
    sjhm,
    code,
    fs: String(rz),
  }),
});

/** Sets whether the user can sign in with the certified phone. */
export const setPhoneSignIn = call('user_main/renzheng_sj_dl', {
  idempotencyKey: 'repeatable',
  fields: (isOn: boolean) => ({ kq: isOn ? '1' : '0' }),
});

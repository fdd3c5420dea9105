import { flag, int, list, type Of, record, text } from '#/base/record';
import { t } from '#/base/texts';
import type { PickedFile } from '#/platform/host';
import type { Paging } from '#/state/paged_list';
import { call, upload } from '../call';
import { pageOf, resp } from '../replies';
import { RespCertificationPhone } from './phone';

// --- Who holds the domains: persons and companies ---

/** A holder `mc` or company `gsmc` and its document, as handed in at `sj`. Of the flags, 1 is yes. */
export const RespCertificationListData = record({
  /** 1 bound to the account, 2 expired. */
  bd: int,
  gshm: text,
  gsmc: text,
  id: text,
  mc: text,
  sfzhm: text,
  /** Why it was refused. */
  shsm: text,
  sj: text,
  uid: text,
  /** The kind of document; `zjlxid` has it as code. */
  zjlx: text,
  /** 1 approved, 2 refused, 3 deleted, else waiting for it. */
  zt: int,
  isgx: flag,
  zjlxid: text,
  can_update: int,
  can_change: int,
  can_delete: int,
  /** "3" while an update waits for approval, "2" when it was refused because of `gxsm`. */
  gxzt: text,
  gxsm: text,
  gx_type: text,
  gx_disable: int,
  change_type: text,
  update_type: text,
});
export type RespCertificationListData = Of<typeof RespCertificationListData>;

export const certificationList = call('user_main/renzheng_sm_list', {
  quiet: true,
  fields: ({ page, limit }: Paging) => ({ page, limit }),
  reply: pageOf(RespCertificationListData),
});

/** The documents that certify somebody: their codes, and what their pictures are called. */
export const CertificationAddType = {
  personal: { label: '[个人]身份证', zjlx: '1', picture: 'sfz' },
  company: { label: '[企业]营业执照', zjlx: '3', picture: 'yyzz' },
  passport: { label: '[个人]护照', zjlx: '2', picture: 'hz' },
  document: { label: '[个人]证件', zjlx: '4', picture: 'qt' },
  companyDocument: { label: '[企业]证件', zjlx: '5', picture: 'qt' },
} as const;
export type CertificationAddType = keyof typeof CertificationAddType;

/** Pictures are named by where `certificationUploadImg` has put them. */
const Certification = record({
  /** The phone number and the code sent there, if the certification needs them. */
  sjhm: text,
  code: text,
  /** "1" to make a registrant template of it. */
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

export const certificationAdd = call('user_main/renzheng_add', {
  binding: true,
  fields: (type: CertificationAddType, holder: Partial<Omit<Of<typeof Certification>, 'zjlx'>>) => ({
    ...Certification.of({ ...holder, zjlx: CertificationAddType[type].zjlx }),
    rzsj: '1',
  }),
});

export const certificationSendVerify = call('user_main/smrenzheng_sj_sms', {
  fields: (sjhm: string) => ({ sjhm, fs: '101' }),
});

/** What the server has read on a picture: the name and the number there, and whether the phone must be verified too. */
const ReadOnDocument = record({
  code: text,
  data: record({
    xm: (value) => text(value).trim(),
    hm: (value) => text(value).trim(),
    isyzsj: (value) => value === 1,
  }),
});

/** Answers with the place of the picture as "data". */
export const certificationUploadImg = call('user_main/renzheng_up', {
  loading: '',
  fields: (type: CertificationAddType, file: PickedFile) => {
    const { picture } = CertificationAddType[type];
    return { ...upload(picture, file), zd: picture };
  },
  reply: resp(text, { sbxx: ReadOnDocument }).of,
});

/** Nothing when the picture couldn't be read. */
export const readOn = ({ sbxx }: { readonly sbxx: Of<typeof ReadOnDocument> | null }) =>
  (sbxx?.code === '1' && sbxx.data) || undefined;
export type ReadOnPicture = NonNullable<ReturnType<typeof readOn>>;

/** What a certification says now, before it is updated. */
export const CertificationUpdateInfoData = record({
  id: text,
  zjlx: text,
  gsmc: text,
  gshm: text,
  xing: text,
  ming: text,
  xm: text,
  sfzhm: text,
});
export type CertificationUpdateInfoData = Of<typeof CertificationUpdateInfoData>;

/** Kinds of documents by their codes. */
export const CertificationUpdateDocumentType = {
  unknown: '',
  idCard: '1',
  passport: '2',
  companyLicense: '3',
  document: '4',
  businessLicense: '5',
} as const;
export type CertificationUpdateDocumentType = keyof typeof CertificationUpdateDocumentType;

export function documentType({ zjlx }: { readonly zjlx: string }): CertificationUpdateDocumentType {
  const types = Object.keys(CertificationUpdateDocumentType) as CertificationUpdateDocumentType[];
  return types.find((type) => CertificationUpdateDocumentType[type] === zjlx.trim()) ?? 'unknown';
}

/** These two have nothing on their back. */
export const requiresBackImage = (type: CertificationUpdateDocumentType): boolean =>
  type !== 'passport' && type !== 'document';

export const fullName = ({
  xing,
  ming,
  xm,
}: Pick<CertificationUpdateInfoData, 'xing' | 'ming' | 'xm'>): string => xing + ming || xm;

export const certificationUpdateInfo = call('user_main/renzheng_info', {
  fields: (id: string) => ({ id }),
  reply: resp(CertificationUpdateInfoData).of,
});

/** What changes, and why `sm`. */
export const ReqCertificationUpdate = record({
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
export type ReqCertificationUpdate = Of<typeof ReqCertificationUpdate>;

export const certificationUpdate = call('user_main/renzheng_gx', {
  binding: true,
  fields: (update: Partial<ReqCertificationUpdate>) => {
    const { id, type, ...changes } = ReqCertificationUpdate.of(update);
    const given = Object.entries(changes).filter(([, value]) => value !== '');
    return { id, type, ...Object.fromEntries(given) };
  },
});

export const certificationDel = call('user_main/renzheng_del', {
  binding: true,
  fields: (id: string) => ({ id }),
});

// --- Whose account it is ---

/** Somebody certified who can become the owner, unless the document has expired: `is_gq` is 1. */
export const CertificationOwnerInfoData = record({ id: text, xm: text, is_gq: int });
export type CertificationOwnerInfoData = Of<typeof CertificationOwnerInfoData>;

export const showName = ({ xm, is_gq }: Pick<CertificationOwnerInfoData, 'xm' | 'is_gq'>): string =>
  is_gq === 1 ? xm + t('(已过期)') : xm;

/** The owner now is `sm`, who can still be changed `bgcs` times. */
export const RespCertificationOwnerInfo = resp(list(CertificationOwnerInfoData), { sm: text, bgcs: int });
export type RespCertificationOwnerInfo = Of<typeof RespCertificationOwnerInfo>;

export const rzOwnerUpdateInfo = call('user_main/renzheng_bgsyz', {
  loading: '',
  reply: RespCertificationOwnerInfo.of,
});

export const rzOwnerUpdate = call('user_main/renzheng_gaibd', {
  binding: true,
  fields: (id: string, sm: string, agreed: boolean) => ({ id, sm, chkagreement: agreed ? '1' : '0' }),
});

// --- The account's phone ---

export const sjrzInfo = call('user_main/renzheng_sj', { reply: RespCertificationPhone.of });

/** `fs` is "1" for an SMS, "200" for Telegram. Numbers outside of +86 begin with their country's code and a point. */
export const sjrzSmsSend = call('user_main/renzheng_sj_sms', {
  fields: (sjhm: string, fs: string) => ({ sjhm, fs }),
});

export const sjrzPhoneUpdate = call('user_main/renzheng_sj_set', {
  binding: true,
  fields: (sjhm: string, code: string, { rz }: Pick<RespCertificationPhone, 'rz'>) => ({
    sjhm,
    code,
    fs: String(rz),
  }),
});

/** Whether this phone can sign in. */
export const sjrzSmsLoginStatusUpdate = call('user_main/renzheng_sj_dl', {
  fields: (isOn: boolean) => ({ kq: isOn ? '1' : '0' }),
});

// What the two forms of an update show and ask, by the document and by the kind of update that the server has named.
import type { DocumentKind } from '#/api/certification/certification';

export type CertificationUpdateMode = 'personalUpdate' | 'companyUpdate';

/** The cards of both forms. */
export type CertificationUpdateSection =
  | 'certificationType'
  | 'currentInfo'
  | 'tip'
  | 'reason'
  | 'licenseUpload'
  | 'companyFields'
  | 'idCardUploads'
  | 'documentUpload'
  | 'nameFields'
  | 'certNoField';

/** Only the pictures of a document are renewed. */
export const isRenewal = (code: string): boolean => code.trim() === 'zjgx';

export const resolveCertificationUpdateMode = (
  document: DocumentKind,
  code: string,
): CertificationUpdateMode =>
  ['zhsyz_gsmc', 'zhsyz_frgx'].includes(code.trim()) ||
  ['companyLicense', 'businessLicense'].includes(document)
    ? 'companyUpdate'
    : 'personalUpdate';

const shouldShowCertificationUpdateReason = (mode: CertificationUpdateMode, code: string): boolean =>
  mode === 'companyUpdate' || !isRenewal(code);

const shouldShowPersonalIdentityFields = (document: DocumentKind, code: string): boolean =>
  ['zhsyz_xmgx', 'ptzj_zlgx', ''].includes(code.trim()) || (isRenewal(code) && document === 'idCard');

/** A number with stars is as the server hides it, and can't be checked. */
export function shouldValidateCertificationUpdateMainlandId(
  number: string,
  document: DocumentKind,
  mode: CertificationUpdateMode,
  code: string,
): boolean {
  if (number.includes('*')) return false;
  if (mode === 'companyUpdate') return document !== 'businessLicense';
  return document === 'idCard' && shouldShowPersonalIdentityFields(document, code);
}

export function buildCertificationUpdateSections(
  document: DocumentKind,
  mode: CertificationUpdateMode,
  code: string,
): readonly CertificationUpdateSection[] {
  if (mode === 'companyUpdate') {
    const company = ['currentInfo', 'reason', 'licenseUpload', 'companyFields'] as const;
    const hasPerson = document !== 'businessLicense';
    return hasPerson ? [...company, 'idCardUploads', 'nameFields', 'certNoField'] : company;
  }
  return [
    'currentInfo',
    ...(shouldShowCertificationUpdateReason(mode, code) ? (['reason'] as const) : []),
    'idCardUploads',
    ...(shouldShowPersonalIdentityFields(document, code) ? (['nameFields', 'certNoField'] as const) : []),
  ];
}

export const buildCertificationUpdateAbroadSections = (
  document: DocumentKind,
  code: string,
): readonly CertificationUpdateSection[] => [
  'certificationType',
  'currentInfo',
  isRenewal(code) ? 'tip' : 'reason',
  'documentUpload',
  ...(document === 'businessLicense'
    ? (['companyFields'] as const)
    : (['nameFields', 'certNoField'] as const)),
];

/** How the change of a document from abroad is sent: a company has no legal person there. */
export function normalizeCertificationUpdateAbroadSubmitType(document: DocumentKind, code: string): string {
  const type = code.trim();
  return document === 'businessLicense' && type === 'zhsyz_frgx' ? 'zhsyz_gsmc' : type;
}

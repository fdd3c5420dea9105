// Decides what the two update forms show and require. This depends on the document, and on the kind of update that the
// server has named (`code`).
import type { DocumentKind } from '#/api/certification/certification';

export type CertificationUpdateMode = 'personalUpdate' | 'companyUpdate';

/** The cards that the update forms can show. */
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

/** Whether the update only renews the pictures of the document. */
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

/**
 * Whether the number must be a valid number of an identity card. The app can't check a number in which the server has
 * replaced digits with stars.
 */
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

/**
 * Returns the kind of update that the server expects for a document from abroad. The form for these documents has no
 * field for a legal representative, so only the name of a company can change.
 */
export function normalizeCertificationUpdateAbroadSubmitType(document: DocumentKind, code: string): string {
  const type = code.trim();
  return document === 'businessLicense' && type === 'zhsyz_frgx' ? 'zhsyz_gsmc' : type;
}

import { hiddenParams, linkRoute, namedParams, noParams, optionalText } from '#/navigation';
import type { CertificationUpdate } from './params';

/** This address opens the security centre with the tab for certifications. */
export const certificationCenter = linkRoute(
  '/app/user/setting/certification_center',
  () => import('./certification_center_page'),
  noParams,
);
export const certificationList = linkRoute(
  '/app/user/setting/certification_list',
  () => import('./certification_list_page'),
  noParams,
);
/** `type` is "company", "passport", "document" or "company_document". */
export const certificationAdd = linkRoute(
  '/app/user/setting/certification_add',
  () => import('./certification_add_page'),
  namedParams({ type: optionalText }),
);
export const certificationPhone = linkRoute(
  '/app/user/setting/certification_phone',
  () => import('./certification_phone_page'),
  noParams,
);
// Names and document numbers are personal data, so they are never part of an address.
const update = hiddenParams<Partial<CertificationUpdate>>({});
export const certificationUpdate = linkRoute(
  '/app/user/setting/certification_update',
  () => import('./certification_update_page'),
  update,
);
export const certificationUpdateAbroad = linkRoute(
  '/app/user/setting/certification_update_nfdl',
  () => import('./certification_update_abroad_page'),
  update,
);
export const certificationOwnerUpdate = linkRoute(
  '/app/user/setting/certification_owner_update',
  () => import('./certification_owner_update_page'),
  noParams,
);

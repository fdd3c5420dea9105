import { keys, link, maybe, nothing, unwritten } from '#/navigation';
import type { CertificationUpdate } from './params';

/** A tab of the security centre: whoever opens it gets there. */
export const certificationCenter = link(
  '/app/user/setting/certification_center',
  () => import('./certification_center_page'),
  nothing,
);
export const certificationList = link(
  '/app/user/setting/certification_list',
  () => import('./certification_list_page'),
  nothing,
);
/** `type` is "company", "passport", "document" or "company_document". */
export const certificationAdd = link(
  '/app/user/setting/certification_add',
  () => import('./certification_add_page'),
  keys({ type: maybe }),
);
export const certificationPhone = link(
  '/app/user/setting/certification_phone',
  () => import('./certification_phone_page'),
  nothing,
);
// Names and numbers of persons never stand in an address.
const update = unwritten<Partial<CertificationUpdate>>({});
export const certificationUpdate = link(
  '/app/user/setting/certification_update',
  () => import('./certification_update_page'),
  update,
);
export const certificationUpdateAbroad = link(
  '/app/user/setting/certification_update_nfdl',
  () => import('./certification_update_abroad_page'),
  update,
);
export const certificationOwnerUpdate = link(
  '/app/user/setting/certification_owner_update',
  () => import('./certification_owner_update_page'),
  nothing,
);

import { keys, link, maybe, nothing, unwritten } from '#/navigation';
import { soon } from '../start/routes';
import type { CertificationUpdate } from './params';

export const certificationCenter = link('/app/user/setting/certification_center', soon, nothing);
export const certificationList = link('/app/user/setting/certification_list', soon, nothing);
/** `type` is "company", "passport", "document" or "company_document". It hands back true when a certification was sent. */
export const certificationAdd = link(
  '/app/user/setting/certification_add',
  () => import('./certification_add_page'),
  keys({ type: maybe }),
);
export const certificationPhone = link('/app/user/setting/certification_phone', soon<boolean>, nothing);
// Names and numbers of persons never stand in an address.
const update = unwritten<Partial<CertificationUpdate>>({});
export const certificationUpdate = link('/app/user/setting/certification_update', soon<boolean>, update);
export const certificationUpdateNfdl = link(
  '/app/user/setting/certification_update_nfdl',
  soon<boolean>,
  update,
);
export const certificationOwnerUpdate = link(
  '/app/user/setting/certification_owner_update',
  soon<boolean>,
  nothing,
);

/*
 * Connects the paths of the registrant pages with their code and parameters. The dynamic imports
 * load a page's code only when its route needs it. The detail page takes a text, the template's
 * ID, and the change page takes domains.
 */
import { dataParam, domains, internalRoute, linkRoute, noParams, text } from '#/navigation';

export const registrantTemplateManage = linkRoute(
  '/app/user/domain/template_manage',
  () => import('./registrant_template_manage_page'),
  noParams,
);
export const registrantTemplateAdd = linkRoute(
  '/app/user/domain/template_add',
  () => import('./registrant_template_add_page'),
  noParams,
);
export const registrantTemplateDetail = linkRoute(
  '/app/user/domain/template_detail',
  () => import('./registrant_template_detail_page'),
  dataParam(text),
);
export const registrantChange = linkRoute(
  '/app/user/domain/template_transfer',
  () => import('./registrant_change_page'),
  dataParam(domains),
);
export const registrantChangeResult = internalRoute(
  '/app/user/domain/operate_result_new',
  () => import('./registrant_change_result_page'),
);

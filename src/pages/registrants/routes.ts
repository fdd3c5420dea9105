import { app, data, domains, link, nothing, text } from '#/navigation';

export const registrantTemplateManage = link(
  '/app/user/domain/template_manage',
  () => import('./registrant_template_manage_page'),
  nothing,
);
export const registrantTemplateAdd = link(
  '/app/user/domain/template_add',
  () => import('./registrant_template_add_page'),
  nothing,
);
export const registrantTemplateDetail = link(
  '/app/user/domain/template_detail',
  () => import('./registrant_template_detail_page'),
  data(text),
);
export const registrantChange = link(
  '/app/user/domain/template_transfer',
  () => import('./registrant_change_page'),
  data(domains),
);
export const registrantChangeResult = app(
  '/app/user/domain/operate_result_new',
  () => import('./registrant_change_result_page'),
);

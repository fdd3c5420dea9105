import { app, data, domains, link, nothing, text } from '#/navigation';

export const templateManage = link(
  '/app/user/domain/template_manage',
  () => import('./template_manage_page'),
  nothing,
);
export const templateAddContainer = link(
  '/app/user/domain/template_add',
  () => import('./template_add_page'),
  nothing,
);
export const templateDetail = link(
  '/app/user/domain/template_detail',
  () => import('./template_detail_page'),
  data(text),
);
export const templateTransfer = link(
  '/app/user/domain/template_transfer',
  () => import('./template_transfer_page'),
  data(domains),
);
export const newOperateResult = app(
  '/app/user/domain/operate_result_new',
  () => import('./new_operate_result_page'),
);

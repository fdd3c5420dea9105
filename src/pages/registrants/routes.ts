import { app, data, domains, link, nothing, text } from '#/navigation';
import { soon } from '../start/routes';

export const templateManage = link('/app/user/domain/template_manage', soon, nothing);
export const templateAddContainer = link('/app/user/domain/template_add', soon, nothing);
export const templateDetail = link('/app/user/domain/template_detail', soon, data(text));
export const templateTransfer = link('/app/user/domain/template_transfer', soon, data(domains));
export const newOperateResult = app(
  '/app/user/domain/operate_result_new',
  () => import('./new_operate_result_page'),
);

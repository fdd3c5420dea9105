/*
 * Assigns one of the account's own templates to the domains that the form names.
 */
import { done, refused } from '../reply';
import type { Endpoint } from './index';

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /** Gives one domain another registrant, or many. */
  'user_ym/mb_gh': (world, form, { account }) => {
    const template = account.templates.get(Number(form.mbid));
    if (!template) return refused('请选择模板');
    return world.each(account, form, (domain) => {
      // Decided for each domain separately, so a busy one gets its own refusal and keeps its
      // template.
      if (domain.busy) return refused('域名正在处理中，请稍后再试');
      domain.template = template.id;
      return { ...done, msg: '提交成功' };
    });
  },
};

import { isDomainName } from '#/base/formats';
import { t } from '#/base/i18n';
import type { DraftBackorder } from './params';

/**
 * Reads a line such as "domain|channel|remark|group|budget". Only the domain is required, and only agents can add the
 * budget. Returns an error message if the line is invalid.
 */
export function readBackorderLine(line: string, isAgent: boolean): DraftBackorder | string {
  const parts = line.split('|').map((part) => part.trim());
  const [domain = '', channel = '', remark = '', group = '', budget] = parts;
  if (parts.length > (isAgent ? 5 : 4)) return t('请输入正确的格式！');
  if (!isDomainName(domain)) return t('请输入正确格式的域名！');
  if (budget !== undefined && !/^\d+$/.test(budget)) return t('预算金额格式不正确，请重新输入！');
  return {
    domain,
    channel,
    channelId: '',
    channelName: '',
    remark,
    group,
    groupId: '',
    budget: budget ?? '',
  };
}

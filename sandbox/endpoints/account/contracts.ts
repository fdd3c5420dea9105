/*
 * Lists service contracts and returns the address of the PDF for a signed one. Both handlers read
 * the same constant table, so accounts differ only in the owner's name on the rows.
 */
import { filterRows } from '../../conditions';
import { done, pageOf, refused } from '../../reply';
import { DAY, formatTime } from '../../world';
import type { Endpoint } from '../index';

/** The states: "0" waits for the user's signature, "1" signed, "2" terminated. */
const CONTRACTS = [
  { id: 31, name: '域名出售服务协议', state: '0', text: '待签署' },
  { id: 28, name: '签约店铺服务协议（企业）2026年续签版本及其全部附件', state: '1', text: '已签署' },
  { id: 17, name: '域名委托购买服务协议', state: '1', text: '已签署' },
  { id: 9, name: '灵活就业合作伙伴协议', state: '2', text: '已终止' },
];

/**
 * The id also determines the number and the dates. Contract 28 gets the number HT2026000028, was
 * submitted 28 days before the request and signed 27 days before it. The dates therefore move
 * along with the clock.
 */
export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/get_htgllb': ({ site }, form, { account }) =>
    pageOf(filterRows(CONTRACTS, form), form, ({ id, name, state, text }) => ({
      id,
      htbh: `HT2026${String(id).padStart(6, '0')}`,
      htmc: name,
      yhqyzt: account.holder,
      dfqyzt: '沙盒网络有限公司',
      zt: state,
      zttxt: text,
      tjsj: formatTime(Date.now() - id * DAY),
      qysj: state === '0' ? '' : formatTime(Date.now() - (id - 1) * DAY),
      htdz: state === '2' ? '' : `${site.url}contract/${id}`,
    })),

  'user_main/down_hetong': ({ site }, { id }) =>
    CONTRACTS.some((contract) => String(contract.id) === id && contract.state === '1')
      ? { ...done, data: `${site.url}contract/${id}.pdf` }
      : refused('合同不存在'),
};

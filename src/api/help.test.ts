/*
 * Checks the ticket calls and the unread counter from both ends. The first table runs each call
 * through `captureRequests` and compares the request, written as one line of path and fields. The
 * other tests give a made-up reply to `readReply` and compare the parsed result.
 */
import { expect, test, vi } from 'vitest';
import { captureRequests, readReply } from '../../tests/capture_requests';
import {
  addTicket,
  answerTicket,
  closeTicket,
  getTickets,
  getTicketTypes,
  toggleTicketSecrecy,
  uploadTicketFile,
} from './help';
import { getUnreadServiceMessages } from './messages/site_messages';

const paging = { page: 1, limit: 20 };
const all = { words: '', zt: '', lx: '' };
/**
 * `Date` counts months from 0, so 2 is March. The time 15:20 must not show up in `sjfw`.
 */
const [march, april] = [new Date(2027, 2, 5, 15, 20), new Date(2027, 3, 1)];
const file = { name: 'proof.pdf', bytes: Uint8Array.of(1) };

// Empty attachment paths are dropped before numbering, so "b.png" gets index 1, not 2. An empty
// `lx` is left out of an upload, but an empty `dpid` is still sent.
test.each([
  [
    () =>
      addTicket(
        { lx: '账户问题', bt: '标题', extras: { mc0: '1', dpid: '' } },
        { nr: '', fujian: ['a.png', '', 'b.png'] },
      ),
    'user_main/wt_add_x nr= lx=账户问题 bt=标题 wtup= mc0=1 dpid= fujian[0]=a.png fujian[1]=b.png',
  ],
  [() => answerTicket('7', { nr: 'x', fujian: [] }), 'user_main/wt_hf_x nr=x id=7 wtup='],
  [() => closeTicket('7'), 'user_main/wt_hf_x id=7 czlx=关闭工单'],
  [() => toggleTicketSecrecy({ id: '7', jiami: 0 }), 'user_main/wt_jiami id=7 jiami=0'],
  [() => uploadTicketFile(file, ''), 'user_main/wt_up wtup=9_wtup.pdf kv=proof.pdf'],
  [() => uploadTicketFile(file, '', true), 'user_main/wt_up wtup=proof.pdf kv=proof.pdf'],
  [() => getTickets(paging, all), 'user_main/wt_list_x page=1 limit=20 sou= zt= lx= sjfw='],
  [
    () => getTickets(paging, { ...all, from: march, to: april }),
    'user_main/wt_list_x page=1 limit=20 sou= zt= lx= sjfw=2027-03-05_2027-04-01',
  ],
  [
    () => getTickets(paging, { ...all, to: april }),
    'user_main/wt_list_x page=1 limit=20 sou= zt= lx= sjfw=_2027-04-01',
  ],
])('the call %s sends the request %s', async (run, sent) => {
  // The expected upload name "9_wtup.pdf" starts with this fixed time.
  vi.spyOn(Date, 'now').mockReturnValue(9);
  expect(await captureRequests(run)).toBe(sent);
  vi.restoreAllMocks();
});

test('getTicketTypes() keeps the order of the types and skips damaged types', async () => {
  // A text in place of a type, a text in place of a group and an empty group all disappear from
  // the result.
  const types = await readReply(getTicketTypes, {
    jsd_bccl_doc: 'x.docx',
    data: {
      财务: {
        结算异常申诉: { bt: 5, mb: '单号&#10;说明&#10原因', isjcbh: 'x', isbd: [{ mc: '急吗', mr: '1' }] },
        损坏: '',
      },
      jsd_bccl_doc: 'y.docx',
      账户: [],
    },
  });
  // `bt` turns from 5 into "5", `mr` from "1" into 1, and the undeclared `isjcbh` is dropped.
  const appeal = {
    name: '结算异常申诉',
    bt: '5',
    mb: '单号\n说明\n原因',
    isbd: [{ mc: '急吗', mr: 1 }],
  };
  expect(types).toEqual({
    groups: [{ name: '财务', subCategories: [appeal] }],
    jsd_bccl_doc: 'x.docx',
  });
});

test.each([
  [{ data: { wd_num: 12 } }, 12],
  [{ data: { wd_num: '' } }, 0],
  [{ code: -1 }, 0],
])('getUnreadServiceMessages() reads %j as %i unread messages', async (json, count) => {
  expect(await readReply(getUnreadServiceMessages, json)).toBe(count);
});

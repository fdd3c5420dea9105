import { expect, test, vi } from 'vitest';
import { moveToInterface } from '#/api/domain/settings';
import { offerExchange } from '#/api/push/exchange';
import { type NewPush, pushDomains } from '#/api/push/push';
import { submitDomainEntry } from '#/api/transfers/entry';
import { NoResponse } from '#/base/failure';
import { stack } from '#/navigation';
import { ChangeInterfaceLogic } from '#/pages/domain/change_interface_page';
import { DomainExchangeLogic } from '#/pages/push/domain_exchange_page';
import { DomainPushLogic } from '#/pages/push/domain_push_logic';
import { DomainEntryVerifyLogic } from '#/pages/transfers/domain_entry_verify_page';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();

const names = ['b.com', 'lost.com', 'c.com'];
const push: NewPush = { fzid: '', ymlb: 'lost.com', puid: '7', sm: '', qian: '0', pushfs: '0', zffs: '0' };

function openPush(way: '0' | '1') {
  const { logic } = openPage(DomainPushLogic, { ym: names.join(), id: '' });
  Object.assign(logic, { receiver: '100517', way, amount: '300' }).consent.isGiven = true;
  return logic;
}

/** Loses the reply to an order for lost.com. After that, the user answers each question about this order with "跳过". */
async function loseReply(path: string, order: Promise<unknown>) {
  const { sandbox, screen } = server;
  for (const name of names) sandbox.world.add({ name });
  sandbox.injectFaults(path, { refuse: '', loseReply: true });
  await expect(order).rejects.toThrow(NoResponse);
  sandbox.log.length = 0;
  return vi.spyOn(screen, 'showConfirm').mockResolvedValue(false);
}
const asked = [
  '上次操作的结果未知，可能已经成功。确定要重新提交吗？<br>lost.com',
  expect.objectContaining({ ok: '确定', cancel: '跳过' }),
];
const sent = (path: string) =>
  server.sandbox
    .formsOf(path)
    .map((form) => form.ymlb ?? [form['ym[0]'], form['ym[1]'], form['ym[2]']].join());

/** Closes the page that `submitting` opens, such as the results. */
async function leaveNextPage(submitting: Promise<void>): Promise<void> {
  await expect.poll(() => stack.entries.length).toBe(2);
  stack.back();
  await submitting;
}

test.each<[string, string, () => Promise<unknown>, () => Promise<unknown>, string]>([
  [
    'if the user moves domains to another registry interface, they can skip a domain whose last request got no reply',
    moveToInterface.path,
    () => moveToInterface(['lost.com'], '', '1'),
    () => {
      const { logic } = openPage(ChangeInterfaceLogic, names);
      logic.jk = '1';
      return leaveNextPage(logic.submit());
    },
    'b.com,c.com,',
  ],
  [
    'in a free push, the user can skip a domain whose last push got no reply',
    pushDomains.path,
    () => pushDomains(push),
    () => openPush('0').submit(),
    'b.com\nc.com',
  ],
  [
    'in an offer to exchange domains, the user can skip a domain whose last request got no reply',
    offerExchange.path,
    () => offerExchange('lost.com', '', '', '7'),
    () => {
      const { logic } = openPage(DomainExchangeLogic, names);
      Object.assign(logic, { receiver: '100517', email: 'a@b.cn' }).consent.isGiven = true;
      return leaveNextPage(logic.submit());
    },
    'b.com\nc.com',
  ],
  [
    'if the user sells domains that stay at another registrar, they can skip a domain whose last request got no reply',
    submitDomainEntry.path,
    () => submitDomainEntry(['lost.com'], 'beichen', '1'),
    async () => {
      server.sandbox.injectFaults(
        'user_rk/ymyz',
        ...names.map(() => ({ body: '{"code":1,"msg":"","danjia":"1"}' })),
      );
      const args = { domains: names, zcs: 'beichen', zid: '1' };
      const { logic, opened } = openPage(DomainEntryVerifyLogic, args);
      await opened;
      await logic.submit(logic.checks.list.rows);
      expect(logic.checks.list.rows.map(({ item }) => item)).toEqual(['lost.com']);
    },
    'b.com,c.com',
  ],
])(
  'if the user skips a domain, the other domains are still sent: %s',
  async (_, path, lose, submit, expected) => {
    const ask = await loseReply(path, lose());
    mockDialogs(true, false);
    server.sandbox.injectFaults(path, { body: '{"code":1,"msg":"ok"}' });
    await submit();
    expect([ask.mock.calls, sent(path)]).toEqual([[asked], [expected]]);
  },
);

test('if the user skips a domain in a push with a price, the user must check the price again', async () => {
  const { path } = pushDomains;
  const ask = await loseReply(path, pushDomains(push));
  const logic = openPush('1');
  const said = mockDialogs(true, true, false);
  await expect(logic.submit()).rejects.toThrow();
  expect([sent(path), logic.domains.text, logic.consent.isGiven]).toEqual([[], 'b.com\nc.com', true]);
  expect(said.at(-1)).toBe('已移除跳过的域名，请确认索要金额后重新提交');

  logic.amount = '200';
  await logic.submit();
  expect([ask.mock.calls.length, sent(path)]).toEqual([1, ['b.com\nc.com']]);
});

test('if the user skips all domains in the form, nothing is sent, and the domains stay in the form', async () => {
  const ask = await loseReply(moveToInterface.path, moveToInterface(['lost.com'], '', '1'));
  const { logic } = openPage(ChangeInterfaceLogic, ['lost.com']);
  logic.jk = '1';
  await expect(logic.submit()).rejects.toThrow();
  expect([ask.mock.calls.length, sent(moveToInterface.path), logic.domains.text]).toEqual([
    1,
    [],
    'lost.com',
  ]);
});

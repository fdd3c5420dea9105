import { expect, test } from 'vitest';
import { startClient } from '#/network/client';
import { MyBackordersLogic } from '#/pages/backorders/my_backorders_page';
import { CertificationCenterLogic } from '#/pages/certification/certification_center_page';
import { RechargeLogic } from '#/pages/funds/recharge_logic';
import { TicketDetailsLogic } from '#/pages/help/ticket_details_logic';
import { TicketListLogic } from '#/pages/help/ticket_list_page';
import { RegistrantTemplateAddLogic } from '#/pages/registrants/registrant_template_add_logic';
import { openMenuItem } from '#/services/menu_links';
import { requireRealName, user } from '#/services/user';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();

/** The next replies to this path report a success, but contain no record. */
const sendNoRecord = (path: string) =>
  server.sandbox.injectFaults(path, ...Array.from({ length: 5 }, () => ({ body: '{"code":1,"msg":""}' })));

/** Each tap has a name, the path of the request that loads its data, and a function that does the tap. */
const TAPS: readonly (readonly [name: string, path: string, tap: () => unknown])[] = [
  [
    'the entry of the shop in a menu',
    'user_main/app_index',
    () => openMenuItem({ link: '/app/user/shop/setting' }),
  ],
  [
    'the real name in the certification centre',
    'user_main/u_info',
    () => openPage(CertificationCenterLogic, undefined).logic.openRealName(),
  ],
  [
    'the filter of the tickets',
    'user_main/v_wtlist_mb',
    () => openPage(TicketListLogic, undefined).logic.narrow(),
  ],
  ['the search for backorders', 'user_yd/v_yd', () => openPage(MyBackordersLogic, 0).logic.search()],
  [
    'the contact of a registrant template',
    'user_ym/v_data',
    () => openPage(RegistrantTemplateAddLogic, undefined).logic.choose('gr'),
  ],
  [
    'the button that recharges the balance',
    'user_main/v_chong',
    () => {
      const { logic } = openPage(RechargeLogic, {});
      logic.consent.isGiven = true;
      return logic.submit();
    },
  ],
];

test.each(TAPS)(
  "if the server's reply contains no data, a tap on %s shows an error and does nothing else",
  async (_, path, tap) => {
    const said = mockDialogs(); // no answers are prepared, so any question of the app throws an error
    user.isSignedIn = true;
    user.overview = undefined;
    sendNoRecord(path);
    await Promise.resolve(tap()).catch(() => undefined);
    expect([...said, ...server.toasts]).toContain('数据解析失败');
    expect(said).toEqual([]);
  },
);

test('if a tap must wait for the account overview, the app covers the page while it waits, and uncovers it afterwards', async () => {
  mockDialogs(false); // answers "no" when the app reminds the user of unpaid domains
  const covers: string[] = [];
  startClient({
    ...server.screen,
    showLoading: () => {
      covers.push('covered');
      return () => covers.push('uncovered');
    },
  });
  user.isSignedIn = true;
  user.overview = undefined;
  const held = server.sandbox.holdReply('user_main/app_index');
  const tapped = requireRealName();
  await held.done;
  expect(covers).toEqual(['covered']);
  await user.refreshOverview({ login: true });
  held.release();
  await tapped;
  expect(covers).toEqual(['covered', 'uncovered']);
});

test('if a reload of the account overview returns no record, the app keeps the old overview', async () => {
  mockDialogs(false); // answers "no" when the app reminds the user of unpaid domains
  user.isSignedIn = true;
  await user.refreshOverview({ login: true });
  const { overview } = user;
  expect(overview?.uid).toBeGreaterThan(0);
  sendNoRecord('user_main/app_index');
  await user.refreshOverview({ login: true });
  expect(user.overview).toBe(overview);
});

test('if the server sends no record for a ticket, the ticket counts as failed to load', async () => {
  const { logic } = openPage(TicketDetailsLogic, '1');
  sendNoRecord('user_main/wt_xq_x');
  await logic.ticket.refresh();
  expect([logic.ticket.failed, logic.ticket.value]).toEqual(['all', undefined]);
});

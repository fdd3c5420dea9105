import { expect, test } from 'vitest';
import { Offer } from '#/api/offers';
import { UpgradeMembershipLogic } from '#/pages/account/upgrade_membership_page';
import { FixedPriceMarkupOpenLogic } from '#/pages/agents/fixed_price_markup_open_page';
import { UpgradeGoldAccountLogic } from '#/pages/agents/upgrade_gold_account_page';
import { BigClientUpgradeLogic } from '#/pages/auction_releases/big_client_upgrade_page';
import { AgreeToOffersLogic } from '#/pages/offers/agree_to_offers_page';
import { PayOffersConfirmLogic } from '#/pages/offers/pay_offers_confirm_page';
import { NewDomainDeleteLogic } from '#/pages/portfolio/new_domain_delete_page';
import { RenewCheckLogic } from '#/pages/renewal/renew_check_page';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();
const answers = (path: string, reply: object) =>
  server.sandbox.injectFaults(path, { body: JSON.stringify({ code: 1, msg: '', ...reply }) });

/** Each function opens a page for which the server sends no price, and submits it. */
const PAGES: Readonly<Record<string, () => Promise<unknown>>> = {
  'an upgrade to the account type "big client"': async () => {
    answers('user_agent/tsagent_kaiqian', { yqm: 'kv100' });
    const { logic } = openPage(BigClientUpgradeLogic, undefined);
    logic.consent.isGiven = true;
    await logic.offer.refresh();
    return logic.submit();
  },
  'an add-on to a gold account': async () => {
    answers('user_agent/get_yqm', { data: { yqm: 'kv100', qian: '588', dllx: [['1']] } });
    const { logic } = openPage(UpgradeGoldAccountLogic, '');
    logic.consent.isGiven = true;
    await logic.offer.refresh();
    logic.addonCode = '1';
    return logic.buy();
  },
  'a membership': async () => {
    answers('user_main/v_vip', { data: { vip_info: [['1', '', '1年', '', '']] } });
    const { logic } = openPage(UpgradeMembershipLogic, undefined);
    logic.consent.isGiven = true;
    await logic.membership.refresh();
    return logic.buy();
  },
  'the markup service': async () => {
    answers('user_agent/v_agent', { data: { agent_info: [['1']] } });
    const { logic } = openPage(FixedPriceMarkupOpenLogic, undefined);
    await logic.service.refresh();
    return logic.submitUpgrade();
  },
};

test.each(Object.entries(PAGES))(
  'if the user orders %s and the price is unknown, the app shows an error and does not ask for a confirmation',
  async (_, submit) => {
    const said = mockDialogs(); // no answers are prepared, so any question of the app throws an error
    await expect(submit()).rejects.toThrow();
    expect(said).toEqual([expect.stringMatching(/^暂未获取到/)]);
  },
);

test.each([
  ['an offer without an amount can’t be selected for payment', PayOffersConfirmLogic],
  ['an offer without an amount can’t be selected and accepted', AgreeToOffersLogic],
])('the button "select all" does not select an offer without an amount: %s', (_, Page) => {
  const list = ['800', ''].map((qian, id) => Offer.parse({ id, ym: `${id}.com`, qian, wtqian: qian }));
  const { offers } = openPage<{ list: readonly Offer[] }, PayOffersConfirmLogic | AgreeToOffersLogic>(Page, {
    list,
  }).logic;
  offers.selection.toggleAll();
  expect(offers.selection.selected).toEqual(list.slice(0, 1));
});

test.each([
  [
    'if the server does not send the renewal fee of a domain, the domain can’t be selected until another check returns the fee',
    'user_ym/xufei_yz',
    (domains: readonly string[]) => openPage(RenewCheckLogic, { isOut: false, nian: 1, domains }),
  ],
  [
    'if the server does not send the deletion fee of a domain, the domain can’t be selected until another check returns the fee',
    'user_ym/ymreg_sc',
    (domains: readonly string[]) => openPage(NewDomainDeleteLogic, domains),
  ],
])('a domain can be selected only after the server has sent its fee: %s', async (_, path, open) => {
  const [a, b] = ['a.com', 'b.com'].map((name) => server.sandbox.world.add({ name }).name);
  answers(path, {});
  answers(path, { qian: '30' });
  answers(path, { qian: '0' });
  const {
    logic: { checks },
    opened,
  } = open([a!, b!]);
  await opened;
  checks.list.selection.toggleAll();
  expect(checks.selected.map(({ item }) => item)).toEqual([b]);
  await checks.start();
  checks.list.selection.toggleAll();
  expect([checks.selected.length, checks.total]).toEqual([2, 30]);
});

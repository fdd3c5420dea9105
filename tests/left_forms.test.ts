import { readFileSync } from 'node:fs';
import { expect, test, vi } from 'vitest';
import { Failure } from '#/base/failure';
import { type Route, stack } from '#/navigation';
import * as client from '#/network/client';
import type { ApiRequest } from '#/network/request';
import { user } from '#/services/user';
import { DomainLines, Draft, Validator } from '#/state';
import { Loadable } from '#/state/loadable';
import { Consent } from '#/ui';
import { mockDialogs } from './mock_dialogs';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();
const tables = import.meta.glob<Record<string, Route<unknown>>>('../src/pages/*/routes.ts', { eager: true });
const pages = Object.assign({}, ...Object.values(tables)) as { readonly [name: string]: Route<unknown> };
const addresses = new Map(
  readFileSync('src/pages/addresses.txt', 'utf8')
    .trim()
    .split('\n')
    .map((line) => line.replace(',"id":"a.cn"', '').split(' ', 2) as [name: string, address: string]),
);

type Tap = (...args: unknown[]) => Promise<void>;
type Logic = Readonly<Record<string, Tap>>;

/**
 * The methods of pages that this test calls, written as `page.method`. Each of them sends a request before it opens
 * another page, or waits for a choice of the user.
 */
const TAPS = `
  abandonRenew.submit alipaySignUp.submit applyInvoice.submit authenticatorChange.submit backorderDomains.submit
  bankAccountList.filter batchDnsRecords.submit batchDnsRecords.chooseTemplate batchSetGroup.submit batchSetRemark.submit
  bidSettings.save bigClientUpgrade.submit borrowCredit.submit buyDomains.submit certificationAdd.submit
  certificationPhone.submit certificationUpdate.submit certificationUpdateAbroad.submit changeInterface.submit
  clearDnsRecords.submit completeProfile.submit cryptoWalletBind.submit domainExchange.submit domainProtect.submit
  domainPush.submit fixedPriceMarkup.save giveCoupon.submit giveMembership.submit hanloAccountBind.submit
  invoiceEntrustmentAdd.submit nameServerSetEdit.submit nameServerUpdate.submit protectionEdit.submit
  protectionQuestion.submit protectionRemove.submit recharge.submit recommendedPlaces.submit registrantTemplateAdd.choose
  registrantTemplateAdd.submit reminderAdd.submit reminderDelete.submit salePageSettings.submit shopSetting.save
  shopSign.submit signIn.submit subAccountDomainLookup.submit subAccountInvite.submit ticketAddComment.submit
  ticketList.narrow updateDomainPassword.submit updatePassword.submit wechatBind.submit`;

/** Values that are chosen in dialogs. `fill` sets only texts. */
const CHOSEN: Readonly<Record<string, object>> = {
  registrantTemplateAdd: { gr: { id: '1' }, home: { province: { province: '北京' } } },
};

/**
 * Saving the bid settings sends two requests. This is the second request, which is sent even if the page is closed
 * after the first one.
 */
const SECOND_HALF = 'user_main/jj_okid';

/** Changes all texts of a record: some forms send only what the user has changed. */
const changesOf = (record: object = {}) =>
  Object.fromEntries(
    Object.entries(record).flatMap(([key, value]) => (typeof value === 'string' ? [[key, '88']] : [])),
  );

/** Fills in a form with arbitrary values: the test switches the validation off. */
async function fill(logic: Logic, isLoaded: boolean): Promise<void> {
  for (const part of Object.values<unknown>(logic)) {
    if (isLoaded && part instanceof Loadable) await part.refresh();
    if (part instanceof Draft) part.change(changesOf(part.value));
    if (part instanceof DomainLines && !part.text) part.setText('one.example');
  }
  for (let type: object | null = logic; type; type = Object.getPrototypeOf(type) as object | null)
    for (const field of Object.values(Object.getOwnPropertyDescriptors(type)))
      if (field.set && field.get?.call(logic) === '') field.set.call(logic, '88');
}

const yes = () => Array<boolean>(9).fill(true);

/** Opens a form, submits it, and closes the page when the first request is sent. Returns all requests. */
async function leave(name: string, tap: string, isLoaded: boolean): Promise<readonly ApiRequest[]> {
  const { params, load } = pages[name]!;
  const args = await params!.read(new URL(addresses.get(name)!, server.sandbox.url).searchParams);
  const { default: make } = await load();
  mockDialogs(...yes());
  let logic!: Logic;
  void stack.show('page', (entry) => {
    ({ logic } = (make(args, entry)() as { props: { logic: Logic } }).props);
  });
  await fill(logic, isLoaded);
  Object.assign(logic, CHOSEN[name]);
  const { page } = stack;
  const sent: ApiRequest[] = [];
  const { send } = client;
  const sending = vi
    .spyOn(client as Record<string, unknown>, 'send', 'get')
    .mockReturnValue((request: ApiRequest) => {
      if (sent.push(request) === 1) {
        page!.close();
        mockDialogs(); // no answers are prepared, so any further question of the app throws an error
      }
      return send(request);
    });
  try {
    await logic[tap]!(...(tap === 'choose' ? ['gr'] : []));
  } catch (error) {
    // Ignores failed requests. Also ignores errors before the first request, because this test submits forms whose data
    // hasn't loaded yet. In the app, this can't happen: such a form has no button.
    if (!(error instanceof Failure) && sent.length > 0) throw error;
  }
  sending.mockRestore();
  page!.close();
  return sent;
}

test.each(TAPS.trim().split(/\s+/))(
  'if the page is closed during the first request of %s, no change is sent afterwards',
  async (line) => {
    vi.spyOn(Validator.prototype, 'validate').mockReturnValue(undefined);
    vi.spyOn(Consent.prototype, 'missing', 'get').mockReturnValue(false);
    user.isSignedIn = true;
    void stack.show('page', () => undefined);
    const [name, tap] = line.split('.') as [string, string];
    const sent = [await leave(name, tap, true), await leave(name, tap, false)];
    expect(Math.max(...sent.map(({ length }) => length)), 'a request was sent').toBeGreaterThan(0);
    const later = sent
      .flatMap(([, ...more]) => more.filter(({ idempotencyKey }) => idempotencyKey))
      .map(({ path }) => path);
    expect([later.filter((path) => path !== SECOND_HALF), stack.entries.length]).toEqual([[], 1]);
  },
);

import { expect, test, vi } from 'vitest';
import { BatchDnsRecordsLogic } from '#/pages/dns/batch_dns_records_logic';
import { NameServerSetEditLogic } from '#/pages/dns/name_server_set_edit_page';
import * as choosing from '#/pages/help/choose_ticket_type';
import { TicketAddLogic } from '#/pages/help/ticket_add_logic';
import { CryptoWalletBindLogic } from '#/pages/settlement/crypto_wallet_bind_page';
import { DomainEntryLogic } from '#/pages/transfers/domain_entry_page';
import { AccountForm } from '#/pages/transfers/registrar_account';
import { PlaceAbroad } from '#/views/place_abroad';
import { mockDialogs } from './mock_dialogs';
import { openPage, PAGE } from './open_page';
import { setupSandbox } from './setup_sandbox';

setupSandbox('sorvi');

interface Form {
  /** Selects the value that is already selected. */
  readonly chooseAgain: () => unknown;
  /** Returns the value that belongs to the selected value, and that the user has changed. */
  readonly changed: () => unknown;
}

/** Each form has a choice that fills in or clears other fields. The user has already changed one of these fields. */
const FORMS: Readonly<Record<string, () => Promise<Form>>> = {
  'the country of an address': async () => {
    const place = new PlaceAbroad(PAGE);
    mockDialogs('中国', '江苏', '中国');
    await place.choose(0);
    await place.choose(1);
    return { chooseAgain: () => place.choose(0), changed: () => place.sent.sheng };
  },
  'own name servers for a domain': async () => {
    const { logic } = openPage(NameServerSetEditLogic, {
      isEdit: true,
      domain: 'alpha.example',
      currentDns: '',
      dnsList: ['ns1.own.com', 'ns2.own.com'],
    });
    await logic.sets.refresh();
    logic.type(0, 'ns3.own.com');
    return { chooseAgain: () => logic.take('自定义'), changed: () => logic.servers };
  },
  'a template for DNS records': async () => {
    const { logic } = openPage(BatchDnsRecordsLogic, ['alpha.example']);
    await logic.templates.refresh();
    const [template] = logic.templates.value!;
    mockDialogs(template, template);
    await logic.chooseTemplate();
    logic.templateText += '\nwww|A|1.1.1.1|默认';
    return { chooseAgain: () => logic.chooseTemplate(), changed: () => logic.templateText };
  },
  'the registrar that gets a domain': async () => {
    const first = { zcs: 'a', xx: '10086', mc: '云栖', gj: '中国', sm: '', wz: '' };
    const form = new AccountForm(PAGE, { choices: [first], first, onSaved: () => undefined });
    form.account = '168';
    mockDialogs(first);
    return { chooseAgain: () => form.choose(), changed: () => form.account };
  },
  'the registrar of domains that are sold here': async () => {
    const { logic } = openPage(DomainEntryLogic, []);
    await logic.registrars.refresh();
    const { value } = logic.registrars.value![0]!;
    await logic.choose(value);
    logic.account = '168';
    return { chooseAgain: () => logic.choose(value), changed: () => logic.account };
  },
  'the currency of a crypto wallet': async () => {
    const { logic } = openPage(CryptoWalletBindLogic, undefined);
    await logic.info.refresh();
    logic.chooseNetwork(logic.currency!.wl.at(-1)!);
    return { chooseAgain: () => logic.chooseCurrency(logic.currency!.bz), changed: () => logic.network };
  },
  'the type of a ticket': async () => {
    const { logic } = openPage(TicketAddLogic, undefined);
    await logic.types.refresh();
    vi.spyOn(choosing, 'chooseTicketType').mockResolvedValue(logic.types.value!.groups[0]!.subCategories[0]!);
    await logic.chooseType();
    logic.draft.description = '我的问题';
    return { chooseAgain: () => logic.chooseType(), changed: () => logic.draft.description };
  },
};

test.each(Object.keys(FORMS))('selecting %s again keeps what the user has changed', async (name) => {
  const { chooseAgain, changed } = await FORMS[name]!();
  const before = changed();
  await chooseAgain();
  expect(changed()).toEqual(before);
});

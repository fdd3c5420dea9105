import { SliderCaptcha } from '../captcha';
import { account, type Account, ACCOUNTS } from './accounts';
import { type Domain, ORDINARY, someDomain } from './domains';
import { MessageTokens } from './message_tokens';
import { conversations } from './messages';
import { ascii } from './names';
import { Random } from './random';
import { DAY } from './time';

export * from './accounts';
export * from './domains';
export * from './messages';
export * from './names';
export * from './time';

/** Everything the registrar knows. It is the same at every start, counted from today. */
export class World {
  readonly accounts = new Map<number, Account>();
  /** By name; those of other sellers too. */
  readonly domains = new Map<string, Domain>();
  readonly captcha = new SliderCaptcha();
  readonly messageTokens = new MessageTokens();
  /** The account with most of it. */
  readonly trader: Account;
  private lastId = 500_000;

  /** The password as apps send it. */
  constructor(password: string) {
    const now = Date.now();
    const random = new Random(168);
    for (const base of ACCOUNTS) this.accounts.set(base.uid, account(base, password, now));
    this.trader = this.accounts.get(ACCOUNTS[0].uid)!;
    while (this.domains.size < 3200) this.add(someDomain(random, now));
    this.trader.conversations = conversations(random, this.trader.uid, [...this.domains.keys()], now);
  }

  /** With it the account's messages can be fetched by web-socket. */
  appToken({ uid }: Account): string {
    return `app-${uid}`;
  }

  newId(): number {
    return ++this.lastId;
  }

  /** Puts a domain into an account, by default an ordinary one into the trader's. */
  add(domain: Partial<Domain> & { readonly name: string }): Domain {
    const now = Date.now();
    const added = {
      ...ORDINARY,
      id: this.newId(),
      owner: this.trader.uid,
      registered: now,
      expires: now + 365 * DAY,
      received: now,
      remarked: now,
      ...domain,
    };
    this.domains.set(added.name, added);
    return added;
  }

  /** What an account holds, the newest first. */
  domainsOf({ uid }: Account): Domain[] {
    return [...this.domains.values()]
      .filter((domain) => domain.owner === uid && !domain.gone)
      .sort((a, b) => b.received - a.received);
  }

  /** The domain of this name if the account holds it; the name may have letters of any language. */
  own({ uid }: Account, name: string): Domain | undefined {
    const domain = this.domains.get(ascii(name));
    return domain?.owner === uid && !domain.gone ? domain : undefined;
  }
}

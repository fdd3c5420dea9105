import { PictureCaptcha, SliderCaptcha } from '../captcha';
import { type Form, itemsOf, outcomes, refused, type Reply } from '../reply';
import { account, type Account, ACCOUNTS, PASSWORD } from './accounts';
import { DEFAULT_DOMAIN, type Domain, randomDomain, REGISTRARS } from './domains';
import { type Auction, auction, type Backorder, type Drop, type Listing, listing } from './market';
import { MessageTokens } from './message_tokens';
import { conversations, type HallMessage, hallMessages } from './messages';
import { coupons, freezes, type Movement, MOVEMENTS, movements } from './money';
import { domainName, toAscii } from './names';
import { SeededRandom } from './random';
import { tickets } from './tickets';
import { DAY } from './time';

export * from './accounts';
export * from './domains';
export * from './lazy_state';
export * from './market';
export * from './messages';
export * from './money';
export * from './names';
export type { SavedSearch } from './searches';
export * from './tickets';
export * from './time';

/** All data of the sandbox. It is the same at every start, except that all dates are relative to the current time. */
export class World {
  readonly accounts = new Map<number, Account>();
  /** The domains of all accounts, by name. */
  readonly domains = new Map<string, Domain>();
  /** The listings by id. The next three maps have ids as keys, too. */
  readonly listings = new Map<number, Listing>();
  readonly auctions = new Map<number, Auction>();
  readonly drops = new Map<number, Drop>();
  readonly backorders = new Map<number, Backorder>();
  readonly captcha = new SliderCaptcha();
  readonly pictures = new PictureCaptcha();
  readonly messageTokens = new MessageTokens();
  /** The chat of the auction hall, newest message last. */
  readonly hall: HallMessage[] = [];
  /** Whether replies contain very long names, texts and amounts. Tests use this to find layout problems. */
  isHard = false;
  /** Sends a message to the connected apps. With `uid`, only the apps of this account get it. */
  push: (czlx: string, data: unknown, uid?: number) => void = () => undefined;
  /**
   * Returns the proof that a device sends after it has accepted a fingerprint. The proof is computed from the device's
   * key and the text `asked`.
   */
  quickProof: (key: string, asked: string) => string = () => '';
  /** Returns the digest with which the payment server verifies a recharge request. */
  orderProof: (order: string) => string = () => '';
  /** The base URL of the registrar's web pages, and the URL scheme that leads back to the app. */
  site = { url: '', scheme: '' };
  /** Sign-ins that the user still has to confirm on a web page, by token. */
  readonly heldSignIns = new Map<string, Account>();
  /** The tokens of the sign-ins for which the user still has to enter the code of the authenticator. */
  readonly signInsWithoutCode = new Set<string>();
  /** The texts that devices have to sign, by challenge id. */
  readonly challenges = new Map<
    string,
    { readonly text: string; readonly credential: string; until: number }
  >();
  /** The account with most of the data. */
  readonly trader: Account;
  private lastId = 500_000;

  /** `digest` turns a password into the digest that apps send. */
  constructor(readonly digest: (password: string) => string) {
    const now = Date.now();
    const random = new SeededRandom(168);
    for (const base of ACCOUNTS) this.accounts.set(base.uid, account(base, digest(PASSWORD), now));
    this.trader = this.accounts.get(ACCOUNTS[0].uid)!;
    this.fillAccount(random, now);
    this.fillMarket(random, now);
    this.fillPast(random, now);
  }

  newId(): number {
    return ++this.lastId;
  }

  /** Opens an account without a certified owner. The e-mail address is its sign-in name. */
  openAccount(email: string, password: string, phone: string): void {
    const base = { uid: this.newId(), name: email, balance: 0, frozen: 0, points: 0 };
    const usual = account(base, this.digest(password), Date.now());
    const empty = { holder: '', groups: new Map(), templates: new Map() };
    this.accounts.set(base.uid, { ...usual, ...empty, email, phone });
  }

  /** The token with which the app signs in on the WebSocket. */
  appToken({ uid }: Account): string {
    return `app-${uid}`;
  }

  /** Adds a domain. By default it belongs to the trader and is in the normal state. */
  add(domain: Partial<Domain> & { readonly name: string }): Domain {
    const now = Date.now();
    const usual = {
      id: this.newId(),
      owner: this.trader.uid,
      registered: now,
      expires: now + 365 * DAY,
      received: now,
      remarked: now,
    };
    // `Object.assign` is about thirty times faster here than spreading, and every start adds thousands of domains.
    const added: Domain = Object.assign({}, DEFAULT_DOMAIN, usual, domain);
    this.domains.set(added.name, added);
    return added;
  }

  /**
   * Takes money from an account, even if the balance is too low. `amount` is in fen (1/100 yuan), `kind` is a key of
   * `MOVEMENTS`.
   */
  pay(account: Account, amount: number, kind: number, domain: string): void {
    this.moveMoney(account, -amount, kind, `${MOVEMENTS[kind]} ${domain}`, domain);
  }

  /** Adds `amount` fen to an account, or takes them if the amount is negative. The balance may fall below 0. */
  moveMoney(account: Account, amount: number, kind: number, about: string, domain = ''): void {
    account.balance += amount;
    const { balance } = account;
    account.movements.unshift({ id: this.newId(), at: Date.now(), kind, amount, balance, about, domain });
  }

  /** Gives a payment back to the account. The refund has the same id as the payment. */
  refund(account: Account, payment: Movement): void {
    const { id, amount, kind, about, domain } = payment;
    payment.isRefunded = true;
    this.moveMoney(account, -amount, kind, `退款 ${about}`, domain);
    account.movements[0] = { ...account.movements[0]!, id };
  }

  /**
   * Returns a refusal if the account has less than `amount` fen available. The field `cz` of the refusal tells the app
   * to offer a recharge.
   */
  insufficientFunds({ balance, frozen }: Account, amount: number): Reply | undefined {
    return balance - frozen < amount ? { ...refused('余额不足，请先充值'), cz: 'cz' } : undefined;
  }

  /** Takes money from an account. If the account hasn't enough money, returns a refusal and takes nothing. */
  charge(account: Account, amount: number, kind: number, domain: string): Reply | undefined {
    const short = this.insufficientFunds(account, amount);
    if (!short) this.pay(account, amount, kind, domain);
    return short;
  }

  /** Sells a listing to a buyer for its price. The seller's money isn't added here: `earn()` does that. */
  sell(listing: Listing, buyer: Account): void {
    const { domain: name, price } = listing;
    Object.assign(listing, { state: 'sold', buyer: buyer.uid, sold: Date.now() });
    Object.assign(this.domains.get(name)!, { owner: buyer.uid, received: Date.now(), group: 0 });
    this.pay(buyer, price * 100, 4, name);
  }

  /**
   * Freezes `amount` fen of an account until `release()`. If the account hasn't enough money, returns a refusal and
   * freezes nothing.
   */
  freeze(account: Account, amount: number, kind: string, domain: string): Reply | undefined {
    const short = this.insufficientFunds(account, amount);
    if (short) return short;
    account.frozen += amount;
    const about = `${kind} ${domain}`;
    account.freezes.unshift({ id: this.newId(), at: Date.now(), kind, amount, about, domain });
    return undefined;
  }

  /**
   * Like `freeze()`, but replaces the amount that is already frozen for the domain. If the account hasn't enough money,
   * the old amount stays frozen.
   */
  replaceFreeze(account: Account, amount: number, kind: string, domain: string): Reply | undefined {
    const { frozen, freezes: before } = account;
    this.release(account, domain);
    const short = this.freeze(account, amount, kind, domain);
    if (short) Object.assign(account, { frozen, freezes: before });
    return short;
  }

  /** Releases all money of the account that is frozen for a domain. */
  release(account: Account, domain: string): void {
    const over = account.freezes.filter((freeze) => freeze.domain === domain);
    account.freezes = account.freezes.filter((freeze) => freeze.domain !== domain);
    for (const { amount } of over) account.frozen -= amount;
  }

  /**
   * Calls `answer` for each domain of the fields `ym[0]`, `ym[1]` and so on, and collects the replies. Domains of other
   * accounts are refused.
   */
  answerForEach(account: Account, form: Form, answer: (domain: Domain, name: string) => Reply): Reply {
    return outcomes(
      itemsOf(form, 'ym').map((name) => {
        const domain = this.ownDomain(account, name.split('|')[0]!);
        return { ...(domain ? answer(domain, name) : refused('域名不在您的账号下')), ym: name };
      }),
    );
  }

  /** The domains of an account, newest first. */
  domainsOf({ uid }: Account): Domain[] {
    return [...this.domains.values()]
      .filter((domain) => domain.owner === uid && !domain.gone)
      .sort((a, b) => b.received - a.received);
  }

  /** Returns the domain if the account owns it. The name can be in Punycode or in Unicode. */
  ownDomain({ uid }: Account, name: string): Domain | undefined {
    const domain = this.domains.get(toAscii(name));
    return domain?.owner === uid && !domain.gone ? domain : undefined;
  }

  /** The names of the domains that are on sale, and of those in a running auction. */
  offered() {
    const onSale = [...this.listings.values()].filter(({ state }) => state === 'on sale');
    const running = [...this.auctions.values()].filter(({ ends }) => ends > Date.now());
    return {
      onSale: new Set(onSale.map(({ domain }) => domain)),
      atAuction: new Set(running.map(({ domain }) => domain)),
    };
  }

  private fillAccount(random: SeededRandom, now: number): void {
    const { trader } = this;
    while (this.domains.size < 3200) this.add(randomDomain(random, now));
    const names = [...this.domains.keys()];
    for (const domain of [...this.domains.values()].filter(({ state }) => state === 0)) {
      const chance = random.next();
      if (chance < 0.14) domain.protected = false; // a protected domain can't be offered
      if (chance < 0.12) this.offer(listing(random, now, this.newId(), domain));
      else if (chance < 0.14) this.hold(auction(random, now, this.newId(), domain.name, trader.uid));
      else if (chance < 0.17)
        domain.gone = { at: now - random.next() * 300 * DAY, reason: random.pick([1, 1, 88, 99, 9]) };
    }
    trader.movements = movements(random, trader.balance, names, now);
    trader.freezes = freezes(random, trader.frozen, names, now);
    trader.coupons = coupons(now);
    trader.tickets = tickets(now);
    trader.fromService = 2;
    trader.conversations = conversations(random, trader.uid, names, now);
  }

  /** Adds listings and auctions of other accounts, domains that will soon be deleted, and the trader's backorders. */
  private fillMarket(random: SeededRandom, now: number): void {
    for (let i = 0; i < 1500; i++) {
      const owner = this.somebody(random);
      const name = domainName(random);
      if (this.domains.has(name)) continue;
      const domain = this.add({ ...randomDomain(random, now), name, owner, state: 0 });
      this.offer({ ...listing(random, now, this.newId(), domain), hidden: i % 17 === 8 });
    }
    for (let i = 0; i < 400; i++) this.hold(auction(random, now, this.newId(), domainName(random)));
    this.hall.push(...hallMessages(random, [...this.auctions.values()]));
    for (let i = 0; i < 800; i++) {
      const drop = { id: this.newId(), domain: domainName(random), registrar: random.pick(REGISTRARS) };
      this.drops.set(drop.id, { ...drop, at: now + random.next() * 5 * DAY });
    }
    [...this.drops.values()].slice(30, 90).forEach(({ domain }, i) => {
      this.trader.collected.set(domain, now - i * 3e6);
    });
    for (const drop of [...this.drops.values()].slice(0, 40)) {
      const { domain } = drop;
      const order = { id: this.newId(), domain, uid: this.trader.uid, price: random.pick([55, 79, 158]) };
      const state = random.pick(['waiting', 'waiting', 'caught', 'missed', 'in auction'] as const);
      const at = now - random.next() * 3 * DAY;
      this.backorders.set(order.id, { ...order, at: state === 'waiting' ? at : at - 2 * DAY, state });
      if (state === 'waiting') continue;
      this.drops.set(drop.id, { ...drop, at: now - 2 * DAY });
      const held = auction(new SeededRandom(order.id), now, order.id, domain);
      this.hold(state === 'in auction' ? held : { ...held, ends: now - DAY });
    }
  }

  /** Adds former sales, listings that were taken off sale, deleted domains, and auctions with bids of the trader. */
  private fillPast(random: SeededRandom, now: number): void {
    const { uid } = this.trader;
    const own = [...this.listings.values()].filter(({ seller }) => seller === uid);
    for (const listing of own) if (random.next() < 0.1) listing.state = 'taken off';
    for (let i = 0; i < 300; i++) {
      const [seller, buyer] = [random.next() < 0.4 ? uid : this.somebody(random), this.somebody(random)];
      const name = domainName(random);
      if (this.domains.has(name)) continue;
      const domain = this.add({ ...randomDomain(random, now), name, owner: buyer, state: 0 });
      const sold = now - random.next() ** 3 * 300 * DAY;
      const offer = listing(random, sold, this.newId(), { ...domain, owner: seller });
      this.offer({ ...offer, state: 'sold', buyer, sold });
    }
    for (const { id, seller, followers } of this.listings.values())
      if (id % 25 === 0 && seller !== uid) followers.add(uid);
    for (const { bids, start, step } of [...this.auctions.values()].filter(({ seller }) => seller !== uid))
      if (random.next() < 0.2)
        bids.push({ uid, price: (bids.at(-1)?.price ?? start) + step, at: now - 60_000 });
    for (let i = 0; i < 120; i++) {
      const over = auction(random, now - 20 * DAY, this.newId(), domainName(random));
      const price = (over.bids.at(-1)?.price ?? over.start) + over.step;
      over.bids.push({ uid, price, at: over.ends - 60_000 });
      if (random.next() < 0.5)
        over.bids.push({ uid: this.somebody(random), price: price + over.step, at: over.ends });
      this.hold(over);
    }
    for (let i = 0; i < 200; i++) {
      const drop = { id: this.newId(), domain: domainName(random), registrar: random.pick(REGISTRARS) };
      this.drops.set(drop.id, { ...drop, at: now - random.next() * 5 * DAY });
    }
  }

  private somebody(random: SeededRandom): number {
    return random.whole(110_000, 119_999);
  }

  private offer(offer: Listing): void {
    this.listings.set(offer.id, offer);
  }

  private hold(held: Auction): void {
    this.auctions.set(held.id, held);
  }
}

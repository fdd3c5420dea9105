import { PictureCaptcha, SliderCaptcha } from '../captcha';
import { type Form, itemsOf, outcomes, refused, type Reply } from '../reply';
import { account, type Account, ACCOUNTS, PASSWORD } from './accounts';
import { DEFAULT_DOMAIN, type Domain, randomDomain, REGISTRARS } from './domains';
import { type Auction, auction, type Backorder, type Drop, type Listing, listing } from './market';
import { MessageTokens } from './message_tokens';
import { conversations, type HallMessage, hallMessages } from './messages';
import { coupons, freezes, MOVEMENTS, movements } from './money';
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

/** Everything the registrar knows. It is the same at every start, counted from today. */
export class World {
  readonly accounts = new Map<number, Account>();
  /** By name; those of other sellers too. */
  readonly domains = new Map<string, Domain>();
  /** By id, as the auctions, drops and backorders. */
  readonly listings = new Map<number, Listing>();
  readonly auctions = new Map<number, Auction>();
  readonly drops = new Map<number, Drop>();
  readonly backorders = new Map<number, Backorder>();
  readonly captcha = new SliderCaptcha();
  readonly pictures = new PictureCaptcha();
  readonly messageTokens = new MessageTokens();
  /** What was said in the auction hall, the newest last. */
  readonly hall: HallMessage[] = [];
  /** Its names, texts and amounts are told as long as those of real traders. */
  isHard = false;
  /** Sends the connected apps, or those of one account, what they didn't ask for. */
  push: (czlx: string, data: unknown, uid?: number) => void = () => undefined;
  /** What a device answers that has the key behind a fingerprint, when it is asked with this text. */
  quickProof: (key: string, asked: string) => string = () => '';
  /** What proves an order to the server that takes payments. */
  orderProof: (order: string) => string = () => '';
  /** Where the registrar's web pages are, and the scheme by which they lead back into the app. */
  site = { url: '', scheme: '' };
  /** Sign-ins that wait until a web page has confirmed them, by token. */
  readonly heldSignIns = new Map<string, Account>();
  /** What devices were asked to sign, by id. */
  readonly challenges = new Map<
    string,
    { readonly text: string; readonly credential: string; until: number }
  >();
  /** The account with most of it. */
  readonly trader: Account;
  private lastId = 500_000;

  /** `digest` makes of a password what apps send in its place. */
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

  /** A new account, whose holder isn't certified yet; its e-mail address is its name. */
  openAccount(email: string, password: string, phone: string): void {
    const base = { uid: this.newId(), name: email, balance: 0, frozen: 0, points: 0 };
    const usual = account(base, this.digest(password), Date.now());
    const empty = { holder: '', groups: new Map(), templates: new Map() };
    this.accounts.set(base.uid, { ...usual, ...empty, email, phone });
  }

  /** With it the account's messages can be fetched by web-socket. */
  appToken({ uid }: Account): string {
    return `app-${uid}`;
  }

  /** Puts a domain into an account, by default an ordinary one into the trader's. */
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
    // Spreading them would take thirty times as long, which every start and every test would feel.
    const added: Domain = Object.assign({}, DEFAULT_DOMAIN, usual, domain);
    this.domains.set(added.name, added);
    return added;
  }

  /** Takes money, in hundredths of a yuan, from an account; `kind` is one of `MOVEMENTS`. */
  pay(account: Account, amount: number, kind: number, domain: string): void {
    this.moveMoney(account, -amount, kind, `${MOVEMENTS[kind]} ${domain}`, domain);
  }

  /** The same for money that comes, or goes below 0. */
  moveMoney(account: Account, amount: number, kind: number, about: string, domain = ''): void {
    account.balance += amount;
    const { balance } = account;
    account.movements.unshift({ id: this.newId(), at: Date.now(), kind, amount, balance, about, domain });
  }

  /** The refusal for an account that hasn't so much, in hundredths of a yuan: it says that a recharge would help. */
  insufficientFunds({ balance, frozen }: Account, amount: number): Reply | undefined {
    return balance - frozen < amount ? { ...refused('余额不足，请先充值'), cz: 'cz' } : undefined;
  }

  /** Takes money if there is enough; else answers the refusal. */
  charge(account: Account, amount: number, kind: number, domain: string): Reply | undefined {
    const short = this.insufficientFunds(account, amount);
    if (!short) this.pay(account, amount, kind, domain);
    return short;
  }

  /** Hands a listing over for its price, which its seller gets by a settlement. */
  sell(listing: Listing, buyer: Account): void {
    const { domain: name, price } = listing;
    Object.assign(listing, { state: 'sold', buyer: buyer.uid, sold: Date.now() });
    Object.assign(this.domains.get(name)!, { owner: buyer.uid, received: Date.now(), group: 0 });
    this.pay(buyer, price * 100, 4, name);
  }

  /** Keeps money back until something has ended; else answers the refusal. */
  freeze(account: Account, amount: number, kind: string, domain: string): Reply | undefined {
    const short = this.insufficientFunds(account, amount);
    if (short) return short;
    account.frozen += amount;
    const about = `${kind} ${domain}`;
    account.freezes.unshift({ id: this.newId(), at: Date.now(), kind, amount, about, domain });
    return undefined;
  }

  /** Gives back what was kept for a domain, for `charge` or for good. */
  release(account: Account, domain: string): void {
    const over = account.freezes.filter((freeze) => freeze.domain === domain);
    account.freezes = account.freezes.filter((freeze) => freeze.domain !== domain);
    for (const { amount } of over) account.frozen -= amount;
  }

  /** An answer for each domain of a form, as `ym[0]`, `ym[1]` and so on; those of others are refused. */
  answerForEach(account: Account, form: Form, answer: (domain: Domain, name: string) => Reply): Reply {
    return outcomes(
      itemsOf(form, 'ym').map((name) => {
        const domain = this.ownDomain(account, name.split('|')[0]!);
        return { ...(domain ? answer(domain, name) : refused('域名不在您的账号下')), ym: name };
      }),
    );
  }

  /** What an account holds, the newest first. */
  domainsOf({ uid }: Account): Domain[] {
    return [...this.domains.values()]
      .filter((domain) => domain.owner === uid && !domain.gone)
      .sort((a, b) => b.received - a.received);
  }

  /** The domain of this name if the account holds it; the name may have letters of any language. */
  ownDomain({ uid }: Account, name: string): Domain | undefined {
    const domain = this.domains.get(toAscii(name));
    return domain?.owner === uid && !domain.gone ? domain : undefined;
  }

  /** The names that are on sale, and those at auction. */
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

  /** What other people sell, and what expires. */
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
    for (const { domain } of [...this.drops.values()].slice(0, 40)) {
      const order = { id: this.newId(), domain, uid: this.trader.uid, price: random.pick([55, 79, 158]) };
      const state = random.pick(['waiting', 'waiting', 'caught', 'missed', 'in auction'] as const);
      this.backorders.set(order.id, { ...order, at: now - random.next() * 3 * DAY, state });
      if (state === 'waiting') continue;
      const held = auction(new SeededRandom(order.id), now, order.id, domain);
      this.hold(state === 'in auction' ? held : { ...held, ends: now - DAY });
    }
  }

  /** What was sold, taken off sale or deleted, and the auctions in which the trader takes part or did. */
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

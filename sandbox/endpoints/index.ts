import type { Form, Reply } from '../reply';
import type { Account, World } from '../world';
import { auctionMarket, myAuctions } from './auctions';
import { captcha } from './captcha';
import { collection } from './collection';
import { domains } from './domains';
import { dropMarket } from './drops';
import { fingerprints, fingerprintSignIn } from './fingerprints';
import { follows } from './follows';
import { forms } from './forms';
import { funds } from './funds';
import { groups } from './groups';
import { home, scannedCodes } from './home';
import { options } from './options';
import { protection } from './protection';
import { remarks } from './remarks';
import { sales } from './sales';
import { searches } from './searches';
import { signIn } from './sign_in';
import { start } from './start';
import { market, trade } from './trade';
import { user } from './user';

/** One visitor's stay, from cookie to cookie. Setting the account signs in, taking it away signs out. */
export interface Visit {
  account?: Account;
}

/** A visit of somebody who is signed in. */
export interface Session extends Visit {
  account: Account;
}

/** The envelope; few endpoints answer with a bare list. */
export type Answer = Reply | readonly object[];

export type Endpoint = (world: World, form: Form, session: Session) => Answer;
export type OpenEndpoint = (world: World, form: Form, visit: Visit) => Answer;

/** One row an endpoint. */
export const endpoints: Readonly<Record<string, Endpoint>> = {
  ...collection,
  ...domains,
  ...fingerprints,
  ...follows,
  ...funds,
  ...groups,
  ...myAuctions,
  ...options,
  ...protection,
  ...remarks,
  ...sales,
  ...scannedCodes,
  ...searches,
  ...trade,
  ...user,
};

/** Those that answer strangers too. */
export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  ...auctionMarket,
  ...captcha,
  ...dropMarket,
  ...fingerprintSignIn,
  ...forms,
  ...home,
  ...market,
  ...signIn,
  ...start,
};

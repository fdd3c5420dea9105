import type { Form, Reply } from '../reply';
import type { Account, World } from '../world';
import { user } from './account';
import { auctionMarket, myAuctions } from './auctions';
import { dropMarket } from './backorders';
import { captcha } from './captcha';
import { funds } from './funds';
import { home, scannedCodes } from './home';
import { market, trade } from './market';
import { options } from './options';
import { collection } from './portfolio/collection';
import { domains } from './portfolio/domains';
import { follows } from './portfolio/follows';
import { groups } from './portfolio/groups';
import { remarks } from './portfolio/remarks';
import { forms } from './search/forms';
import { searches } from './search/searches';
import { protection } from './security';
import { sales } from './selling';
import { fingerprints, fingerprintSignIn } from './sign_in/fingerprints';
import { signIn } from './sign_in/sign_in';
import { start } from './start';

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

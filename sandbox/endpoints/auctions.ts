import { domainToUnicode } from 'node:url';
import { aboutNames, among, coded, type Conditions, fitting, inOrder, numbers } from '../conditions';
import { done, type Form, pageOf } from '../reply';
import { type Account, type Auction, day, suffixOf, time } from '../world';
import { bidSettingsOf } from './bid_settings';
import type { Endpoint, OpenEndpoint } from './index';

export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'p/get_list_app': ({ auctions }, form) => {
    const running = [...auctions.values()].filter(isRunning);
    const found = inOrder(fitting(running, form, CONDITIONS), form, [
      priceOf,
      ({ ends }) => ends,
      ({ domain }) => domain.indexOf('.'),
    ]);
    return pageOf(found, form, (auction) => ({
      id: auction.id,
      ym: auction.domain,
      sysj: inWords(secondsLeft(auction)),
      qian: String(priceOf(auction)),
      jssj: time(auction.ends),
      cd: String(auction.domain.indexOf('.')),
      jj: '',
      jj_icon2: auction.id % 7 === 0 ? ['bd_rz', 'ymly'] : [],
    }));
  },
};

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /** Those that the user bids for; with `zt` 1 those that are over. */
  'user_main/jj_list': ({ auctions }, form, { account }) => {
    const mine = [...auctions.values()].filter(
      (auction) => offerOf(auction, account) && isRunning(auction) !== (form.zt === '1'),
    );
    const found = sorted(fitting(mine, form, { ...CONDITIONS, ...ownConditions(account) }), form);
    return pageOf(found, form, (auction) => rowOf(auction, account));
  },

  /** What their filter offers this account: from label to value. */
  'user_main/v_jj': ({ auctions }, _, { account }) => {
    const mine = [...auctions.values()].filter((auction) => offerOf(auction, account));
    const suffixes = [...new Set(mine.map(({ domain }) => suffixOf(domain)))];
    return {
      ...done,
      data: {
        xx: {
          ymhz: {
            不限: '',
            ...Object.fromEntries(suffixes.map((suffix) => [`.${domainToUnicode(suffix)}`, suffix])),
          },
          sclx: { 不限: '', Delete: '1', 预释放: '2', 用户拍卖: '3' },
        },
        yin: Number(bidSettingsOf(account).isHidden),
        nk: 0,
      },
    };
  },
};

const isRunning = ({ ends }: Auction): boolean => ends > Date.now();
const secondsLeft = ({ ends }: Auction): number => Math.max(0, Math.round((ends - Date.now()) / 1000));
const priceOf = ({ bids, start }: Auction): number => bids.at(-1)?.price ?? start;
/** The highest bid of an account. */
const offerOf = ({ bids }: Auction, { uid }: Account) => bids.findLast((bid) => bid.uid === uid);
const leads = ({ bids }: Auction, { uid }: Account): boolean => bids.at(-1)?.uid === uid;

/** The time left, at most so long or longer, in seconds. */
const TIMES: Readonly<Record<string, (seconds: number) => boolean>> = {
  999: (left) => left > 30,
  998: (left) => left > 60,
  995: (left) => left < 15 * 60,
  997: (left) => left < 30 * 60,
  996: (left) => left < 60 * 60,
};

const CONDITIONS: Conditions<Auction> = {
  ...aboutNames(({ domain }) => domain),
  ...numbers('qian', priceOf),
  ...numbers('jg', priceOf),
  jssj: (auction, value) => TIMES[value]?.(secondsLeft(auction)) ?? day(auction.ends) === value,
  /** How the domain came up for auction. */
  sclx: among(({ id, seller }) => (seller ? 3 : (id % 2) + 1)),
};

const ownConditions = (account: Account): Conditions<Auction> => ({
  myjj: () => true,
  yin: () => true,
  zt: () => true,
  sfcj: () => true,
  lxzt: coded({ 1: (auction) => leads(auction, account), 2: (auction) => !leads(auction, account) }),
  zts: coded({
    1: (auction) => leads(auction, account),
    2: (auction) => !leads(auction, account),
    3: () => false,
  }),
});

function sorted(found: Auction[], { field, order, zt }: Form): Auction[] {
  const of = field === 'qian' ? priceOf : ({ ends }: Auction) => ends;
  found.sort((a, b) => of(a) - of(b));
  return order === 'desc' || (!field && zt === '1') ? found.reverse() : found;
}

function inWords(seconds: number): string {
  const [days, hours, minutes] = [seconds / 86_400, (seconds / 3600) % 24, (seconds / 60) % 60].map(
    Math.floor,
  );
  return days ? `${days}天${hours}时` : hours ? `${hours}时${minutes}分` : `${minutes}分${seconds % 60}秒`;
}

function rowOf(auction: Auction, account: Account) {
  const { id, domain, step, ends } = auction;
  const price = priceOf(auction);
  const won = leads(auction, account);
  return {
    id,
    ym: domain,
    jssj: time(ends),
    sysj: secondsLeft(auction),
    shengsj_sc: inWords(secondsLeft(auction)),
    iflx: won ? 1 : 0,
    qian: String(price),
    zdqian: String(price + step),
    xqian: String(step),
    zdcj: String(offerOf(auction, account)?.price ?? ''),
    ...(!isRunning(auction) && { dbzt: won ? '得标' : '失标', fk: won ? '已付款' : '' }),
  };
}

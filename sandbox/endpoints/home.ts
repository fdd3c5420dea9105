import { done, pageOf } from '../reply';
import { day, type World } from '../world';
import { notices } from '../world/notices';
import type { Endpoint, OpenEndpoint } from './index';

/** What people look at most today: the drops that come next, and the auctions with most bids. */
const hottest = ({ drops, auctions }: World) => ({
  yd: [...drops.values()]
    .filter(({ at }) => at > Date.now())
    .sort((a, b) => a.at - b.at)
    .slice(0, 8)
    .map(({ domain }) => domain),
  jj: [...auctions.values()]
    .filter(({ ends }) => ends > Date.now())
    .sort((a, b) => b.bids.length - a.bids.length)
    .slice(0, 8)
    .map(({ id, domain, ends, bids, start }) => ({
      id: String(id),
      ym: domain,
      jssj: day(ends),
      qian: String(bids.at(-1)?.price ?? start),
      zcs_bf: String(bids.length),
    })),
});

export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'news/news_list': (_, form) =>
    pageOf(notices, form, ({ id, title, at }) => ({ dz: id, bt: title, sj: day(at).slice(5) })),

  'app/get_banner': ({ site }, { fs }) => {
    const banner = (id: string, path: string) => ({
      id,
      fs,
      imgurl: `${site.url}banners/${id}.svg`,
      url: path && site.url + path,
    });
    return { ...done, data: [banner('renewal', 'news/2045.htm'), banner('auction', 'help/89.htm')] };
  },

  'app/hot_ydjj': (world) => ({ ...done, data: hottest(world) }),
};

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /** Where a scanned link of the site's own leads; it opens no other. */
  'user_zh/app_ewm_sy': ({ site }, { url = '' }) => {
    const link = Buffer.from(url, 'base64').toString();
    if (!link.startsWith(site.url)) return { code: -1, msg: '无法识别的二维码' };
    return { ...done, data: { url: link, header: '1', cookie_set: '1' } };
  },
};

import { done, pageOf } from '../reply';
import { DAY, day, type World } from '../world';
import type { Endpoint, OpenEndpoint } from './index';

const NOTICES = [
  '关于元旦假期客服与财务结算安排的通知',
  '部分后缀续费价格将于下月起调整',
  '<b>抢注</b>通道升级完成',
  '双拼域名专场竞价即将开始',
  '关于防范冒充客服诈骗的提醒',
  '中文域名实名资料补充说明',
];

/** The page of the site on which a notice stands is its id. */
const notices = Array.from({ length: 46 }, (_, i) => ({
  id: String(2046 - i),
  title: i < NOTICES.length ? NOTICES[i]! : `第 ${46 - i} 期域名交易周报`,
  at: Date.now() - (i * 2 + 1) * DAY,
}));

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

export const home: Readonly<Record<string, OpenEndpoint>> = {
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

export const scannedCodes: Readonly<Record<string, Endpoint>> = {
  /** Where a scanned link of the site's own leads; it opens no other. */
  'user_zh/app_ewm_sy': ({ site }, { url = '' }) => {
    const link = Buffer.from(url, 'base64').toString();
    if (!link.startsWith(site.url)) return { code: -1, msg: '无法识别的二维码' };
    return { ...done, data: { url: link, header: '1', cookie_set: '1' } };
  },
};

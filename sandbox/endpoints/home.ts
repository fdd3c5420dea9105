/*
 * Answers requests for the news list, the home banners and scanned links. The first two work
 * without signing in, the last needs a session. Handlers only read the world and the request form,
 * so the order of calls doesn't matter.
 */
import { filterRows } from '../conditions';
import { done, pageOf } from '../reply';
import { formatDay } from '../world';
import { notices } from '../world/notices';
import type { Endpoint, OpenEndpoint } from './index';

export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'news/news_list': (_, form) =>
    pageOf(filterRows(notices, form), form, ({ id, title, at }) => ({
      dz: id,
      bt: title,
      sj: formatDay(at).slice(5),
    })),

  'app/get_banner': ({ site }, { fs }) => {
    const banner = (id: string, path: string) => ({
      id,
      fs,
      imgurl: `${site.url}banners/${id}.svg`,
      url: path && site.url + path,
    });
    return { ...done, data: [banner('renewal', 'news/2045.htm'), banner('auction', 'help/89.htm')] };
  },
};

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /** Checks a scanned link and returns where it leads. Links to other websites are refused. */
  'user_zh/app_ewm_sy': ({ site }, { url = '' }) => {
    // Node's decoder doesn't throw on malformed Base64. A damaged code turns into some other text,
    // which then has to pass the prefix test below.
    const link = Buffer.from(url, 'base64').toString();
    if (!link.startsWith(site.url)) return { code: -1, msg: '无法识别的二维码' };
    return { ...done, data: { url: link, header: '1', cookie_set: '1' } };
  },
};

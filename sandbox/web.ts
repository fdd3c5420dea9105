import { isAuthenticatorCode } from './authenticator';
import { CAPTCHA_PAGE } from './captcha';
import { ordersOf, payOrder } from './endpoints/funds/recharge';
import { demoOf } from './endpoints/promotion/promotion';
import { type File, pictureOf } from './pictures';
import { png } from './png';
import { formatDay, type World } from './world';
import { notices } from './world/notices';

const html = (title: string, text: string): File => ({
  type: 'text/html; charset=utf-8',
  body: `<!doctype html><meta name="viewport" content="width=device-width"><title>${title}</title>
<body style="margin: 0; padding: 16px; color: #161b2b; font: 16px/28px sans-serif">
<h1 style="margin: 0; font-size: 20px">${title}</h1>${text}${FOR_THE_APP}`,
});

/**
 * Sends two things to the parent window: the title of the page, and the app links that the user taps. Only the desktop
 * version of the app needs these messages, because it shows web pages in a frame.
 */
const FOR_THE_APP = `<script>
if (parent !== window) {
  parent.postMessage({ title: document.title }, '*');
  onclick = (event) => {
    const { href = '' } = event.target.closest('a') ?? {};
    if (/^(https?:|$)/.test(href)) return;
    event.preventDefault();
    parent.postMessage({ link: href }, '*');
  };
}
</script>`;

const banner = (title: string, text: string): File => ({
  type: 'image/svg+xml',
  body: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 716 160" preserveAspectRatio="none">
<linearGradient id="g"><stop stop-color="#1b2440"/><stop offset="1" stop-color="#2d4a8a"/></linearGradient>
<rect width="716" height="160" fill="url(#g)"/>
<g fill="none" stroke="#fff" opacity=".3"><circle cx="596" cy="80" r="34"/><circle cx="596" cy="80" r="62"/><circle cx="596" cy="80" r="96"/></g>
<g fill="#fff" font-family="sans-serif"><text x="32" y="74" font-size="32" font-weight="600">${title}</text><text x="32" y="114" font-size="24" opacity=".8">${text}</text></g>
</svg>`,
});

const FILES: Readonly<Record<string, (world: World, query: URLSearchParams) => File>> = {
  'captcha.html': () => ({ type: 'text/html; charset=utf-8', body: CAPTCHA_PAGE }),
  'captcha/solve': ({ captcha }) => ({ type: 'application/json', body: JSON.stringify(captcha.solve()) }),
  xcode: ({ pictures }) => ({ type: 'image/png', body: pictures.picture() }),

  /** The preview of a sale page template. */
  'user_ym/csy_demo': ({ trader }, query) => ({
    type: 'text/html; charset=utf-8',
    body: demoOf(trader, query.get('id') ?? ''),
  }),

  'banners/renewal.svg': () => banner('年末续费季', '一次续费满 50 个域名，立减 200 元'),
  'banners/auction.svg': () => banner('双拼专场', '今晚八点，一元起拍'),

  /**
   * A test page that calls the app: through the bridge of a web view, or by `postMessage` from the frame of the desktop
   * version.
   */
  'app_test.html': ({ site }) => {
    const call = (method: string, data: object) =>
      `(window.AppBridge ? AppBridge.call('${method}', ${JSON.stringify(data)}) : parent.postMessage('${JSON.stringify({ method, data })}', '*'))`;
    const button = (text: string, run: string) =>
      `<p><button onclick='${run.replaceAll("'", '&#39;')}'>${text}</button>`;
    return html(
      '测试',
      button('下载', call('download', { url: `${site.url}pub/test.png` })) +
        button('新消息', call('new_message', {})),
    );
  },

  /**
   * The regions for address forms. The keys are quoted irregularly on purpose, as in a script that was written by hand.
   */
  'user/layui/addllss.js': () => ({
    type: 'text/javascript; charset=utf-8',
    body: `layui.define(function (exports) {
  var threeSelectData = {
    北京: { val: 1, items: { 北京市: { val: 1, items: { 东城区: 100010, 西城区: 100032, }, }, }, },
    "浙江": { "items": { "杭州市": { "items": { "西湖区": "310012", "余杭区": "311100" } }, "宁波市": { items: { 海曙区: 315000 } } } },
  };
  exports('addllss', threeSelectData);
});`,
  }),

  /** The payment page of an order. Opening the page pays the order. */
  'pay_here.html': (world, query) => {
    const id = query.get('id') ?? '';
    payOrder(world, id);
    return html('支付', ordersOf(world).has(id) ? '<p>支付成功，请返回应用' : '<p>订单不存在');
  },

  /**
   * The page on which a user confirms a sign-in. The page may first ask for the code of the authenticator. A link on
   * the page leads back to the app.
   */
  'user/dlyz.html': ({ site, signInsWithoutCode }, query) => {
    const dltoken = query.get('dltoken') ?? '';
    const code = query.get('code') ?? undefined;
    if (isAuthenticatorCode(code)) signInsWithoutCode.delete(dltoken);
    if (signInsWithoutCode.has(dltoken)) {
      const wrong = code === undefined ? '' : '<p>动态码错误';
      return html(
        '登录验证',
        `<form><input type="hidden" name="dltoken" value="${dltoken}"><p><input name="code" placeholder="请输入MFA动态码" inputmode="numeric" autocomplete="off"> <button>验证</button></form>${wrong}`,
      );
    }
    const link = `${site.scheme}://app/javascript/login_by_verify?${new URLSearchParams({ dltoken }).toString()}`;
    return html('登录验证', `<a href="${link}">验证通过，返回应用</a>`);
  },
};

function article(id: string): File | undefined {
  const notice = notices.find((each) => each.id === id);
  if (!notice) return undefined;
  const text = '尊敬的用户，您好！<p>这是沙盒的公告，仅供演示和测试。';
  return html(notice.title.replaceAll(/<[^>]*>/g, ''), `<small>${formatDay(notice.at)}</small><p>${text}`);
}

/** The page with the poster of a listing, which browsers can download. */
function poster(id: string, { listings }: World): File | undefined {
  const listing = listings.get(Number(id));
  if (!listing) return undefined;
  const picture = png(160, 200, (x, y) => [31 + (y >> 1), 111 + (x >> 2), 235, 255]).toString('base64');
  const source = `data:image/png;base64,${picture}`;
  const text = `<div class="post_img"><img class="tu" width="100%" src="${source}"></div>
<p>${listing.price}元<p><a class="down" href="${source}" download>下载海报</a>`;
  return html(listing.domain, text);
}

/** Returns the page or picture at a path. Unknown pages and pictures get a placeholder. */
export function fileOf({ pathname, searchParams }: URL, accept: string, world: World): File | undefined {
  const path = pathname.slice(1);
  if (FILES[path]) return FILES[path](world, searchParams);
  const picture = pictureOf(path, world);
  if (picture) return picture;
  const [, listing] = /^poster\/(\d+)\.htm$/.exec(path) ?? [];
  if (listing) return poster(listing, world);
  const [, notice = ''] = /^news\/(\w+)\.htm$/.exec(path) ?? [];
  if (!accept.includes('text/html')) return undefined;
  return article(notice) ?? html('沙盒页面', `<p>这里是网站的页面：${path.replace(/[<&]/g, '')}`);
}

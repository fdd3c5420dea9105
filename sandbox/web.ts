import { png } from './png';
import type { World } from './world';

/** What a browser or a picture fetches: no envelope, and nothing that only the app sends. */
export interface File {
  readonly type: string;
  readonly body: string | Buffer;
}

const html = (title: string, text: string): File => ({
  type: 'text/html; charset=utf-8',
  body: `<!doctype html><meta name="viewport" content="width=device-width"><title>${title}</title>
<body style="font: 16px sans-serif; padding: 16px"><h3>${title}</h3>${text}`,
});

const FILES: Readonly<Record<string, (world: World, query: URLSearchParams) => File>> = {
  /** The picture captcha. */
  xcode: ({ pictures }) => ({ type: 'image/png', body: pictures.picture() }),

  /** Here a user confirms a sign-in that the server holds back; it ends in the app. */
  'user/dlyz.html': ({ site }, query) => {
    const link = `${site.scheme}://app/javascript/login_by_verify?${query.toString()}`;
    return html('登录验证', `<a href="${link}">验证通过，返回应用</a>`);
  },
};

/** The file of a path. Pages and pictures that nobody has written yet have a stand-in. */
export function fileOf({ pathname, searchParams }: URL, accept: string, world: World): File | undefined {
  const path = pathname.slice(1);
  if (FILES[path]) return FILES[path](world, searchParams);
  if (/\.(png|jpe?g)$/.test(path))
    return { type: 'image/png', body: png(96, 96, (x, y) => [120 + x, 150 + (y >> 1), 220, 255]) };
  return accept.includes('text/html') ? html('Sandbox', path.replace(/[<&]/g, '')) : undefined;
}

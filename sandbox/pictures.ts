import { existsSync, readFileSync } from 'node:fs';
import { encode } from 'uqr';
import { MENU_PICTURES } from './menu';
import { png } from './png';
import type { World } from './world';

/** A web page or a picture. Requests for files have no headers of the app, and the reply is the file itself. */
export interface File {
  readonly type: string;
  readonly body: string | Buffer;
}

const svg = (size: string, shapes: string): File => ({
  type: 'image/svg+xml',
  body: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size}">${shapes}</svg>`,
});

/** Returns one of the app's own pictures in the colours of the brand. Undefined if there is no such file. */
function artwork(name: string, { site }: World): File | undefined {
  const file = `assets/pictures/${name}.svg`;
  if (!existsSync(file)) return undefined;
  const [ink, colour] = site.scheme === 'sorvi' ? ['#3a2a28', '#ff4600'] : ['#2a3350', '#1f70eb'];
  const picture = readFileSync(file, 'utf8').replace('currentColor', ink!);
  return { type: 'image/svg+xml', body: picture.replaceAll(/var\(--accent,#\w+\)/g, colour!) };
}

/** The background colours of the shop logos. */
const GROUNDS = [
  '#1f5eff',
  '#0f766e',
  '#b4530a',
  '#7c3aed',
  '#be123c',
  '#334155',
  '#15803d',
  '#0369a1',
  '#a21caf',
];
/** The symbols of the shop logos, 96 × 96: mountains, waves, leaf, sun, cube, ring, gem, tree, sail. */
const MARKS = [
  '<path d="m14 70 22-36 12 18 9-13 25 31z"/>',
  '<path d="M16 42q8-10 16 0t16 0 16 0 16 0M16 58q8-10 16 0t16 0 16 0 16 0" fill="none" stroke="#fff" stroke-width="7" stroke-linecap="round"/>',
  '<path d="M24 72Q20 28 74 22q2 52-40 46l18-24-22 22z"/>',
  '<circle cx="48" cy="48" r="14"/><path d="M48 16v10M48 70v10M16 48h10M70 48h10M25 25l7 7M64 64l7 7M71 25l-7 7M32 64l-7 7" stroke="#fff" stroke-width="6" stroke-linecap="round"/>',
  '<path d="m48 18 26 14-26 14-26-14z"/><path d="m20 38 25 13v27L20 65z" opacity=".75"/><path d="M76 38 51 51v27l25-13z" opacity=".5"/>',
  '<path d="M48 20a28 28 0 1 0 28 28H62a14 14 0 1 1-14-14z"/><circle cx="68" cy="28" r="8"/>',
  '<path d="M32 24h32l14 18-30 34-30-34z"/><path d="M18 42h60M48 76 36 42l12-18 12 18z" fill="none" stroke="#000" stroke-opacity=".25" stroke-width="3" stroke-linejoin="bevel"/>',
  '<path d="m48 16 20 26H58l16 20H53v16H43V62H22l16-20H28z"/>',
  '<path d="M50 18v44H24z"/><path d="M56 30q20 14 18 32H56z" opacity=".7"/><path d="M18 68h60l-8 12H26z"/>',
];

/** Returns one of the 81 ready-made shop logos: 9 symbols on 9 background colours. */
function logo(id: number): File {
  const at = (id - 1 + 81) % 81;
  const ground = GROUNDS[(at + Math.floor(at / 9)) % 9]!;
  return svg('96 96', `<rect width="96" height="96" fill="${ground}"/><g fill="#fff">${MARKS[at % 9]}</g>`);
}

/** The gem that shows a seller's credit. Sellers with more credit have more gems. */
const gem = () =>
  svg(
    '24 24',
    '<path d="M6 3h12l5 7-11 11L1 10z" fill="#fc8908"/><path d="M1 10h22L12 21z" fill="#d96400"/>',
  );

/** The pictures for the kinds of notifications, by id. */
const NOTICES: Readonly<Record<string, string>> = {
  1: 'discover_icon_bid',
  2: 'discover_icon_rush',
  3: 'ic_agent_give_coupon',
  4: 'discover_icon_price',
};

/** Returns a QR code as a PNG file, because phones save it among their photos. */
function qrCode(text: string): File {
  const { data, size } = encode(text, { border: 2 });
  const scale = 10;
  const colourAt = (x: number, y: number) =>
    data[Math.floor(y / scale)]![Math.floor(x / scale)]
      ? ([0, 0, 0, 255] as const)
      : ([255, 255, 255, 255] as const);
  return { type: 'image/png', body: png(size * scale, size * scale, colourAt) };
}

/**
 * The functions that draw pictures, each with a pattern for the paths of its pictures. `which` is the part of the path
 * in parentheses, such as an id.
 */
const PICTURES: readonly (readonly [
  path: RegExp,
  draw: (which: string, world: World) => File | undefined,
])[] = [
  [
    /^pub\/app\/images\/home_menus\/(\w+)\.png$/,
    (name, world) => artwork(MENU_PICTURES[name] ?? name, world),
  ],
  [/^(?:pub\/img\/dplogo|user\/style\/res\/dp_logo)\/(\d+)\.png$/, (id) => logo(Number(id))],
  [/^pub\/img\/credit\/(gem)\.png$/, gem],
  [/^pub\/img\/notice\/(\d+)\.png$/, (id, world) => artwork(NOTICES[id] ?? '', world)],
  [/^pub\/img\/(?:kf|wx)\/([\w-]+)\.png$/, (id, { site }) => qrCode(`${site.url}contact/${id}`)],
];

/**
 * Returns the picture at a path. For an unknown PNG or JPEG file, returns a placeholder. For any other unknown path,
 * returns undefined.
 */
export function pictureOf(path: string, world: World): File | undefined {
  for (const [pattern, draw] of PICTURES) {
    const [, which] = pattern.exec(path) ?? [];
    const picture = which && draw(which, world);
    if (picture) return picture;
  }
  return /\.(png|jpe?g)$/.test(path)
    ? { type: 'image/png', body: png(96, 96, (x, y) => [120 + x, 150 + (y >> 1), 220, 255]) }
    : undefined;
}

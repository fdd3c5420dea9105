import { domainToASCII } from 'node:url';
import type { SeededRandom } from './random';

/** The prices of each suffix in yuan: one year of renewal, and redemption after expiry. */
export const SUFFIXES: Readonly<Record<string, { readonly renewal: number; readonly redemption: number }>> = {
  com: { renewal: 79, redemption: 980 },
  cn: { renewal: 35, redemption: 450 },
  net: { renewal: 89, redemption: 980 },
  'com.cn': { renewal: 35, redemption: 450 },
  top: { renewal: 29, redemption: 600 },
  xyz: { renewal: 85, redemption: 600 },
  cc: { renewal: 55, redemption: 700 },
  vip: { renewal: 78, redemption: 700 },
  'xn--fiqs8s': { renewal: 280, redemption: 900 },
};

export const suffixOf = (name: string): string => name.slice(name.indexOf('.') + 1);

const OFTEN = { com: 44, cn: 26, net: 7, 'com.cn': 6, top: 5, xyz: 4, cc: 4, vip: 4 };

const SYLLABLES =
  'an bai bao bei bo chang chen cheng da dao dong fang fei feng fu gang gao guang hai han hao he heng hong hua huan jia jian jin jing ju kai kang lan le li lian ling long lu mei min ming nan ning ping qi qian qing quan ren rong rui shan sheng shi shu tai tang tao tian ting tong wan wei wen xi xin xing ya yan yang yi ying yong you yu yuan yue yun ze zhan zheng zhi zhong zhou zhu zi'.split(
    ' ',
  );
const WORDS =
  'amber arbor basin birch bright cedar cinder cliff clover cobalt copper coral dawn delta drift ember fern field flint frost glade grove harbor hazel hollow indigo ivory juniper lantern ledge linen lumen maple meadow mint moss north oak onyx orchard pebble pine quarry quill raven reed ridge river saddle sage shore slate sparrow spruce stone summit thistle timber topaz vale willow wren'.split(
    ' ',
  );
const CHINESE =
  '茶叶 山水 书房 云海 花园 木工 竹林 青石 古镇 果园 远山 晨光 南风 棋社 瓷器 渔村 灯塔 麦田 春雨 秋月 石桥 画室 米铺 面馆 松林 湖畔 布艺 陶坊 雪山 清泉'.split(
    ' ',
  );

type Kind = (random: SeededRandom) => string;

const word: Kind = (random) => random.pick(SYLLABLES) + random.pick(SYLLABLES);
const digits: Kind = (random) => String(random.whole(1000, 999_999));
const letters: Kind = (random) =>
  Array.from({ length: random.whole(4, 5) }, () => random.pick([...'bcdfghjklmnpqrstwxyz'])).join('');

const KINDS: Readonly<Record<string, Kind>> = {
  two: word,
  three: (random) => word(random) + random.pick(SYLLABLES),
  english: (random) => random.pick(WORDS) + random.pick(WORDS),
  digits,
  letters,
  mixed: (random) => random.pick(WORDS) + random.whole(1, 999),
};
const KINDS_OFTEN = { two: 22, three: 24, english: 20, digits: 14, letters: 12, mixed: 6, chinese: 4 };

/** Returns a random domain name in ASCII. */
export function domainName(random: SeededRandom): string {
  const kind = random.weighted(KINDS_OFTEN);
  if (kind !== 'chinese') return `${KINDS[kind]!(random)}.${random.weighted(OFTEN)}`;
  const name = random.pick(CHINESE) + random.pick(CHINESE);
  return domainToASCII(`${name}.${random.pick(['com', 'cn', '中国'])}`);
}

/** Converts a domain name to ASCII (Punycode). Returns the input if that fails. */
export const toAscii = (name: string): string => domainToASCII(name.trim()) || name;

/**
 * The website history of a domain: for how many years it had a website, whether web archives have copies of the
 * website, and whether it had an ICP filing.
 */
export function historyOf(name: string) {
  const chance = [...name].reduce((sum, letter) => (sum * 31 + letter.codePointAt(0)!) % 999_983, 7);
  return { years: chance % 13, archived: chance % 3 === 0, filed: chance % 5 === 0 };
}

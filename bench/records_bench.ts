/*
 * Turns 10,000 sample rows into 200 JSON replies of 50 rows, and times how long it takes to read
 * them all, once with the app's parser and record reader and once with `JSON.parse`. The texts are
 * made before the timing starts, so only the reading counts.
 */
import { MyDomain } from '#/api/portfolio/domains';
import { pageOf } from '#/api/replies';
import { parseJson } from '#/base/json';
import type { JsonObject } from '#/base/record';
import { type Result, timeOf } from './measure';

const PAGE = 50;

/**
 * Measures how long 10,000 domain rows with 34 fields take from the server's JSON to records. Compares it with
 * `JSON.parse` alone.
 */
export default async function records(): Promise<readonly Result[]> {
  const read = pageOf(MyDomain);
  const rows = Array.from({ length: 10_000 }, (_, i) => row(i));
  const pages = (more: object) =>
    Array.from({ length: rows.length / PAGE }, (_, page) =>
      JSON.stringify({ code: 1, count: 10_000, data: rows.slice(page * PAGE, (page + 1) * PAGE), ...more }),
    );
  // The numeric key is added to each reply, not to its rows. JavaScript lists such keys first, so
  // the text begins with `{"2024":"x","code":1`.
  const texts = { '10,000 domains': pages({}), 'the same with numeric keys': pages({ 2024: 'x' }) };
  const results: Result[] = [];
  for (const [name, replies] of Object.entries(texts)) {
    // One run reads all 200 replies. 50 runs warm up, and the next 50 are measured.
    const own = await timeOf(() => replies.map((json) => read(parseJson(json) as JsonObject)), 50);
    const plain = await timeOf(() => replies.map((json) => JSON.parse(json) as unknown), 50);
    results.push(
      { name: `${name} read to records`, value: own, unit: 'ms' },
      { name: '  by JSON.parse alone', value: plain, unit: 'ms' },
      { name: '  records / JSON.parse', value: own / plain, unit: 'times', aim: 3 },
    );
  }
  return results;
}

/**
 * Parsing an empty object gives the default of each field, and the values below replace some of
 * them. Rows 0, 3, 6 and so on have a remark.
 */
const row = (i: number): MyDomain => ({
  ...MyDomain.parse({}),
  id: String(7_000_000 + i),
  ym: `domain-${i}.example`,
  bz: i % 3 ? '' : `备注 ${i}`,
  dns: 'ns1.registrar.example,ns2.registrar.example',
  zcs: '示例注册商',
  zcs2: '示例注册商',
  zt_txt: '正常',
  ymfz: '默认分组',
  zcsj: '2019-03-14 09:26:53',
  rksj: '2023-11-02 18:40:00',
  dqsj: '2027-03-14 09:26:53',
  okscsj: '2019-03-19 09:26:53',
  xfjg: '69',
  shjg: '690',
  xf_tian: -30,
});

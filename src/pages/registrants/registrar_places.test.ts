/*
 * Tests `parseScript()` with small scripts: one that has to be read despite its loose syntax, and
 * a table of broken ones with the error that each has to cause.
 */
import { expect, test } from 'vitest';
import { parseScript } from './registrar_places';

const declared = (object: string) => `;var threeSelectData = ${object}; run()`;
/**
 * Flattens the result for short comparisons: a district becomes one string, such as "东城区" and
 * "100010" as "东城区100010".
 */
const named = (script: string) =>
  parseScript(script).map(({ province, cities }) => [
    province,
    ...cities.map(({ city, district }) => [city, ...district.map(({ area, areaid }) => area + areaid)]),
  ]);

// "空" has no districts and "海外" has no cities, so both are missing from the expected result.
test('parseScript() reads the places from a JavaScript object, even with unquoted keys and trailing commas', () => {
  const script = declared(
    '{ 北京: { val: 1, items: { 空: { items: {} }, 市区: { items: { 东城区: 100010, "西城区": "100032", }, }, } }, 海外: { items: {} } }',
  );
  expect(named(script)).toEqual([['北京', ['市区', '东城区100010', '西城区100032']]]);
});

test.each([
  ['', 'Missing threeSelectData declaration'],
  ['var threeSelectData = []', 'Missing threeSelectData object start'],
  [declared('{ a: {'), 'Unclosed threeSelectData object'],
  [declared('{ a: alert(1) }'), 'threeSelectData is not a valid object'],
  [declared('{ a: 1 }'), 'Invalid map at a'],
  [declared('{ a: { items: { b: {} } } }'), 'Invalid map at a.b.items'],
  [declared('{}'), 'threeSelectData is empty'],
])('parseScript() refuses "%s"', (script, why) => {
  expect(() => parseScript(script)).toThrow(why);
});

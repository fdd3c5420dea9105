import { readdirSync, readFileSync } from 'node:fs';
import { parseSync, Visitor } from 'vite';
import { expect, test } from 'vitest';
import { byLanguage, loadLanguage, t, tServer } from './i18n';

/** Returns all Chinese texts in the app's source code. Leaves out the gallery, and the surnames in `identity.ts`. */
function textsOfSource(): ReadonlySet<string> {
  const texts = new Set<string>();
  const take = (text: unknown) => typeof text === 'string' && /\p{Script=Han}/u.test(text) && texts.add(text);
  const visitor = new Visitor({
    Literal: ({ value }) => void take(value),
    TemplateElement: ({ value }) => void take(value.cooked),
    Property: ({ key }) => void take('name' in key && key.name),
  });
  for (const file of readdirSync('src', { recursive: true, encoding: 'utf8' }))
    if (/^(?!gallery|base\/identity).*(?<!\.test)\.tsx?$/.test(file))
      visitor.visit(parseSync(file, readFileSync(`src/${file}`, 'utf8')).program);
  return texts;
}

const TEXTS = textsOfSource();

test('for zh-HK, t() and tServer() convert the same characters, with a few exceptions', async () => {
  await loadLanguage('zh-HK');
  const characters = new Set([...TEXTS].join(''));
  const unconverted = [...characters].filter((each) => tServer(each) !== each && t(each) === each);
  // These characters are converted only in certain phrases. If another character appears here, it is missing in
  // `zh_hk.json`.
  expect(unconverted.sort()).toEqual([...'只挝板澜致']);
});

test('t() returns the traditional texts that zh_hk_expected.tsv lists', async () => {
  const pairs = readFileSync('src/base/zh_hk_expected.tsv', 'utf8')
    .split('\n')
    .filter(Boolean)
    .map((line) => line.replaceAll('\\n', '\n').split('\t') as [simplified: string, traditional: string]);
  await loadLanguage('zh-HK');
  expect(pairs.filter(([simplified, traditional]) => t(simplified) !== traditional)).toEqual([]);
  const gone = pairs.filter(([simplified]) => !TEXTS.has(simplified));
  expect(gone, 'the app no longer has these texts: remove them from the list').toEqual([]);

  expect(t('金牌会员 · 永久'), 'a text made of several parts').toBe('金牌會員 · 永久');
  expect(t('已选择{count}个域名', { count: '关' }), 'values are not converted').toBe('已選擇关個域名');
});

test('if a text has no version for zh-HK, byLanguage() converts the Chinese text to traditional characters', async () => {
  const send = () => byLanguage({ 'zh-CN': '获取验证码', 'en-US': 'Get Code' });
  const shown: string[][] = [];
  for (const each of ['zh-CN', 'zh-HK', 'en-US'] as const) {
    await loadLanguage(each);
    shown.push([send(), t('操作失败')]);
  }
  expect(shown).toEqual([
    ['获取验证码', '操作失败'],
    ['獲取驗證碼', '操作失敗'],
    ['Get Code', '操作失败'],
  ]);
});

test('tServer() converts a text from the server to traditional characters for zh-HK, but not for English', async () => {
  await loadLanguage('zh-HK');
  expect(tServer('为么里 OK迭叠')).toBe('爲麽裏 OK叠疊');
  const missing = [...new Set([...TEXTS].join(''))].filter(
    (each) => t(each) !== each && tServer(each) === each,
  );
  expect(missing.sort().join(''), 'only t() converts these characters').toBe('制占布征志松注着');
  await loadLanguage('en-US');
  expect(tServer('为么里')).toBe('为么里');
});

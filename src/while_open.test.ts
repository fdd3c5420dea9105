import { readdirSync, readFileSync } from 'node:fs';
import { parseAst } from 'vite';
import { expect, test } from 'vitest';

interface Node {
  readonly type: string;
  readonly start: number;
  readonly end: number;
  readonly callee?: Node;
  readonly arguments?: readonly Node[];
  readonly argument?: Node;
  readonly id?: Node;
  readonly init?: Node;
  readonly key?: Node;
  readonly value?: Node;
}

const api = import.meta.glob<Record<string, unknown>>(['./api/**/*.ts', '!**/*.test.ts'], { eager: true });
const calls = new Set(
  Object.values(api).flatMap((file) =>
    Object.entries(file).flatMap(([name, own]) => (typeof own === 'function' && 'with' in own ? [name] : [])),
  ),
);
/**
 * The names of functions that open a dialog or a page. Alerts, messages about replies and the loading cover aren't
 * included, because they may be shown at any time.
 */
const SHOWS =
  /^(?:ask|open|searchDomains|confirmAndSend|confirmChecked)$|^(?:ask|open|show(?!Alert|Answer|Loading))[A-Z]/;
/**
 * Calls that wait for the user's answer. After such a call, the code needn't check whether its page is still open.
 * Either the page was open when the user answered, or the user has closed the page on purpose.
 */
const ANSWERS =
  /^(?:(?:ask|show(?!Alert|Answer))\w*|searchDomains|confirmAndSend|confirmChecked|ensureSignedIn)\(/;

/**
 * Properties that may contain an API call without `whileOpen`. Lists and resources pass the `signal` of the page to
 * `load` and `find`. `idempotentCall` only names the call of a batch, and sends nothing.
 */
const TAKES_SIGNAL = /^(?:load|find|idempotentCall)$/;

const isFunction = (node?: Node | null): node is Node => /Function/.test(node?.type ?? '');

/**
 * Returns the calls in a file that lack `whileOpen`. They open a dialog or a page, or send a request. Without
 * `whileOpen`, they would do this even after their page has been closed.
 *
 * In a class, every such call is returned. In other functions, only calls after an `await` are returned, because the
 * page can be closed during an `await`. An `await` for the user's answer doesn't count.
 *
 * Functions that open something before their first `await` are added to `shows`. Classes must call these functions
 * through `whileOpen`.
 */
function free(file: string, shows: Set<string>): readonly string[] {
  const source = readFileSync(file, 'utf8');
  const textOf = (part?: Node) => source.slice(part?.start, part?.end);
  const found: string[] = [];
  const imported = [...source.matchAll(/^import \{([^}]*)\} from '(?:\.|#\/(?:pages|views))/gm)].join();
  const isImported = (name: string) => new RegExp(`\\b${name}\\b`).test(imported);
  let hasWaited = false;
  const enter = (own: Node, isInClass: boolean, name: string): void => {
    const before = hasWaited;
    hasWaited = false;
    for (const part of Object.values(own)) visit(part, isInClass, name);
    hasWaited = before;
  };
  const visit = (node: unknown, isInClass: boolean, home = ''): void => {
    if (Array.isArray(node)) return node.forEach((each) => visit(each, isInClass, home));
    if (typeof node !== 'object' || node === null || !('type' in node)) return;
    const { type, start, callee, arguments: given, argument, id, init, key, value } = node as Node;
    const called = callee ? textOf(callee) : '';
    const note = (name: string) => found.push(`${file}:${source.slice(0, start).split('\n').length} ${name}`);
    if (/^(?:this\.)?whileOpen$/.test(called)) return;
    // In `{ send: giveCoupon }`, the API call gets the new name `send`. This test can't recognize a call of `send`, so
    // `whileOpen` must already be used here.
    if (isInClass && /Property/.test(type) && calls.has(textOf(value)) && !TAKES_SIGNAL.test(textOf(key)))
      note(textOf(value));
    // A batch run continues after its page is closed. So its requests must not end with the page.
    if (/Run$|^sendLines$|^this\.\w+\.send$/.test(called)) {
      for (const [, name = ''] of textOf(node as Node).matchAll(/\bwhileOpen\((?:this\.page, )?(\w+)/g))
        if (calls.has(name)) note(`${name} in a run`);
      // Without the `options`, the app doesn't know what the user could see when they started the batch.
      const [, order = ''] = /\bidempotentCall: (\w+)/.exec(textOf(node as Node)) ?? [];
      if (order && new RegExp(`\\b${order}\\(`).test(textOf(node as Node))) note(`${order} without options`);
      return;
    }
    const [, name = '', withOptions] = /^(\w+)(\.with)?$/.exec(called) ?? [];
    const words = (given ?? []).map(textOf).join();
    const endsWithPage = withOptions
      ? /^\w+$|\.\.\.options|\bsignal\b/.test(words)
      : /^this\b(?!\.args)/.test(words);
    const doesShow =
      SHOWS.test(name) || shows.has(`${file} ${name}`) || (isImported(name) && shows.has(name));
    if ((calls.has(name) || (doesShow && !withOptions)) && !endsWithPage) {
      if (isInClass || hasWaited) note(name);
      else if (home && doesShow) {
        shows.add(`${file} ${home}`);
        if (new RegExp(`^export .* ${home}\\b`, 'm').test(source)) shows.add(home);
      }
    }
    if (isFunction(init)) enter(init, isInClass, textOf(id));
    else if (isFunction(node as Node)) enter(node as Node, isInClass, id ? textOf(id) : '');
    else for (const part of Object.values(node)) visit(part, isInClass || type === 'ClassBody', home);
    if (type === 'AwaitExpression' && !ANSWERS.test(textOf(argument))) hasWaited = true;
  };
  visit(parseAst(source, { lang: file.endsWith('x') ? 'tsx' : 'ts' }).body, false);
  return found;
}

test('page logic opens dialogs and pages and sends requests only through whileOpen()', () => {
  const files = ['src/pages', 'src/views'].flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((file) => `${folder}/${file}`),
  );
  const shows = new Set<string>();
  const all = () =>
    files.filter((file) => /(?<!\.test)\.tsx?$/.test(file)).flatMap((file) => free(file, shows));
  for (let count = -1; count < shows.size; all()) count = shows.size;
  expect(all(), 'wrap these calls in whileOpen(), but none in a batch run').toEqual([]);
});

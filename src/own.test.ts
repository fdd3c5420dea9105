import { readdirSync, readFileSync } from 'node:fs';
import { parseAst } from 'vite';
import { expect, test } from 'vitest';

interface Node {
  readonly type: string;
  readonly start: number;
  readonly end: number;
  readonly callee?: Node;
  readonly arguments?: readonly Node[];
}

const api = import.meta.glob<Record<string, unknown>>(['./api/**/*.ts', '!**/*.test.ts'], { eager: true });
const calls = new Set(
  Object.values(api).flatMap((file) =>
    Object.entries(file).flatMap(([name, own]) => (typeof own === 'function' && 'with' in own ? [name] : [])),
  ),
);
/** What shows something is called so; what only says something may do that at any time. */
const SHOWS = /^(?:ask|open|toWeb|toNamed|searchDomains)$|^(?:ask|open|show)(?!Amount)[A-Z]/;

/** Where a class shows or sends something that doesn't end with its page. */
function free(file: string): readonly string[] {
  const source = readFileSync(file, 'utf8');
  const found: string[] = [];
  const visit = (node: unknown, isInClass: boolean): void => {
    if (Array.isArray(node)) return node.forEach((each) => visit(each, isInClass));
    if (typeof node !== 'object' || node === null || !('type' in node)) return;
    const { type, start, callee, arguments: given } = node as Node;
    const textOf = (part?: Node) => source.slice(part?.start, part?.end);
    const called = callee ? textOf(callee) : '';
    const note = (name: string) => found.push(`${file}:${source.slice(0, start).split('\n').length} ${name}`);
    if (/^(?:this\.)?own$/.test(called)) return;
    // Runs go on, or end by themselves, and tell how: no call of theirs ends with the page.
    if (/Run$|^sendLines$|^this\.\w+\.send$/.test(called)) {
      for (const [, name = ''] of textOf(node as Node).matchAll(/\bown\((?:this\.page, )?(\w+)/g))
        if (calls.has(name)) note(`${name} in a run`);
      return;
    }
    const [, name = '', inManner] = /^(\w+)(\.with)?$/.exec(called) ?? [];
    const words = (given ?? []).map(textOf).join();
    const endsWithPage = inManner
      ? /^\w+$|\.\.\.manner|\bsignal\b/.test(words)
      : /^this\b(?!\.args)/.test(words);
    if (isInClass && (calls.has(name) || (SHOWS.test(name) && !inManner)) && !endsWithPage) note(name);
    for (const part of Object.values(node)) visit(part, isInClass || type === 'ClassBody');
  };
  visit(parseAst(source, { lang: file.endsWith('x') ? 'tsx' : 'ts' }).body, false);
  return found;
}

test('what the logic of a page shows or sends is its own', () => {
  const files = ['src/pages', 'src/views'].flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((file) => `${folder}/${file}`),
  );
  expect(files.filter((file) => /(?<!\.test)\.tsx?$/.test(file)).flatMap(free)).toEqual([]);
});

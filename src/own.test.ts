import { readdirSync, readFileSync } from 'node:fs';
import { parseAst } from 'vite';
import { expect, test } from 'vitest';

type Node = { readonly type: string; readonly start: number; readonly end: number } & Readonly<
  Record<string, unknown>
>;

const api = import.meta.glob<Record<string, unknown>>(['./api/**/*.ts', '!**/*.test.ts'], { eager: true });
const calls = new Set(
  Object.values(api).flatMap((file) =>
    Object.entries(file).flatMap(([name, own]) => (typeof own === 'function' && 'with' in own ? [name] : [])),
  ),
);
/** What shows something is called so; what only says something may do that at any time. */
const SHOWS = /^(?:ask|open|toWeb|toNamed|searchDomains)$|^(?:ask|open|show)[A-Z]/;

/** Where a page shows or sends something that doesn't end with it. */
function free(file: string): readonly string[] {
  const source = readFileSync(file, 'utf8');
  const found: string[] = [];
  const textOf = ({ start, end }: Node) => source.slice(start, end);

  const visit = (node: unknown, isInClass: boolean, isInRun: boolean): void => {
    if (Array.isArray(node)) return node.forEach((each) => visit(each, isInClass, isInRun));
    if (typeof node !== 'object' || node === null || !('type' in node)) return;
    const { type, callee, arguments: given = [] } = node as Node;
    const inClass = isInClass || type === 'ClassBody';
    const called = type === 'CallExpression' || type === 'NewExpression' ? textOf(callee as Node) : '';
    // A run goes on, and tells by itself how it ended.
    const inRun = isInRun || /Run$|^sendLines$/.test(called);
    const [, name = '', manner = ''] = /^(\w+)(?:\.with\(([^]*)\))?$/.exec(called) ?? [];
    const isCall = calls.has(name) && !inRun && !/^\w+$|\.\.\.manner|\bsignal\b/.test(manner);
    const takesPage = (given as readonly Node[]).some((each) => /^this$|^this\.page$/.test(textOf(each)));
    if (inClass && (isCall || (SHOWS.test(name) && !manner)) && !takesPage) {
      const line = source.slice(0, (node as Node).start).split('\n').length;
      found.push(`${file}:${line} ${name}`);
    }
    for (const part of Object.values(node)) visit(part, inClass, inRun);
  };
  visit(parseAst(source, { lang: file.endsWith('x') ? 'tsx' : 'ts' }).body, false, false);
  return found;
}

test('what the logic of a page shows or sends is its own', () => {
  const files = ['src/pages', 'src/views'].flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((file) => `${folder}/${file}`),
  );
  expect(files.filter((file) => /(?<!\.test)\.tsx?$/.test(file)).flatMap(free)).toEqual([]);
});

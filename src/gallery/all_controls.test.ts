import { expect, test } from 'vitest';

const sources = (files: Readonly<Record<string, string>>): string => Object.values(files).join('\n');
const scenes = sources(import.meta.glob('./*.tsx', { query: '?raw', import: 'default', eager: true }));
const drawn = sources(
  import.meta.glob(['../ui/**/*.tsx', '../views/**/*.tsx'], {
    query: '?raw',
    import: 'default',
    eager: true,
  }),
);
const controls = sources(
  import.meta.glob('../ui/**/*.tsx', { query: '?raw', import: 'default', eager: true }),
);

test('each control of src/ui appears in the gallery, directly or inside another control', () => {
  const parts = new Map(
    drawn
      .split(/^(?=(?:export )?(?:async )?(?:const|function|class) )/m)
      .map((part) => [/(?:const|function|class) (\w+)/.exec(part)?.[1] ?? '', part]),
  );
  const shown = new Set<string>();
  const visit = (source: string) => {
    for (const [name] of source.matchAll(/\b[a-zA-Z]\w+/g)) {
      if (shown.has(name) || !parts.has(name)) continue;
      shown.add(name);
      visit(parts.get(name)!);
    }
  };
  visit(scenes);
  const all = [...controls.matchAll(/^export (?:const|function) ([A-Z][a-z]\w+)/gm)].map(([, name]) => name!);
  expect(all.filter((name) => !shown.has(name))).toEqual([]);
});

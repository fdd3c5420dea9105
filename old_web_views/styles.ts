import { type Selector, transform } from 'lightningcss';
import type { Plugin } from 'vite';

/** An element that matches `subject` gets an attribute if it has one of the elements `inside`: see `support.ts`. */
export type Has = readonly [subject: string, inside: readonly string[]];

/** Styles that only old web views need. The numbers are the versions of Chromium that don't need them any more. */
const BEFORE = `
/* 75: a column of a page that gets more content later covers the parts below. */
[data-bottom] > [style*='direction: column']:not([style*=' flex: ']) { flex: none }
/* 86: everything that has the focus gets an outline. */
:focus { outline: 0 }
/* 88: an element with an \`aspectRatio\` has no height. \`functions.ts\` sets \`--shape\`. */
[style*='--shape'] { position: relative }
[style*='--shape']::before { display: block; padding-top: calc(100% / (var(--shape))); content: '' }
[style*='--shape'] > * { position: absolute; top: 0; left: 0; width: 100%; height: 100% }
/* 102: the attribute \`inert\` has no effect. */
[inert], [inert] * { pointer-events: none !important }
/* 103: a line of 17.99 px is only 17 px high. This is the line height of a font of 13 px. */
[style*='line-height: 1.38462'] { line-height: 1.3847 !important }
`;

/** Adds a second style sheet to the build, `….old.css`: the same styles, in forms that the version `oldest` knows. */
export const oldStyles = (oldest: number): Plugin => ({
  name: 'old-styles',
  enforce: 'post',
  generateBundle(_, bundle) {
    for (const file of Object.values(bundle))
      if (file.type === 'asset' && file.fileName.endsWith('.css'))
        this.emitFile({
          type: 'asset',
          fileName: file.fileName.replace(/css$/, 'old.css'),
          source: olderForm(String(file.source), { chrome: oldest << 16 }),
        });
  },
});

function olderForm(css: string, targets: { readonly chrome: number }): string {
  const marks: string[] = [];
  const print = (selector: Selector): string => {
    const code = Buffer.from('a{top:0}');
    const rule = transform({
      filename: '',
      code,
      minify: true,
      targets,
      visitor: { Selector: () => selector },
    });
    return String(rule.code).split('{')[0]!;
  };
  /** Replaces each `:has(…)` with an attribute. `outer` is the part of the selector before a `:not(…)`. */
  const withoutHas = (selector: Selector, outer: Selector = []): Selector => {
    const own: Selector = [];
    for (const part of selector) {
      const before = [...outer, ...own];
      if (part.type === 'pseudo-class' && (part.kind === 'is' || part.kind === 'not')) {
        const around = part.kind === 'not' ? before : [];
        const selectors = part.selectors.map((each) => withoutHas(each, around));
        // Before version 88, a `:not` can contain only one selector.
        if (part.kind === 'not') own.push(...selectors.map((each) => ({ ...part, selectors: [each] })));
        else own.push({ ...part, selectors });
      } else if (part.type === 'pseudo-class' && part.kind === 'has') {
        if (before.at(-1)?.type === 'combinator') before.push({ type: 'universal' });
        const mark = JSON.stringify([print(before), part.selectors.map(print)] satisfies Has);
        if (!marks.includes(mark)) marks.push(mark);
        own.push({ type: 'attribute', name: `has-${marks.indexOf(mark)}` });
      } else {
        own.push(part);
      }
    }
    return own;
  };

  const { code } = transform({
    filename: '',
    code: Buffer.from(BEFORE + css),
    minify: true,
    targets,
    visitor: {
      Selector: (selector) => withoutHas(selector),
      Declaration: {
        // Before version 80, only `word-break` breaks a long word anywhere.
        'overflow-wrap': (own) => {
          const raw = own.value === 'anywhere' ? 'break-word' : 'normal';
          return [own, { property: 'word-break', raw }];
        },
      },
    },
  });
  // Before version 79, Chromium drops `min()` while it reads the style sheet, unless the value also contains `var()`.
  const kept = String(code).replace(/:(min\([^;}]+)/g, ':var(--none,$1)');
  return `${kept}:root{--has:${JSON.stringify(`[${marks.join()}]`)}}`;
}

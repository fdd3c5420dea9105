import { useEffect, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import css from './skeleton.module.css';

interface SkeletonProps {
  /** Lines of a list, offers of a market, folded or not, cards of a list, or the cards of a page with its fields. */
  readonly of?: 'rows' | 'folded' | 'offers' | 'cards' | 'fields';
  /** They can be selected. */
  readonly selectable?: boolean;
  readonly count?: number;
  /** How many fields each card has. */
  readonly fields?: readonly number[];
  /** The place is in sight already: it would move if they came later. */
  readonly immediate?: boolean;
}

const AT_ONCE_MS = 100;

/** Stand for what is on its way, in its shape, unless it comes at once. */
export function Skeleton({
  of: shape = 'rows',
  selectable = false,
  fields = [5, 5, 5],
  count,
  immediate = false,
}: SkeletonProps) {
  const [shown, show] = useState(immediate);
  useEffect(() => {
    const timer = setTimeout(() => show(true), AT_ONCE_MS);
    return () => clearTimeout(timer);
  }, []);
  if (!shown) return null;
  const Shape = SHAPES[shape];
  const length = shape === 'fields' ? fields.length : (count ?? (shape === 'folded' ? 20 : 10));
  return (
    <div
      class={css.skeleton}
      data-of={shape}
      data-selectable={selectable}
      role="status"
      aria-label={t('加载中...')}
    >
      {Array.from({ length }, (_, at) => (
        <Shape key={at} of={KINDS[at % KINDS.length]!} fields={fields[at]} />
      ))}
    </div>
  );
}

interface Kind {
  /** Of the name, in pixels. */
  readonly width: number;
  readonly tags: readonly number[];
}
const KINDS: readonly Kind[] = [
  { width: 132, tags: [36, 24] },
  { width: 164, tags: [36] },
  { width: 108, tags: [36, 36] },
  { width: 188, tags: [36] },
  { width: 124, tags: [36, 24] },
];

/** A line of them, each so many pixels wide. */
const line = (...widths: readonly number[]) => widths.map((width, at) => <i key={at} style={{ width }} />);

interface ShapeProps {
  readonly of: Kind;
  readonly fields?: number;
}

const SHAPES = {
  rows: ({ of: { width, tags } }: ShapeProps) => (
    <div class={css.row}>
      <p>{line(width, 66)}</p>
      <p class={css.tags}>{line(...tags)}</p>
    </div>
  ),
  folded: ({ of: { width } }: ShapeProps) => (
    <div class={css.row}>
      <p>{line(width, 48)}</p>
    </div>
  ),
  offers: ({ of: { width } }: ShapeProps) => (
    <div class={css.row}>
      <p>{line(width, 48)}</p>
      {[64, 80, 184, 112].map((fact) => (
        <p key={fact}>{line(fact)}</p>
      ))}
    </div>
  ),
  cards: ({ of: { width } }: ShapeProps) => (
    <div class={css.card}>
      <p>{line(width, 28)}</p>
      <p>{line(72, 148)}</p>
      <p>{line(88)}</p>
      <footer>
        <i />
        <i />
      </footer>
    </div>
  ),
  fields: ({ fields: length }: ShapeProps) => (
    <div class={css.fields}>
      {Array.from({ length: length! }, (_, at) => (
        <p key={at}>{line(64, KINDS[at % KINDS.length]!.width)}</p>
      ))}
    </div>
  ),
} as const;

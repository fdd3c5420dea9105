import { useEffect, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import css from './skeleton.module.css';

interface SkeletonProps {
  /**
   * The kind of content that is loading. `rows` and `cards` stand for the content of a list. `offers` are market rows
   * with all details, and `folded` are market rows without details. `fields` are cards with the fields of a detail
   * page. `lines` fill a part of a card. `value` stands for the value of a `FormRow`.
   */
  readonly of?: 'rows' | 'folded' | 'offers' | 'cards' | 'fields' | 'lines' | 'value';
  /** Whether the rows have checkboxes. */
  readonly selectable?: boolean;
  readonly count?: number;
  /** The number of fields on each card, for `fields`. By default three cards with five fields. */
  readonly fields?: readonly number[];
  /**
   * Whether the skeleton appears at once. By default it appears after 100 ms, so that it isn't shown if the reply is
   * fast.
   */
  readonly immediate?: boolean;
}

const AT_ONCE_MS = 100;
/** The default number of placeholders for some kinds. For all other kinds it is 10. */
const COUNTS: Readonly<Partial<Record<NonNullable<SkeletonProps['of']>, number>>> = { folded: 20, value: 1 };

/** Placeholders in the shape of the content that is loading. */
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
  const length = shape === 'fields' ? fields.length : (count ?? COUNTS[shape] ?? 10);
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
  /** The width of the placeholder for the name, in pixels. */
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

/** Placeholders in one line, with these widths in pixels. */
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
  value: () => <p>{line(64)}</p>,
  lines: ({ of: { width } }: ShapeProps) => <p>{line(64, width)}</p>,
} as const;

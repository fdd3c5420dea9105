import { Link } from './link';
import { Text, type Tone } from './text';

interface Mark {
  readonly text: string;
  readonly tone?: Tone;
  readonly onTap?: () => unknown;
}

interface HighlightProps {
  readonly text: string;
  readonly marks: readonly Mark[];
  readonly tone?: Tone;
  readonly size?: number;
}

/**
 * A text in which some parts have another colour, such as an amount. These parts can also be tapped, such as the title
 * of an agreement.
 */
export const Highlight = ({ text, marks, tone, size }: HighlightProps) => (
  <Text tone={tone} size={size}>
    {cutAtMarks(text, marks).map(([part, mark], place) => {
      if (!mark) return part;
      const { tone: own = 'link', onTap } = mark;
      if (onTap) {
        return (
          <Link key={place} tone={own} onTap={onTap}>
            {part}
          </Link>
        );
      }
      return (
        <span key={place} style={{ color: `var(--${own})` }}>
          {part}
        </span>
      );
    })}
  </Text>
);

/** Splits a text at all occurrences of the marks. If two marks overlap, only the one that starts first is used. */
export function cutAtMarks<Own extends Pick<Mark, 'text'>>(
  text: string,
  marks: readonly Own[],
): readonly (readonly [part: string, mark?: Own])[] {
  const found = marks
    .filter((mark) => mark.text)
    .flatMap((mark) => [...text.matchAll(pattern(mark.text))].map(({ index }) => ({ index, mark })))
    .sort((a, b) => a.index - b.index);

  const cut: [string, Own?][] = [];
  let end = 0;
  for (const { index, mark } of found) {
    if (index < end) continue;
    if (index > end) cut.push([text.slice(end, index)]);
    end = index + mark.text.length;
    cut.push([mark.text, mark]);
  }
  if (end < text.length) cut.push([text.slice(end)]);
  return cut;
}

/** Matches a Latin mark only as a whole word: "abc" in "abc-def", but not in "abcdef". */
function pattern(mark: string): RegExp {
  const literal = mark.replace(/[\\^$.*+?()[\]{}|/-]/g, '\\$&');
  const latin = !/[\u4e00-\u9fa5\u0600-\u06ff]/.test(mark);
  return new RegExp(latin ? `(?<!\\w)${literal}(?!\\w)` : literal, 'g');
}

import { type ComponentChildren, render } from 'preact';
import { useEffect, useRef, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { copyToClipboard } from './copy_to_clipboard';
import { useLongPress } from './long_press';
import css from './selectable_text.module.css';

/** A menu item for the selected part of a text. */
export interface SelectionMenuItem {
  readonly label: string;
  readonly onTap: (marked: string) => unknown;
}

interface SelectableTextProps {
  /** The text that is copied or looked up when the whole text is selected. By default it is the visible text. */
  readonly whole?: string;
  readonly menu?: readonly SelectionMenuItem[];
  /** Called when the user taps the text, which becomes a link. */
  readonly onTap?: () => unknown;
  readonly children: ComponentChildren;
}

/** Removes the current selection: only one text can be selected at a time. */
let unmark = () => {};

/** A text that a long press copies and selects. The user can then select only a part of the text. */
export function SelectableText({ whole, menu = [], onTap, children }: SelectableTextProps) {
  const text = useRef<HTMLSpanElement>(null);
  const mine = useRef<() => void>(undefined);
  useEffect(() => () => mine.current?.(), []);

  const { wasLong, fingers } = useLongPress(() => {
    const shown = text.current!.textContent;
    const read = (from: number, to: number) =>
      whole !== undefined && from === 0 && to === shown.length ? whole : shown.slice(from, to);
    void copyToClipboard(read(0, shown.length));
    unmark();
    unmark = mine.current = showMarks(text.current!, read, menu);
  });
  return (
    <span
      ref={text}
      class={css.text}
      {...fingers}
      {...(onTap && { role: 'link', tabIndex: 0 })}
      onKeyDown={(event) => event.key === 'Enter' && onTap?.()}
      onClick={(event) => {
        if (onTap || wasLong()) event.stopPropagation();
        if (!wasLong()) onTap?.();
      }}
    >
      {children}
    </span>
  );
}

type Read = (from: number, to: number) => string;

/** Draws the selection over the page that contains the text. Returns a function that removes it. */
function showMarks(text: HTMLElement, read: Read, menu: readonly SelectionMenuItem[]): () => void {
  const holder = document.createElement('div');
  holder.className = css.marks!;
  (text.closest('[data-kind]') ?? document.body).append(holder);
  const end = new AbortController();
  const away = () => {
    end.abort();
    render(null, holder);
    holder.remove();
  };
  const outside = { capture: true, signal: end.signal };
  addEventListener('scroll', away, outside);
  addEventListener('resize', away, outside);
  addEventListener('pointerdown', ({ target }) => holder.contains(target as Node) || away(), outside);
  render(<Marks {...{ text, read, menu, away }} />, holder);
  return away;
}

interface MarksProps {
  readonly text: HTMLElement;
  readonly read: Read;
  readonly menu: readonly SelectionMenuItem[];
  readonly away: () => void;
}

/** The space that the menu needs above or below the selection, in pixels. */
const ABOVE = 54;
const BELOW = 44;
const GAP = 8;

function Marks({ text, read, menu, away }: MarksProps) {
  const { length } = text.textContent;
  const [[from, to], setRange] = useState<readonly [from: number, to: number]>([0, length]);
  const [dragging, setDragging] = useState(false);
  if (from === to) return null;

  const screen = text.closest('main')!.getBoundingClientRect();
  const boxes = boxesOf(text, from, to);
  const top = Math.min(...boxes.map((box) => box.top)) - screen.top;
  const bottom = Math.max(...boxes.map((box) => box.bottom)) - screen.top;
  const left = Math.min(...boxes.map((box) => box.left)) - screen.left;
  const right = Math.max(...boxes.map((box) => box.right)) - screen.left;
  const middle = ((left + right) / 2 / screen.width) * 100;
  const below = top - GAP < ABOVE && screen.height - bottom - GAP >= BELOW;

  const handle = (side: 'from' | 'to') => {
    const box = side === 'from' ? boxes[0]! : boxes.at(-1)!;
    const move = (place: number) =>
      setRange(side === 'from' ? [Math.min(place, to), to] : [from, Math.max(place, from)]);
    return (
      <Handle
        text={text}
        side={side}
        x={(side === 'from' ? box.left : box.right) - screen.left}
        y={box.top - screen.top}
        height={box.height}
        onMove={move}
        onDrag={setDragging}
      />
    );
  };
  const run = (item: SelectionMenuItem) => {
    away();
    void item.onTap(read(from, to));
  };
  return (
    <>
      {boxes.map((box, place) => (
        <i
          key={place}
          class={css.marked}
          style={{
            left: `${box.left - screen.left}px`,
            top: `${box.top - screen.top}px`,
            width: `${box.width}px`,
            height: `${box.height}px`,
          }}
        />
      ))}
      {handle('from')}
      {handle('to')}
      {!dragging && (
        <div
          class={css.menu}
          role="menu"
          style={{
            left: `calc(16px + (100% - 32px) * ${middle / 100})`,
            top: `${below ? bottom + GAP : top - GAP}px`,
            transform: `translate(${-middle}%, ${below ? 0 : -100}%)`,
          }}
        >
          <button type="button" role="menuitem" onClick={() => setRange([0, length])}>
            {t('全选')}
          </button>
          {[{ label: t('复制'), onTap: copyToClipboard }, ...menu].map((item) => (
            <button key={item.label} type="button" role="menuitem" onClick={() => run(item)}>
              {item.label}
            </button>
          ))}
        </div>
      )}
    </>
  );
}

interface HandleProps {
  readonly text: HTMLElement;
  readonly side: 'from' | 'to';
  readonly x: number;
  readonly y: number;
  readonly height: number;
  readonly onMove: (place: number) => void;
  readonly onDrag: (dragging: boolean) => void;
}

function Handle({ text, side, x, y, height, onMove, onDrag }: HandleProps) {
  // The distance from the finger to the end of the selection. It stays the same while the user drags the handle.
  const way = useRef({ x: 0, y: 0 });
  return (
    <i
      class={css.handle}
      data-side={side}
      style={{ left: `${x}px`, top: `${y}px`, '--line': `${height}px` }}
      // The left handle is often at the left edge of the page. Without this line, dragging it would go back.
      onTouchStart={(event) => event.stopPropagation()}
      onPointerDown={(event) => {
        event.currentTarget.setPointerCapture(event.pointerId);
        const screen = text.closest('main')!.getBoundingClientRect();
        way.current = { x: screen.left + x - event.clientX, y: screen.top + y + height / 2 - event.clientY };
        onDrag(true);
      }}
      onPointerMove={(event) => {
        if (event.currentTarget.hasPointerCapture(event.pointerId))
          onMove(placeAt(text, event.clientX + way.current.x, event.clientY + way.current.y));
      }}
      onPointerUp={() => onDrag(false)}
      onPointerCancel={() => onDrag(false)}
    />
  );
}

/** Returns the rectangles of the characters from `from` to `to`. The text may consist of several elements. */
function boxesOf(text: HTMLElement, from: number, to: number): readonly DOMRect[] {
  const boxes: DOMRect[] = [];
  const walker = document.createTreeWalker(text, NodeFilter.SHOW_TEXT);
  let start = 0;
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    const { length } = node.textContent!;
    if (from < start + length && to > start) {
      const range = new Range();
      range.setStart(node, Math.max(0, from - start));
      range.setEnd(node, Math.min(length, to - start));
      // For a text that is cut with "…", the browser returns two overlapping rectangles on the same line. Only the
      // first one is used, between the visible edges.
      const part = node.parentElement!;
      const edge = (part.closest('[dir=rtl]') ?? part).getBoundingClientRect();
      for (const { left, right, y, height } of range.getClientRects()) {
        const last = boxes.at(-1);
        if (last?.y === y && left < last.right) continue;
        const x = Math.min(Math.max(left, edge.left), edge.right);
        boxes.push(new DOMRect(x, y, Math.max(0, Math.min(right, edge.right) - x), height));
      }
    }
    start += length;
  }
  return boxes;
}

/**
 * Returns the index of the gap between two characters that is nearest to a point. Gaps in the nearest line are
 * preferred.
 */
function placeAt(text: HTMLElement, x: number, y: number): number {
  let best = { place: 0, way: Infinity };
  for (let place = 0; place < text.textContent.length; place++) {
    const [box] = boxesOf(text, place, place + 1);
    if (!box) continue;
    const { left, right, top, bottom } = box;
    const lines = y < top ? top - y : Math.max(0, y - bottom);
    for (const [gap, edge] of [left, right].entries()) {
      const way = lines * 1000 + Math.abs(x - edge);
      if (way < best.way) best = { place: place + gap, way };
    }
  }
  return best.place;
}

/** What of the page in sight has no room: run inside it. Says of each fault what it is, and where. */
export function withoutRoom(): string[] {
  const layer = [...document.querySelectorAll<HTMLElement>('main > section:not([hidden])')].at(-1)!;
  const screen = document.querySelector('main')!.getBoundingClientRect();
  const faults = new Set<string>();
  const short = (text: string) => (text.length > 40 ? `${text.slice(0, 40)}…` : text);

  interface Seen {
    readonly text: string;
    readonly of: Element;
    readonly box: DOMRect;
  }
  const seen: Seen[] = [];

  /** What is left of a box within all that clips it; a box that is cut off without a sign is a fault. */
  const clip = (of: Element, text: string, box: DOMRect): DOMRect | undefined => {
    let { left, right, top, bottom } = box;
    for (let outer: Element | null = of; outer && outer !== document.body; outer = outer.parentElement) {
      const { overflowX, overflowY, textOverflow, position } = getComputedStyle(outer);
      if (overflowX !== 'visible' || overflowY !== 'visible') {
        const edge = outer.getBoundingClientRect();
        const scrolls = /auto|scroll/;
        const isCut = Math.min(right, box.right) > edge.right + 1.5 || left < edge.left - 1.5;
        const isSeen = bottom > edge.top && top < edge.bottom && right > edge.left && left < edge.right;
        if (
          isCut &&
          isSeen &&
          textOverflow !== 'ellipsis' &&
          !(scrolls.test(overflowX) && outer.scrollWidth > outer.clientWidth)
        )
          faults.add(`cut off: ${short(text)}`);
        [left, right] = [Math.max(left, edge.left), Math.min(right, edge.right)];
        [top, bottom] = [Math.max(top, edge.top), Math.min(bottom, edge.bottom)];
      }
      if (position === 'fixed') break;
    }
    return right - left > 1 && bottom - top > 1
      ? new DOMRect(left, top, right - left, bottom - top)
      : undefined;
  };

  const walker = document.createTreeWalker(layer, NodeFilter.SHOW_TEXT);
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    const of = node.parentElement!;
    const text = node.textContent!.trim();
    const { visibility, fontSize, opacity } = getComputedStyle(of);
    if (
      !text ||
      visibility === 'hidden' ||
      opacity === '0' ||
      of.closest('[aria-hidden=true], [inert], style')
    )
      continue;
    const range = new Range();
    range.selectNodeContents(node);
    const boxes = [...range.getClientRects()].filter(({ width, height }) => width > 0 && height > 0);
    const lines = new Set(boxes.map(({ y }) => Math.round(y)));
    const isNarrow = Math.max(...boxes.map(({ width }) => width)) < Number.parseFloat(fontSize) * 1.7;
    if (lines.size > 2 && isNarrow) faults.add(`a column of single characters: ${short(text)}`);
    for (const box of boxes) {
      const left = clip(of, text, box);
      if (!left) continue;
      if (left.right > screen.right + 1 || left.left < screen.left - 1)
        faults.add(`beyond the screen: ${short(text)}`);
      seen.push({ text, of, box: left });
    }
  }

  for (const [at, one] of seen.entries())
    for (const other of seen.slice(at + 1)) {
      if (one.of.contains(other.of) || other.of.contains(one.of)) continue;
      const wide = Math.min(one.box.right, other.box.right) - Math.max(one.box.left, other.box.left);
      const high = Math.min(one.box.bottom, other.box.bottom) - Math.max(one.box.top, other.box.top);
      if (wide < 2 || high < 6) continue;
      const [x, y] = [
        Math.max(one.box.left, other.box.left) + wide / 2,
        Math.max(one.box.top, other.box.top) + high / 2,
      ];
      // What lies below something is out of sight, as below a bar that stays.
      const upper = document.elementFromPoint(x, y);
      const isBelow = (each: Seen) => {
        const bar = upper?.closest('footer, header, [data-above]');
        return bar && !bar.contains(each.of);
      };
      if (!isBelow(one) && !isBelow(other))
        faults.add(`over each other: ${short(one.text)} | ${short(other.text)}`);
    }

  for (const control of layer.querySelectorAll<HTMLElement>(
    'button:enabled, input:enabled, textarea:enabled, [role=link]',
  )) {
    if (control.closest('[inert], [aria-hidden=true], [role=tab]')) continue;
    const box = clip(control, '', control.getBoundingClientRect());
    if (!box || box.bottom > screen.bottom || getComputedStyle(control).pointerEvents === 'none') continue;
    const upper = document.elementFromPoint(box.left + box.width / 2, box.top + box.height / 2);
    if (!upper || control.contains(upper) || upper.contains(control)) continue;
    if (upper.closest('footer, header') && !control.closest('footer, header')) continue; // scrolled below a bar
    // A row that opens has controls of its own.
    const name = control.ariaLabel ?? control.textContent ?? '';
    faults.add(
      `a control under others: ${short(name || control.outerHTML)} | ${short(upper.textContent || upper.outerHTML)}`,
    );
  }
  return [...faults];
}

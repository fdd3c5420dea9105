/**
 * Returns a description of each fault on the visible page. A text or a control has a fault if it is cut off, covered,
 * squeezed or outside of the screen. A date has a fault if it is on two lines, and a domain if it is cut and looks like
 * another domain. Runs inside the page.
 */
export function findOverflows(): string[] {
  const screen = document.querySelector('main')!;
  const layer = [...screen.querySelectorAll(':scope > section:not([hidden])')].at(-1)!;
  const faults = new Set<string>();
  const tell = (fault: string, ...of: readonly string[]) =>
    faults.add(`${fault}: ${of.map((text) => text.slice(0, 40)).join(' | ')}`);
  const moving = document.getAnimations().flatMap(({ playState, effect }) => {
    const { target } = effect as KeyframeEffect;
    return playState === 'running' && target ? [target] : [];
  });
  const isShown = (part: Element) =>
    !part.closest('[aria-hidden=true], [inert]') && !moving.some((each) => each.contains(part));

  /**
   * Returns the nearest header, footer or positioned element that contains `part`, or the root. Two parts may overlap
   * if this function returns different elements for them.
   */
  const floatOf = (part: Element): Element | null =>
    !part.parentElement ||
    /header|footer/.test(part.localName) ||
    /absolute|fixed|sticky/.test(getComputedStyle(part).position)
      ? part
      : floatOf(part.parentElement);

  /**
   * Returns the part of `box` that its ancestors don't clip, or undefined if nothing is visible. Reports text that is
   * cut off without an ellipsis.
   */
  const clip = (part: Element, box: DOMRect, text = ''): DOMRect | undefined => {
    let { left, right, top, bottom } = box;
    for (let outer: Element | null = part; outer && outer !== screen; outer = outer.parentElement) {
      const { overflowX, overflowY, textOverflow } = getComputedStyle(outer);
      if (overflowX === 'visible' && overflowY === 'visible') continue;
      const edge = outer.getBoundingClientRect();
      const isSeen = bottom > edge.top && top < edge.bottom && right > edge.left && left < edge.right;
      const isCut = right > edge.right + 1.5 || left < edge.left - 1.5;
      const scrolls = /auto|scroll/.test(overflowX) && outer.scrollWidth > outer.clientWidth;
      if (text && isSeen && isCut && !scrolls && textOverflow !== 'ellipsis') tell('cut off', text);
      [left, right] = [Math.max(left, edge.left), Math.min(right, edge.right)];
      [top, bottom] = [Math.max(top, edge.top), Math.min(bottom, edge.bottom)];
    }
    return right - left > 1 && bottom - top > 1
      ? new DOMRect(left, top, right - left, bottom - top)
      : undefined;
  };

  const seen: { readonly text: string; readonly part: Element; readonly box: DOMRect }[] = [];
  const walker = document.createTreeWalker(layer, NodeFilter.SHOW_TEXT);
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    const part = node.parentElement!;
    const text = node.textContent!.trim();
    const { visibility, fontSize } = getComputedStyle(part);
    if (!text || visibility === 'hidden' || !isShown(part)) continue;
    const range = new Range();
    range.selectNodeContents(node);
    const lines = [...range.getClientRects()].filter(({ width }) => width > 0);
    const width = Math.max(...lines.map((line) => line.width));
    if (lines.length > 2 && width < Number.parseFloat(fontSize) * 1.7) tell('one character a line', text);
    const date = node.textContent!.search(/\d{4}-\d\d-\d\d/);
    if (date >= 0) {
      range.setStart(node, date);
      range.setEnd(node, date + 10);
      if (range.getClientRects().length > 1) tell('a date on two lines', text);
    }
    for (const line of lines) {
      const box = clip(part, line, text);
      if (!box) continue;
      if (box.right > screen.getBoundingClientRect().right + 1) tell('beyond the screen', text);
      seen.push({ text, part, box });
    }
  }
  for (const [at, one] of seen.entries())
    for (const other of seen.slice(at + 1)) {
      const [a, b] = [one.box, other.box];
      const width = Math.min(a.right, b.right) - Math.max(a.left, b.left);
      const height = Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top);
      if (width < 2 || height < 6 || one.part === other.part) continue;
      if (floatOf(one.part) !== floatOf(other.part)) continue;
      tell('over each other', one.text, other.text);
    }

  for (const control of layer.querySelectorAll(':is(button, input, textarea):enabled, [role=link]')) {
    const box = isShown(control) && clip(control, control.getBoundingClientRect());
    if (!box || getComputedStyle(control).pointerEvents === 'none') continue;
    const upper = document.elementFromPoint(box.left + box.width / 2, box.top + box.height / 2);
    if (!upper || control.contains(upper) || floatOf(upper) !== floatOf(control)) continue;
    // Two cases aren't faults. The control can lie inside of `upper`. Or the control is an empty button that covers its
    // whole parent, and `upper` is another part of this parent. Such a button takes all taps on the parent, except
    // those on other controls.
    if (
      upper.contains(control) ||
      (control.matches('button:empty') && control.parentElement!.contains(upper))
    )
      continue;
    tell('a control under others', control.ariaLabel ?? control.textContent, upper.textContent);
  }

  /**
   * Returns a domain as the user sees it. Letters that are cut off become "…". Beside the "…" there can be an empty
   * space of almost one letter, which is returned as a space.
   */
  const readAsUser = (name: Element): string => {
    const texts = document.createTreeWalker(name, NodeFilter.SHOW_TEXT);
    let read = '';
    for (let node = texts.nextNode(); node; node = texts.nextNode()) {
      const letters = [...node.textContent!].map((letter, at) => {
        const range = new Range();
        range.setStart(node, at);
        range.setEnd(node, at + 1);
        const { left, right, top } = range.getBoundingClientRect();
        for (let outer = node.parentElement!; outer !== screen; outer = outer.parentElement!) {
          if (getComputedStyle(outer).overflowX === 'visible') continue;
          const edge = outer.getBoundingClientRect();
          if (left < edge.left - 1 || right > edge.right + 1 || top > edge.bottom - 2) return ' ';
        }
        return letter;
      });
      read += letters.join('').replace(/^ +/, ' …').replace(/ +$/, '… ');
    }
    return read;
  };
  for (const name of layer.querySelectorAll('b[aria-label]')) {
    const other = readAsUser(name)
      .split(' ')
      .find((word) => /^[\p{L}\d-]+(?:\.[\p{L}\d-]+)+$/u.test(word) && word !== name.ariaLabel);
    if (other) tell('reads as another domain', name.ariaLabel!, other);
  }
  return [...faults];
}

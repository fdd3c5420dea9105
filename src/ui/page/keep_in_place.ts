/**
 * Runs `change`, which shows or hides content above `element`. Then scrolls the page so that `element` stays at the
 * same place on the screen. Otherwise a second tap could hit another control.
 */
export function keepInPlace(element: HTMLElement, change: () => void): void {
  const top = element.getBoundingClientRect().top;
  change();
  requestAnimationFrame(() => {
    const scroller = scrollerOf(element);
    const moved = element.getBoundingClientRect().top - top;
    // A short page can't scroll far enough without free space at its end.
    const room = scroller.scrollHeight - scroller.clientHeight - scroller.scrollTop;
    const free = Number.parseFloat(element.style.paddingBottom) || 0;
    element.style.paddingBottom = `${Math.max(0, free + moved - Math.max(0, room))}px`;
    scroller.scrollTop += moved;
  });
}

function scrollerOf({ parentElement: outer }: HTMLElement): HTMLElement {
  return !outer || /auto|scroll/.test(getComputedStyle(outer).overflowY) ? outer! : scrollerOf(outer);
}

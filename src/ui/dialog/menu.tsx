import type { ComponentChildren } from 'preact';
import { useRef } from 'preact/hooks';
import type { Choices as Offered } from '../basic/choices';
import { type Close, showPopup } from '../basic/popup';
import { ChoiceList } from './choice_list';
import css from './menu.module.css';

const GAP = 6;

/** Shows a view next to a control: above or below it, where there is more room. */
export function showPopover<Result>(
  beside: Element,
  view: (close: Close<Result>) => ComponentChildren,
  label?: string,
): Promise<Result | undefined> {
  const style = placeBeside(beside);
  return showPopup<Result>((close) => ({
    variant: 'bubble',
    label,
    style,
    onMaskTap: () => close(),
    children: view(close),
  }));
}

/**
 * Returns the CSS position of the bubble. It lines up with the left or right edge of the control, whichever is nearer
 * to the edge of the screen.
 */
function placeBeside(control: Element) {
  const screen = control.closest('main')!.getBoundingClientRect();
  const { top, bottom, left, right } = control.getBoundingClientRect();
  const [above, below] = [top - screen.top, screen.bottom - bottom];
  const [before, after] = [left - screen.left, screen.right - right];
  const px = (way: number) => `${Math.max(8, way)}px`;
  return {
    [below >= above ? '--top' : '--bottom']: px(screen.height - Math.max(below, above) + GAP),
    [after <= before ? '--right' : '--left']: px(Math.min(after, before)),
    '--room':
      below >= above
        ? `calc(${below - GAP - 16}px - var(--inset-bottom))`
        : `calc(${above - GAP - 16}px - var(--inset-top))`,
  };
}

interface MenuProps<Value> {
  readonly label: string;
  readonly choices: Offered<Value>;
  /** Called after the menu has closed. */
  readonly onChoose: (value: Value) => unknown;
  /** The content of the button that opens the menu. */
  readonly children: ComponentChildren;
}

export function Menu<Value>({ label, choices, onChoose, children }: MenuProps<Value>) {
  const trigger = useRef<HTMLButtonElement>(null);
  const open = async () => {
    const chosen = await showPopover<{ readonly value: Value }>(
      trigger.current!,
      (close) => (
        <div class={css.menu}>
          <ChoiceList choices={choices} onChoose={(value) => close({ value })} />
        </div>
      ),
      label,
    );
    if (chosen) await onChoose(chosen.value);
  };
  return (
    <button
      ref={trigger}
      type="button"
      class={css.trigger}
      aria-label={label}
      aria-haspopup="menu"
      onClick={open}
    >
      {children}
    </button>
  );
}

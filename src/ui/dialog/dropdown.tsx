import type { ComponentChildren } from 'preact';
import { useRef, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { type Choices as Offered, entriesOf } from '../basic/choices';
import { controlAt } from '../basic/ghost_clicks';
import { Icon } from '../basic/icon';
import { type Close, showPopup } from '../basic/popup';
import { toast } from '../basic/screen';
import { Spinner } from '../basic/spinner';
import { iconDropDown, iconDropUp } from '../pictures';
import { ChoiceList } from './choice_list';
import css from './dropdown.module.css';

interface PanelOptions {
  /**
   * The panel opens at the lower edge of this element. By default this is the header of the page. With null, the panel
   * opens at the top of the screen.
   */
  readonly anchor?: Element | null;
  readonly label?: string;
}

/**
 * Opens a panel over the page, for drop-downs and filters. Resolves with the argument of `close`, or with undefined if
 * the user closes the panel. If another page opens, the panel is hidden together with its own page.
 */
export function showPanel<Result>(
  view: (close: Close<Result>) => ComponentChildren,
  { anchor = barOfPage(), label }: PanelOptions = {},
): Promise<Result | undefined> {
  const top = Math.round(anchor?.getBoundingClientRect().bottom ?? 0);
  return showPopup<Result>((close) => ({
    variant: 'panel',
    label,
    style: { '--top': `${top}px` },
    onMaskTap: (event) => {
      close();
      if (event.clientY < top) switchTo(event);
    },
    children: view(close),
  }));
}

const barOfPage = () => document.querySelector('[data-kind=page]:not([hidden]) header');

/**
 * Called when a tap outside a panel has closed the panel. If the tap has hit the button of another drop-down, opens
 * this drop-down. Otherwise, the user would have to tap the button twice.
 */
function switchTo({ clientX, clientY }: MouseEvent): void {
  requestAnimationFrame(() => {
    const trigger = controlAt(clientX, clientY)?.closest<HTMLElement>(`.${css.trigger}`);
    if (trigger?.getAttribute('aria-expanded') === 'false') trigger.click();
  });
}

interface DropdownButtonProps {
  readonly text: ComponentChildren;
  readonly panel: (close: Close<void>) => ComponentChildren;
  /** Whether the choices are still loading. A tap then shows a toast instead of the panel. */
  readonly loading?: boolean;
  /** Called when the user taps the button while the choices are loading, for example to load them again. */
  readonly onLoadingTap?: () => unknown;
  /** Whether the last choice is still being applied. The button then shows a spinner. */
  readonly running?: boolean;
  /** The width of the button in pixels, by default 100. "auto" makes the button as wide as its text. */
  readonly width?: number | 'auto';
}

/** A button with a text and an arrow, which opens a panel. */
export function DropdownButton({
  text,
  panel,
  loading,
  onLoadingTap,
  running,
  width = 100,
}: DropdownButtonProps) {
  const trigger = useRef<HTMLButtonElement>(null);
  const [open, setOpen] = useState(false);
  const tap = async () => {
    if (loading) {
      void onLoadingTap?.();
      return toast(t('数据加载中，请稍后再试'));
    }
    setOpen(true);
    await showPanel(panel, { anchor: trigger.current, label: trigger.current!.textContent });
    setOpen(false);
  };
  return (
    <button
      ref={trigger}
      type="button"
      class={css.trigger}
      style={{ width }}
      aria-haspopup="dialog"
      aria-expanded={open}
      onClick={tap}
    >
      <span>{text}</span>
      {running ? (
        <Spinner size={12} />
      ) : (
        <Icon of={open ? iconDropUp : iconDropDown} size={12} color={open ? 'var(--title)' : 'var(--hint)'} />
      )}
    </button>
  );
}

interface DropdownProps<Value> extends Omit<DropdownButtonProps, 'text' | 'panel' | 'running'> {
  /** The text of the button. By default it is the label of the chosen value. */
  readonly text?: ComponentChildren;
  readonly choices: Offered<Value>;
  readonly value: Value;
  readonly onChoose: (value: Value) => unknown;
  /** Whether the chosen value can be chosen again, for example to reload the list. */
  readonly canReselect?: boolean;
}

/** If the same value is chosen again within this time, the second choice is ignored. */
const SAME_CHOICE_MS = 1000;

class Chosen {
  private readonly at = performance.now();
  constructor(private readonly value: unknown) {}

  justNow(value: unknown): boolean {
    return value === this.value && performance.now() - this.at < SAME_CHOICE_MS;
  }
}

/** Lets the user choose one of several values from a panel. */
export function Dropdown<Value>({
  text,
  choices,
  value,
  onChoose,
  canReselect,
  ...button
}: DropdownProps<Value>) {
  const last = useRef<Chosen>(undefined);
  const [running, setRunning] = useState(0);
  const choose = async (chosen: Value, close: Close<void>) => {
    if ((chosen === value && !canReselect) || last.current?.justNow(chosen)) return;
    last.current = new Chosen(chosen);
    setRunning((others) => others + 1);
    try {
      const chose = onChoose(chosen);
      close();
      await chose;
    } finally {
      setRunning((others) => others - 1);
    }
  };
  return (
    <DropdownButton
      {...button}
      running={running > 0}
      text={text ?? entriesOf(choices).find((choice) => choice.value === value)?.label}
      panel={(close) => (
        <ChoiceList choices={choices} value={value} onChoose={(chosen) => choose(chosen, close)} />
      )}
    />
  );
}

export interface SortOrder {
  /** The text of the menu item. */
  readonly label: string;
  /**
   * The text of the button above the list, while the list is sorted in this way. For the default sort order, it can be
   * the name of the field by which the list is sorted.
   */
  readonly title: string;
}

interface SortMenuProps<Own> {
  readonly of: readonly Own[];
  readonly chosen: Own;
  readonly onChoose: (order: Own) => unknown;
}

/** A menu that sorts the list below it. If there are only two sort orders, use `Sort` instead. */
export const SortMenu = <Own extends SortOrder>({ of: orders, chosen, onChoose }: SortMenuProps<Own>) => (
  <Dropdown
    text={t(chosen.title)}
    choices={orders.map((value) => ({ value, text: value.label }))}
    value={chosen}
    onChoose={onChoose}
    width={80}
  />
);

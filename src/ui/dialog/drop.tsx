import type { ComponentChildren } from 'preact';
import { useRef, useState } from 'preact/hooks';
import { t } from '#/base/texts';
import { type Choices as Offered, entriesOf } from '../basic/choices';
import { controlAt } from '../basic/finger';
import { type Close, showOver } from '../basic/over';
import { Picture } from '../basic/picture';
import { toast } from '../basic/screen';
import { Spinner } from '../basic/spinner';
import { iconDropDown, iconDropUp } from '../pictures';
import { Choices } from './choices';
import css from './drop.module.css';

interface PanelManner {
  /** The panel hangs from its lower edge; from the bar of the page when there is none. */
  readonly under?: Element | null;
  readonly label?: string;
}

/**
 * Drops a panel over the page, for drop-downs and filters alike; settles with what it hands to `close`, or with nothing
 * when it is left. It belongs to the page: another page hides both.
 */
export function showPanel<Result>(
  view: (close: Close<Result>) => ComponentChildren,
  { under = barOfPage(), label }: PanelManner = {},
): Promise<Result | undefined> {
  const top = Math.round(under?.getBoundingClientRect().bottom ?? 0);
  return showOver<Result>((close) => ({
    look: 'panel',
    label,
    style: { '--top': `${top}px` },
    onOutside: (event) => {
      close();
      if (event.clientY < top) switchTo(event);
    },
    children: view(close),
  }));
}

const barOfPage = () => document.querySelector('[data-kind=page]:not([hidden]) header');

/** A tap on the trigger of another panel opens that one at once. */
function switchTo({ clientX, clientY }: MouseEvent): void {
  requestAnimationFrame(() => {
    const trigger = controlAt(clientX, clientY)?.closest<HTMLElement>(`.${css.trigger}`);
    if (trigger?.ariaExpanded === 'false') trigger.click();
  });
}

interface DropButtonProps {
  readonly text: ComponentChildren;
  readonly panel: (close: Close<void>) => ComponentChildren;
  /** Its list is still loading: a tap says so. */
  readonly busy?: boolean;
  /** May try to load it again. */
  readonly onBusy?: () => unknown;
  /** What was chosen is on its way. */
  readonly running?: boolean;
  /** In pixels; "auto" is as wide as its text. */
  readonly width?: number | 'auto';
}

/** A text with an arrow, from which a panel drops. */
export function DropButton({ text, panel, busy, onBusy, running, width = 100 }: DropButtonProps) {
  const trigger = useRef<HTMLButtonElement>(null);
  const [open, setOpen] = useState(false);
  const tap = async () => {
    if (busy) {
      void onBusy?.();
      return toast(t('数据加载中，请稍后再试'));
    }
    setOpen(true);
    await showPanel(panel, { under: trigger.current, label: trigger.current!.textContent });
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
        <Picture
          of={open ? iconDropUp : iconDropDown}
          size={12}
          color={open ? 'var(--title)' : 'var(--hint)'}
        />
      )}
    </button>
  );
}

interface DropDownProps<Value> extends Omit<DropButtonProps, 'text' | 'panel' | 'running'> {
  /** In place of the label of the chosen one. */
  readonly text?: ComponentChildren;
  readonly choices: Offered<Value>;
  readonly value: Value;
  readonly onChoose: (value: Value) => unknown;
  /** The chosen one can be chosen again, as to load it anew. */
  readonly again?: boolean;
}

/** So long does the same choice from a panel count once. */
const SAME_CHOICE_MS = 1000;

class Chosen {
  private readonly at = performance.now();
  constructor(private readonly value: unknown) {}

  justNow(value: unknown): boolean {
    return value === this.value && performance.now() - this.at < SAME_CHOICE_MS;
  }
}

/** One of several values, chosen from a panel. */
export function DropDown<Value>({ text, choices, value, onChoose, again, ...button }: DropDownProps<Value>) {
  const last = useRef<Chosen>(undefined);
  const [running, setRunning] = useState(0);
  const choose = async (chosen: Value, close: Close<void>) => {
    if ((chosen === value && !again) || last.current?.justNow(chosen)) return;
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
    <DropButton
      {...button}
      running={running > 0}
      text={text ?? entriesOf(choices).find((choice) => choice.value === value)?.label}
      panel={(close) => (
        <Choices choices={choices} value={value} onChoose={(chosen) => choose(chosen, close)} />
      )}
    />
  );
}

export interface SortOrder {
  /** What the menu calls it. */
  readonly label: string;
  /** What the menu's button says while it is chosen, such as what the usual order goes by. */
  readonly title: string;
}

interface SortMenuProps<Own> {
  readonly of: readonly Own[];
  readonly chosen: Own;
  readonly onChoose: (order: Own) => unknown;
}

/** The orders of a list, above it; where there are only two, a `Sort` does. */
export const SortMenu = <Own extends SortOrder>({ of: orders, chosen, onChoose }: SortMenuProps<Own>) => (
  <DropDown
    text={t(chosen.title)}
    choices={orders.map((value) => ({ value, text: value.label }))}
    value={chosen}
    onChoose={onChoose}
    width={80}
  />
);

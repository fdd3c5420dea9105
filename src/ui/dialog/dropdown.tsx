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
  /** The panel hangs from its lower edge; from the bar of the page when there is none. */
  readonly anchor?: Element | null;
  readonly label?: string;
}

/**
 * Drops a panel over the page, for drop-downs and filters alike; settles with what it hands to `close`, or with nothing
 * when it is left. It belongs to the page: another page hides both.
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

/** A tap on the trigger of another panel opens that one at once. */
function switchTo({ clientX, clientY }: MouseEvent): void {
  requestAnimationFrame(() => {
    const trigger = controlAt(clientX, clientY)?.closest<HTMLElement>(`.${css.trigger}`);
    if (trigger?.ariaExpanded === 'false') trigger.click();
  });
}

interface DropdownButtonProps {
  readonly text: ComponentChildren;
  readonly panel: (close: Close<void>) => ComponentChildren;
  /** Its list is still loading: a tap says so. */
  readonly loading?: boolean;
  /** May try to load it again. */
  readonly onLoadingTap?: () => unknown;
  /** What was chosen is on its way. */
  readonly running?: boolean;
  /** In pixels; "auto" is as wide as its text. */
  readonly width?: number | 'auto';
}

/** A text with an arrow, from which a panel drops. */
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
  /** In place of the label of the chosen one. */
  readonly text?: ComponentChildren;
  readonly choices: Offered<Value>;
  readonly value: Value;
  readonly onChoose: (value: Value) => unknown;
  /** The chosen one can be chosen again, as to load it anew. */
  readonly canReselect?: boolean;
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
  <Dropdown
    text={t(chosen.title)}
    choices={orders.map((value) => ({ value, text: value.label }))}
    value={chosen}
    onChoose={onChoose}
    width={80}
  />
);

import type { ComponentChildren } from 'preact';
import { useRef, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import type { Close } from '../basic/popup';
import { iconClose } from '../pictures';
import { showModal } from './dialog';
import css from './picker.module.css';
import { wasTurning, Wheel } from './wheel';

interface PickerProps {
  readonly title?: string;
  readonly onClose: () => void;
  /**
   * Called when the user taps "确定". Without this handler there is no such button, and the content must contain its own
   * buttons.
   */
  readonly onOk?: () => void;
  readonly children: ComponentChildren;
}

/**
 * The frame of all pickers with wheels: a title, a close button and the content. A touch on another button does nothing
 * while the user's last turn of a wheel goes on: the user hasn't seen yet which item will be chosen.
 */
export function Picker({ title, onClose, onOk, children }: PickerProps) {
  const touchedAt = useRef(0);
  const checkTap = (event: MouseEvent) => {
    const button = (event.target as Element).closest('button');
    const isTouch = event.detail > 0; // 0 for the keyboard and for screen readers
    if (!button || button.matches('header > :first-child') || !isTouch) return;
    if (wasTurning(touchedAt.current)) event.stopPropagation();
  };
  return (
    <div
      class={css.picker}
      onPointerDownCapture={({ timeStamp }) => {
        touchedAt.current = timeStamp;
      }}
      onClickCapture={checkTap}
    >
      <header>
        <Button variant="bare" label={t('关闭')} onTap={onClose}>
          <Icon of={iconClose} size={24} />
        </Button>
        <h2>{title}</h2>
        {onOk && (
          <Button variant="bare" preventDoubleTap onTap={onOk}>
            {t('确定')}
          </Button>
        )}
      </header>
      {children}
    </div>
  );
}

/** Holds the wheels, and marks the row in the middle as the chosen one. */
export const Wheels = ({ children }: { readonly children: ComponentChildren }) => (
  <div class={css.wheels}>{children}</div>
);

interface PickerOptions<Item> {
  readonly title?: string;
  readonly chosen?: Item;
  /** Returns the text that the wheel shows for an item. By default `String(item)`. */
  readonly text?: (item: Item) => string;
}

/** Lets the user pick one of many items with a wheel. Resolves with undefined if the user closes the sheet. */
export function showPicker<Item>(
  items: readonly Item[],
  { title, chosen, text = String }: PickerOptions<Item> = {},
): Promise<Item | undefined> {
  return showModal<Item>(
    'sheet',
    (close) => (
      <OneWheel {...{ items, title, text, close }} first={items.findIndex((item) => item === chosen)} />
    ),
    { label: title },
  );
}

interface OneWheelProps<Item> {
  readonly items: readonly Item[];
  readonly title?: string;
  readonly first: number;
  readonly text: (item: Item) => string;
  readonly close: Close<Item>;
}

function OneWheel<Item>({ items, title = '', first, text, close }: OneWheelProps<Item>) {
  const [at, setAt] = useState(Math.max(0, first));
  return (
    <Picker title={title} onClose={() => close()} onOk={() => close(items[at])}>
      <Wheels>
        <Wheel items={items.map(text)} at={at} onTurn={setAt} label={title} />
      </Wheels>
    </Picker>
  );
}

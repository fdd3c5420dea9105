import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import type { Close } from '../basic/popup';
import { iconClose } from '../pictures';
import { showModal } from './dialog';
import css from './picker.module.css';
import { Wheel } from './wheel';

interface PickerProps {
  readonly title?: string;
  readonly onClose: () => void;
  /** Without it the content brings its own answers. */
  readonly onOk?: () => void;
  readonly children: ComponentChildren;
}

/** The frame of everything that is picked on wheels. */
export const Picker = ({ title, onClose, onOk, children }: PickerProps) => (
  <div class={css.picker}>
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

/** The room of the wheels, with the band in which the selected rows stand. */
export const Wheels = ({ children }: { readonly children: ComponentChildren }) => (
  <div class={css.wheels}>{children}</div>
);

interface PickerOptions<Item> {
  readonly title?: string;
  readonly chosen?: Item;
  /** What the wheel shows for an item that is no text. */
  readonly text?: (item: Item) => string;
}

/** Lets the user turn a wheel to one of many; nothing when it is left. */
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

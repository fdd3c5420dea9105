import type { ComponentChildren } from 'preact';
import { t } from '#/base/texts';
import { stack } from '#/navigation/stack';
import { Button } from '../basic/button';
import { GoesOn } from '../basic/goes_on';
import { type Close, showOver } from '../basic/over';
import { Picture } from '../basic/picture';
import { iconClose } from '../pictures';
import { Formatted, type OnLink, textOf } from '../text/formatted';
import { followLink } from '../text/links';
import { roomOf } from '../text/room';
import css from './dialog.module.css';
import { Title } from './frame';

interface LayerManner {
  /** Whether a tap beside it leaves it: sheets do, dialogs don't. */
  readonly light?: boolean;
  /** For screen readers, when it shows no title. */
  readonly label?: string;
  /** In place of the usual one. */
  readonly shade?: string;
  /** Closes it. */
  readonly until?: AbortSignal;
}

/** Shows a view over the page; settles with what it hands to `close`, or with nothing when it is left. */
export function showLayer<Result>(
  kind: 'dialog' | 'sheet',
  view: (close: Close<Result>) => ComponentChildren,
  { light = kind === 'sheet', label, shade, until }: LayerManner = {},
): Promise<Result | undefined> {
  return showOver<Result>(
    (close) => ({
      look: kind,
      onOutside: light ? () => close() : undefined,
      label,
      style: shade ? { '--shade': shade } : undefined,
      children: view(close),
    }),
    kind,
    until,
  );
}

interface DialogHeadProps {
  readonly title: ComponentChildren;
  readonly onClose: () => void;
}

/** Title and way out of a dialog whose buttons all do something. */
const DialogHead = ({ title, onClose }: DialogHeadProps) => (
  <header class={css.head}>
    <Title>{title}</Title>
    <Button look="bare" label={t('关闭')} onTap={onClose}>
      <Picture of={iconClose} size={22} />
    </Button>
  </header>
);

interface DialogProps {
  readonly title?: ComponentChildren;
  /** For a dialog whose buttons both do something. */
  readonly onClose?: () => void;
  readonly cancel?: string;
  readonly ok: string;
  readonly onCancel?: () => void;
  readonly onOk: () => unknown;
  readonly children: ComponentChildren;
}

/** The card of a question: its content scrolls when it is long, its answers stay. */
export const Dialog = ({ title, onClose, cancel, ok, onCancel, onOk, children }: DialogProps) => (
  <>
    {onClose ? (
      <DialogHead title={title} onClose={onClose} />
    ) : (
      title && <Title class={css.title}>{title}</Title>
    )}
    <GoesOn class={css.content}>{children}</GoesOn>
    <footer class={css.answers}>
      {cancel && (
        <Button look="bare" answers onTap={onCancel}>
          {cancel}
        </Button>
      )}
      <Button look="bare" answers onTap={onOk}>
        {ok}
      </Button>
    </footer>
  </>
);

interface Saying extends LayerManner {
  /** A text, or a view in its place. */
  readonly title?: ComponentChildren;
  readonly ok?: string;
  /** A text of more than two lines is read from the left by itself. */
  readonly align?: 'start' | 'center';
  readonly onLink?: OnLink;
  /** A link leads away from here: tapped, it closes the dialog. */
  readonly closesOnLink?: boolean;
  /** Runs at "ok"; while it answers false, the dialog stays. */
  readonly onOk?: () => unknown;
}

interface Question extends Saying {
  readonly cancel?: string;
}

const isLong = (text: string): boolean => roomOf(textOf(text)) > 36;

/**
 * Asks before something happens: a text, or a view with what is to be decided. What users or others have named goes into
 * the text through `plain`, since it may hold tags.
 */
export const ask = async (content: ComponentChildren, question?: Question): Promise<boolean> =>
  (await askEither(content, question)) === true;

/** Asks which of two things to do, of which `cancel` names the second: false. Nothing when the user leaves it. */
export function askEither(
  content: ComponentChildren,
  {
    title = t('提示'),
    cancel = t('取消'),
    ok = t('确定'),
    align,
    onLink = followLink,
    closesOnLink,
    onOk,
    ...manner
  }: Question = {},
): Promise<boolean | undefined> {
  return showLayer<boolean>(
    'dialog',
    (close) => (
      <Dialog
        title={title}
        cancel={cancel}
        ok={ok}
        onCancel={() => close(false)}
        onOk={async () => (await onOk?.()) !== false && close(true)}
      >
        {typeof content === 'string' ? (
          <div class={css.said} style={{ textAlign: align ?? (isLong(content) ? 'start' : 'center') }}>
            <Formatted
              text={content}
              tone="title"
              line={22}
              onLink={(...link) => {
                if (closesOnLink) close();
                return onLink(...link);
              }}
            />
          </div>
        ) : (
          content
        )}
      </Dialog>
    ),
    manner,
  );
}

interface Told {
  readonly content: unknown;
  /** The page it lies on. */
  readonly on: unknown;
  readonly read: Promise<boolean>;
}

const telling = new Set<Told>();

/** What lies below another page can't be read: it waits until the user comes back to it. */
const inSight = (): readonly Told[] => [...telling].filter(({ on }) => on === stack.page);

/** Says what must not be missed: it stays until the user has seen it. The same text is not shown twice at once. */
export async function tell(content: ComponentChildren, manner: Saying = {}): Promise<void> {
  if (inSight().some((told) => told.content === content)) return;
  const told = { content, on: stack.page, read: ask(content, { ...manner, cancel: '' }) };
  telling.add(told);
  await told.read;
  telling.delete(told);
}

/** Waits until the user has read all that: a page that opened meanwhile would lie over it. */
export async function allRead(): Promise<void> {
  await Promise.resolve(); // `say` shows what it has just been given only then
  await Promise.all(inSight().map(({ read }) => read));
}

/** Account ids to choose from; what is neither a number nor a text is shown, but is no account. */
export function askAccount(ids: readonly unknown[], title: string): Promise<string | undefined> {
  const known = (id: unknown) => typeof id === 'string' || Number.isInteger(id);
  return showLayer<string>(
    'dialog',
    (close) => (
      <>
        <DialogHead title={title} onClose={() => close()} />
        <div class={css.accounts}>
          {ids.map((id, place) => (
            <button key={place} type="button" disabled={!known(id)} onClick={() => close(String(id))}>
              {t('账户')}ID
              <span>{known(id) ? String(id) : t('未知账户')}</span>
            </button>
          ))}
        </div>
      </>
    ),
    { light: true },
  );
}

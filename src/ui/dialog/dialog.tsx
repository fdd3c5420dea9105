import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';
import { whileOpen } from '#/navigation/page_scope';
import { app, type Entry, stack } from '#/navigation/stack';
import { Button } from '../basic/button';
import { CloseButton } from '../basic/close_button';
import { type Close, showPopup } from '../basic/popup';
import { ScrollFade } from '../basic/scroll_fade';
import { followLink } from '../text/links';
import { htmlToText, type OnLink, SafeHtml } from '../text/safe_html';
import { textWidth } from '../text/text_width';
import css from './dialog.module.css';
import { DialogTitle } from './frame';

interface ModalOptions {
  /** Whether a tap outside closes the dialog or sheet. By default true for sheets, and false for dialogs. */
  readonly closeOnMaskTap?: boolean;
  /** The name for screen readers, if there is no title. */
  readonly label?: string;
  /** The colour of the mask over the page. There is a default. */
  readonly maskColor?: string;
  /** The dialog or sheet closes when this signal aborts. */
  readonly signal?: AbortSignal;
}

/**
 * Shows a view in a dialog or sheet. Resolves with the argument of `close`, or with undefined if the user dismisses the
 * dialog or sheet.
 */
export function showModal<Result>(
  kind: 'dialog' | 'sheet',
  view: (close: Close<Result>) => ComponentChildren,
  { closeOnMaskTap = kind === 'sheet', label, maskColor, signal }: ModalOptions = {},
): Promise<Result | undefined> {
  return showPopup<Result>(
    (close) => ({
      variant: kind,
      onMaskTap: closeOnMaskTap ? () => close() : undefined,
      label,
      style: maskColor ? { '--shade': maskColor } : undefined,
      children: view(close),
    }),
    kind,
    signal,
  );
}

interface DialogHeadProps {
  readonly title: ComponentChildren;
  readonly onClose: () => void;
}

/** A title with a close button. For dialogs in which all other buttons start an action. */
const DialogHead = ({ title, onClose }: DialogHeadProps) => (
  <header class={css.head}>
    <DialogTitle>{title}</DialogTitle>
    <CloseButton onTap={onClose} />
  </header>
);

interface DialogProps {
  readonly title?: ComponentChildren;
  /**
   * Shows a close button next to the title. For dialogs in which both buttons below the content start an action: the
   * user can then close the dialog without an action.
   */
  readonly onClose?: () => void;
  readonly cancel?: string;
  readonly ok: string;
  readonly onCancel?: () => void;
  readonly onOk: () => unknown;
  readonly children: ComponentChildren;
}

/** The content of a dialog with one or two buttons. Long content scrolls, and the buttons stay visible. */
export const Dialog = ({ title, onClose, cancel, ok, onCancel, onOk, children }: DialogProps) => (
  <>
    {onClose ? (
      <DialogHead title={title} onClose={onClose} />
    ) : (
      title && <DialogTitle class={css.title}>{title}</DialogTitle>
    )}
    <ScrollFade class={css.content}>{children}</ScrollFade>
    <footer class={css.answers}>
      {cancel && (
        <Button variant="bare" preventDoubleTap onTap={onCancel}>
          {cancel}
        </Button>
      )}
      <Button variant="bare" preventDoubleTap onTap={onOk}>
        {ok}
      </Button>
    </footer>
  </>
);

interface AlertOptions extends ModalOptions {
  /** The title. By default "提示". */
  readonly title?: ComponentChildren;
  readonly ok?: string;
  /**
   * The alignment of the text. By default, texts of up to two lines are centred, and longer texts start at the left.
   */
  readonly align?: 'start' | 'center';
  readonly onLink?: OnLink;
  /** Whether the text can contain pictures. Only for texts that the registrar has written. */
  readonly pictures?: boolean;
  /** Whether a tap on a link closes the dialog. For links that open another page. */
  readonly closesOnLink?: boolean;
  /** Called when the user taps the `ok` button. If it returns false, the dialog stays open. */
  readonly onOk?: () => unknown;
}

interface ConfirmOptions extends AlertOptions {
  readonly cancel?: string;
}

const isLong = (text: string): boolean => textWidth(htmlToText(text)) > 36;

/**
 * Asks the user to confirm something. Returns true only after a tap on `ok`. The content is a view, or a text that may
 * contain HTML tags. Use `escapeHtml` for names and other values that you insert into the text.
 */
export const showConfirm = async (content: ComponentChildren, question?: ConfirmOptions): Promise<boolean> =>
  (await askEither(content, question)) === true;

/**
 * Lets the user choose between two actions. Resolves with true for `ok`, false for `cancel`, and undefined if the user
 * dismisses the dialog.
 */
export function askEither(
  content: ComponentChildren,
  {
    title = t('提示'),
    cancel = t('取消'),
    ok = t('确定'),
    align,
    onLink = followLink,
    pictures,
    closesOnLink,
    onOk,
    ...options
  }: ConfirmOptions = {},
): Promise<boolean | undefined> {
  return showModal<boolean>(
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
            <SafeHtml
              text={content}
              tone="title"
              lineHeight={22}
              pictures={pictures}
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
    options,
  );
}

/** The content and title of the open alerts. */
const alerts = new Map<Entry, readonly [content: unknown, title: unknown]>();

/**
 * Shows a message above all pages. It stays until the user closes it. If the same message is already visible, nothing
 * happens.
 */
export async function showAlert(content: ComponentChildren, options: AlertOptions = {}): Promise<void> {
  const { title } = options;
  for (const [{ hidden }, [shown, itsTitle]] of alerts)
    if (!hidden && shown === content && itsTitle === title) return;
  const read = whileOpen(app, showConfirm)(content, { ...options, cancel: '' });
  const alert = stack.entries.at(-1)!;
  alerts.set(alert, [content, title]);
  await read;
  alerts.delete(alert);
}

/**
 * Lets the user choose one of several account ids. An id that is neither a text nor an integer is shown as unknown, and
 * can't be chosen.
 */
export function askAccount(ids: readonly unknown[], title: string): Promise<string | undefined> {
  const known = (id: unknown) => typeof id === 'string' || Number.isInteger(id);
  return showModal<string>(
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
    { closeOnMaskTap: true },
  );
}

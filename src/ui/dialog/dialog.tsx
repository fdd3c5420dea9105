import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';
import { stack } from '#/navigation/stack';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { type Close, showPopup } from '../basic/popup';
import { ScrollFade } from '../basic/scroll_fade';
import { iconClose } from '../pictures';
import { followLink } from '../text/links';
import { htmlToText, type OnLink, SafeHtml } from '../text/safe_html';
import { textWidth } from '../text/text_width';
import css from './dialog.module.css';
import { DialogTitle } from './frame';

interface ModalOptions {
  /** Whether a tap beside it leaves it: sheets do, dialogs don't. */
  readonly closeOnMaskTap?: boolean;
  /** For screen readers, when it shows no title. */
  readonly label?: string;
  /** In place of the usual one. */
  readonly maskColor?: string;
  /** Closes it. */
  readonly signal?: AbortSignal;
}

/** Shows a view over the page; settles with what it hands to `close`, or with nothing when it is left. */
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

/** Title and way out of a dialog whose buttons all do something. */
const DialogHead = ({ title, onClose }: DialogHeadProps) => (
  <header class={css.head}>
    <DialogTitle>{title}</DialogTitle>
    <Button variant="bare" label={t('关闭')} onTap={onClose}>
      <Icon of={iconClose} size={22} />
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

interface ConfirmOptions extends AlertOptions {
  readonly cancel?: string;
}

const isLong = (text: string): boolean => textWidth(htmlToText(text)) > 36;

/**
 * Asks before something happens: a text, or a view with what is to be decided. What users or others have named goes into
 * the text through `escapeHtml`, since it may hold tags.
 */
export const showConfirm = async (content: ComponentChildren, question?: ConfirmOptions): Promise<boolean> =>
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
export async function showAlert(content: ComponentChildren, options: AlertOptions = {}): Promise<void> {
  if (inSight().some((told) => told.content === content)) return;
  const told = { content, on: stack.page, read: showConfirm(content, { ...options, cancel: '' }) };
  telling.add(told);
  await told.read;
  telling.delete(told);
}

/** Waits until the user has read all that: a page that opened meanwhile would lie over it. */
export async function allAlertsRead(): Promise<void> {
  await Promise.resolve(); // `showAnswer` shows what it has just been given only then
  await Promise.all(inSight().map(({ read }) => read));
}

/** Account ids to choose from; what is neither a number nor a text is shown, but is no account. */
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

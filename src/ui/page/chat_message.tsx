import type { ComponentChildren } from 'preact';
import { Icon } from '../basic/icon';
import css from './chat_message.module.css';

interface ChatMessageProps {
  /** Whether the user wrote the message. It is then on the right side, otherwise on the left side. */
  readonly isOwn?: boolean;
  /** The icon of the author. */
  readonly picture: string;
  /** The author and the time, shown above the message. */
  readonly about?: ComponentChildren;
  /** A text in small letters below the message. */
  readonly note?: string;
  readonly children: ComponentChildren;
}

/** One message of a conversation between two people. */
export const ChatMessage = ({ isOwn, picture, about, note, children }: ChatMessageProps) => (
  <article class={css.speech} data-own={isOwn}>
    <div class={css.picture}>
      <Icon of={picture} size={40} />
    </div>
    <div class={css.said}>
      {about && <header>{about}</header>}
      <div class={css.bubble}>{children}</div>
      {note && <small>{note}</small>}
    </div>
  </article>
);

import type { ComponentChildren } from 'preact';
import { Icon } from '../basic/icon';
import css from './chat_message.module.css';

interface ChatMessageProps {
  /** What the user has said stands at the other side. */
  readonly isOwn?: boolean;
  /** Of who says it. */
  readonly picture: string;
  /** Who it was, and when. */
  readonly about?: ComponentChildren;
  /** Stands below what was said. */
  readonly note?: string;
  readonly children: ComponentChildren;
}

/** One thing that was said in a conversation of two. */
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

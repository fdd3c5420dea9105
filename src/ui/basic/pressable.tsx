import type { ComponentChildren } from 'preact';
import { useRef } from 'preact/hooks';
import css from './pressable.module.css';

interface PressableProps {
  readonly class: string;
  /** Without it, a tap does nothing. */
  readonly onTap?: () => unknown;
  /** Names it for screen readers, in place of all that it holds; or the id of what names it. */
  readonly label?: string;
  readonly labelledBy?: string;
  readonly children: ComponentChildren;
}

/** Opens something wherever it is tapped, except on the controls that it holds. */
export function Pressable({ class: name, onTap, label, labelledBy, children }: PressableProps) {
  const running = useRef(false);
  if (!onTap) return <div class={name}>{children}</div>;

  /** A second tap opens nothing twice. */
  const open = async () => {
    if (running.current) return;
    running.current = true;
    try {
      await onTap();
    } finally {
      running.current = false;
    }
  };
  const isOwn = ({ target, currentTarget }: Event) =>
    (target as Element).closest('button, input, textarea, [role=link]') === currentTarget;
  return (
    <div
      class={`${css.opens} ${name}`}
      role="link"
      tabIndex={0}
      aria-label={label}
      aria-labelledby={labelledBy}
      onClick={(event) => isOwn(event) && open()}
      onKeyDown={(event) => event.key === 'Enter' && event.target === event.currentTarget && open()}
    >
      {children}
    </div>
  );
}

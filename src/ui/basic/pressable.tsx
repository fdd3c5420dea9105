import type { ComponentChildren } from 'preact';
import { useRef } from 'preact/hooks';
import css from './pressable.module.css';

interface PressableProps {
  readonly class: string;
  /** Called when the user taps the area. By default a tap does nothing. */
  readonly onTap?: () => unknown;
  /**
   * The name for screen readers, which replaces the whole content. `labelledBy` is the id of the element that holds the
   * name.
   */
  readonly label?: string;
  readonly labelledBy?: string;
  readonly children: ComponentChildren;
}

/** An area that reacts to taps everywhere, except on the buttons and fields inside it. */
export function Pressable({ class: name, onTap, label, labelledBy, children }: PressableProps) {
  const running = useRef(false);
  if (!onTap) return <div class={name}>{children}</div>;

  /** Ignores taps while `onTap` is still running for an earlier tap. Otherwise, a page could open twice. */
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

import type { ComponentChildren } from 'preact';
import css from './link.module.css';
import type { Tone } from './text';

interface LinkProps {
  readonly onTap?: () => unknown;
  readonly tone?: Tone;
  readonly underlined?: boolean;
  readonly children: ComponentChildren;
}

/** A part of a text that can be tapped. Unlike a button, it can wrap to the next line. */
export const Link = ({ onTap, tone = 'link', underlined, children }: LinkProps) => (
  <span
    role="link"
    tabIndex={0}
    class={underlined ? `${css.link} ${css.underlined}` : css.link}
    style={{ color: `var(--${tone})` }}
    onClick={(event) => {
      event.stopPropagation();
      onTap?.();
    }}
    onKeyDown={(event) => event.key === 'Enter' && event.currentTarget.click()}
  >
    {children}
  </span>
);

import type { ComponentChildren } from 'preact';
import css from './aside.module.css';

/** A grey box with a remark about the content next to it. */
export const Aside = ({ children }: { readonly children: ComponentChildren }) => (
  <div class={css.aside}>{children}</div>
);

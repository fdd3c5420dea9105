import type { ComponentChildren } from 'preact';
import css from './aside.module.css';

/** What is said beside the thing itself: a remark, or what follows from it. */
export const Aside = ({ children }: { readonly children: ComponentChildren }) => (
  <div class={css.aside}>{children}</div>
);

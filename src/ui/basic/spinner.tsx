import css from './spinner.module.css';

/** Turns while something is under way; on a dark ground it is white. */
export const Spinner = ({ size = 14, light }: { readonly size?: number; readonly light?: boolean }) => (
  <i
    class={light ? `${css.spinner} ${css.light}` : css.spinner}
    style={{ width: size, height: size, borderWidth: size > 20 ? 3 : 2 }}
  />
);

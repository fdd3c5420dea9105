import css from './spinner.module.css';

/** Shows that something is loading. `light` makes it white, for dark backgrounds. */
export const Spinner = ({ size = 14, light }: { readonly size?: number; readonly light?: boolean }) => (
  <i
    class={light ? `${css.spinner} ${css.light}` : css.spinner}
    style={{ width: size, height: size, borderWidth: size > 20 ? 3 : 2 }}
  />
);

import type { ComponentChildren } from 'preact';
import { iconSelectRefuseCircle } from '../pictures';
import css from './checkbox.module.css';
import { useDoubleTap } from './double_tap';
import { Icon } from './icon';
import { Spinner } from './spinner';

interface CheckboxProps {
  readonly checked: boolean;
  readonly onTap: () => void;
  /**
   * The name for screen readers, if the checkbox has no text. `labelledBy` is the id of the element that holds the
   * name.
   */
  readonly label?: string;
  readonly labelledBy?: string;
  readonly size?: 14 | 20;
  /** Whether the checkbox can't be checked. `onTap` is still called, so that the page can say why. */
  readonly unavailable?: boolean;
  /** Whether taps are ignored, because the items that the checkbox selects are still loading. */
  readonly loading?: boolean;
  /** A text next to the checkbox. A tap on the text also calls `onTap`. */
  readonly children?: ComponentChildren;
}

/** A checkbox without `<input>`: the browser would change an `<input>` at once, even if the page refuses the tap. */
export function Checkbox({
  checked,
  onTap,
  label,
  labelledBy,
  size = 20,
  unavailable,
  loading,
  children,
}: CheckboxProps) {
  return (
    <button
      type="button"
      role="checkbox"
      aria-checked={checked}
      aria-label={label}
      aria-labelledby={labelledBy}
      class={size === 14 ? `${css.check} ${css.small}` : css.check}
      disabled={loading}
      data-in-turn // in the sheet of the selected rows, a tap removes the row
      onClick={onTap}
    >
      {loading ? (
        <Spinner />
      ) : unavailable ? (
        <Icon of={iconSelectRefuseCircle} size={size} color="var(--help)" />
      ) : (
        <i class={css.mark} style={{ width: size, height: size }} />
      )}
      {children}
    </button>
  );
}

interface SwitchProps {
  readonly checked: boolean;
  /** Called when the user taps the switch, but not when the page changes `checked`, for example after an error. */
  readonly onTap: () => void;
  readonly label: string;
  readonly size?: readonly [width: number, height: number];
  /** Texts inside the switch, next to the thumb. */
  readonly texts?: { readonly on: string; readonly off: string };
}

export function Switch({ checked, onTap, label, size: [width, height] = [37, 20], texts }: SwitchProps) {
  const isDoubleTap = useDoubleTap();
  return (
    <button
      type="button"
      role="switch"
      aria-checked={checked}
      aria-label={label}
      class={css.switch}
      data-texts={!!texts}
      style={{ minWidth: width, height, '--thumb': `${height}px` }}
      onClick={(event) => isDoubleTap(event) || onTap()}
    >
      {texts && <span>{checked ? texts.on : texts.off}</span>}
      <i />
    </button>
  );
}

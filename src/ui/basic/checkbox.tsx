import type { ComponentChildren } from 'preact';
import { iconSelectRefuseCircle } from '../pictures';
import css from './checkbox.module.css';
import { Icon } from './icon';
import { Spinner } from './spinner';

interface CheckboxProps {
  readonly checked: boolean;
  readonly onTap: () => void;
  /** Says what is chosen, where no text stands beside the tick; or the id of what says it. */
  readonly label?: string;
  readonly labelledBy?: string;
  readonly size?: 14 | 20;
  /** Cannot be chosen; a tap still comes, so that the page can say why. */
  readonly unavailable?: boolean;
  /** What can be chosen is still being loaded. */
  readonly loading?: boolean;
  /** A text beside the tick, which takes the tap too. */
  readonly children?: ComponentChildren;
}

/** A tick drawn by us: the browser's own box changes itself even when a tap is refused. */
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
  /** Called for taps only: a setting that is put back is no new wish. */
  readonly onTap: () => void;
  readonly label: string;
  readonly size?: readonly [width: number, height: number];
  /** Stand on the track, beside the thumb. */
  readonly texts?: { readonly on: string; readonly off: string };
}

export function Switch({ checked, onTap, label, size: [width, height] = [37, 20], texts }: SwitchProps) {
  return (
    <button
      type="button"
      role="switch"
      aria-checked={checked}
      aria-label={label}
      class={css.switch}
      style={{ minWidth: width, height, '--thumb': `${height}px` }}
      onClick={onTap}
    >
      {texts && <span>{checked ? texts.on : texts.off}</span>}
      <i />
    </button>
  );
}

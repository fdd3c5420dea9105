import css from './copy_box.module.css';
import { useLongPress } from './long_press';

interface CopyBoxProps {
  readonly text: string;
  /** A finger rests on it. */
  readonly onLongPress: () => unknown;
}

/** Fills the page with a text that is to be taken elsewhere. */
export const CopyBox = ({ text, onLongPress }: CopyBoxProps) => (
  <div class={css.box} {...useLongPress(onLongPress).fingers}>
    {text}
  </div>
);

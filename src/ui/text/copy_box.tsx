import css from './copy_box.module.css';
import { keepTogether } from './keep_together';
import { useLongPress } from './long_press';

interface CopyBoxProps {
  readonly text: string;
  readonly onLongPress: () => unknown;
}

/** A text that fills the page. The user copies it with a long press. */
export const CopyBox = ({ text, onLongPress }: CopyBoxProps) => (
  <div class={css.box} {...useLongPress(onLongPress).fingers}>
    {keepTogether(text)}
  </div>
);

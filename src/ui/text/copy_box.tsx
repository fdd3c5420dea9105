import css from './copy_box.module.css';
import { useLongPress } from './long_press';
import { wholeNames } from './whole_names';

interface CopyBoxProps {
  readonly text: string;
  readonly onLongPress: () => unknown;
}

/** A text that fills the page, so that the user can copy it. */
export const CopyBox = ({ text, onLongPress }: CopyBoxProps) => (
  <div class={css.box} {...useLongPress(onLongPress).fingers}>
    {wholeNames(text)}
  </div>
);

import { Image } from '../basic/image';
import css from './picture_choice.module.css';

interface PictureOption {
  readonly id: number;
  readonly url: string;
}

interface PictureChoiceProps<Option> {
  readonly of: readonly Option[];
  readonly chosen: Option | undefined;
  readonly onChoose: (picture: Option) => unknown;
  /** For screen readers: what the pictures are, such as "Logo". */
  readonly label: string;
}

/** Lets the user choose one of many small pictures. */
export const PictureChoice = <Option extends PictureOption>(props: PictureChoiceProps<Option>) => (
  <div class={css.pictures} role="radiogroup">
    {props.of.map((picture) => (
      <button
        key={picture.id}
        type="button"
        role="radio"
        aria-checked={picture === props.chosen}
        aria-label={`${props.label} ${picture.id}`}
        style={{ aspectRatio: 1 }}
        onClick={() => props.onChoose(picture)}
      >
        <Image src={picture.url} size="full" radius={8} fit="cover" />
      </button>
    ))}
  </div>
);

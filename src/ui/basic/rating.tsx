import { t } from '#/base/i18n';
import { iconStarFill } from '../pictures';
import { Icon } from './icon';
import css from './rating.module.css';

interface RatingProps {
  /** The selected number of stars, from 1 to 5. */
  readonly of: number;
  readonly onChoose: (stars: number) => void;
}

/** Five stars, with which the user rates something. */
export const Rating = ({ of: stars, onChoose }: RatingProps) => (
  <div class={css.stars} role="radiogroup">
    {[1, 2, 3, 4, 5].map((each) => (
      <button
        key={each}
        type="button"
        role="radio"
        aria-checked={each === stars}
        aria-label={t('{each}星', { each })}
        data-lit={each <= stars}
        onClick={() => onChoose(each)}
      >
        <Icon of={iconStarFill} size={24} />
      </button>
    ))}
  </div>
);

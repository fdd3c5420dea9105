import { type Choices as Offered, entriesOf } from '../basic/choices';
import { Picture } from '../basic/picture';
import { iconRoundSelect } from '../pictures';
import css from './choices.module.css';

interface ChoicesProps<Value> {
  readonly choices: Offered<Value>;
  readonly value?: Value;
  readonly onChoose: (value: Value) => unknown;
}

export const Choices = <Value,>({ choices, value, onChoose }: ChoicesProps<Value>) => (
  <ul class={css.choices} role="listbox">
    {entriesOf(choices).map((choice, place) => (
      <li
        key={place}
        role="option"
        tabIndex={0}
        aria-selected={choice.value === value}
        onClick={() => onChoose(choice.value)}
        onKeyDown={(event) => event.key === 'Enter' && onChoose(choice.value)}
      >
        <span>{choice.label}</span>
        {choice.value === value && <Picture of={iconRoundSelect} size={16} />}
      </li>
    ))}
  </ul>
);

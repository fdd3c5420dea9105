import { type Choices as Offered, entriesOf } from '../basic/choices';
import { Icon } from '../basic/icon';
import { ScrollFade } from '../basic/scroll_fade';
import { iconRoundSelect } from '../pictures';
import css from './choice_list.module.css';

interface ChoiceListProps<Value> {
  readonly choices: Offered<Value>;
  readonly value?: Value;
  readonly onChoose: (value: Value) => unknown;
}

export const ChoiceList = <Value,>({ choices, value, onChoose }: ChoiceListProps<Value>) => (
  <ScrollFade arrow>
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
          {choice.value === value && <Icon of={iconRoundSelect} size={16} />}
        </li>
      ))}
    </ul>
  </ScrollFade>
);

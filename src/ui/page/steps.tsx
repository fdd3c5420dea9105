import { Icon } from '../basic/icon';
import css from './steps.module.css';

interface StepsProps {
  readonly of: readonly { readonly text: string; readonly picture: string }[];
  /** The index of the current step. */
  readonly at: number;
}

/** The steps of a process, with the current step highlighted. */
export const Steps = ({ of: steps, at }: StepsProps) => (
  <ol class={css.steps}>
    {steps.map(({ text, picture }, place) => (
      <li key={text} data-reached={place <= at} aria-current={place === at && 'step'}>
        <Icon of={picture} size={18} color={place > at ? 'var(--content)' : undefined} />
        {text}
      </li>
    ))}
  </ol>
);

import { Text } from '../text/text';
import css from './timeline.module.css';

interface TimelineProps {
  /** The events, from the newest to the oldest. */
  readonly of: readonly { readonly title: string; readonly lines: readonly string[] }[];
}

/** A list of past events, starting with the latest. */
export const Timeline = ({ of: events }: TimelineProps) => (
  <ol class={css.timeline}>
    {events.map(({ title, lines }, at) => (
      <li key={at}>
        <div class={css.event}>
          <Text tone={at === 0 ? 'title' : 'content'} bold>
            {title}
          </Text>
          {lines.map((line) => (
            <Text key={line} tone="content" size={13}>
              {line}
            </Text>
          ))}
        </div>
      </li>
    ))}
  </ol>
);

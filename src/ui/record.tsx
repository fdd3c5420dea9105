import type { ComponentChildren } from 'preact';
import { Button } from './button';
import { Check } from './check';
import { DomainName } from './names';
import { Picture } from './picture';
import css from './record.module.css';
import { Text, type Tone } from './text';

interface Tick {
  readonly on: boolean;
  readonly onTap: () => void;
  /** Cannot be chosen; a tap still comes. */
  readonly refused?: boolean;
}

interface Fact {
  readonly name: string;
  /** Without one the fact is left out. */
  readonly value: ComponentChildren;
  /** Takes the whole width, as long values do. */
  readonly wide?: boolean;
}

export interface RecordAction {
  readonly text: string;
  readonly onTap?: () => unknown;
  /** Stands out; one a card. */
  readonly strong?: boolean;
  /** With a picture it stands apart, at the start. */
  readonly picture?: string;
}

interface RecordCardProps {
  /** What the record is of: a domain is written as the server does. */
  readonly domain?: string;
  readonly title?: ComponentChildren;
  readonly tick?: Tick;
  /** At the end of the title: a state as text, or whatever belongs there. */
  readonly state?: { readonly text: string; readonly tone: Tone } | ComponentChildren;
  /** What is known of it, two beside each other. */
  readonly facts?: readonly (Fact | false | undefined)[];
  readonly actions?: readonly (RecordAction | false | undefined)[];
  /** Opens it. */
  readonly onTap?: () => unknown;
  /** Stands below the facts. */
  readonly children?: ComponentChildren;
}

/** A record with taps of its own, in a list of such: a card with a title, what is known, and what can be done. */
export function RecordCard({
  domain,
  title,
  tick,
  state,
  facts = [],
  actions = [],
  onTap,
  children,
}: RecordCardProps) {
  const known = facts.filter((fact) => fact && fact.value !== '' && fact.value != null) as readonly Fact[];
  const possible = actions.filter(Boolean) as readonly RecordAction[];
  return (
    <article class={css.card}>
      {tick && <RecordTick {...tick} label={domain} />}
      <div class={css.content}>
        {onTap && <Open onTap={onTap} label={domain} />}
        <header class={css.head}>
          <h3>{domain ? <DomainName name={domain} selectable /> : title}</h3>
          {isState(state) ? <Text tone={state.tone}>{state.text}</Text> : state}
        </header>
        {known.length > 0 && (
          <dl class={css.facts}>
            {known.map(({ name, value, wide }) => (
              <div key={name} class={wide ? css.wide : undefined}>
                <dt>{name}：</dt>
                <dd>{value}</dd>
              </div>
            ))}
          </dl>
        )}
        {children}
        {possible.length > 0 && <RecordActions of={possible} />}
      </div>
    </article>
  );
}

const isState = (state: RecordCardProps['state']): state is { text: string; tone: Tone } =>
  typeof state === 'object' && state !== null && 'tone' in state;

const RecordTick = ({ on, onTap, refused, label }: Tick & { readonly label?: string }) => (
  <div class={css.tick}>
    <Check on={on} onTap={onTap} refused={refused} label={label} />
  </div>
);

const Open = ({ onTap, label }: { readonly onTap: () => unknown; readonly label?: string }) => (
  <div class={css.open}>
    <Button look="bare" onTap={onTap} label={label}>
      {null}
    </Button>
  </div>
);

/** What can be done with one record, at the lower end of its card. */
export const RecordActions = ({ of: actions }: { readonly of: readonly RecordAction[] }) => (
  <footer class={css.actions}>
    {actions.map(({ text, onTap, strong, picture }) =>
      picture ? (
        <div key={text} class={css.apart}>
          <Button look="bare" onTap={onTap}>
            <Picture of={picture} size={16} /> {text}
          </Button>
        </div>
      ) : (
        <Button key={text} look={strong ? 'plain' : 'outline'} size="small" onTap={onTap}>
          {text}
        </Button>
      ),
    )}
  </footer>
);

interface RecordLineProps {
  readonly domain: string;
  /** In brackets behind the name, such as a remark. */
  readonly note?: string;
  /** A date or an amount, at the right end. */
  readonly end?: ComponentChildren;
  readonly tick?: Tick;
  readonly onTap?: () => unknown;
  /** Tags, and whatever else stands in the second line. */
  readonly children?: ComponentChildren;
}

/** One of many domains that are scanned by their left edge: a line across the screen. */
export const RecordLine = ({ domain, note, end, tick, onTap, children }: RecordLineProps) => (
  <article class={css.line} data-on={tick?.on}>
    {tick && <RecordTick {...tick} label={domain} />}
    <div class={css.content}>
      {onTap && <Open onTap={onTap} label={domain} />}
      <div class={css.first}>
        <DomainName name={domain} />
        {note && <span class={css.note}>({note})</span>}
        {end && <span class={css.end}>{end}</span>}
      </div>
      {children && <div class={css.tags}>{children}</div>}
    </div>
  </article>
);

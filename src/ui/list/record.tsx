import type { ComponentChildren } from 'preact';
import { useId } from 'preact/hooks';
import { toDisplayDomain } from '#/base/domain_names';
import type { PagedList } from '#/state/paged_list';
import { Button } from '../basic/button';
import { Checkbox } from '../basic/checkbox';
import { Icon } from '../basic/icon';
import { Pressable } from '../basic/pressable';
import { DomainName, Tag, type TagTone } from '../text/names';
import { Text, type Tone } from '../text/text';
import { breakAfterCommas, textWidth } from '../text/text_width';
import { useCompact } from './compact';
import { ListRow } from './list_row';
import css from './record.module.css';

interface Fact {
  readonly name: string;
  /** Without one the fact is left out. */
  readonly value: ComponentChildren;
  /** Takes the whole width, as long values do. */
  readonly wide?: boolean;
}

type Facts = readonly (Fact | false | undefined)[];

export interface RecordAction {
  readonly text: string;
  readonly onTap?: () => unknown;
  /** Stands out; one a card. */
  readonly primary?: boolean;
  /** With a picture it stands apart, at the start. */
  readonly picture?: string;
}

interface RecordState {
  readonly text: string;
  readonly tone?: Tone;
}

interface RecordCardProps<Row> {
  /** The list of the record: with both, it can be selected. */
  readonly of?: Pick<PagedList<Row, unknown>, 'selection'>;
  readonly row?: Row;
  /** What the record is of: a domain is written as the server does. */
  readonly domain?: string;
  readonly title?: ComponentChildren;
  /** In brackets behind the domain. */
  readonly note?: string;
  /** Behind that, what sets it apart. */
  readonly tag?: string | false | { readonly text: string; readonly tone: TagTone };
  /** At the end of the title: a state as text, or whatever belongs there. */
  readonly state?: RecordState | ComponentChildren;
  /** What is known of it, two beside each other. */
  readonly facts?: Facts;
  readonly actions?: readonly (RecordAction | false | undefined)[];
  /** It is the one of its list that counts. */
  readonly chosen?: boolean;
  /** Opens it. */
  readonly onTap?: () => unknown;
  /** Stands below the facts. */
  readonly children?: ComponentChildren;
}

/** A record with taps of its own, in a list of such: a card with a title, what is known, and what can be done. */
export function RecordCard<Row>({
  of: list,
  row,
  domain,
  title,
  note,
  tag,
  state,
  facts = [],
  actions = [],
  chosen,
  onTap,
  children,
}: RecordCardProps<Row>) {
  const short = useCompact();
  const possible = actions.filter(Boolean) as readonly RecordAction[];
  const label = domain ?? (typeof title === 'string' ? title : undefined);
  const id = useId();
  const name = label === undefined ? { labelledBy: id } : { label };
  return (
    <article class={css.card} data-chosen={chosen}>
      {list && row && (
        <div class={css.tick}>
          <Checkbox
            checked={list.selection.has(row)}
            unavailable={!list.selection.canSelect(row)}
            onTap={() => list.selection.toggle(row)}
            {...name}
          />
        </div>
      )}
      <Pressable class={css.content!} onTap={onTap} {...name}>
        <header class={css.head}>
          <h3 id={id}>
            {domain ? <DomainName name={domain} selectable /> : named(title)}
            {note && <span class={css.note}>({note})</span>}
            {typeof tag === 'object' ? (
              <Tag tone={tag.tone}>{tag.text}</Tag>
            ) : (
              tag && <Tag tone="primary">{tag}</Tag>
            )}
          </h3>
          {isState(state) ? <Text tone={state.tone}>{state.text}</Text> : state}
        </header>
        {!short && (
          <>
            <FactList of={facts} />
            {children}
            {possible.length > 0 && <RecordActions of={possible} />}
          </>
        )}
      </Pressable>
    </article>
  );
}

const named = (title: ComponentChildren) =>
  typeof title === 'string' ? (
    <Text size={15} bold>
      {title}
    </Text>
  ) : (
    title
  );

/** Of a line with two facts, for one of them, in characters. */
const HALF = 15;
const needsLine = ({ name, value, wide }: Fact) =>
  wide || (typeof value === 'string' && textWidth(name + value) > HALF);

/** What is known of something, close together. */
export function FactList({ of: facts }: { readonly of: Facts }) {
  const known = facts.filter((fact) => fact && fact.value !== '' && fact.value != null) as readonly Fact[];
  if (known.length === 0) return null;
  return (
    <dl class={css.facts}>
      {known.map((fact) => (
        <div key={fact.name} class={needsLine(fact) ? css.wide : undefined}>
          <dt>{fact.name}：</dt>
          {typeof fact.value === 'string' ? (
            <dd data-name={/[a-z]/i.test(fact.value)} data-day={/^\d{4}-\d\d-\d\d$/.test(fact.value)}>
              {breakAfterCommas(fact.value)}
            </dd>
          ) : (
            <dd>{fact.value}</dd>
          )}
        </div>
      ))}
    </dl>
  );
}

const isState = (state: RecordCardProps<unknown>['state']): state is RecordState =>
  typeof state === 'object' && state !== null && 'text' in state;

/** What can be done with one record, at the lower end of its card. */
export const RecordActions = ({ of: actions }: { readonly of: readonly RecordAction[] }) => (
  <footer class={css.actions}>
    {actions.map(({ text, onTap, primary, picture }) =>
      picture ? (
        <div key={text} class={css.apart}>
          <Button variant="bare" onTap={onTap}>
            <Icon of={picture} size={16} /> {text}
          </Button>
        </div>
      ) : (
        <Button key={text} variant={primary ? 'plain' : 'outline'} size="small" onTap={onTap}>
          {text}
        </Button>
      ),
    )}
  </footer>
);

interface DomainRowProps<Row> extends Omit<Parameters<typeof ListRow<Row>>[0], 'name' | 'children'> {
  readonly domain: string;
  /** Money is spent on it: the name is never cut. */
  readonly whole?: boolean;
  /** Writes "l" as "L", as the markets do. */
  readonly capitalL?: boolean;
  /** In brackets behind the name, such as a remark. */
  readonly note?: string;
  /** A date or an amount, at the right end. */
  readonly end?: ComponentChildren;
  /** Tags, and whatever else stands in the second line. */
  readonly children?: ComponentChildren;
  /** What more is known of it, below. */
  readonly facts?: Facts;
}

/** Of the first line, for the name and its note. */
const ROOM = 15;

/** A domain in a list of many that are scanned by their left edge. A note that leaves the name no room stands below. */
export function DomainRow<Row>({
  domain,
  whole,
  capitalL,
  note,
  end,
  children,
  facts = [],
  ...row
}: DomainRowProps<Row>) {
  const short = useCompact();
  const name = toDisplayDomain(domain);
  const isBeside = note && textWidth(name) + Math.min(textWidth(note), 8) < ROOM;
  return (
    <ListRow {...row} name={name}>
      <div class={css.first}>
        <DomainName ellipsis={!whole} name={domain} capitalL={capitalL} selectable />
        {isBeside && <span class={css.note}>({note})</span>}
        {end && <span class={css.end}>{end}</span>}
      </div>
      {(children || (note && !isBeside)) && (
        <div class={css.tags}>
          {children}
          {note && !isBeside && <span class={css.note}>({note})</span>}
        </div>
      )}
      {facts.length > 0 && !short && (
        <div class={css.more}>
          <FactList of={facts} />
        </div>
      )}
    </ListRow>
  );
}

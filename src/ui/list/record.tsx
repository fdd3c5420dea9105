import type { ComponentChildren } from 'preact';
import { useId } from 'preact/hooks';
import { toDisplayDomain } from '#/base/domain_names';
import type { PagedList } from '#/state/paged_list';
import { Button } from '../basic/button';
import { Checkbox } from '../basic/checkbox';
import { Icon } from '../basic/icon';
import { Pressable } from '../basic/pressable';
import { keepTogether } from '../text/keep_together';
import { DomainName, Tag, type TagTone } from '../text/names';
import { Text, type Tone } from '../text/text';
import { textWidth } from '../text/text_width';
import { useCompact } from './compact';
import { ListRow } from './list_row';
import css from './record.module.css';

interface Fact {
  readonly name: string;
  /** The value. If it is empty, the fact is hidden. */
  readonly value: ComponentChildren;
  /** Whether the fact takes the full width. Long texts always do. */
  readonly wide?: boolean;
  /** Whether the value is red, because the user has to change it: see `RowValidator`. */
  readonly error?: boolean;
}

type Facts = readonly (Fact | false | undefined)[];

export interface RecordAction {
  readonly text: string;
  readonly onTap?: () => unknown;
  /** Whether the button is highlighted. Highlight at most one button in each card. */
  readonly primary?: boolean;
  /** An icon. A button with an icon has no border and stands at the left end. */
  readonly picture?: string;
  /** Whether a tap removes the card without a question: see `inTurn` of `Button`. */
  readonly inTurn?: boolean;
}

interface RecordState {
  readonly text: string;
  readonly tone?: Tone;
}

interface RecordCardProps<Row> {
  /** The list that contains `row`. If `of` and `row` are set, the card has a checkbox. */
  readonly of?: Pick<PagedList<Row, unknown>, 'selection'>;
  readonly row?: Row;
  /** The domain as the server writes it. It is shown instead of `title`. */
  readonly domain?: string;
  readonly title?: ComponentChildren;
  /** A text in brackets after the title, such as a remark. */
  readonly note?: string;
  /** A tag after the note. A plain text gets the primary colour. */
  readonly tag?: string | false | { readonly text: string; readonly tone: TagTone };
  /**
   * The state at the right end of the title's line: a text, or any view. By default the text has the colour of the
   * surrounding text.
   */
  readonly state?: RecordState | ComponentChildren;
  /** Facts about the record, each with a name and a value. If they fit, there are two facts in each line. */
  readonly facts?: Facts;
  readonly actions?: readonly (RecordAction | false | undefined)[];
  /** Whether the card has a coloured border, for the one record of the list that is in use. */
  readonly chosen?: boolean;
  /** Called when the user taps the card outside of its buttons. */
  readonly onTap?: () => unknown;
  /** Further content below the facts. */
  readonly children?: ComponentChildren;
}

/**
 * Shows a record as a card with a title, facts and buttons. In the sheet of selected rows, the card has no facts and no
 * buttons.
 */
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
  const label = domain ? toDisplayDomain(domain) : typeof title === 'string' ? title : undefined;
  const id = useId();
  const name = label === undefined ? { labelledBy: id } : { label };
  const isTicked = !!(list && row && list.selection.has(row));
  return (
    <article class={css.card} data-chosen={chosen} data-ticked={isTicked}>
      {list && row && (
        <div class={css.tick}>
          <Checkbox
            checked={isTicked}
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

/** The maximum width of a fact that shares its line with another fact, in Chinese characters. */
const HALF = 15;
const needsLine = ({ name, value, wide }: Fact) =>
  wide || (typeof value === 'string' && textWidth(name + value) > HALF);

/** Shows names and values, two in each line if they fit. */
export function FactList({ of: facts }: { readonly of: Facts }) {
  const known = facts.filter((fact) => fact && fact.value !== '' && fact.value != null) as readonly Fact[];
  if (known.length === 0) return null;
  return (
    <dl class={css.facts}>
      {known.map((fact) => (
        <div key={fact.name} class={needsLine(fact) ? css.wide : undefined} data-wrong={fact.error}>
          <dt>{fact.name}：</dt>
          {typeof fact.value === 'string' ? (
            <dd data-name={/[a-z]/i.test(fact.value)}>{keepTogether(fact.value)}</dd>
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

/** The buttons at the bottom of a card. */
export const RecordActions = ({ of: actions }: { readonly of: readonly RecordAction[] }) => (
  <footer class={css.actions}>
    {actions.map(({ text, onTap, primary, picture, inTurn }) =>
      picture ? (
        <div key={text} class={css.apart}>
          <Button variant="bare" onTap={onTap}>
            <Icon of={picture} size={16} /> {text}
          </Button>
        </div>
      ) : (
        <Button key={text} variant={primary ? 'plain' : 'outline'} size="small" inTurn={inTurn} onTap={onTap}>
          {text}
        </Button>
      ),
    )}
  </footer>
);

interface DomainRowProps<Row> extends Omit<Parameters<typeof ListRow<Row>>[0], 'name' | 'children'> {
  readonly domain: string;
  /**
   * Whether the full name is always shown. Set it for rows on which the user spends money. By default a long name is
   * shortened.
   */
  readonly whole?: boolean;
  /** Whether "l" is shown as "L", which looks less like "1". The pages of the markets do this. */
  readonly capitalL?: boolean;
  /** A text in brackets after the domain, such as a remark. */
  readonly note?: string;
  /** A date or an amount at the right end of the first line. */
  readonly end?: ComponentChildren;
  /** The content of the second line, such as tags. */
  readonly children?: ComponentChildren;
  /** Facts below the second line, each with a name and a value. */
  readonly facts?: Facts;
}

/** The maximum width of the domain and its note in one line, in Chinese characters. */
const ROOM = 15;

/** Shows a domain as a row of a long list. If the note doesn't fit behind the domain, it moves to the second line. */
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
  const isBeside = note && textWidth(name) + textWidth(note) < ROOM;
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

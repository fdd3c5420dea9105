/*
 * Turns the tree of filter nodes into inputs. `FilterSection` draws the heading and hands the
 * nodes to `Parts`, which picks a component from `VIEWS` by node type; `Title` and
 * `OpeningOptions` call `Parts` again for the nodes below them, so the tree is walked recursively.
 * Entries and choices are read from `logic` and written back to it. The only local state is the
 * text being typed in `Words`.
 */
import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import { type FilterNode, NODE_TYPE, rangeEnd, rangeStart } from '#/base/filter/advanced_filter';
import { t, tServer } from '#/base/i18n';
import { webLink } from '#/base/web_links';
import { openWebPage } from '#/navigation';
import { Checkbox, Chip, Chips, Column, Field, HelpButton, PickerField, Row, showAlert, Text } from '#/ui';
import type { AdvancedFilterLogic } from './advanced_filter_logic';

// The server sends the form as a tree of nodes. `VIEWS` contains the component for each type of node.

interface PartProps {
  readonly of: FilterNode;
  readonly logic: AdvancedFilterLogic;
}

/** The help for some conditions, by the name of the condition. */
const HELP: Readonly<Record<string, () => unknown>> = {
  保价: () => openWebPage(webLink('declaredHelpLink')),
  Whois到期时间: () => showAlert(t('delete类型，实际到期时间将从抢注成功起重新计算')),
};

/** A condition with its title, its help button and its inputs. */
export function FilterSection({ of: section, logic }: PartProps) {
  // The lookup uses the name as the server sends it, before translation, so the keys of `HELP`
  // must match it exactly. A name without an entry gets no help button.
  const help = HELP[section.name];
  // The heading above already shows the name of the section. A section of type title therefore
  // passes on its children, since drawing the node itself would show the name twice. Any other
  // section is itself the input and is passed as a list of one.
  const isTitle = section.type === NODE_TYPE.title;
  return (
    <Column gap={8}>
      <Row gap={6}>
        <Text bold>{tServer(section.name)}</Text>
        {help && <HelpButton tone="primary" onTap={help} />}
      </Row>
      <Parts of={isTitle ? section.children : [section]} and={section.attachment} logic={logic} />
    </Column>
  );
}

interface PartsProps {
  readonly of: readonly FilterNode[];
  readonly and?: FilterNode | null;
  readonly logic: AdvancedFilterLogic;
}

/**
 * Draws the nodes in order, with the attachment, if there is one, as the last of them. Parts [a,
 * b] with attachment c give a, b, c.
 */
const Parts = ({ of: parts, and, logic }: PartsProps) => (
  <>
    {(and ? [...parts, and] : parts).map((part, i) => {
      // A type without an entry in `VIEWS` gives undefined, and the node is skipped while its
      // neighbours are still drawn.
      const View = VIEWS[part.type];
      return View && <View key={i} of={part} logic={logic} />;
    })}
  </>
);

const Title = ({ of: part, logic }: PartProps) => (
  <Column gap={8}>
    <Text tone="subtitle" size={13}>
      {tServer(part.name)}
    </Text>
    <Parts of={part.children} and={part.attachment} logic={logic} />
  </Column>
);

const Option = ({ of: option, logic }: PartProps) => (
  <Chip selected={logic.isChosen(option)} onTap={() => logic.tap(option)}>
    {tServer(option.name)}
  </Chip>
);

const Options = ({ of: part, logic }: PartProps) => (
  <Chips gap={9}>
    {part.children.map((option, i) => (
      <Option key={i} of={option} logic={logic} />
    ))}
  </Chips>
);

/** Shows options. If the chosen option has further inputs, they are displayed below. */
function OpeningOptions({ of: part, logic }: PartProps) {
  // Only the first chosen option with this action is opened. A chosen option with another action
  // shows nothing below the chips.
  const opened = part.children.find((option) => option.action === 60 && logic.isChosen(option));
  return (
    <>
      <Options of={part} logic={logic} />
      {opened && <Parts of={opened.children} logic={logic} />}
    </>
  );
}

/**
 * Uses the same `isChosen` and `tap` calls as the chips, so whether one choice excludes another is
 * decided in the logic, not here.
 */
const Boxes = ({ of: part, logic }: PartProps) => (
  <Row gap={18} wrap>
    {part.children.map((option, i) => (
      <Row key={i} padding={[7, 0]}>
        <Checkbox checked={logic.isChosen(option)} onTap={() => logic.tap(option)}>
          {tServer(option.name)}
        </Checkbox>
      </Row>
    ))}
  </Row>
);

/**
 * Each child is a group with its own row of options. Only groups of type title show their name;
 * the others show just their options.
 */
const Groups = ({ of: part, logic }: PartProps) => (
  <>
    {part.children.map((group, i) => (
      <Column key={i} gap={8}>
        {group.type === NODE_TYPE.title && (
          <Text tone="subtitle" size={13}>
            {tServer(group.name)}
          </Text>
        )}
        <Options of={group} logic={logic} />
      </Column>
    ))}
  </>
);

/**
 * While the user types, the field shows the text as typed. When the user leaves the field, it shows the cleaned value:
 * without duplicates, and separated by commas.
 */
function Words({ of: input, logic }: PartProps) {
  // Undefined means that nobody is typing, and the field then shows the value from the logic. An
  // empty string is different: the user has cleared the field, and `??` keeps it empty instead of
  // bringing the old value back.
  const [typed, setTyped] = useState<string>();
  // The height of the field follows this text, between 2 and 5 lines: one line of text still gives
  // 2, three give 3, and eight give 5.
  const text = typed ?? logic.entered(input);
  return (
    <>
      <Row>
        <Field
          kind="domains"
          value={text}
          onInput={(now) => {
            // The raw text stays here while the logic receives each change at once, so the
            // condition is up to date even before the field loses focus. Showing the logic's value
            // during typing could change the text under the cursor.
            setTyped(now);
            logic.enter(input, now);
          }}
          onBlur={() => setTyped(undefined)}
          placeholder={tServer(input.hint)}
          ariaLabel={tServer(input.name)}
          lines={Math.min(5, Math.max(2, text.split('\n').length))}
        />
      </Row>
      {input.children.length > 0 && <Options of={input} logic={logic} />}
    </>
  );
}

interface SidesProps {
  readonly down: ComponentChildren;
  readonly up: ComponentChildren;
}
const Sides = ({ down, up }: SidesProps) => (
  <Row gap={6}>
    {down}
    <Text tone="content">-</Text>
    {up}
  </Row>
);

function Range({ of: input, logic }: PartProps) {
  // One string holds both ends of the range. `rangeStart` and `rangeEnd` take it apart for
  // display, and changes go to the logic with the side they belong to.
  const value = logic.entered(input);
  // Days are picked, not typed, so each side is a picker field that opens through `pickDay`. Other
  // ranges get two fields for typing.
  if (logic.isDays(input))
    return (
      <Sides
        down={
          <PickerField
            value={rangeStart(value)}
            placeholder={t('开始日期')}
            onTap={() => logic.pickDay(input, 'down')}
          />
        }
        up={
          <PickerField
            value={rangeEnd(value)}
            placeholder={t('结束日期')}
            onTap={() => logic.pickDay(input, 'up')}
          />
        }
      />
    );
  // Called as a plain function, not used as a component. It is created anew on each render, so as
  // a component it would count as a new type each time, and the field would be remounted and lose
  // focus during typing.
  const side = (which: 'down' | 'up', text: string) => (
    <Field
      kind="yuan"
      value={text}
      onInput={(typed) => logic.enterSide(input, which, typed)}
      placeholder={t('请输入')}
      align="center"
    />
  );
  return <Sides down={side('down', rangeStart(value))} up={side('up', rangeEnd(value))} />;
}

/**
 * Like `Range`, but both sides are chosen with `pickNumber`. An end that isn't set shows the
 * placeholder for "no limit".
 */
function Wheels({ of: input, logic }: PartProps) {
  const value = logic.entered(input);
  const side = (which: 'down' | 'up', number: string) => (
    <PickerField value={number} placeholder={t('不限')} arrow onTap={() => logic.pickNumber(input, which)} />
  );
  return <Sides down={side('down', rangeStart(value))} up={side('up', rangeEnd(value))} />;
}

/**
 * Must come after the components, because those declared with `const` can't be read before their
 * declaration has run. `Parts` may still refer to it from above, since it reads the table only
 * when it renders.
 */
const VIEWS: Readonly<Record<number, (props: PartProps) => ComponentChildren>> = {
  [NODE_TYPE.title]: Title,
  [NODE_TYPE.option]: Option,
  [NODE_TYPE.options]: OpeningOptions,
  [NODE_TYPE.boxes]: Boxes,
  [NODE_TYPE.text]: Words,
  [NODE_TYPE.range]: Range,
  [NODE_TYPE.wheels]: Wheels,
  [NODE_TYPE.groups]: Groups,
};

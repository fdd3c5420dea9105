import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';

/**
 * The name of a choice. `text` is a text of the app, which `t()` translates. `label` is shown unchanged, for example a
 * text of the server.
 */
type Own<Value> = { readonly value: Value; readonly text: string };
type Labelled<Value, Label> = { readonly value: Value; readonly label: Label };

/**
 * The choices that a control offers. A few fixed choices can be an object from text to value:
 * `{ 买家承担: '0', 卖家承担: '1' }`.
 */
export type Choices<Value, Label = string, More = object> =
  | Readonly<Record<string, Value>>
  | readonly (More & (Own<Value> | Labelled<Value, Label>))[];

/** Returns the choices as a list, each with its `label`. */
export function entriesOf<Value, Label, More>(
  choices: Choices<Value, Label, More>,
): readonly (More & Labelled<Value, Label>)[] {
  const entries = Array.isArray(choices)
    ? (choices as readonly (Own<Value> | Labelled<Value, ComponentChildren>)[])
    : Object.entries(choices as Readonly<Record<string, Value>>).map(([text, value]) => ({ text, value }));
  return entries.map((entry) =>
    'text' in entry ? { ...entry, label: t(entry.text) } : entry,
  ) as unknown as readonly (More & Labelled<Value, Label>)[];
}

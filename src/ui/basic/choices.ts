import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';

/** A `text` is the app's own, and shown in the user's script; a `label` stands as it is, such as one of the server. */
type Own<Value> = { readonly value: Value; readonly text: string };
type Labelled<Value, Label> = { readonly value: Value; readonly label: Label };

/** What the user may choose from. Few fixed choices are written by their texts: `{ 买家承担: '0', 卖家承担: '1' }`. */
export type Choices<Value, Label = string, More = object> =
  | Readonly<Record<string, Value>>
  | readonly (More & (Own<Value> | Labelled<Value, Label>))[];

/** The same as entries, each with its label. */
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

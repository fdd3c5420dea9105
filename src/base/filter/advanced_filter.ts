import { tServer } from '../i18n';
import { digits, flag, int, type JsonObject, list, record, type Schema, text } from '../record';
import { formatChips } from './filter_chips';
import type { FilterChip } from './filter_params';

// The server sends a form for each kind of list: pages with conditions, which contain options and inputs at any depth.
// The form itself never changes. The user's choices are stored beside it, and every change returns a new
// `AdvancedFilter`.

/** A node of a form. Its chosen or entered value is sent to the server in the field `key`. */
export interface FilterNode {
  /** Inputs or checkboxes that are shown together with the children. Null if there are none. */
  readonly attachment: FilterNode | null;
  /** Whether the server marks this option as chosen. The app ignores it: a new form starts without any choice. */
  readonly isSlected: boolean;
  readonly children: readonly FilterNode[];
  readonly name: string;
  /** Whether only agents (resellers) see this page. */
  readonly isAgent: boolean;
  readonly hint: string;
  /** The kind of the node, such as an option or an input: see `NODE_TYPE`. */
  readonly type: number;
  /** Which other choices are cleared when this option is tapped: see `toggleOption`. */
  readonly action: number;
  readonly value: string;
  readonly key: string;
  /** For `wheels`: the first and the last number to choose from. */
  readonly from: number;
  readonly to: number;
}
export const FilterNode: Schema<FilterNode> = record<FilterNode>({
  attachment: (value) => FilterNode(value),
  isSlected: flag,
  children: (value) => list(FilterNode)(value),
  name: text,
  isAgent: flag,
  hint: text,
  type: int,
  action: int,
  value: text,
  key: text,
  from: int,
  to: int,
});

/** The values of `FilterNode.type`. */
export const NODE_TYPE = {
  hidden: 0,
  /** Shows the name, and the children below it. */
  title: 1,
  option: 5,
  /** Options to choose from. An option with `action` 60 shows its children below them while it is chosen. */
  options: 10,
  boxes: 20,
  text: 30,
  /** Two inputs, for numbers or dates. */
  range: 40,
  wheels: 50,
  /** The children are groups, each with its own options. */
  groups: 60,
} as const;

/** A form with the user's choices. */
export interface AdvancedFilter {
  readonly menu: readonly FilterNode[];
  /** The chosen options and the filled inputs, each with its value. */
  readonly chosen: ReadonlyMap<FilterNode, string>;
}

const isOption = ({ type }: FilterNode) => type === NODE_TYPE.option;
const isInput = ({ type }: FilterNode) =>
  type === NODE_TYPE.text || type === NODE_TYPE.range || type === NODE_TYPE.wheels;
/** Whether several options of this kind can be chosen together. They are sent as one value. */
const isMultiple = (node: FilterNode) => isOption(node) && node.action === 30;
/**
 * Returns the value that is sent for an option. The option "自定义" (custom) only shows an input, so nothing is sent for
 * it.
 */
const valueOf = ({ value }: FilterNode) => (value === '自定义' ? '' : value);

const partsOf = ({ attachment, children }: FilterNode) => (attachment ? [attachment, ...children] : children);
/** Returns the node and all its descendants. */
export const withDescendants = (node: FilterNode): readonly FilterNode[] => [
  node,
  ...partsOf(node).flatMap(withDescendants),
];

/** Returns the ancestors of the node, the nearest first. Undefined if `parts` don't contain the node. */
function around(node: FilterNode, parts: readonly FilterNode[]): readonly FilterNode[] | undefined {
  for (const part of parts) {
    if (part === node) return [];
    const nearer = around(node, partsOf(part));
    if (nearer) return [...nearer, part];
  }
  return undefined;
}

// --- Changes ---

/** Clears all choices in these nodes and their descendants. */
export function clearParts({ menu, chosen }: AdvancedFilter, parts: readonly FilterNode[]): AdvancedFilter {
  const cleared = new Set(parts.flatMap(withDescendants));
  return { menu, chosen: new Map([...chosen].filter(([node]) => !cleared.has(node))) };
}

/**
 * The server takes one value for each key. So a new choice clears the other choices with the same key. Only choices
 * that can be combined with the new one stay. Options that contain `node` become chosen too.
 */
function choose(filter: AdvancedFilter, node: FilterNode, value: string): AdvancedFilter {
  const outer = around(node, filter.menu) ?? [];
  const rivals = [...filter.chosen.keys()].filter(
    (other) =>
      other !== node &&
      other.key === node.key &&
      other.key !== '' &&
      !(isMultiple(other) && isMultiple(node)),
  );
  const others = clearParts(
    filter,
    rivals.filter((rival) => !outer.includes(rival)),
  );
  const chosen = new Map(others.chosen);
  for (const part of outer) {
    if (isOption(part)) chosen.set(part, valueOf(part));
    else if (rivals.includes(part)) chosen.delete(part);
  }
  return { ...filter, chosen: chosen.set(node, value) };
}

/** Chooses an option, or clears it if it is already chosen. */
export function toggleOption(filter: AdvancedFilter, option: FilterNode): AdvancedFilter {
  // The form of the filter has several pages (`menu`). The conditions directly on such a page never clear each other.
  // So the page doesn't count as a parent.
  const [parent, section] = (around(option, filter.menu) ?? []).filter((part) => !filter.menu.includes(part));
  const siblings = parent?.children ?? [];
  const all = [...siblings, ...(section?.children ?? [])];
  const ended: Readonly<Record<number, readonly FilterNode[]>> = {
    // Options with these actions clear their siblings. 1 and 3: "no limit". 60: an option that shows inputs.
    1: siblings,
    3: siblings,
    60: siblings,
    10: parent ? partsOf(parent) : [],
    // Options with these actions clear all other choices of their section.
    5: all,
    20: all,
    // An option with this action can be chosen together with its siblings, except "no limit".
    30: siblings.filter(({ action }) => action === 1 || action === 3),
  };
  const others = ended[option.action];
  if (!isOption(option) || !others) return filter;
  if (filter.chosen.has(option)) return clearParts(filter, [option]);
  return choose(clearParts(filter, others), option, valueOf(option));
}

/** Sets the value of an input. Several values are separated by line breaks or commas. Empty text clears the input. */
export function setInput(filter: AdvancedFilter, input: FilterNode, typed: string): AdvancedFilter {
  const words = typed.split(/[\r\n,，]/).map((word) => word.trim());
  const value = [...new Set(words)].filter(Boolean).join(',');
  if (value !== '' && value !== '_') return choose(filter, input, value);
  const chosen = new Map(filter.chosen);
  chosen.delete(input);
  return { ...filter, chosen };
}

/**
 * `rangeStart` and `rangeEnd` return the two limits of a range such as "10_20". A missing limit is an empty text, as in
 * "10_" and "_20".
 */
export const rangeStart = (range: string): string => range.split('_')[0]!;
export const rangeEnd = (range: string): string => range.split('_').at(-1)!;

export function setRangeSide(
  filter: AdvancedFilter,
  input: FilterNode,
  side: 'down' | 'up',
  typed: string,
): AdvancedFilter {
  const range = filter.chosen.get(input) ?? '';
  return setInput(
    filter,
    input,
    side === 'down' ? `${typed}_${rangeEnd(range)}` : `${rangeStart(range)}_${typed}`,
  );
}

// --- Conversion to the server's search fields, and back ---

/**
 * Returns all nodes of `part` that have a value to send, including `part` itself. If a node and its descendant have the
 * same key, only the descendant is returned.
 */
function giving(filter: AdvancedFilter, part: FilterNode): readonly FilterNode[] {
  const inner = partsOf(part).flatMap((each) => giving(filter, each));
  const gives = part.key !== '' && filter.chosen.get(part) && !inner.some(({ key }) => key === part.key);
  return gives ? [part, ...inner] : inner;
}

/**
 * The field for a reversed sort order. If it is set, the server expects that the code of the sort order is 1 higher.
 */
const REVERSED = 'jgpx2';

/** Returns the search fields for the server. A range "10_20" is sent in two fields: `<key>_1` and `<key>_2`. */
export function toSearch(filter: AdvancedFilter): Readonly<Record<string, string>> {
  const all = filter.menu.flatMap((page) => giving(filter, page));
  const search: Record<string, string> = {};
  for (const key of new Set(all.map((node) => node.key))) {
    const nodes = all.filter((node) => node.key === key);
    const value = [...new Set(nodes.map((node) => filter.chosen.get(node)!))].join(',');
    const isRange = nodes[0]!.type !== NODE_TYPE.text && key !== 'pczcs';
    const [, down, up] = (isRange && /^([^_,]*)_([^_,]*)$/.exec(value)) || [];
    if (down) search[`${key}_1`] = down;
    if (up) search[`${key}_2`] = up;
    if (!down && !up) search[key] = value;
  }
  if (search.gjz_chab) search.ymbhfs ??= '2';
  if (search.jgpx && REVERSED in search) search.jgpx = String(digits(search.jgpx) + 1);
  return search;
}

function savedValue(search: JsonObject, key: string): string {
  const [value, down, up] = [key, `${key}_1`, `${key}_2`].map((name) => text(search[name]));
  if (key === 'jgpx' && value && REVERSED in search) return String(Math.max(digits(value) - 1, 0));
  // Searches that were saved long ago can end in an extra comma.
  return (value || (down || up ? `${down}_${up}` : '')).replace(/,$/, '');
}

/** Returns the form, filled in with the conditions of a search. */
export function fromSearch(menu: readonly FilterNode[], search: JsonObject): AdvancedFilter {
  const nodes = menu.flatMap(withDescendants);
  let filter: AdvancedFilter = { menu, chosen: new Map() };
  for (const key of new Set(nodes.map((node) => node.key))) {
    const value = savedValue(search, key);
    if (value === '') continue;
    const named = nodes.filter((node) => node.key === key);
    const option = named.find((node) => isOption(node) && valueOf(node) === value);
    const several = named.filter((node) => isMultiple(node) && value.split(',').includes(node.value));
    const input = several.map((node) => node.value).join(',') !== value && named.find(isInput);
    if (option) filter = choose(filter, option, value);
    else if (input) filter = choose(filter, input, value);
    else for (const each of several) filter = choose(filter, each, each.value);
  }
  return filter;
}

// --- Texts for the user ---

/** Returns the first node in this part that limits the search. Undefined if none does. */
export const condition = (filter: AdvancedFilter, part: FilterNode): FilterNode | undefined =>
  giving(filter, part)[0];

/** Returns the condition as text for the user. */
export function conditionDesc(filter: AdvancedFilter, part: FilterNode): string {
  const names = (nodes: readonly FilterNode[]) => nodes.map(({ name }) => tServer(name)).join('、');
  const all = giving(filter, part);
  const [first] = all;
  if (!first) return '';
  if (!isInput(first) && first.action !== 40 && first.action !== 50)
    return names(all.filter(({ key }) => key === first.key));
  const value = filter.chosen.get(first)!;
  const [down, up] = [rangeStart(value), rangeEnd(value)];
  const isRange = first.type !== NODE_TYPE.text && value.includes('_');
  const words = !isRange ? value : !up ? `≥${down}` : !down ? `≤${up}` : `${down}-${up}`;
  const boxes = first.attachment?.type === NODE_TYPE.boxes ? giving(filter, first.attachment) : [];
  return `“${words}”${names(boxes)}`;
}

/** Returns a chip for each condition that limits the search. */
export const chips = (filter: AdvancedFilter): readonly FilterChip[] =>
  formatChips(
    sectionsOf(filter).flatMap((section) => {
      const { key, name: text1 } = section;
      if (!condition(filter, section)) return [];
      const value = filter.chosen.get(section) ?? section.value;
      const fields = Object.keys(toSearch({ ...filter, menu: [section] }));
      return { key, value, text1, text2: conditionDesc(filter, section), fields };
    }),
  );

/**
 * Removes the condition of a chip. The chip for the source of a domain (`ymlx`) also shows how long ago the domain came
 * from there (`ymly`). So both conditions are removed.
 */
export const removeChip = (filter: AdvancedFilter, key: string): AdvancedFilter =>
  clearParts(
    filter,
    sectionsOf(filter).filter(
      (section) => key !== '' && (section.key === key || (key === 'ymlx' && section.key === 'ymly')),
    ),
  );

const sectionsOf = ({ menu }: AdvancedFilter) => menu.flatMap(({ children }) => children);

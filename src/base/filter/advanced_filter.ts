import { tServer } from '../i18n';
import { digits, flag, int, type JsonObject, list, record, type Schema, text } from '../record';
import { formatChips } from './filter_chips';
import type { FilterChip } from './filter_params';

// The server sends a form for each kind of list: pages with conditions, and in them choices and inputs at any depth. The
// form stays as it came; what the user chooses in it stands beside it, and every change gives a new `AdvancedFilter`.

/** A part of a form. What is chosen or entered at it goes to the server as `key`. */
export interface FilterNode {
  /** A part that belongs to this one without being a child: inputs or boxes beside choices. */
  readonly attachment: FilterNode | null;
  /** The server's own mark: the app begins with nothing chosen. */
  readonly isSlected: boolean;
  readonly children: readonly FilterNode[];
  readonly name: string;
  /** Only agents see this page. */
  readonly isAgent: boolean;
  readonly hint: string;
  /** What it looks like: see `NODE_TYPE`. */
  readonly type: number;
  /** What else a tap on this option changes: see `toggleOption`. */
  readonly action: number;
  readonly value: string;
  readonly key: string;
  /** The first and the last number of a wheel. */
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

/** The `type` of a part. */
export const NODE_TYPE = {
  hidden: 0,
  /** Its name, and below it its children. */
  title: 1,
  option: 5,
  /** Below its options stands what lies in the chosen one. */
  options: 10,
  boxes: 20,
  text: 30,
  /** Two inputs, of numbers or dates. */
  range: 40,
  wheels: 50,
  /** Children with options of their own. */
  groups: 60,
} as const;

/** A form with what is chosen in it. */
export interface AdvancedFilter {
  /** The pages of the form. */
  readonly menu: readonly FilterNode[];
  /** The chosen options, and the inputs that are filled, each with its value. */
  readonly chosen: ReadonlyMap<FilterNode, string>;
}

const isOption = ({ type }: FilterNode) => type === NODE_TYPE.option;
const isInput = ({ type }: FilterNode) =>
  type === NODE_TYPE.text || type === NODE_TYPE.range || type === NODE_TYPE.wheels;
/** Several of its kind are chosen together, and sent as one value. */
const isMultiple = (node: FilterNode) => isOption(node) && node.action === 30;
/** An option that only leads to inputs may have its label as its value. */
const valueOf = ({ value }: FilterNode) => (value === '自定义' ? '' : value);

const partsOf = ({ attachment, children }: FilterNode) => (attachment ? [attachment, ...children] : children);
/** The part and everything in it. */
export const withDescendants = (node: FilterNode): readonly FilterNode[] => [
  node,
  ...partsOf(node).flatMap(withDescendants),
];

/** What the part lies in, the nearest first. */
function around(node: FilterNode, parts: readonly FilterNode[]): readonly FilterNode[] | undefined {
  for (const part of parts) {
    if (part === node) return [];
    const nearer = around(node, partsOf(part));
    if (nearer) return [...nearer, part];
  }
  return undefined;
}

// --- Changes ---

/** Nothing is chosen any more in these parts. */
export function clearParts({ menu, chosen }: AdvancedFilter, parts: readonly FilterNode[]): AdvancedFilter {
  const cleared = new Set(parts.flatMap(withDescendants));
  return { menu, chosen: new Map([...chosen].filter(([node]) => !cleared.has(node))) };
}

/** The server takes one value for each key: a new one ends the others, unless all are options that go together. */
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

/** Chooses an option, or takes the choice back. */
export function toggleOption(filter: AdvancedFilter, option: FilterNode): AdvancedFilter {
  // What lies directly in a page are conditions of their own, which never end each other.
  const [parent, section] = (around(option, filter.menu) ?? []).filter((part) => !filter.menu.includes(part));
  const siblings = parent?.children ?? [];
  const all = [...siblings, ...(section?.children ?? [])];
  const ended: Readonly<Record<number, readonly FilterNode[]>> = {
    // no limit, and options that open others
    1: siblings,
    3: siblings,
    60: siblings,
    10: parent ? partsOf(parent) : [],
    // stands alone in its whole section
    5: all,
    20: all,
    // goes together with others, but not with "no limit"
    30: siblings.filter(({ action }) => action === 1 || action === 3),
  };
  const others = ended[option.action];
  if (!isOption(option) || !others) return filter;
  if (filter.chosen.has(option)) return clearParts(filter, [option]);
  return choose(clearParts(filter, others), option, valueOf(option));
}

/** Several values stand on lines of their own or between commas. */
export function setInput(filter: AdvancedFilter, input: FilterNode, typed: string): AdvancedFilter {
  const value = [...new Set(typed.split(/[\r\n,，]/))].filter(Boolean).join(',');
  if (value !== '' && value !== '_') return choose(filter, input, value);
  const chosen = new Map(filter.chosen);
  chosen.delete(input);
  return { ...filter, chosen };
}

/** The lower and the upper side of a range, of which either can be open: "10_20", "10_", "_20". */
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

// --- What the server gets, and back ---

/** The parts in this one that give a value. The nearest to the user's choice stands for those around it. */
function giving(filter: AdvancedFilter, part: FilterNode): readonly FilterNode[] {
  const inner = partsOf(part).flatMap((each) => giving(filter, each));
  const gives = part.key !== '' && filter.chosen.get(part) && !inner.some(({ key }) => key === part.key);
  return gives ? [part, ...inner] : inner;
}

/** With the order reversed, the server counts the chosen order one up. */
const REVERSED = 'jgpx2';

/** The search for the server. Of a range "10_20" each side goes as a field of its own. */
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
  // Searches that were saved long ago may have a "," too many.
  return (value || (down || up ? `${down}_${up}` : '')).replace(/,$/, '');
}

/** The form with this search set in it. */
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

// --- What the user reads ---

/** What stands for all that is chosen in this part; nothing if none of it limits the search. */
export const condition = (filter: AdvancedFilter, part: FilterNode): FilterNode | undefined =>
  giving(filter, part)[0];

/** The condition in words. */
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

/** A chip for each condition in force. */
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

/** Lifts the condition of a chip. One chip stands for a domain's source and how long ago that was. */
export const removeChip = (filter: AdvancedFilter, key: string): AdvancedFilter =>
  clearParts(
    filter,
    sectionsOf(filter).filter(
      (section) => key !== '' && (section.key === key || (key === 'ymlx' && section.key === 'ymly')),
    ),
  );

const sectionsOf = ({ menu }: AdvancedFilter) => menu.flatMap(({ children }) => children);

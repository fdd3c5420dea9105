/*
 * Shows the same 2,000 made-up domains in two ways. `app` renders them with the app's own
 * components, and `byHand` then clones the resulting `main` and updates it with plain DOM code, so
 * `app` must have drawn its rows first. In the copy, `shown` and `chosen` hold the whole state: a
 * search rebuilds the rows from them, while a tap only changes the marks of the rows that are
 * already there.
 */
import '@preact/signals';
import { render } from 'preact';
import { loadSettings } from '#/base/settings';
import { stack } from '#/navigation/stack';
import { PagedList, state } from '#/state';
import { DomainName, List, ListRow, Row, SearchBox, StackView, Tag, Text } from '#/ui';

interface Domain {
  readonly name: string;
  readonly date: string;
}

/**
 * The names are unique: `name0`, `name7919`, `name15838` and so on. The month runs from 1 to 9 and
 * starts again, so the leading zero is always right.
 */
const DOMAINS: readonly Domain[] = Array.from({ length: 2000 }, (_, i) => ({
  name: `name${i * 7919}.example`,
  date: `2027-0${(i % 9) + 1}-18`,
}));

class Search {
  @state accessor words = '';
}

/** Shows the rows with the app's own list. */
export function app(): void {
  loadSettings(new Proxy({}, { get: () => 'bench' })); // any value will do, but a missing setting throws an error
  const domains = new PagedList({ rows: DOMAINS, key: ({ name }) => name });
  const search = new Search();
  const type = (words: string) => {
    search.words = words;
    domains.transformRows = (rows) => rows.filter(({ name }) => name.includes(words));
  };
  void stack.show('page', (entry) => {
    entry.view = () => (
      <>
        <SearchBox kind="text" text={search.words} placeholder="" onInput={type} />
        <List
          of={domains}
          batch={{ text: '', onTap: () => undefined }}
          row={(domain) => (
            <ListRow of={domains} row={domain} name={domain.name}>
              <Row gap={6} justify="space-between">
                <DomainName name={domain.name} />
                <Text font="figures" tone="subtitle" size={13}>
                  {domain.date}
                </Text>
              </Row>
              <Tag tone="success">ok</Tag>
            </ListRow>
          )}
        />
      </>
    );
  });
  render(<StackView />, document.body);
}

/**
 * Replaces the app's list with a copy of its HTML. Hand-written code then updates this copy. Before the call, one row
 * must be selected and the search box must contain a text, so that the HTML contains all elements.
 */
export function byHand(): void {
  // A clone has no event listeners, so the app's code no longer reacts to it. It must be in the
  // document before `height` is read below, because a detached element has a height of 0.
  const page = document.querySelector('main')!.cloneNode(true) as HTMLElement;
  document.body.replaceChildren(page);
  const search = page.querySelector('input')!;
  const clear = search.nextElementSibling!;
  const all = page.querySelector<HTMLElement>('footer [role=checkbox]')!;
  // The element that holds the drawn rows, three levels above a row. In this function, its name
  // hides the global `window`.
  const window =
    page.querySelector<HTMLElement>('[data-chosen]')!.parentElement!.parentElement!.parentElement!;
  const place = window.firstElementChild!.cloneNode(true) as HTMLElement;
  const height = window.firstElementChild!.clientHeight;
  // The app draws only the visible rows, so their number is also the limit for the copy.
  const count = window.childElementCount;

  let shown = DOMAINS;
  const chosen = new Set<string>();
  const pill = window.nextElementSibling!;
  const words = pill.querySelector('button')!.firstChild!;

  const tick = (row: HTMLElement, on: boolean) => {
    row.dataset.chosen = String(on);
    row.querySelector('[role=checkbox]')!.ariaChecked = String(on);
  };
  // Counts only the rows that pass the filter. A selected row that the filter hides stays in
  // `chosen`, and counts again when it is back.
  const countChosen = () => shown.filter(({ name }) => chosen.has(name)).length;
  const tell = () => {
    const now = countChosen();
    all.ariaChecked = String(now === shown.length);
    words.textContent = `已选择 ${now} 个域名`;
    if (now > 0) window.after(pill);
    else pill.remove();
  };
  const draw = () => {
    // The height is that of all rows, although only the first `count` rows get elements. So the
    // page can be scrolled as far as with a complete list.
    window.style.height = `${shown.length * height}px`;
    window.replaceChildren(
      ...shown.slice(0, count).map(({ name, date }, i) => {
        const made = place.cloneNode(true) as HTMLElement;
        const row = made.querySelector<HTMLElement>('[data-chosen]')!;
        const box = row.querySelector<HTMLElement>('[role=checkbox]')!;
        // Relies on exactly one dot in each name: `name7919.example` gives `name7919` and
        // `example`.
        const [own, ending] = name.split('.');
        const domain = row.querySelector('b')!;
        domain.title = name;
        domain.ariaLabel = name;
        domain.querySelector('span')!.firstChild!.textContent = own!;
        domain.querySelector('i')!.textContent = `.${ending}`;
        domain.nextElementSibling!.textContent = date;
        box.ariaLabel = name;
        box.onclick = () => {
          // `delete` returns false if the name wasn't selected, so one line covers both
          // directions.
          if (!chosen.delete(name)) chosen.add(name);
          tick(row, chosen.has(name));
          tell();
        };
        made.style.top = `${i * height}px`;
        tick(row, chosen.has(name));
        return made;
      }),
    );
  };
  all.onclick = () => {
    // Must be read before `clear`, which also drops the selected rows that the filter hides.
    const every = countChosen() === shown.length;
    chosen.clear();
    if (!every) for (const { name } of shown) chosen.add(name);
    // Only the drawn rows have a mark to change. `draw` takes the marks of later rows from
    // `chosen`.
    for (const row of window.querySelectorAll<HTMLElement>('[data-chosen]')) tick(row, !every);
    tell();
  };
  search.oninput = () => {
    shown = DOMAINS.filter(({ name }) => name.includes(search.value));
    if (search.value) search.after(clear);
    else clear.remove();
    draw();
    tell();
  };
  // Setting `value` fires no event, so the handler is called directly. It draws the unfiltered
  // list and removes the clear button and the selection bar, since nothing is chosen yet.
  search.value = '';
  search.oninput(new InputEvent('input'));
}

import type { ComponentChildren } from 'preact';
import css from './autocomplete.module.css';

interface AutocompleteProps<Item> {
  readonly of: readonly Item[];
  readonly row: (item: Item) => ComponentChildren;
  readonly onChoose: (item: Item) => unknown;
  /** The text field. */
  readonly children: ComponentChildren;
}

/** Shows suggestions below a text field, as long as the field has the focus. */
export const Autocomplete = <Item,>({ of: items, row, onChoose, children }: AutocompleteProps<Item>) => (
  <div class={css.choices}>
    {children}
    {items.length > 0 && (
      <ul class={css.list} role="listbox">
        {items.map((item, place) => (
          <li
            key={place}
            role="option"
            aria-selected={false}
            tabIndex={-1}
            onClick={(event) => {
              event.currentTarget.blur();
              onChoose(item);
            }}
          >
            {row(item)}
          </li>
        ))}
      </ul>
    )}
  </div>
);

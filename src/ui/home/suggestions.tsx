import css from './suggestions.module.css';

interface SuggestionsProps {
  readonly of: readonly { readonly text: string; readonly onTap: () => unknown }[];
}

/** Suggestions for the typed text. A tap on a suggestion closes the keyboard. */
export const Suggestions = ({ of: suggestions }: SuggestionsProps) => (
  <div class={css.suggestions}>
    {suggestions.map(({ text, onTap }) => (
      <button
        key={text}
        type="button"
        onClick={({ currentTarget }) => {
          currentTarget.blur();
          onTap();
        }}
      >
        {text}
      </button>
    ))}
    {suggestions.length === 0 && <p>No items found!</p>}
  </div>
);

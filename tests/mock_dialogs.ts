import { vi } from 'vitest';
import * as screen from '#/ui/basic/screen';
import * as text from '#/ui/dialog/ask_text';
import * as date from '#/ui/dialog/date';
import * as dialog from '#/ui/dialog/dialog';
import * as search from '#/ui/dialog/domain_search';
import * as filter from '#/ui/dialog/filter_panel';
import * as picker from '#/ui/dialog/picker';
import * as sheet from '#/ui/dialog/sheet';
import type { Consent } from '#/ui/form/consent';
import * as consent from '#/ui/form/consent';

interface Wheel {
  readonly title?: string;
  readonly text?: (item: unknown) => string;
}
type Check = (text: string) => string | undefined | Promise<string | undefined>;

/**
 * Replaces the dialogs, sheets and toasts. Each question gets the next of the `answers`, and throws if none is left. If
 * an answer is a function, it is called when the question opens.
 * Returns all texts that are shown, including later ones.
 */
export function mockDialogs(...answers: readonly unknown[]): string[] {
  const said: string[] = [];
  const waiting = [...answers];
  const say = (text: string) => void said.push(text);
  const ask = async (text: unknown) => {
    said.push(String(text));
    if (waiting.length === 0) throw new Error(`mockDialogs() has no answer left for: ${String(text)}`);
    const answer = waiting.shift();
    return typeof answer === 'function' ? (answer as () => unknown)() : answer;
  };
  const askTitle = ({ title }: { readonly title?: unknown } = {}) => ask(title);
  /** For action sheets. If `choices` is an object, the answer is a key, and the value of that key is returned. */
  const choose = async (
    choices:
      | readonly { readonly label?: string; readonly text?: string }[]
      | Readonly<Record<string, unknown>>,
  ) => {
    if (Array.isArray(choices)) return ask(choices.map(({ label, text: own }) => label ?? own).join());
    const answer = await ask(Object.keys(choices).join());
    return (choices as Readonly<Record<string, unknown>>)[String(answer)];
  };
  /** For pickers. The answer is the text of an item, or the item itself. */
  const turn = async (items: readonly unknown[], { title, text = String }: Wheel = {}) => {
    const answer = await ask(title);
    return items.find((item) => text(item) === answer) ?? answer;
  };
  /** For text fields. If the answer is invalid, shows the error and asks again. */
  const type = async (question: { readonly title: string; readonly validate?: Check }): Promise<unknown> => {
    const typed = await ask(question.title);
    const wrong = typeof typed === 'string' && (await question.validate?.(typed));
    if (!wrong) return typed;
    say(wrong);
    return type(question);
  };
  const replace = (module: object, name: string, own: unknown) =>
    vi.spyOn(module as Record<string, unknown>, name, 'get').mockReturnValue(own);
  replace(screen, 'toast', say);
  replace(dialog, 'showAlert', async (content: unknown) => say(String(content)));
  replace(dialog, 'showConfirm', ask);
  replace(dialog, 'askEither', ask);
  replace(sheet, 'showActionSheet', choose);
  replace(text, 'askText', type);
  replace(text, 'askAmount', type);
  replace(
    text,
    'askPhrase',
    async ({ title, phrase }: { readonly title: string; readonly phrase: string }) =>
      (await ask(title)) === phrase,
  );
  replace(consent, 'askConsent', async (_: unknown, { title, of }: { title: unknown; of: Consent }) => {
    of.isGiven = (await ask(title)) === true;
    return of.isGiven;
  });
  for (const name of ['askDate', 'askDateRange']) replace(date, name, askTitle);
  replace(search, 'searchDomains', askTitle);
  replace(filter, 'askFilter', () => ask('筛选'));
  replace(picker, 'showPicker', turn);
  return said;
}

import { vi } from 'vitest';
import * as screen from '#/ui/basic/screen';
import * as date from '#/ui/dialog/date';
import * as dialog from '#/ui/dialog/dialog';
import * as sheet from '#/ui/dialog/sheet';

/**
 * Takes the place of the screen: gives its questions these answers, in their order, and keeps what it has said and asked.
 */
export function screenWith(...answers: readonly unknown[]): string[] {
  const said: string[] = [];
  const waiting = [...answers];
  const say = (text: string) => void said.push(text);
  const ask = async (text: string) => {
    said.push(text);
    if (waiting.length === 0) throw new Error(`Nobody answers: ${text}`);
    return waiting.shift();
  };
  /** Fixed choices are answered by their texts. */
  const choose = async (
    choices: readonly { readonly label: string }[] | Readonly<Record<string, unknown>>,
  ) => {
    if (Array.isArray(choices)) return ask(choices.map(({ label }) => label).join());
    const answer = await ask(Object.keys(choices).join());
    return (choices as Readonly<Record<string, unknown>>)[String(answer)];
  };
  const replace = (module: object, name: string, own: unknown) =>
    vi.spyOn(module as Record<string, unknown>, name, 'get').mockReturnValue(own);
  replace(screen, 'toast', say);
  replace(dialog, 'tell', async (text: string) => say(text));
  replace(dialog, 'ask', ask);
  replace(dialog, 'askEither', ask);
  replace(date, 'askDate', ({ title }: { readonly title: string }) => ask(title));
  replace(sheet, 'askOne', choose);
  replace(sheet, 'askText', ({ title }: { readonly title: string }) => ask(title));
  return said;
}

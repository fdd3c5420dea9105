import { type Entry, stack } from '#/navigation';

/** Opens a page without its view: answers its logic, and what it hands back once it is left. */
export function openPage<Args, Logic, Result = void>(
  Page: new (args: Args, entry: Entry<Result>) => Logic,
  args: Args,
  address?: string,
) {
  let logic!: Logic;
  const left = stack.show<Result>('page', (entry) => (logic = new Page(args, entry)), address);
  return { logic, left };
}

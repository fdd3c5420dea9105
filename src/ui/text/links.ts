import { toNamed, toWeb } from '#/navigation/open';

/** Opens what a text leads to: a page of the app by its path, or one of the web. */
export const followLink = (address: string): Promise<unknown> =>
  address.startsWith('/app/') ? toNamed(address) : toWeb(address);

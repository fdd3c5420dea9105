import { optionsOf } from '#/api/options';

/** The sets of name servers to choose from, the registrar's and the account's: each by its name in brackets. */
export const serverSets = optionsOf('dns', { dns: '1' });

import { FILTER_FORMS } from '../../filter_forms';
import { MENU } from '../../menu';
import { done, refused } from '../../reply';
import type { OpenEndpoint } from '../index';

/** Data that the app loads by name instead of having it built in. */
const FORMS: Readonly<Record<string, unknown>> = {
  ...FILTER_FORMS,
  menu: MENU,
  // The body of the certificate for the service for advertising ids.
  xiaomipz: 'c2FuZGJveA=='.repeat(13),
};

export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'app/get_appjson': (_, { lx = '' }) =>
    lx in FORMS
      ? { ...done, data: FORMS[lx] }
      : refused(`the sandbox has no "${lx}" in endpoints/search/forms.ts yet`),
};

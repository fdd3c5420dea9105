import { FILTER_FORMS } from '../../filter_forms';
import { MENU } from '../../menu';
import { done, refused } from '../../reply';
import type { OpenEndpoint } from '../index';

/** Data that isn't built into the app. The app loads each entry by its name. */
const FORMS: Readonly<Record<string, unknown>> = {
  ...FILTER_FORMS,
  menu: MENU,
  // The certificate for the SDK that reads the phone's advertising id. Here it is a placeholder.
  xiaomipz: 'c2FuZGJveA=='.repeat(13),
};

export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'app/get_appjson': (_, { lx = '' }) =>
    lx in FORMS
      ? { ...done, data: FORMS[lx] }
      : refused(`the sandbox has no "${lx}" in endpoints/search/forms.ts yet`),
};

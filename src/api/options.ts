import { tChoice } from '#/base/i18n';
import type { JsonObject } from '#/base/record';
import { type Call, call } from './call';
import { OptionTables } from './option_tables';
import { dataOrEmpty } from './replies';

const options = dataOrEmpty(OptionTables);

/**
 * Returns option tables and settings. The fields of the request select the tables. For example, `mb: '1'` selects the
 * registrant templates.
 */
export const getOptionTables = call('user_ym/v_data', {
  fields: (asked: JsonObject) => asked,
  reply: options,
});

/** Creates a call that returns only the table `name`. `asked` contains the request fields that select this table. */
export const optionsOf = <Name extends keyof OptionTables>(
  name: Name,
  asked: JsonObject,
): Call<[], OptionTables[Name]> =>
  call('user_ym/v_data', { canRetry: true, fields: () => asked, reply: (json) => options(json)[name] });

export const getGroupChoices = optionsOf('fenzu', { fz: '1' });
/**
 * Returns the user's groups, and a choice for a new group with the value "0". Only the label of this choice is
 * translated, because users name the other groups.
 */
export const getGroupChoicesOrNew = call('user_ym/v_data', {
  fields: () => ({ fz: '1', fz2: '1' }),
  reply: (json) => options(json).fenzu2.map((group) => (group.value === '0' ? tChoice(group) : group)),
});
export const getRegistrantTemplateChoices = optionsOf('mb', { mb: '1' });
export const getRegistryInterfaces = optionsOf('zjk', { fz: '1', ios: '1', nian: '1', zjk: '2' });

import { state } from '#/state';
import { preferences } from '#/storage';

/** Whether lists show all of each item. All pages share the user's choice, and it outlives the app. */
class ExpandedRows {
  @state private accessor chosen: boolean | undefined = undefined;

  get isOn(): boolean {
    return this.chosen ?? preferences.getBool('domain_list_expand');
  }
  set isOn(expand: boolean) {
    this.chosen = expand;
    void preferences.setBool('domain_list_expand', expand);
  }
}

export const expandedRows = new ExpandedRows();

import { state } from '#/state';
import { preferences } from '#/storage';

/** Whether lists show all details of each item. The user's choice applies to all pages, and is stored on the device. */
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

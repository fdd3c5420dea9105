import { state } from '#/state';
import { KVStorage } from '#/storage';

/** Whether lists show all of each item. All pages share the user's choice, and it outlives the app. */
class GlobalUtil {
  @state private accessor chosen: boolean | undefined = undefined;

  get isExpand(): boolean {
    return this.chosen ?? KVStorage.getBool('domain_list_expand');
  }
  set isExpand(expand: boolean) {
    this.chosen = expand;
    void KVStorage.setBool('domain_list_expand', expand);
  }
}

export const globalUtil = new GlobalUtil();

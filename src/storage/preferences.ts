import { KeyValueFile, parseJsonObject } from './json_file';

type Flag =
  /** The user has accepted the privacy agreement, and read the notice of its last change. */
  | 'app_granted'
  | 'is_page_update_read'
  | 'is_login'
  /** Signed out by hand, or the server has refused the old password: the app doesn't sign in again by itself. */
  | 'is_manual_logout'
  | 'is_sync_old_cookie'
  | 'domain_list_expand'
  | 'sign_in_protocol_status_key'
  | 'sign_in_biometry_first_use_notice_confirmed';
type Text =
  | 'app_mode'
  /** The newest version of the agreements that the user has accepted. */
  | 'agreed_version'
  | 'oaid'
  | 'env_change_key'
  | 'proxy_ip'
  | 'proxy_port'
  | 'resource_module_key_language_setting'
  | 'cache_key_domain_register_cart'
  /** How the user settled last. */
  | 'kv_jsfs'
  | `cache_key_kanjia_msg_last_shown_id${'' | `_${string}`}`;
/** The last words of a search box. */
type Words =
  | `cache_key_domain_${'rush' | 'bid' | 'price' | 'home' | 'my_domain' | 'my_order' | 'my_bid' | 'my_bidend'}_near_query`
  | 'cache_key_shop_near_query';
/** The home menu as the user of this id arranged it. */
type Objects = `AppMenus${string}`;

let values: Map<string, unknown> | undefined;
let opening: Promise<void> | undefined;
const file = new KeyValueFile('preferences.json', () => values!);

/**
 * Small settings and flags that outlive the app. They are read at once; a write answers when the value is safe on the
 * device, and whether it is. Before the start has opened the store, nothing is there and nothing is kept.
 */
export const preferences = {
  /** The start does this once, before anything else. */
  open: (): Promise<void> =>
    (opening ??= open().finally(() => {
      opening = undefined;
    })),

  getString(key: Text, defaultValue = ''): string {
    const value = values?.get(key);
    return typeof value === 'string' ? value : defaultValue;
  },
  setString: (key: Text, value: string) => set(key, value),

  getBool: (key: Flag): boolean => values?.get(key) === true,
  setBool: (key: Flag, value: boolean) => set(key, value),

  getStringList: (key: Words): readonly string[] => textsOf(key) ?? [],
  setStringList: (key: Words, list: readonly string[]) => set(key, list),

  /** Leaves out objects that can't be read. */
  getObjectList: (key: Objects): readonly object[] | undefined =>
    textsOf(key)
      ?.map(parseJsonObject)
      .filter((each) => each !== undefined),
  setObjectList: (key: Objects, objects: readonly object[]) =>
    set(
      key,
      objects.map((each) => JSON.stringify(each)),
    ),

  remove: (key: Flag | Text | Words | Objects) => set(key, undefined),
};

async function open(): Promise<void> {
  values = await file.readValues();
}

async function set(key: string, value: unknown): Promise<boolean> {
  if (!values) return false;
  values.set(key, value);
  return file.saveKeys([key]);
}

function textsOf(key: string): readonly string[] | undefined {
  const value = values?.get(key);
  return Array.isArray(value) ? value.filter((each) => typeof each === 'string') : undefined;
}

/** Until the user accepts the privacy agreement, the app runs for a visitor: with few network features. */
export type AppMode = 'normal' | 'visitor';

export const appState = {
  get appMode(): AppMode {
    return preferences.getString('app_mode') === 'normal' ? 'normal' : 'visitor';
  },
  setAppMode: (mode: AppMode) => preferences.setString('app_mode', mode),
  get hasConsent(): boolean {
    return appState.appMode === 'normal';
  },
};

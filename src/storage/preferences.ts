import { JsonFile, parseJsonObject } from './json_file';

type Flag =
  /**
   * `app_granted`: the user has accepted the privacy agreement. `is_page_update_read`: the user has accepted the last
   * change of this agreement.
   */
  | 'app_granted'
  | 'is_page_update_read'
  | 'is_login'
  /**
   * The app must not sign in automatically: the user has signed out, the server has refused the automatic sign-in
   * several times, or the cookies of the last sign-in weren't stored.
   */
  | 'is_manual_logout'
  /**
   * The page for the sign-in by fingerprint has been opened since the manual sign-out. The first time, it waits for a
   * tap. Later it asks for the fingerprint each time it opens.
   */
  | 'biometry_has_rested'
  | 'is_sync_old_cookie'
  | 'domain_list_expand'
  | 'sign_in_protocol_status_key'
  | 'sign_in_biometry_first_use_notice_confirmed';
type Text =
  | 'app_mode'
  /** The newest version of the agreements that the user has accepted. */
  | 'agreed_version'
  | 'oaid'
  /** How many times in a row the server has refused the automatic sign-in. */
  | 'refused_sign_ins'
  | 'env_change_key'
  | 'proxy_ip'
  | 'proxy_port'
  | 'resource_module_key_language_setting'
  | 'cache_key_domain_register_cart'
  /** The method that the user chose for the last settlement. */
  | 'kv_jsfs'
  | `cache_key_kanjia_msg_last_shown_id${'' | `_${string}`}`
  /** The last height in pixels of a part of a page, for `ReservedSpace`. */
  | `reserved_height_${string}`;
/** The latest search terms of a search box. */
type Words =
  | `cache_key_domain_${'rush' | 'bid' | 'price' | 'home' | 'my_domain' | 'my_order' | 'my_bid' | 'my_bidend'}_near_query`
  | 'cache_key_shop_near_query';
/** The home menu as the user has arranged it. The key ends with the user id. */
type Objects = `AppMenus${string}`;

let values: Map<string, unknown> | undefined;
let opening: Promise<void> | undefined;
const file = new JsonFile('preferences.json', () => Object.fromEntries(values!));

/**
 * Small settings and flags that are kept after the app ends. Reading is synchronous. A write resolves when the value is
 * stored, and resolves to false if this fails. Before `open`, all values are missing and writes do nothing.
 */
export const preferences = {
  /** Called once at the start of the app, before anything else. */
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

  /** Returns the stored objects, without those that can't be read. Undefined if nothing is stored. */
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
  values = new Map(Object.entries((await file.read()) ?? {}));
}

async function set(key: string, value: unknown): Promise<boolean> {
  if (!values) return false;
  values.set(key, value);
  return file.save();
}

function textsOf(key: string): readonly string[] | undefined {
  const value = values?.get(key);
  return Array.isArray(value) ? value.filter((each) => typeof each === 'string') : undefined;
}

/** `visitor` until the user accepts the privacy agreement. In this mode, the app has only a few network features. */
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

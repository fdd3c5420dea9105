import {
  contestEntry,
  contractsEntry,
  getMenus,
  MenuItem,
  MenuSection,
  offersMadeEntry,
  offersReceivedEntry,
  offlineBidsEntry,
  subAccountsEntry,
} from '#/api/home';
import type { JsonObject } from '#/base/record';
import { homeMenuArranged } from '#/base/topics';
import type { PageScope } from '#/navigation';
import { user } from '#/services/user';
import { derived, Resource, state, watch } from '#/state';
import { knownAccounts, preferences } from '#/storage';

type Sections = readonly MenuSection[];

/**
 * The entries that the app adds to the server's menu. `title` is the title of the section. Entries with `forAgents` are
 * only for agents.
 */
const OWN_ENTRIES: readonly (readonly [title: string, entry: MenuItem, forAgents?: true])[] = [
  ['我是卖家', offersReceivedEntry],
  ['我是买家', offersMadeEntry],
  ['账号管理', subAccountsEntry],
  ['我是卖家', contestEntry],
  ['财务管理', contractsEntry],
  ['域名抢注', offlineBidsEntry, true],
];
const RANKING = '/app/user/domain_price/dp_ranking_list';

/**
 * Returns the server's menu with the entries of the app and the stored selection. For an entry that isn't stored, the
 * server decides whether it is selected.
 */
export function buildMenuSections(isAgent: boolean, stored: Sections, server: Sections): Sections {
  const choices = stored.flatMap(({ data }) => data);
  // An entry can be in several sections. It counts as selected if it is selected in one of them. If the server has
  // changed the link of an entry, the app finds the stored entry by its name.
  const choiceOf = ({ name, link }: MenuItem) => {
    const own = choices.filter((each) => each.name === name && each.link === link);
    return own.find(({ isPrefs }) => isPrefs) ?? own[0] ?? choices.findLast((each) => each.name === name);
  };
  return server.map(({ title, data }, at) => {
    const isFirst = server.findIndex((section) => section.title === title) === at;
    const ranking = title === '我是卖家' ? data.findIndex(({ link }) => link === RANKING) : -1;
    const entries = data.filter((_, place) => place !== ranking);
    for (const [section, own, forAgents] of OWN_ENTRIES) {
      const wanted = isFirst && section === title && (isAgent || !forAgents);
      if (wanted && !entries.some(({ link }) => link === own.link)) entries.push(own);
    }
    return {
      title,
      data: entries.map((entry) => {
        const { isPrefs, sort } = choiceOf(entry) ?? entry;
        return { ...entry, isPrefs, sort };
      }),
    };
  });
}

/** The menu, and the entries that the user has selected for the home page. Every page creates its own instance. */
export class ChosenMenus {
  readonly server = new Resource({ load: async (options) => (await getMenus.with(options)()).data });
  /** The menu that is stored for the user. Undefined until it has been read. */
  @state private accessor stored: Sections | undefined = undefined;
  /** The menu with the changes of the user. Undefined outside edit mode. */
  @state private accessor edited: Sections | undefined = undefined;

  constructor({ closeSignal }: Pick<PageScope, 'closeSignal'>) {
    homeMenuArranged.subscribe(() => void this.read(owner()), closeSignal);
    watch(owner, (uid) => void this.read(uid), closeSignal);
  }

  @derived private get sections(): Sections {
    if (this.edited) return this.edited;
    return this.stored ? buildMenuSections(user.isAgent, this.stored, this.server.value ?? this.stored) : [];
  }

  /** Whether both the server's menu and the stored selection are loaded. */
  get isHere(): boolean {
    return !!this.server.value && !!this.stored;
  }

  /**
   * The selected entries in their order. An entry that is in several sections appears once. Until the server's menu is
   * loaded, these are the stored entries, and some of them may no longer exist.
   */
  @derived get prefs(): readonly MenuItem[] {
    const selected = this.sections.flatMap(({ data }) => data.filter(({ isPrefs }) => isPrefs));
    const isFirst = ({ name, link }: MenuItem, at: number) =>
      at === selected.findIndex((each) => each.name === name && each.link === link);
    return selected.filter(isFirst).toSorted((a, b) => a.sort - b.sort);
  }
  /** The entries that aren't selected, by section. Sections without such entries are left out. */
  @derived get other(): Sections {
    return this.sections.flatMap(({ title, data }) => {
      const rest = data.filter(({ isPrefs }) => !isPrefs);
      return rest.length > 0 ? { title, data: rest } : [];
    });
  }

  get isEditing(): boolean {
    return this.edited !== undefined;
  }
  edit(): void {
    this.edited = this.sections;
  }

  add({ name }: MenuItem): void {
    const last = Math.max(-1, ...this.prefs.map(({ sort }) => sort));
    this.mark(name, { isPrefs: true, sort: last + 1 });
  }
  delete({ name }: MenuItem): void {
    this.mark(name, { isPrefs: false, sort: -1 });
  }
  private mark(name: string, choice: Pick<MenuItem, 'isPrefs' | 'sort'>): void {
    this.edited = this.sections.map(({ title, data }) => ({
      title,
      data: data.map((entry) => (entry.name === name ? { ...entry, ...choice } : entry)),
    }));
  }

  /**
   * Replaces the user's selection with the default selection of the server, and stores it. Returns false if the menu
   * isn't loaded yet or can't be stored.
   */
  async restore(): Promise<boolean> {
    if (!this.isHere) return false;
    this.edited = buildMenuSections(user.isAgent, [], this.server.value!);
    return this.archive();
  }

  /**
   * Stores the selection on the device and updates the other pages. Returns false if the menu isn't loaded yet or can't
   * be stored.
   */
  async archive(): Promise<boolean> {
    if (!this.isHere) return false; // an empty menu would replace the stored selection
    const { sections } = this;
    const kept = await preferences.setObjectList(await keyOf(owner()), sections);
    if (!kept) return false;
    this.stored = sections;
    this.edited = undefined;
    homeMenuArranged.publish();
    return true;
  }

  private async read(uid: number | undefined): Promise<void> {
    const key = await keyOf(uid);
    if (uid !== owner()) return; // another account has signed in meanwhile
    const stored = preferences.getObjectList(key) ?? [];
    this.stored = stored.map((section) => MenuSection.parse(section as JsonObject));
  }
}

/** The id of the user whose selection is used. 0 for guests. Undefined while the account is loading. */
const owner = (): number | undefined => (user.isSignedIn ? user.overview?.uid || undefined : 0);

/**
 * Returns the key of the stored selection. While the account is loading, the key of the account that signed in last.
 */
async function keyOf(uid: number | undefined): Promise<`AppMenus${string}`> {
  return `AppMenus${uid ?? (await knownAccounts.getCurrentAccount())?.user_id ?? 0}`;
}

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

/** What the app adds to the server's menu, by the title of the section. */
const OWN_ENTRIES: readonly (readonly [title: string, entry: MenuItem, forAgents?: true])[] = [
  ['我是卖家', offersReceivedEntry],
  ['我是买家', offersMadeEntry],
  ['账号管理', subAccountsEntry],
  ['我是卖家', contestEntry],
  ['财务管理', contractsEntry],
  ['域名抢注', offlineBidsEntry, true],
];
const RANKING = '/app/user/domain_price/dp_ranking_list';

/** The server's menu as this user sees it: with entries of the app's own, and chosen as it was stored. */
export function buildMenuSections(isAgent: boolean, stored: Sections, server: Sections): Sections {
  const choices = stored.flatMap(({ data }) => data);
  // Several sections may have the same entry, or one of the same name, of which only one is chosen.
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

/** The entries of the app, and which of them the user has put on the home page. Every page has its own. */
export class ChosenMenus {
  readonly server = new Resource({ load: async (options) => (await getMenus.with(options)()).data });
  /** Nothing until it is known whose it is. */
  @state private accessor stored: Sections | undefined = undefined;
  /** The sections with what is chosen in them while the user edits. */
  @state private accessor edited: Sections | undefined = undefined;

  constructor({ closeSignal }: Pick<PageScope, 'closeSignal'>) {
    homeMenuArranged.subscribe(() => void this.read(owner()), closeSignal);
    watch(owner, (uid) => void this.read(uid), closeSignal);
  }

  @derived private get sections(): Sections {
    if (this.edited) return this.edited;
    return this.stored ? buildMenuSections(user.isAgent, this.stored, this.server.value ?? []) : [];
  }

  /** Whether all has come: what the server has, and what its user has chosen of it. */
  get isHere(): boolean {
    return !!this.server.value && !!this.stored;
  }

  /** The chosen entries in their order, each once. */
  @derived get prefs(): readonly MenuItem[] {
    const selected = this.sections.flatMap(({ data }) => data.filter(({ isPrefs }) => isPrefs));
    const isFirst = ({ name, link }: MenuItem, at: number) =>
      at === selected.findIndex((each) => each.name === name && each.link === link);
    return selected.filter(isFirst).toSorted((a, b) => a.sort - b.sort);
  }
  /** All others; a section without any is left out. */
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

  /** Goes back to the choice of the server, once that is here. */
  async restore(): Promise<boolean> {
    if (!this.isHere) return false;
    this.edited = buildMenuSections(user.isAgent, [], this.server.value!);
    return this.archive();
  }

  /** Keeps the choice on the device, for every page; false when it couldn't be kept. */
  async archive(): Promise<boolean> {
    if (!this.isHere) return false; // nothing has come that could be chosen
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
    if (uid !== owner()) return; // somebody else has come meanwhile
    const stored = preferences.getObjectList(key) ?? [];
    this.stored = stored.map((section) => MenuSection.parse(section as JsonObject));
  }
}

/** Whose choice it is: 0 is nobody's, and nothing stands for an account that has not loaded yet. */
const owner = (): number | undefined => (user.isSignedIn ? user.overview?.uid || undefined : 0);

/** Before the account has loaded, it is known who was signed in last. */
async function keyOf(uid: number | undefined): Promise<`AppMenus${string}`> {
  return `AppMenus${uid ?? (await knownAccounts.getCurrentAccount())?.user_id ?? 0}`;
}

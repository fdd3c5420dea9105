import {
  fetchMenus,
  MenusItemModel,
  MenusSecModel,
  newContractMenus,
  newKanjiaRecvMenus,
  newKanjiaSendMenus,
  newLxJjSettingMenus,
  newSubAccountMenus,
  zhizunhdSendMenus,
} from '#/api/home';
import type { Source } from '#/base/record';
import { MenusPrefsEvent } from '#/base/topics';
import type { Place } from '#/navigation';
import { derived, follow, Loaded, state } from '#/state';
import { KVStorage, LoginUserDao } from '#/storage';
import { user } from './user';

type Sections = readonly MenusSecModel[];

/** What the app adds to the server's menu, by the title of the section. */
const OWN_ENTRIES: readonly (readonly [title: string, entry: MenusItemModel, forAgents?: true])[] = [
  ['我是卖家', newKanjiaRecvMenus],
  ['我是买家', newKanjiaSendMenus],
  ['账号管理', newSubAccountMenus],
  ['我是卖家', zhizunhdSendMenus],
  ['财务管理', newContractMenus],
  ['域名抢注', newLxJjSettingMenus, true],
];
const RANKING = '/app/user/domain_price/dp_ranking_list';

/** The server's menu as this user sees it: with entries of the app's own, and chosen as it was stored. */
export function buildMenuSections(isAgent: boolean, stored: Sections, server: Sections): Sections {
  const choices = new Map(stored.flatMap(({ data }) => data.map((entry) => [entry.name, entry])));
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
        const { isPrefs, sort } = choices.get(entry.name) ?? entry;
        return { ...entry, isPrefs, sort };
      }),
    };
  });
}

/** The names of the chosen entries, in their order. */
const chosenIn = (sections: Sections): readonly string[] =>
  sections
    .flatMap(({ data }) => data.filter(({ isPrefs }) => isPrefs))
    .toSorted((a, b) => a.sort - b.sort)
    .map(({ name }) => name);

/** The entries of the app, and which of them the user has put on the home page. Every page has its own. */
export class MenusSc {
  readonly server = new Loaded({ load: async (manner) => (await fetchMenus.with(manner)()).data });
  /** Nothing until it is known whose it is. */
  @state private accessor stored: Sections | undefined = undefined;
  /** What is chosen while the user edits. */
  @state private accessor edited: readonly string[] | undefined = undefined;

  constructor({ closed }: Pick<Place, 'closed'>) {
    MenusPrefsEvent.follow(() => void this.read(user.userInfo?.uid), closed);
    follow(
      () => user.userInfo?.uid,
      (uid) => void this.read(uid),
      closed,
    );
  }

  @derived private get sections(): Sections {
    return this.stored ? buildMenuSections(user.isAgent, this.stored, this.server.value ?? []) : [];
  }
  @derived private get chosen(): readonly string[] {
    return this.edited ?? chosenIn(this.sections);
  }

  /** Whether all has come: what the server has, and what its user has chosen of it. */
  get isHere(): boolean {
    return !!this.server.value && !!this.stored;
  }

  /** The chosen entries. */
  @derived get prefs(): readonly MenusItemModel[] {
    const entries = this.sections.flatMap(({ data }) => data);
    return [...new Set(this.chosen)].flatMap((name) => entries.filter((entry) => entry.name === name));
  }
  /** All others; a section without any is left out. */
  @derived get other(): Sections {
    return this.sections.flatMap(({ title, data }) => {
      const rest = data.filter(({ name }) => !this.chosen.includes(name));
      return rest.length > 0 ? { title, data: rest } : [];
    });
  }

  get isEditing(): boolean {
    return this.edited !== undefined;
  }
  edit(): void {
    this.edited = this.chosen;
  }
  cancel(): void {
    this.edited = undefined;
  }

  add({ name }: MenusItemModel): void {
    this.edited = [...this.chosen.filter((other) => other !== name), name];
  }
  delete({ name }: MenusItemModel): void {
    this.edited = this.chosen.filter((other) => other !== name);
  }

  /** Goes back to the choice of the server. */
  restore(): Promise<boolean> {
    this.edited = chosenIn(buildMenuSections(user.isAgent, [], this.server.value ?? []));
    return this.archive();
  }

  /** Keeps the choice on the device, for every page; false when it couldn't be kept. */
  async archive(): Promise<boolean> {
    if (!this.isHere) return false; // nothing has come that could be chosen
    const { chosen } = this;
    const sections = this.sections.map(({ title, data }) => ({
      title,
      data: data.map((entry) => {
        const sort = chosen.indexOf(entry.name);
        return { ...entry, isPrefs: sort >= 0, sort };
      }),
    }));
    const kept = await KVStorage.setObjectList(await keyOf(user.userInfo?.uid), sections);
    if (!kept) return false;
    this.stored = sections;
    this.edited = undefined;
    MenusPrefsEvent.send();
    return true;
  }

  private async read(uid: number | undefined): Promise<void> {
    const key = await keyOf(uid);
    if (uid !== user.userInfo?.uid) return; // somebody else has come meanwhile
    const stored = KVStorage.getObjectList(key) ?? [];
    this.stored = stored.map((section) => MenusSecModel.of(section as Source));
  }
}

/** Before the account has loaded, it is known who was signed in last. */
async function keyOf(uid: number | undefined): Promise<`AppMenus${string}`> {
  return `AppMenus${uid || (await LoginUserDao.getCurrentLoginUser())?.user_id || 0}`;
}

import { PageContext, type PageScope } from '#/navigation/page_scope';
import type { View } from '#/navigation/stack';
import { Badge } from '../basic/badge';
import { Icon } from '../basic/icon';
import css from './main_tabs.module.css';

interface MainTab {
  readonly title: string;
  readonly picture: string;
  readonly chosenPicture: string;
  /** How much waits there. */
  readonly count?: number;
  /** Marks it as chosen by a member of rank. */
  readonly gold?: boolean;
  /** What it shows, once it was chosen. */
  readonly place: (PageScope & { readonly view: View }) | undefined;
}

interface MainTabsProps {
  readonly of: readonly MainTab[];
  readonly chosen: number;
  readonly onChoose: (at: number) => unknown;
}

/** The places of the app, with a bar at the foot of the screen to go from one to another. Each stays as it was left. */
export const MainTabs = ({ of: tabs, chosen, onChoose }: MainTabsProps) => (
  <>
    {tabs.map(({ place }, at) => (
      <div key={at} class={css.panel} role="tabpanel" hidden={at !== chosen}>
        {place && <PageContext.Provider value={place}>{place.view()}</PageContext.Provider>}
      </div>
    ))}
    <nav class={css.bar} role="tablist">
      {tabs.map(({ title, picture, chosenPicture, count = 0, gold }, at) => (
        <button
          key={at}
          type="button"
          role="tab"
          aria-selected={at === chosen}
          data-gold={gold && at === chosen}
          onClick={() => onChoose(at)}
        >
          <Icon of={at === chosen ? chosenPicture : picture} size={22} />
          {title}
          <Badge of={count} max={100} />
        </button>
      ))}
    </nav>
  </>
);

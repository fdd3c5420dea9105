import { PageContext, type PageScope } from '#/navigation/page_scope';
import type { View } from '#/navigation/stack';
import { Badge } from '../basic/badge';
import { Icon } from '../basic/icon';
import css from './main_tabs.module.css';

interface MainTab {
  readonly title: string;
  readonly picture: string;
  readonly chosenPicture: string;
  /** The number on the tab's badge. 0 by default, which shows no badge. */
  readonly count?: number;
  /** Whether the selected tab has a gold colour, as for gold members. */
  readonly gold?: boolean;
  /** The content of the tab. Undefined until the tab is selected for the first time. */
  readonly place: (PageScope & { readonly view: View }) | undefined;
}

interface MainTabsProps {
  readonly of: readonly MainTab[];
  readonly chosen: number;
  readonly onChoose: (at: number) => unknown;
}

/**
 * The main sections of the app, with a tab bar at the bottom of the screen. Each section keeps its state while another
 * section is selected.
 */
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

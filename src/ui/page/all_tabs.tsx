import { t } from '#/base/i18n';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { showPanel } from '../dialog/dropdown';
import { icMyOrderExpand, iconArrowUp } from '../pictures';
import css from './all_tabs.module.css';

interface AllTabsProps {
  readonly titles: readonly string[];
  readonly chosen: number;
  readonly onChoose: (at: number) => void;
}

/** A button that shows all tabs in a panel. For tab bars that are too wide for the screen. */
export function AllTabs({ titles, chosen, onChoose }: AllTabsProps) {
  const show = async () => {
    const at = await showPanel<number>((close) => (
      <section class={css.all}>
        <header>
          <h2>{t('全部分类')}</h2>
          <Button variant="bare" label={t('收起')} onTap={() => close()}>
            <Icon of={iconArrowUp} size={16} />
          </Button>
        </header>
        <div class={css.tabs}>
          {titles.map((title, place) => (
            <button key={place} type="button" aria-pressed={place === chosen} onClick={() => close(place)}>
              {title}
            </button>
          ))}
        </div>
      </section>
    ));
    if (at !== undefined) onChoose(at);
  };
  return (
    <Button variant="bare" label={t('全部分类')} onTap={show}>
      <Icon of={icMyOrderExpand} size={20} color="var(--subtitle)" />
    </Button>
  );
}

import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';
import { Button } from '../basic/button';
import { Footer } from '../basic/layout';
import css from './market_bars.module.css';

/** The buttons at the bottom of a market's start page. */
export const MarketButtons = ({
  onAll,
  onFilter,
}: {
  readonly onAll: () => unknown;
  readonly onFilter: () => unknown;
}) => (
  <Footer>
    <Button wide onTap={onAll}>
      {t('查看所有域名')}
    </Button>
    <Button wide variant="plain" onTap={onFilter}>
      {t('筛选域名')}
    </Button>
  </Footer>
);

interface Counter {
  readonly text: ComponentChildren;
  /** The number of items. Undefined until the number has loaded: "-" is shown. */
  readonly count: number | undefined;
  readonly onTap: () => unknown;
}

/** Two counters above a list of a market. A tap opens the counted items. */
export const Counters = ({ of: counters }: { readonly of: readonly [Counter, Counter] }) => (
  <nav class={css.counters}>
    {counters.map(({ text, count, onTap }, at) => (
      <Button key={at} variant="bare" onTap={onTap}>
        {text} <b>{count ?? '-'}</b>
      </Button>
    ))}
  </nav>
);

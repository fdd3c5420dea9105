import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';
import { Card } from '../basic/layout';
import { Amount } from '../text/names';
import css from './totals.module.css';

export interface Total {
  readonly name: string;
  /** Says in small letters, as they are, what is counted. */
  readonly note?: string;
  /** Undefined until it is known. */
  readonly value: string | undefined;
}

/** Sums of money, two beside each other; the first is the one large amount of the page. */
export const Totals = ({ of: totals }: { readonly of: readonly Total[] }) => (
  <dl class={css.totals}>
    {totals.map(({ name, note, value = '--' }, at) => (
      <div key={name} class={at % 2 === 0 && at === totals.length - 1 ? css.wide : undefined}>
        <dt>
          {t(name)}
          {note && <small>({note})</small>}
        </dt>
        <dd>
          <Amount value={value} unit="元" size={at === 0 ? 24 : 18} tone={at === 0 ? 'amount' : 'title'} />
        </dd>
      </div>
    ))}
  </dl>
);

/** Lies behind the bar of the pages that are about the user's money. */
export const MoneyBackground = () => <div class={css.ground} />;

/** The first card below it. */
export const MoneyCard = ({ children }: { readonly children: ComponentChildren }) => (
  <div class={css.top}>
    <Card>{children}</Card>
  </div>
);

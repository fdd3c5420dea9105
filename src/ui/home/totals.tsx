import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';
import { Card } from '../basic/layout';
import { Amount } from '../text/names';
import css from './totals.module.css';

export interface Total {
  readonly name: string;
  /** An explanation of what is counted, in small letters after the name. The caller must translate this text. */
  readonly note?: string;
  /** The amount. Undefined until the amount has loaded: "--" is shown. */
  readonly value: string | undefined;
}

/** Amounts of money in two columns. The first amount is larger than the others. */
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

/** The background behind the top bar of pages about the user's money. */
export const MoneyBackground = () => <div class={css.ground} />;

/** The first card of a page that uses `MoneyBackground`. */
export const MoneyCard = ({ children }: { readonly children: ComponentChildren }) => (
  <div class={css.top}>
    <Card>{children}</Card>
  </div>
);

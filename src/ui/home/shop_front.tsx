import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { Image } from '../basic/image';
import { Skeleton } from '../page/skeleton';
import { icDefaultShopLogo, iconEnterprise, iconReport, icShopRecommend, waves } from '../pictures';
import { Amount, DomainName } from '../text/names';
import css from './shop_front.module.css';

/** The background behind the top bar of a shop page. It has the same colour in both brands. */
export const ShopBackground = () => <div class={css.sky} />;

/** The placeholder for a `ShopFront` while its data is loading. */
export const ShopFrontSkeleton = () => (
  <div class={css.front}>
    <section class={css.card} style={{ height: 166 }}>
      <Skeleton of="lines" count={3} />
    </section>
    <div class={css.picks}>
      <div />
      <div />
    </div>
  </div>
);

interface Pick {
  readonly id: string;
  readonly domain: string;
  readonly price: string;
}

interface ShopFrontProps {
  readonly name: string;
  readonly logo: string;
  /** Whether the shop belongs to a company. */
  readonly company: boolean;
  readonly since: string;
  readonly onReport: () => unknown;
  /** Facts about the seller. Each value is shown above its name. */
  readonly facts: readonly { readonly name: string; readonly value: ComponentChildren }[];
  /** The domains that the shop recommends. */
  readonly picks: readonly Pick[];
  readonly onPick: (id: string) => unknown;
}

/** The header of a shop page: the seller's card and the recommended domains. */
export function ShopFront(props: ShopFrontProps) {
  const { name, logo, company, since, onReport, facts, picks, onPick } = props;
  const none = <Icon of={icDefaultShopLogo} size={56} />;
  return (
    <div class={css.front}>
      <section class={css.card}>
        <div class={css.waves}>
          <Icon of={waves} size={660} />
        </div>
        <header>
          <Image src={logo} size={56} radius={12} fit="cover" placeholder={none} fallback={none} />
          <div>
            <h2>
              <span>{name}</span>
              {company && <Icon of={iconEnterprise} size={16} color="var(--link)" />}
            </h2>
            <p>
              {t('时间')} {since}
            </p>
          </div>
          <Button variant="bare" label={t('举报')} onTap={onReport}>
            <Icon of={iconReport} size={20} />
          </Button>
        </header>
        {facts.length > 0 && (
          <dl>
            {facts.map((fact) => (
              <div key={fact.name}>
                <dd>{fact.value}</dd>
                <dt>{fact.name}</dt>
              </div>
            ))}
          </dl>
        )}
      </section>
      {picks.length > 0 && (
        <nav class={css.picks}>
          {picks.map(({ id, domain, price }) => (
            <button key={id} type="button" onClick={() => onPick(id)}>
              <span>
                <DomainName ellipsis name={domain} />
                <Icon of={icShopRecommend} size={14} color="#f0562b" />
              </span>
              <Amount value={price} />
            </button>
          ))}
        </nav>
      )}
    </div>
  );
}

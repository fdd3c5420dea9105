import type { ComponentChildren } from 'preact';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { iconArrowRight } from '../pictures';
import css from './picture_cards.module.css';

interface PictureCardProps {
  readonly title: string;
  readonly text: string;
  readonly picture: string;
  readonly onTap: () => unknown;
}

/** A card that opens one of the main sections of the app. */
export const PictureCard = ({ title, text, picture, onTap }: PictureCardProps) => (
  <Button variant="bare" onTap={onTap}>
    <span class={css.card}>
      <b>{title}</b>
      <small>{text}</small>
      <Icon of={picture} size={40} />
    </span>
  </Button>
);

/** A row of two `PictureCard`s. */
export const PictureCards = ({ children }: { readonly children: ComponentChildren }) => (
  <nav class={css.cards}>{children}</nav>
);

interface TileProps {
  readonly title: string;
  readonly picture: string;
  /** The colour of the picture and the arrow, as `#rrggbb`. The background is a light tint of it. */
  readonly color: string;
  readonly onTap: () => unknown;
}

export const Tile = ({ title, picture, color, onTap }: TileProps) => (
  <Button variant="bare" onTap={onTap}>
    <span class={css.tile} style={{ '--accent': color, color, background: `${color}14` }}>
      <b>{title}</b>
      <i class={css.arrow} style={{ background: `${color}66` }}>
        <Icon of={iconArrowRight} size={8} />
      </i>
      <Icon of={picture} size={30} />
    </span>
  </Button>
);

interface MoneyTileProps {
  readonly title: string;
  /** An icon next to the title. */
  readonly icon: ComponentChildren;
  readonly amount: string;
  /** The text of the button. */
  readonly action: string;
  readonly onTap: () => unknown;
}

export const MoneyTile = ({ title, icon, amount, action, onTap }: MoneyTileProps) => (
  <div class={css.money} onClick={onTap}>
    <header>
      <b>{title}</b>
      {icon}
    </header>
    <strong style={{ '--letters': amount.length }}>{amount}</strong>
    <button type="button">{action}</button>
  </div>
);

interface TilesProps {
  readonly title: string;
  readonly children: ComponentChildren;
}

/** A grid of tiles: a large tile on the left, and on its right one tile above two smaller ones. */
export const Tiles = ({ title, children }: TilesProps) => (
  <section class={css.part}>
    <h2>{title}</h2>
    <nav class={css.tiles}>{children}</nav>
  </section>
);

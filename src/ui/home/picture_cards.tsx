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

/** Leads to a large part of the app. */
export const PictureCard = ({ title, text, picture, onTap }: PictureCardProps) => (
  <Button variant="bare" onTap={onTap}>
    <span class={css.card}>
      <b>{title}</b>
      <small>{text}</small>
      <Icon of={picture} size={40} />
    </span>
  </Button>
);

/** Two cards in a row. */
export const PictureCards = ({ children }: { readonly children: ComponentChildren }) => (
  <nav class={css.cards}>{children}</nav>
);

interface TileProps {
  readonly title: string;
  readonly picture: string;
  /** Of the picture and the arrow; the ground is washed with it. */
  readonly color: string;
  readonly onTap: () => unknown;
}

export const Tile = ({ title, picture, color, onTap }: TileProps) => (
  <Button variant="bare" onTap={onTap}>
    <span class={css.tile} style={{ '--tile': color, '--accent': color }}>
      <b>{title}</b>
      <i class={css.arrow}>
        <Icon of={iconArrowRight} size={8} />
      </i>
      <Icon of={picture} size={30} />
    </span>
  </Button>
);

interface MoneyTileProps {
  readonly title: string;
  /** Beside the title. */
  readonly icon: ComponentChildren;
  readonly amount: string;
  /** What a tap does. */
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

/** A large tile at the left; beside it one above, and two below. */
export const Tiles = ({ title, children }: TilesProps) => (
  <section class={css.part}>
    <h2>{title}</h2>
    <nav class={css.tiles}>{children}</nav>
  </section>
);

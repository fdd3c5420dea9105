import { t } from '#/base/i18n';
import css from './banners.module.css';
import { Carousel } from './carousel';

interface Banner {
  readonly imgurl: string;
  readonly url: string;
}

interface BannersProps {
  /** Undefined while they are on their way: their place is kept. */
  readonly of: readonly Banner[] | undefined;
  readonly onTap: (url: string) => unknown;
}

/** Width to height. */
const SHAPE = 4.5;

/** Pictures that the registrar wants to be seen, each leading to a page of the web. */
export const Banners = ({ of: banners, onTap }: BannersProps) => (
  <div class={css.banners}>
    {banners ? (
      <Carousel
        label={t('活动')}
        shape={SHAPE}
        everyMs={4000}
        pages={banners.map(({ imgurl, url }, at) => (
          <button key={at} type="button" aria-label={t('活动')} onClick={() => onTap(url)}>
            <img src={imgurl} alt="" draggable={false} />
          </button>
        ))}
      />
    ) : (
      <div style={{ aspectRatio: SHAPE }} />
    )}
  </div>
);

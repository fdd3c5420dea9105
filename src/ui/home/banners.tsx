import { t } from '#/base/texts';
import css from './banners.module.css';
import { Carousel } from './carousel';

interface Banner {
  readonly imgurl: string;
  readonly url: string;
}

/** Pictures that the registrar wants to be seen, each leading to a page of the web. */
export const Banners = ({
  of: banners,
  onTap,
}: {
  readonly of: readonly Banner[];
  readonly onTap: (url: string) => unknown;
}) => (
  <div class={css.banners}>
    <Carousel
      label={t('活动')}
      shape={4.5}
      everyMs={4000}
      pages={banners.map(({ imgurl, url }, at) => (
        <button key={at} type="button" aria-label={t('活动')} onClick={() => onTap(url)}>
          <img src={imgurl} alt="" draggable={false} />
        </button>
      ))}
    />
  </div>
);

import { t } from '#/base/i18n';
import { Image } from '../basic/image';
import css from './banners.module.css';
import { Carousel } from './carousel';

interface Banner {
  readonly imgurl: string;
  readonly url: string;
}

interface BannersProps {
  /** The banners. Undefined while they are loading: an empty box of the same height is shown. */
  readonly of: readonly Banner[] | undefined;
  readonly onTap: (url: string) => unknown;
}

/** The aspect ratio: width divided by height. */
const SHAPE = 4.5;

/** The registrar's advertising pictures. A tap on a picture opens its web page. */
export const Banners = ({ of: banners, onTap }: BannersProps) => (
  <div class={css.banners}>
    {banners ? (
      <Carousel
        label={t('活动')}
        shape={SHAPE}
        everyMs={4000}
        pages={banners.map(({ imgurl, url }, at) => (
          <button key={at} type="button" aria-label={t('活动')} onClick={() => onTap(url)}>
            <Image src={imgurl} size="full" />
          </button>
        ))}
      />
    ) : (
      <div style={{ aspectRatio: SHAPE }} />
    )}
  </div>
);

import { t } from '#/base/texts';
import { Picture } from '../basic/picture';
import { iconArrowRight } from '../pictures';
import css from './notice_card.module.css';

interface Notice {
  readonly title: string;
  readonly time: string;
  readonly onTap: () => unknown;
}

/** The newest notices, each to be read; a tap beside them leads to all. */
export const NoticeCard = ({
  of: notices,
  onTap,
}: {
  readonly of: readonly Notice[];
  readonly onTap: () => unknown;
}) => (
  <section class={css.card} onClick={onTap}>
    <div>
      {notices.map(({ title, time, onTap: read }, at) => (
        <button
          key={at}
          type="button"
          onClick={(event) => {
            event.stopPropagation();
            read();
          }}
        >
          <em>{t('公告')}</em>
          <span>{title}</span>
          <time>{time}</time>
        </button>
      ))}
    </div>
    <button type="button" aria-label={t('全部')}>
      <Picture of={iconArrowRight} size={12} />
    </button>
  </section>
);

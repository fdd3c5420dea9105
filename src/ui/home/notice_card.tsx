import { t } from '#/base/i18n';
import { Icon } from '../basic/icon';
import { iconArrowRight } from '../pictures';
import css from './notice_card.module.css';

interface Notice {
  readonly title: string;
  readonly time: string;
  readonly onTap: () => unknown;
}

interface NoticeCardProps {
  /** The notices. Undefined while they are loading: placeholders of the same size are shown. */
  readonly of: readonly Notice[] | undefined;
  readonly onTap: () => unknown;
}

/** The newest notices. A tap on a notice opens it, and a tap elsewhere on the card opens the list of all notices. */
export const NoticeCard = ({ of: notices, onTap }: NoticeCardProps) => (
  <section class={css.card} onClick={onTap}>
    <div>
      {!notices &&
        [196, 168].map((width) => (
          <p key={width}>
            <i />
            <i style={{ width }} />
          </p>
        ))}
      {notices?.map(({ title, time, onTap: read }, at) => (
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
      <Icon of={iconArrowRight} size={12} />
    </button>
  </section>
);

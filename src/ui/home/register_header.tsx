import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';
import { Icon } from '../basic/icon';
import { domainRegisterImgHeader } from '../pictures';
import css from './register_header.module.css';
import { TextTicker } from './text_ticker';

/** The background behind the top of the page on which a registration starts. */
export const RegisterBackground = () => (
  <div class={css.behind}>
    <Icon of={domainRegisterImgHeader} size="full" />
  </div>
);

interface RegisterHeaderProps {
  /** Recent registrations of other users, as texts. */
  readonly news: readonly string[];
  /** The search field for a domain name. */
  readonly children: ComponentChildren;
  /** The header row of the price list that follows this component. */
  readonly head: ComponentChildren;
}

export const RegisterHeader = ({ news, children, head }: RegisterHeaderProps) => (
  <>
    <div class={css.query}>
      {children}
      <div class={css.news}>
        <b>{t('注册动态')}</b>
        <TextTicker of={news} />
      </div>
    </div>
    <div class={css.head}>{head}</div>
  </>
);

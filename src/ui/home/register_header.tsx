import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';
import { Icon } from '../basic/icon';
import { domainRegisterImgHeader } from '../pictures';
import css from './register_header.module.css';
import { TextTicker } from './text_ticker';

/** Lies behind the head of the page on which registering begins. */
export const RegisterBackground = () => (
  <div class={css.behind}>
    <Icon of={domainRegisterImgHeader} size="full" />
  </div>
);

interface RegisterHeaderProps {
  /** Who has registered what. */
  readonly news: readonly string[];
  /** The field to look for a name. */
  readonly children: ComponentChildren;
  /** The head of the table that follows. */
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

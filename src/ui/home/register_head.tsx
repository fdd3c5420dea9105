import type { ComponentChildren } from 'preact';
import { t } from '#/base/texts';
import { Picture } from '../basic/picture';
import { domainRegisterImgHeader } from '../pictures';
import { Notices } from './notices';
import css from './register_head.module.css';

/** Lies behind the head of the page on which registering begins. */
export const RegisterGround = () => (
  <div class={css.behind}>
    <Picture of={domainRegisterImgHeader} size="full" />
  </div>
);

interface RegisterHeadProps {
  /** Who has registered what. */
  readonly news: readonly string[];
  /** The field to look for a name. */
  readonly children: ComponentChildren;
  /** The head of the table that follows. */
  readonly head: ComponentChildren;
}

export const RegisterHead = ({ news, children, head }: RegisterHeadProps) => (
  <>
    <div class={css.query}>
      {children}
      <div class={css.news}>
        <b>{t('注册动态')}</b>
        <Notices of={news} />
      </div>
    </div>
    <div class={css.head}>{head}</div>
  </>
);

import { t } from '#/base/i18n';
import { askPhrase, inTone } from '#/ui';

/** Nobody sells a domain by mistake: that it is meant has to be typed. `about` may hold tags. */
export const agreesToSell = (title: string, about: string): Promise<boolean> =>
  askPhrase({
    title,
    about: `${about}<br>${inTone('error', `<b>${t('为避免误操作，请输入"我同意出售"确认')}</b>`)}`,
    placeholder: t('请输入我同意出售'),
    phrase: t('我同意出售'),
    link: true,
  });

import { t } from '#/base/i18n';
import { askPhrase, inTone } from '#/ui';

/**
 * Asks the seller to confirm a sale by typing a text, so that no domain is sold by mistake. `about` can contain HTML.
 */
export const agreesToSell = (title: string, about: string): Promise<boolean> =>
  askPhrase({
    title,
    about: `${about}<br>${inTone('error', `<b>${t('为避免误操作，请输入"我同意出售"确认')}</b>`)}`,
    placeholder: t('请输入我同意出售'),
    phrase: t('我同意出售'),
    link: true,
  });

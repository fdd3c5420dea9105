import { t } from '#/base/i18n';
import { webLink } from '#/base/web_links';
import { open, openWebPage, stack, whileOpen } from '#/navigation';
import { requireSignIn } from '#/services/user';
import { Icon, Menu } from '#/ui';
import { customerCenter } from '../help/routes';
import { accountManage } from '../sign_in/routes';
import { scanner } from './routes';

const ENTRIES: Readonly<Record<string, () => unknown>> = {
  在线客服: () => open(customerCenter),
  扫一扫: () => open(scanner),
  Web入口: async () => {
    const { page } = stack;
    await requireSignIn();
    await whileOpen(page, openWebPage)(webLink('webUrl'));
  },
  账号切换: () => open(accountManage),
};

/** The menu behind the "+" button of the home page and the discover page. */
export const AddMenu = ({ picture }: { readonly picture: string }) => (
  <Menu label={t('更多')} choices={ENTRIES} onChoose={(onTap) => onTap()}>
    <Icon of={picture} size={24} color="currentColor" />
  </Menu>
);

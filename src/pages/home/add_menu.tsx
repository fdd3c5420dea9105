import { t } from '#/base/texts';
import { webLink } from '#/base/web_links';
import { open, own, stack, toWeb } from '#/navigation';
import { needSignIn } from '#/services/user';
import { Menu, Picture } from '#/ui';
import { customerCenter } from '../help/routes';
import { accountManage } from '../sign_in/routes';
import { scanner } from './routes';

/** `AppBarAddMenuType`: what the user often wants, wherever they are. */
const ENTRIES = {
  custom: { text: '在线客服', onTap: () => open(customerCenter) },
  scan: { text: '扫一扫', onTap: () => open(scanner) },
  web: {
    text: 'Web入口',
    onTap: async () => {
      const { page } = stack;
      await needSignIn();
      await own(page, toWeb)(webLink('webUrl'));
    },
  },
  accountChange: { text: '账号切换', onTap: () => open(accountManage) },
} as const;

/** The "+" in the bars of the home and discover pages. */
export const AddMenu = ({ picture }: { readonly picture: string }) => (
  <Menu
    label={t('更多')}
    choices={Object.values(ENTRIES).map(({ text, onTap }) => ({ value: onTap, label: t(text) }))}
    onChoose={(onTap) => onTap()}
  >
    <Picture of={picture} size={24} color="currentColor" />
  </Menu>
);

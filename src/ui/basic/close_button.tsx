import { t } from '#/base/i18n';
import { iconClose } from '../pictures';
import { Button } from './button';
import { Icon } from './icon';

export const CloseButton = ({ onTap }: { readonly onTap: () => unknown }) => (
  <Button variant="bare" label={t('关闭')} onTap={onTap}>
    <Icon of={iconClose} size={22} />
  </Button>
);

import { t } from '#/base/i18n';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { iconEyeOffFill, iconEyeOnFill } from '../pictures';

interface EyeProps {
  readonly shown: boolean;
  readonly onTap: () => void;
}

/** The button that shows or hides the amounts. */
export const AmountEye = ({ shown, onTap }: EyeProps) => (
  <Button variant="bare" onTap={onTap} label={shown ? t('隐藏金额') : t('显示金额')}>
    <Icon of={shown ? iconEyeOnFill : iconEyeOffFill} size={16} />
  </Button>
);

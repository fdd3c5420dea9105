import { t } from '#/base/i18n';
import { IconButton } from '../basic/icon_button';
import { iconEyeOffFill, iconEyeOnFill } from '../pictures';

interface EyeProps {
  readonly shown: boolean;
  readonly onTap: () => void;
}

/** The button that shows or hides the amounts. */
export const AmountEye = ({ shown, onTap }: EyeProps) => (
  <IconButton
    of={shown ? iconEyeOnFill : iconEyeOffFill}
    size={16}
    label={shown ? t('隐藏金额') : t('显示金额')}
    onTap={onTap}
  />
);

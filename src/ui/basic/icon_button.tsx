import { Button, type ButtonProps } from './button';
import { Icon, type IconProps } from './icon';

interface IconButtonProps extends IconProps, Pick<ButtonProps, 'onTap' | 'disabled' | 'inTurn'> {
  /** The name for screen readers. */
  readonly label: string;
}

/** A button that shows only an icon. */
export const IconButton = ({ label, onTap, disabled, inTurn, ...icon }: IconButtonProps) => (
  <Button variant="bare" label={label} onTap={onTap} disabled={disabled} inTurn={inTurn}>
    <Icon {...icon} />
  </Button>
);

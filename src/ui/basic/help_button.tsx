import { t } from '#/base/i18n';
import { iconQuestion } from '../pictures';
import type { Tone } from '../text/text';
import { Button } from './button';
import { Icon } from './icon';

interface HelpButtonProps {
  /** The name for screen readers. "说明" by default. */
  readonly label?: string;
  readonly onTap: () => unknown;
  readonly size?: 14 | 16;
  readonly tone?: Tone;
}

/** A question mark next to a text. A tap explains the text. */
export const HelpButton = ({ label = t('说明'), onTap, size = 16, tone }: HelpButtonProps) => (
  <Button variant="bare" label={label} onTap={onTap}>
    <Icon of={iconQuestion} size={size} color={tone && `var(--${tone})`} />
  </Button>
);

import { useState } from 'preact/hooks';
import { byLanguage, t } from '#/base/i18n';
import { currentBrand } from '#/base/settings';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { Divider } from '../basic/layout';
import { icCodeSwitch } from '../pictures';
import { CountDownButton } from './count_down_button';

export type SmsCodeSendType = 'sms' | 'telegram';

interface SmsCodeButtonProps {
  /** Sends a verification code to the phone. Returns whether the code was sent. */
  readonly onTap: (by: SmsCodeSendType) => Promise<boolean>;
}

/** Sends a verification code by SMS. In Sorvi, the user can choose Telegram instead, but not during the countdown. */
export function SmsCodeButton({ onTap }: SmsCodeButtonProps) {
  const [by, setBy] = useState<SmsCodeSendType>('sms');
  const [waits, setWaits] = useState(false);
  const text =
    by === 'sms'
      ? byLanguage({ 'zh-CN': '短信获取', 'en-US': 'SMS' })
      : byLanguage({ 'zh-CN': 'Telegram获取', 'en-US': 'Telegram' });
  return (
    <>
      <CountDownButton
        key={by}
        text={text}
        onTap={() => onTap(by)}
        onCountDown={(left) => setWaits(left > 0)}
      />
      {currentBrand() === 'sorvi' && (
        <>
          <Divider />
          <Button
            variant="bare"
            label={t('切换')}
            disabled={waits}
            onTap={() => setBy(by === 'sms' ? 'telegram' : 'sms')}
          >
            <Icon of={icCodeSwitch} color="var(--primary)" />
          </Button>
        </>
      )}
    </>
  );
}

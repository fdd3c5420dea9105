import { useEffect, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { Countdown } from '#/state/countdown';
import { Button } from '../basic/button';
import { Text } from '../text/text';

interface CountDownButtonProps {
  /** Sends a verification code. Returns whether the code was sent. The countdown doesn't start after a failure. */
  readonly onTap: () => Promise<boolean>;
  readonly text?: string;
  readonly onCountDown?: (seconds: number) => void;
}

const SECONDS = 60;

/** Sends a verification code. After that, the button is disabled for 60 seconds. */
export function CountDownButton({ onTap, text = t('发送验证码'), onCountDown }: CountDownButtonProps) {
  const [gone] = useState(() => new AbortController());
  const [wait] = useState(() => new Countdown(gone.signal, onCountDown));
  useEffect(() => () => gone.abort(), []);
  const { secondsLeft = 0 } = wait;
  const send = async () => {
    if (await onTap()) wait.set(SECONDS);
  };
  return (
    <Button variant="link" onTap={send} disabled={secondsLeft > 0}>
      <Text tone="primary">
        {secondsLeft > 0 && secondsLeft < SECONDS ? t('重新获取({seconds})', { seconds: secondsLeft }) : text}
      </Text>
    </Button>
  );
}

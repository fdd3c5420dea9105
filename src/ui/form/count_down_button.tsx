import { useEffect, useState } from 'preact/hooks';
import { t } from '#/base/texts';
import { Countdown } from '#/state/countdown';
import { Button } from '../basic/button';
import { Text } from '../text/text';

interface CountDownButtonProps {
  /** Sends a code; the next one must wait only if this answers true. */
  readonly onTap: () => Promise<boolean>;
  readonly text?: string;
  readonly onCountDown?: (seconds: number) => void;
}

const SECONDS = 60;

/** Sends a verification code, and then lets the user wait for it before it sends another. */
export function CountDownButton({ onTap, text = t('发送验证码'), onCountDown }: CountDownButtonProps) {
  const [gone] = useState(() => new AbortController());
  const [wait] = useState(() => new Countdown(gone.signal, onCountDown));
  useEffect(() => () => gone.abort(), []);
  const { left = 0 } = wait;
  const send = async () => {
    if (await onTap()) wait.set(SECONDS);
  };
  return (
    <Button look="link" onTap={send} disabled={left > 0}>
      <Text tone="primary">
        {left > 0 && left < SECONDS ? t('重新获取({seconds})', { seconds: left }) : text}
      </Text>
    </Button>
  );
}

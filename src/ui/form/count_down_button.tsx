import { useEffect, useRef, useState } from 'preact/hooks';
import { t } from '#/base/texts';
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
  const [left, setLeft] = useState(0);
  const timer = useRef<ReturnType<typeof setInterval> | undefined>(undefined);
  const gone = useRef(false);
  useEffect(
    () => () => {
      gone.current = true;
      clearInterval(timer.current);
    },
    [],
  );

  const send = async () => {
    if (left > 0 || !(await onTap()) || gone.current) return;
    // By the clock: while the app is in the background, timers come late.
    const end = Date.now() + SECONDS * 1000;
    setLeft(SECONDS);
    timer.current = setInterval(() => {
      const now = Math.max(0, Math.round((end - Date.now()) / 1000));
      setLeft(now);
      onCountDown?.(now);
      if (now === 0) clearInterval(timer.current);
    }, 1000);
  };
  const waits = left > 0 && left < SECONDS;
  return (
    <Button look="link" onTap={send} disabled={left > 0}>
      <Text tone="primary">{waits ? t('重新获取({seconds})', { seconds: left }) : text}</Text>
    </Button>
  );
}

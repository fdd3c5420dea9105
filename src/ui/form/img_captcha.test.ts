import { expect, test } from 'vitest';
import { ImgCaptchaLogic } from './img_captcha';

test('ImgCaptchaLogic shows the picture that was requested last, even if an earlier one arrives later', async () => {
  const arrivals: ((bytes: Uint8Array) => void)[] = [];
  const captcha = new ImgCaptchaLogic(() => new Promise((arrive) => arrivals.push(arrive)));
  const loads = [captcha.renew(), captcha.renew()];
  arrivals[1]!(Uint8Array.of(2, 2));
  arrivals[0]!(Uint8Array.of(1));
  await Promise.all(loads);
  const shown = await fetch(captcha.picture);
  expect(new Uint8Array(await shown.arrayBuffer())).toEqual(Uint8Array.of(2, 2));
});

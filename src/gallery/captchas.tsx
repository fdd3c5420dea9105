import { useEffect, useMemo, useState } from 'preact/hooks';
import { t } from '#/base/texts';
import { Column, Field, ImgCaptcha, ImgCaptchaLogic, Page, Row, SlideCaptcha } from '#/ui';
import { nothing } from './nothing';
import { answerWith } from './server';

/** A picture as a server would draw it. */
async function drawn(characters: string): Promise<Uint8Array> {
  const canvas = new OffscreenCanvas(200, 88);
  const pen = canvas.getContext('2d')!;
  pen.font = 'italic 56px serif';
  pen.fillText(characters, 36, 62);
  return new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer());
}
const svg = (picture: string) => `data:image/svg+xml;utf8,${encodeURIComponent(picture)}`;

const GAP = 'M170 60h40v40h-40z';
const PUZZLE = {
  id: '1',
  picture: svg(
    `<svg xmlns="http://www.w3.org/2000/svg" width="300" height="150"><rect width="300" height="150" fill="#7aa9d8"/><path d="${GAP}" fill="#3b5f86"/></svg>`,
  ),
  piece: svg(
    '<svg xmlns="http://www.w3.org/2000/svg" width="40" height="40"><rect width="40" height="40" fill="#ffd27a"/></svg>',
  ),
  width: 300,
  height: 150,
  top: 60,
};

export function Captchas() {
  const [ready, setReady] = useState(false);
  const captcha = useMemo(() => new ImgCaptchaLogic(), []);
  useEffect(() => {
    const serve = async () => {
      answerWith({ 'captcha/puzzle': PUZZLE, 'captcha/verify': { code: '1' }, xcode: await drawn('a7Kp') });
      setReady(true);
    };
    void serve();
  }, []);
  return (
    <Page title={t('安全验证')}>
      {ready && (
        <Column gap={10} pad={[10, 16]}>
          <SlideCaptcha onSlid={nothing} />
          <SlideCaptcha onSlid={nothing} open />
          <Row gap={10}>
            <Field value="" onInput={nothing} hint={t('请输入图片验证码')} max={6} />
            <ImgCaptcha of={captcha} />
          </Row>
        </Column>
      )}
    </Page>
  );
}

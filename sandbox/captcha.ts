import { randomInt, randomUUID } from 'node:crypto';
import { png } from './png';

/** Proves that a captcha was solved. A request sends it as JSON in the field `token`. */
export interface CaptchaProof {
  readonly code: string;
  readonly sessionId: string;
}

/** The slider captcha: the user moves a slider to the right end. */
export class SliderCaptcha {
  private readonly solved = new Set<string>();

  /** Returns the proof of a solved captcha. */
  solve(): CaptchaProof {
    const sessionId = randomUUID();
    this.solved.add(sessionId);
    return { code: '1', sessionId };
  }

  /** Whether the field `token` of a request proves that a captcha was solved. Each proof is accepted once. */
  accepts(token = ''): boolean {
    const sessionId = /"sessionId":"([^"]+)"/.exec(token)?.[1] ?? '';
    return this.solved.delete(sessionId);
  }
}

const ARROWS =
  '<svg xmlns="http://www.w3.org/2000/svg" width="18" height="18" fill="none" stroke="white" stroke-width="2"><path d="M4 4l5 5-5 5M10 4l5 5-5 5"/></svg>';

/**
 * The web page with the slider captcha. It is 50 px high. The app calls `initConfig` and `reset`, and gets the proof
 * through `AppBridge`.
 */
export const CAPTCHA_PAGE = `<!doctype html>
<meta charset="utf-8">
<style>
  body { display: grid; place-items: center; height: 50px; margin: 0; color: #5c6475; background: #e4e9f2; font: 14px sans-serif }
  input { position: absolute; inset: 3px; margin: 0; appearance: none; background: none; outline: none; touch-action: none }
  input::-webkit-slider-thumb { width: 52px; height: 44px; border-radius: 6px; appearance: none; background: var(--colour) center no-repeat url("data:image/svg+xml,${encodeURIComponent(ARROWS)}") }
</style>
<span role="status">加载中...</span>
<input type="range" aria-label="滑块" value="0" disabled>
<script>
  const [text, slider] = document.querySelectorAll('span, input');
  let config;
  function reset() {
    text.textContent = '请拖动滑块到最右边';
    slider.value = 0;
    slider.disabled = false;
  }
  // Some pages define this function only when they have loaded.
  window.onload = () => {
    window.initConfig = (given) => {
      config = given;
      document.body.style.setProperty('--colour', config.primaryColor);
      reset();
    };
  };
  slider.onchange = async () => {
    if (slider.value < 100) return reset();
    slider.disabled = true;
    const reply = await fetch(config.apiEndpoint + 'captcha/solve');
    AppBridge.call('getSlideData', await reply.json());
    text.textContent = '验证通过';
  };
</script>`;

/** The picture captcha: the user types the digits of a picture. */
export class PictureCaptcha {
  private readonly codes = new Set<string>();

  picture(): Buffer {
    const digits = Array.from({ length: 4 }, () => randomInt(10));
    this.codes.add(digits.join(''));
    const lean = randomInt(-3, 4);
    return png(80, 34, (x, y) => {
      const [column, row] = [Math.floor((x + (lean * y) / 17) / 4) - 1, Math.floor(y / 4) - 2];
      const digit = GLYPHS[digits[Math.floor(column / 4.75)] ?? -1];
      const ink = digit?.[row]?.[Math.floor(column % 4.75)] === '#';
      return ink ? [70, 90, 160, 255] : [236, 240 - (x % 7), 246, 255];
    });
  }

  /** Whether one of the captcha pictures contained these digits. The digits of each picture are accepted once. */
  accepts(code = ''): boolean {
    return this.codes.delete(code);
  }

  /** The digits of the newest picture, for tests that type them. */
  get shown(): string {
    return [...this.codes].at(-1) ?? '';
  }
}

const GLYPHS = [
  ['###', '#.#', '#.#', '#.#', '###'],
  ['.#.', '##.', '.#.', '.#.', '###'],
  ['###', '..#', '###', '#..', '###'],
  ['###', '..#', '.##', '..#', '###'],
  ['#.#', '#.#', '###', '..#', '..#'],
  ['###', '#..', '###', '..#', '###'],
  ['###', '#..', '###', '#.#', '###'],
  ['###', '..#', '.#.', '.#.', '.#.'],
  ['###', '#.#', '###', '#.#', '###'],
  ['###', '#.#', '###', '..#', '###'],
];

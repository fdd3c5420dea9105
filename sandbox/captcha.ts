import { randomInt, randomUUID } from 'node:crypto';
import { type Colour, dataUrl, png } from './png';

const WIDTH = 300;
const HEIGHT = 150;
/** The width and height of the puzzle piece in pixels, including its knob. */
const PIECE = 50;
/** How many pixels the piece may be away from the gap. */
const SLACK = 6;

/** Proves that a captcha was solved. A request sends it as JSON in the field `token`. */
export interface CaptchaProof {
  readonly code: string;
  readonly sessionId: string;
}

/** The slider captcha: the user moves the missing piece into the gap of a picture. */
export class SliderCaptcha {
  private readonly gaps = new Map<string, number>();
  private readonly solved = new Set<string>();

  /** Creates a puzzle. The piece starts at the left edge, `top` pixels below the upper edge of the picture. */
  puzzle() {
    const id = randomUUID();
    const left = randomInt(PIECE + 20, WIDTH - PIECE);
    const top = randomInt(HEIGHT - PIECE);
    this.gaps.set(id, left);
    const scene = landscape();
    const picture = png(WIDTH, HEIGHT, (x, y) => {
      const colour = scene(x, y);
      return inPiece(x - left, y - top) ? faded(colour) : colour;
    });
    const piece = png(PIECE, PIECE, (x, y) => (inPiece(x, y) ? scene(x + left, y + top) : [0, 0, 0, 0]));
    return { id, picture: dataUrl(picture), piece: dataUrl(piece), width: WIDTH, height: HEIGHT, top };
  }

  /**
   * Returns a proof if the piece is on the gap. `distance` is how far the user moved the piece, in pixels. Each puzzle
   * allows one attempt.
   */
  verify(id: string, distance: number): CaptchaProof | undefined {
    const gap = this.gaps.get(id) ?? NaN;
    this.gaps.delete(id);
    return Math.abs(gap - distance) <= SLACK ? this.solve() : undefined;
  }

  /** For tests: returns the proof of a solved captcha, without a puzzle. */
  solve(): CaptchaProof {
    const sessionId = randomUUID();
    this.solved.add(sessionId);
    return { code: '1', sessionId };
  }

  /** The distance of the newest puzzle's gap from the left edge in pixels, for tests that solve it. */
  get gap(): number {
    return [...this.gaps.values()].at(-1) ?? NaN;
  }

  /** Whether the field `token` of a request proves that a captcha was solved. Each proof is accepted once. */
  accepts(token = ''): boolean {
    const sessionId = /"sessionId":"([^"]+)"/.exec(token)?.[1] ?? '';
    return this.solved.delete(sessionId);
  }
}

/** Whether a point is inside the piece: a square with a knob on its right side and a notch in its upper side. */
function inPiece(x: number, y: number): boolean {
  const knob = Math.hypot(x - 40, y - 30) < 8;
  const bite = Math.hypot(x - 20, y - 10) < 7;
  return knob || (x >= 0 && x < 40 && y >= 10 && y < PIECE && !bite);
}

const faded = ([r, g, b]: Colour): Colour => [r * 0.4 + 130, g * 0.4 + 130, b * 0.4 + 130, 255];

/** Draws random hills and a sun. */
function landscape(): (x: number, y: number) => Colour {
  const hills = [0, 1, 2].map((i) => {
    const [height, width, shift] = [randomInt(12, 26), randomInt(28, 60), randomInt(300)];
    return (x: number) => 62 + i * 30 + Math.sin((x + shift) / width) * height;
  });
  const sun = { x: randomInt(40, 260), y: randomInt(20, 50) };
  const tint = randomInt(40);
  return (x, y) => {
    const near = hills.findLastIndex((hill) => y > hill(x));
    if (near >= 0) return [40 + tint, 170 - near * 40, 120 - near * 20 + tint, 255];
    if (Math.hypot(x - sun.x, y - sun.y) < 14) return [255, 236, 170, 255];
    return [120 + tint + y * 0.6, 190 + y / 3, 240, 255];
  };
}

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

import { HostError, type HostFault, type HttpReply } from '#/platform/host';

const CODES = [
  1,
  0,
  -1,
  -10,
  -100,
  -101,
  -102,
  -109,
  -112,
  -113,
  -300,
  -401,
  -9999,
  1.5,
  '1',
  null,
  {},
  1e300,
];
const FAULTS: readonly HostFault[] = [
  'cut',
  'reply-timeout',
  'connect-timeout',
  'unreachable',
  'insecure',
  'failed',
];
const COOKIES = [
  'session=stolen; Domain=other.example',
  'a=1; Expires=Wed, 21 Oct 2099 07:28:00 GMT, b=2; Path=/',
  '=; =; ;;;',
  '\u0000\uFFFF=国; Max-Age=-1e9; Path=\\',
  '__proto__=1; Domain=constructor',
];

/** Makes damaged replies from a valid one. The same seed always makes the same replies. */
export class ReplyFuzzer {
  constructor(
    private seed: number,
    private readonly sound: string,
  ) {}

  reply(): HttpReply {
    const kind = this.below(8);
    if (kind === 0) throw new HostError(this.one(FAULTS));
    const body = new TextEncoder().encode(kind < 3 ? this.sound : this.json());
    if (kind === 1) for (let i = 0; i < 5; i++) body[this.below(body.length)] = this.below(256);
    return {
      status: kind === 3 ? this.below(700) : 200,
      reason: '',
      headers: [
        ['set-cookie', this.scrambled(this.one(COOKIES))],
        ['Location', this.one(['/x', '//other.example', 'http://[', ''])],
      ],
      body: kind === 2 ? body.subarray(0, this.below(body.length)) : body,
    };
  }

  private json(): string {
    const odd = [undefined, null, '', [], {}, 7, [null, 'x'], { 1: [{}] }];
    const reply = { code: this.one(CODES), msg: this.one(odd), data: this.one(odd), count: this.one(odd) };
    return JSON.stringify(this.below(20) ? reply : [this.one(odd)]);
  }

  private scrambled(text: string): string {
    const at = this.below(text.length);
    return this.below(2) ? text : text.slice(0, at) + this.one([...',;= "\0\r国']) + text.slice(at + 1);
  }

  private one<T>(values: readonly T[]): T {
    return values[this.below(values.length)]!;
  }

  private below(end: number): number {
    this.seed = (Math.imul(this.seed, 1_664_525) + 1_013_904_223) >>> 0;
    return Math.floor((this.seed / 2 ** 32) * end);
  }
}

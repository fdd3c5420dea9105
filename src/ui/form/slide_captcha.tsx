import { useEffect, useReducer, useRef, useState } from 'preact/hooks';
import type { Puzzle, Puzzles } from '#/api/captcha';
import { t } from '#/base/i18n';
import { settings } from '#/base/settings';
import type { CaptchaProof } from '#/network/request';
import { Spinner } from '../basic/spinner';
import { showModal } from '../dialog/dialog';
import { CaptchaPage } from './captcha_page';
import css from './slide_captcha.module.css';

/** Shows a captcha. Resolves with the proof that it was solved, or with undefined if the user closes it. */
export const showCaptcha = (puzzles: Puzzles): Promise<CaptchaProof | undefined> =>
  showModal<CaptchaProof>(
    'dialog',
    (close) => (
      <div class={css.dialog}>
        <h2>{t('安全验证')}</h2>
        <p>{t('为保护您的账号安全，请完成下方验证操作')}</p>
        <SlideCaptcha of={puzzles} onSolved={close} open />
      </div>
    ),
    { closeOnMaskTap: true },
  );

interface SlideCaptchaProps {
  /** Loads and checks the puzzles. */
  readonly of: Puzzles;
  /**
   * Called with the proof that the captcha was solved. The server accepts a proof only once: for another attempt, give
   * the captcha a new `key`.
   */
  readonly onSolved: (captchaProof: CaptchaProof) => unknown;
  /**
   * Whether the picture is always visible. By default it is visible only while the user moves the slider and while the
   * result is checked.
   */
  readonly open?: boolean;
}

/** A captcha with a slider. If the setting `CAPTCHA_PAGE` is set, it shows that page of the server instead. */
export const SlideCaptcha = (props: SlideCaptchaProps) =>
  settings.CAPTCHA_PAGE ? (
    <CaptchaPage address={settings.CAPTCHA_PAGE} onSolved={props.onSolved} />
  ) : (
    <PuzzleBar {...props} />
  );

const PHASES = {
  loading: '',
  failed: '加载失败，点击重试',
  ready: '请拖动滑块完成验证',
  checking: '验证中...',
  wrong: '验证失败，请重试',
  solved: '验证通过',
} as const;

/** How long the error message is visible. After that, the next puzzle loads. */
const WRONG_MS = 800;
/**
 * The width of the narrowest puzzle piece. At the end of the slider, this piece touches the right edge of the picture.
 */
const PIECE = 40;

function PuzzleBar({ of: puzzles, onSolved, open }: SlideCaptchaProps) {
  const [phase, setPhase] = useState<keyof typeof PHASES>('loading');
  const [puzzle, setPuzzle] = useState<Puzzle>();
  const [distance, setDistance] = useState(0);
  const [held, setHeld] = useState(false);
  const [attempt, tryAgain] = useReducer((times: number) => times + 1, 0);
  const signal = useRef<AbortSignal>(undefined);

  useEffect(() => {
    const end = new AbortController();
    signal.current = end.signal;
    void load(end.signal);
    return () => end.abort();
  }, [attempt]);

  async function load(until: AbortSignal) {
    setPhase('loading');
    const next = await puzzles.get
      .with({ signal: until })()
      .catch(() => null);
    if (until.aborted) return;
    setDistance(0);
    setPuzzle(next ?? undefined);
    setPhase(next ? 'ready' : 'failed');
  }

  async function release(end: number) {
    setHeld(false);
    const until = signal.current!;
    if (!puzzle || end === 0) return;
    setPhase('checking');
    const captchaProof = await puzzles.check
      .with({ signal: until })(puzzle.id, end)
      .catch(() => null);
    if (until.aborted) return;
    setPhase(captchaProof ? 'solved' : 'wrong');
    if (captchaProof) onSolved(captchaProof);
    else setTimeout(() => until.aborted || tryAgain(0), WRONG_MS);
  }

  const inUse = held || phase === 'checking' || phase === 'wrong';
  // The slider stays where the user has released it. The text moves to the other side, so that the slider doesn't cover
  // it.
  const half = ((puzzle?.width ?? 0) - PIECE) / 2;
  const aside = distance > 0 && !held ? (distance > half ? 'start' : 'end') : undefined;
  return (
    <div class={css.captcha} data-phase={phase}>
      {open && !puzzle && <div class={css.picture} />}
      {puzzle && (open || inUse) && (
        <svg
          class={open ? css.picture : `${css.picture} ${css.above}`}
          viewBox={`0 0 ${puzzle.width} ${puzzle.height}`}
          aria-hidden
        >
          <image href={puzzle.picture} />
          <image href={puzzle.piece} x={distance} y={puzzle.top} />
        </svg>
      )}
      <div class={css.bar} style={{ justifyItems: aside }}>
        {phase === 'loading' ? <Spinner /> : <span role="status">{t(PHASES[phase])}</span>}
        {phase === 'failed' ? (
          <button type="button" aria-label={t('重试')} onClick={tryAgain} />
        ) : (
          <input
            type="range"
            aria-label={t(PHASES.ready)}
            disabled={phase !== 'ready'}
            max={(puzzle?.width ?? 100) - PIECE}
            value={distance}
            onPointerDown={() => setHeld(true)}
            onInput={(event) => setDistance(event.currentTarget.valueAsNumber)}
            // `preact/compat` calls a plain `onChange` for every move of the slider. `onChangeCapture` is called only
            // when the user releases the slider.
            onChangeCapture={(event) => release(event.currentTarget.valueAsNumber)}
          />
        )}
      </div>
    </div>
  );
}

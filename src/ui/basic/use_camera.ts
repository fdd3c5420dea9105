import type { RefObject } from 'preact';
import { useContext, useLayoutEffect, useState } from 'preact/hooks';
import { PageContext } from '#/navigation/page_scope';
import { isForeground } from '#/platform/device';

interface CameraUse {
  /** Shows the picture of the camera. */
  readonly video: RefObject<HTMLVideoElement | null>;
  /** The size of the picture in pixels. The camera uses the closest size that it has. */
  readonly size: readonly [width: number, height: number];
  /** Whether the camera is off. By default false. */
  readonly isPaused?: boolean;
  /** Asks for the permission to use the camera. If it resolves to false, the camera stays off. */
  readonly mayStart?: () => Promise<boolean>;
  /** Called when the camera has started. The signal is aborted when the camera stops. */
  readonly onStart?: (signal: AbortSignal) => unknown;
}

/**
 * Keeps the camera on while its page is visible, and releases it in the background and when the page is covered or
 * closed. Returns whether the camera is running, or the error of `getUserMedia` or `onStart`.
 */
export function useCamera({ video, size, isPaused, mayStart, onStart }: CameraUse): boolean | Error {
  const { hidden } = useContext(PageContext);
  const [state, setState] = useState<boolean | Error>(false);
  const rests = isPaused || hidden || !isForeground.value;

  const start = async (signal: AbortSignal) => {
    if (mayStart && !(await mayStart())) return;
    signal.throwIfAborted();
    const [width, height] = size;
    const wish = {
      facingMode: 'environment',
      width: { ideal: width },
      height: { ideal: height },
      resizeMode: 'none', // otherwise, the browser may cut off the edges to get this size
    };
    const camera = await navigator.mediaDevices.getUserMedia({ video: wish });
    const release = () => camera.getTracks().forEach((track) => track.stop());
    if (signal.aborted) return release();
    signal.addEventListener('abort', release);
    video.current!.srcObject = camera;
    await video.current!.play();
    signal.throwIfAborted();
    setState(true);
    await onStart?.(signal);
  };
  // In the background, `useEffect` would release the camera only after a timer, which can be late there.
  useLayoutEffect(() => {
    if (rests) return undefined;
    const end = new AbortController();
    start(end.signal).catch((error: Error) => {
      if (end.signal.aborted) return;
      end.abort();
      setState(error);
    });
    return () => {
      end.abort();
      setState(false);
    };
  }, [rests]);
  return state;
}

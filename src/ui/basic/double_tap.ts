import { useRef } from 'preact/hooks';

/** How long a control ignores further taps after a tap. */
const DOUBLE_TAP_MS = 800;

/**
 * Returns a function that says whether a tap is the accidental second tap of a double tap. Without this check, the
 * second tap could repeat or undo what the first one has done.
 */
export function useDoubleTap(): (tap: Event) => boolean {
  const first = useRef(-Infinity);
  return ({ timeStamp }) => {
    // The time at which the user tapped. The app may get the event later, if the phone is busy or another app is in
    // front.
    const isSecond = timeStamp - first.current < DOUBLE_TAP_MS;
    if (!isSecond) first.current = timeStamp;
    return isSecond;
  };
}

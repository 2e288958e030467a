import { useEffect } from 'react';

/**
 * Calls a function at every frame of the display, with the milliseconds since the frame before: none at the first.
 * `onFrame` must be the same function at every drawing, or the loop would begin anew and lose a frame's time.
 */
export function useFrameLoop(isRunning: boolean, onFrame: (elapsedMs: number) => void): void {
  useEffect(() => {
    if (!isRunning) return;
    let previous: number | null = null;
    const frame = (stamp: number) => {
      request = requestAnimationFrame(frame);
      const elapsedMs = stamp - (previous ?? stamp);
      previous = stamp;
      onFrame(elapsedMs);
    };
    // A page that nobody sees gets no frames. It goes on where it was, and does not make up for that time.
    const forget = () => {
      previous = null;
    };
    let request = requestAnimationFrame(frame);
    document.addEventListener('visibilitychange', forget);
    return () => {
      cancelAnimationFrame(request);
      document.removeEventListener('visibilitychange', forget);
    };
  }, [isRunning, onFrame]);
}

import { type PointerEvent, type RefObject, useEffect, useRef, useState } from 'react';
import { projectStore } from '../../state/project-store';
import { classNames } from '../../ui/class-names';
import { handleViewportClick } from './clicks';
import { refuseWhileFilming } from './view-driver';
import { ViewNotice } from './view-notice';
import { viewerStore } from './viewer-store';
import './viewport.css';

/** A pointer that moves this many pixels between press and release has dragged the camera. */
const dragPixels = 4;

/** The 3D view, with what it has to say while there is nothing to play. */
export function Viewport() {
  const container = useRef<HTMLDivElement>(null);
  const press = useRef<PointerEvent | null>(null);
  const isDrawing = projectStore.useValue((state) => state.pathDraft !== null);
  useViewer(container);
  const onRelease = (release: PointerEvent) => {
    const from = press.current;
    press.current = null;
    if (from && Math.hypot(release.clientX - from.clientX, release.clientY - from.clientY) < dragPixels) {
      handleViewportClick(release);
    }
  };
  return (
    <>
      <div
        ref={container}
        className={classNames('viewport', isDrawing && 'drawing')}
        onPointerDown={(event) => {
          // The other buttons and a second finger move the camera.
          const isClick = !refuseWhileFilming() && event.button === 0 && event.isPrimary;
          press.current = isClick ? event : null;
        }}
        onPointerUp={onRelease}
      />
      <ViewNotice />
    </>
  );
}

/** The 3D library is fetched once the rest of the layout stands. A failure counts as one of drawing the view. */
function useViewer(container: RefObject<HTMLDivElement | null>): void {
  const [failure, setFailure] = useState<unknown>(null);
  useEffect(() => {
    let unmount: (() => void) | undefined;
    let isGone = false;
    import('./mount-viewer')
      .then(({ mountViewer }) => {
        if (!isGone) unmount = mountViewer(container.current!);
      })
      .catch((error: unknown) => {
        if (!/webgl/i.test(String(error))) return setFailure(error);
        console.warn(error);
        const sentence = 'The 3D view is not available: this browser has 3D graphics (WebGL) switched off.';
        viewerStore.setState({ failure: sentence });
      });
    return () => {
      isGone = true;
      unmount?.();
    };
  }, [container]);
  if (failure) throw failure;
}

import { type RefObject, type UIEvent, useEffect, useMemo, useRef, useState } from 'react';
import { flushSync } from 'react-dom';

/** Two panes side by side that show the same rows. Either of them may be absent. */
export interface SyncedPanes {
  left: RefObject<HTMLDivElement | null>;
  right: RefObject<HTMLDivElement | null>;
  /** For the scroll events of both. */
  onScroll: (event: UIEvent<HTMLElement>) => void;
  scrollTo: (top: number) => void;
}

/** Keeps two panes within a frame at one vertical offset. Gives that offset, and the panes, which stay the same. */
export function useSyncedPanes(frame: RefObject<HTMLElement | null>): [scrollTop: number, panes: SyncedPanes] {
  const [scrollTop, setScrollTop] = useState(0);
  const offset = useRef(0);

  const panes = useMemo((): SyncedPanes => {
    const [left, right] = [joiningPane(offset), joiningPane(offset)];
    const follow = (leader: HTMLElement) => {
      offset.current = leader.scrollTop;
      for (const { current: pane } of [left, right]) if (pane && pane !== leader) pane.scrollTop = offset.current;
      setScrollTop(offset.current);
    };
    return {
      left,
      right,
      onScroll: ({ currentTarget: pane }) => {
        // The follower reports its move too, when the leader may have gone on, and must not pull it back.
        if (pane.scrollTop !== offset.current) flushSync(() => follow(pane));
      },
      scrollTo: (top) => {
        const leader = right.current ?? left.current;
        if (!leader) return;
        leader.scrollTop = top;
        follow(leader);
      },
    };
  }, []);

  // Left to the browser, the pane under the pointer would move a frame before the other one hears of it.
  useEffect(() => {
    const element = frame.current;
    const onWheel = (event: WheelEvent) => {
      const isSideways = event.shiftKey || Math.abs(event.deltaX) > Math.abs(event.deltaY);
      if (!element || isSideways || event.ctrlKey) return;
      event.preventDefault();
      const pixels = [1, wheelLine, element.clientHeight][event.deltaMode];
      flushSync(() => panes.scrollTo(offset.current + event.deltaY * pixels));
    };
    element?.addEventListener('wheel', onWheel, { passive: false });
    return () => element?.removeEventListener('wheel', onWheel);
  }, [frame, panes]);

  return [scrollTop, panes];
}

/** Holds a pane, which joins the other as it appears: before its own effects look at what is in sight. */
function joiningPane(offset: RefObject<number>): RefObject<HTMLDivElement | null> {
  let pane: HTMLDivElement | null = null;
  return {
    get current() {
      return pane;
    },
    set current(element) {
      pane = element;
      if (element) element.scrollTop = offset.current;
    },
  };
}

/** In pixels, for wheels that count in lines. */
const wheelLine = 20;

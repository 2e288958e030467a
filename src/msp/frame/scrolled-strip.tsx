import { ChevronLeft, ChevronRight } from 'lucide-react';
import { type MouseEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { watchSize } from '../../ui/watch-size';
import './scrolled-strip.css';

/** Holds something wide. Where the window is too narrow for it, a button at each end leads on. */
export function ScrolledStrip({ children }: { children: ReactNode }) {
  const strip = useRef<HTMLDivElement>(null);
  const [hidden, setHidden] = useState({ left: false, right: false });
  const measure = () => {
    const { scrollLeft, clientWidth, scrollWidth } = strip.current!;
    const [left, right] = [scrollLeft > 1, scrollLeft + clientWidth < scrollWidth - 1];
    setHidden((last) => (last.left === left && last.right === right ? last : { left, right }));
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: it reads nothing but the strip
  useLayoutEffect(() => watchSize(strip.current!, measure), []);
  const scroll = (way: -1 | 1) =>
    strip.current!.scrollBy({ left: way * strip.current!.clientWidth * 0.7, behavior: 'smooth' });
  return (
    <div className="scrolled-strip">
      <div ref={strip} onScroll={measure}>
        {children}
      </div>
      {hidden.left && <More side="left" onClick={() => scroll(-1)} />}
      {hidden.right && <More side="right" onClick={() => scroll(1)} />}
    </div>
  );
}

/** For the mouse alone: whoever comes by keyboard has what gets the focus scrolled into view. */
function More({ side, onClick }: { side: 'left' | 'right'; onClick: () => void }) {
  const Icon = side === 'left' ? ChevronLeft : ChevronRight;
  const keepFocus = (event: MouseEvent) => event.preventDefault();
  return (
    <button
      type="button"
      className={side}
      title="More"
      tabIndex={-1}
      aria-hidden
      onMouseDown={keepFocus}
      onClick={onClick}
    >
      <Icon size={14} />
    </button>
  );
}

import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { usePixelRatio } from '../../../src/ui/use-pixel-ratio';

/** Draws on a canvas of a width and a height in CSS pixels. */
export type Draw = (g: CanvasRenderingContext2D, w: number, ht: number) => void;

interface ChartProps {
  /** Height over width, where that is high enough to read. */
  ratio: number;
  label: string;
  draw: Draw;
  canvas?: RefObject<HTMLCanvasElement | null>;
}

/** The width of a chart whose frame is not laid out. */
const widthUnseen = 600;
/** On a phone, a chart of the usual shape would have room for two lines of text. */
const leastHeight = 150;

/** A drawing as wide as its frame, and as sharp as the screen. It is painted anew whenever it is drawn from other figures. */
export function Chart({ ratio, label, draw, canvas: givenCanvas }: ChartProps) {
  const frame = useRef<HTMLDivElement>(null);
  const ownCanvas = useRef<HTMLCanvasElement>(null);
  const canvas = givenCanvas ?? ownCanvas;
  const pixelRatio = usePixelRatio();

  const paint = () => {
    const g = canvas.current?.getContext('2d');
    if (!canvas.current || !g) return;
    const w = frame.current?.clientWidth || widthUnseen;
    const ht = Math.max(Math.round(w * ratio), leastHeight);
    canvas.current.width = Math.round(w * pixelRatio);
    canvas.current.height = Math.round(ht * pixelRatio);
    canvas.current.style.width = `${w}px`;
    g.scale(pixelRatio, pixelRatio);
    draw(g, w, ht);
  };
  const latestPaint = useRef(paint);
  useLayoutEffect(() => {
    latestPaint.current = paint;
    paint();
  });

  useEffect(() => {
    const element = frame.current;
    if (!element) return;
    let width = element.clientWidth;
    let timer = 0;
    const observer = new ResizeObserver(() => {
      // Painting changes the height.
      if (element.clientWidth === width) return;
      width = element.clientWidth;
      clearTimeout(timer);
      timer = window.setTimeout(() => latestPaint.current(), 120);
    });
    observer.observe(element);
    return () => {
      clearTimeout(timer);
      observer.disconnect();
    };
  }, []);

  return (
    <div className="cvwrap" ref={frame}>
      <canvas ref={canvas} role="img" aria-label={label} />
    </div>
  );
}

import { type CSSProperties, type PointerEvent, type ReactNode, useId } from 'react';
import { classNames } from '../../ui/class-names';
import { showCutText } from '../../ui/controls/cut-text';
import { Swatch } from '../../ui/controls/swatch';
import type { ChartPlace } from './chart-place';
import './charts.css';
import type { ChartBox } from './scale';

interface ChartFigureProps extends ChartDrawingProps {
  /** Absent where it stands elsewhere. */
  title?: string | undefined;
  legend: ReactNode;
}

/** The frame of every chart over time: its title, its legend and the drawing. */
export function ChartFigure({ title, label = title, legend, ...drawing }: ChartFigureProps) {
  return (
    <figure className={classNames('chart', drawing.place && 'fitted')}>
      {title && <figcaption onPointerOver={({ currentTarget }) => showCutText(currentTarget)}>{title}</figcaption>}
      {legend}
      <ChartDrawing {...drawing} label={label} />
    </figure>
  );
}

interface ChartDrawingProps {
  /** Names it for assistive technology. */
  label?: string | undefined;
  /** Says in words what the chart shows, unless its name does; it is the name where the title stands elsewhere. */
  inWords?: string;
  box: Pick<ChartBox, 'width' | 'height'>;
  /** Where the size of the box comes from, if the drawing has to fit its place. */
  place?: ChartPlace['place'];
  /** Gets the place under the pointer in units of the chart, and null when the pointer has left. */
  onHover?: (x: number | null) => void;
  readOut?: ReactNode;
  children: ReactNode;
}

/** What is drawn, and over it a box for what is read out under the pointer. */
export function ChartDrawing({ label, inWords, box, place, onHover, readOut, children }: ChartDrawingProps) {
  const words = useId();
  return (
    <div
      ref={place}
      className="chart-drawing"
      style={{ '--units-wide': box.width, '--units-high': box.height } as CSSProperties}
    >
      <svg
        viewBox={`0 0 ${box.width} ${box.height}`}
        role="img"
        aria-label={label || inWords}
        aria-describedby={label && inWords && words}
        onPointerMove={onHover && ((event) => onHover(placeUnder(event)))}
        onPointerLeave={onHover && (() => onHover(null))}
      >
        {inWords && <desc id={words}>{inWords}</desc>}
        {children}
      </svg>
      {readOut}
    </div>
  );
}

/** However the drawing is scaled. */
function placeUnder({ currentTarget: drawing, clientX, clientY }: PointerEvent<SVGSVGElement>): number | null {
  const toScreen = drawing.getScreenCTM();
  return toScreen && new DOMPoint(clientX, clientY).matrixTransform(toScreen.inverse()).x;
}

/** One of the fixed colours of charts, lightened where the ground is dark. */
export function shownColor(color: string): string {
  return `color-mix(in srgb, white var(--chart-lift), ${color})`;
}

/** For what is drawn with `currentcolor`. */
export function inkOf(color: string): CSSProperties {
  return { color: shownColor(color) };
}

interface LegendProps<Series> {
  series: readonly Series[];
  sample: (series: Series, place: number) => ReactNode;
  isHidden?: boolean;
}

/** What each colour and mark stands for. */
export function Legend<Series extends { id: string; label: string }>({
  series,
  sample,
  isHidden,
}: LegendProps<Series>) {
  const rest = series.length - mostInLegend;
  return (
    <div
      className={classNames('chart-legend', isHidden && 'hidden')}
      // Where there is no room for all of them.
      title={series.map(({ label }) => label).join(', ')}
      aria-hidden
    >
      {series.slice(0, mostInLegend).map((one, place) => (
        <span key={one.id}>
          {sample(one, place)}
          {one.label}
        </span>
      ))}
      {rest > 0 && <span>and {rest} more</span>}
    </div>
  );
}

const mostInLegend = 12;

interface ReadOutProps {
  /** Where it stands, in units of the chart. */
  x: number;
  box: ChartBox;
  children: ReactNode;
}

/** The box with the values under the pointer, on the side that has more room. */
export function ReadOut({ x, box, children }: ReadOutProps) {
  const share = (100 * x) / box.width;
  const side = share > 50 ? { right: `${100 - share}%` } : { left: `${share}%` };
  return (
    <div className="chart-readout" style={side}>
      {children}
    </div>
  );
}

/** A value with the colour that stands for it. */
export function ReadOutLine({ color, text }: { color: string; text: string }) {
  return (
    <span>
      <Swatch color={shownColor(color)} />
      {text}
    </span>
  );
}

import type { ReactNode } from 'react';
import './figures.css';

/** The colours of the page, which figures draw with. */
export type Ink = 'navy' | 'ink' | 'teal' | 'grn' | 'amb' | 'red' | 'vio' | 'rule' | 'mute' | 'white';

/** The colours that have a light ground to go with their outline, such as "navy-lt". */
type Tinted = 'navy' | 'teal' | 'grn' | 'amb' | 'red' | 'vio';

type Fill = Ink | `${Tinted}-lt` | `#${string}`;

/** One of the page's colours, or a fixed one such as "#E3E9EF". */
function paint(color: Fill): string {
  return color.startsWith('#') ? color : `var(--${color})`;
}

interface FigureProps {
  /** In view-box units; all figures are 800 wide. */
  height: number;
  title: string;
  /** One sentence that tells what the figure shows. */
  label: string;
  children: ReactNode;
}

/** A diagram with its message as the title. */
export function Figure({ height, title, label, children }: FigureProps) {
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: only so can the keyboard scroll it
    <figure className="ig" role="img" aria-label={label} tabIndex={0}>
      {/* On a phone the diagram scrolls sideways, and its title would be out of view. */}
      <figcaption>{title}</figcaption>
      <svg viewBox={`0 0 800 ${height}`} aria-hidden>
        <T x={400} y={18} as="t" anchor="middle">
          {title}
        </T>
        {children}
      </svg>
    </figure>
  );
}

interface AreaProps {
  x: number;
  y: number;
  w: number;
  h: number;
}

interface BarProps extends AreaProps {
  fill: Fill;
  rx?: number;
  /** Stands in the middle of the bar: a label on a strong colour, a heading on a pale one. */
  children?: ReactNode;
  as?: 'l' | 'k';
}

/** A filled rectangle without an outline. */
export function Bar({ x, y, w, h, fill, rx = 3, as, children }: BarProps) {
  return (
    <>
      <rect x={x} y={y} width={w} height={h} rx={rx} fill={paint(fill)} />
      {children && (
        <T x={x + w / 2} y={y + h / 2 + 4} as={as ?? labelOn(fill)} anchor="middle">
          {children}
        </T>
      )}
    </>
  );
}

/** How a label is written on a strong colour: white, but dark on amber, which is too light for white. */
export function labelOn(ground: Fill): 'l' | 'd' {
  return ground === 'amb' ? 'd' : 'l';
}

/** An outlined rectangle. */
export function Box({
  x,
  y,
  w,
  h,
  stroke = 'rule',
  fill = 'white',
  dashes,
}: AreaProps & { stroke?: Ink; fill?: Fill; dashes?: string }) {
  return (
    <rect x={x} y={y} width={w} height={h} rx={4} fill={paint(fill)} stroke={paint(stroke)} strokeDasharray={dashes} />
  );
}

interface TextProps {
  x: number;
  /** Of the baseline. */
  y: number;
  /** t: title, k: heading or key figure, s: small note, l and d: white or dark label on a coloured ground, b: running text. */
  as?: 't' | 'k' | 's' | 'l' | 'd' | 'b';
  anchor?: 'middle' | 'end' | undefined;
  /** Reads upwards, as beside a vertical scale. */
  upright?: boolean;
  children: ReactNode;
}

/** One line of text. */
export function T({ x, y, as = 'b', anchor, upright, children }: TextProps) {
  return (
    <text
      x={x}
      y={y}
      className={`ig-${as}`}
      textAnchor={anchor}
      transform={upright ? `rotate(-90 ${x} ${y})` : undefined}
    >
      {children}
    </text>
  );
}

/** Several lines of text, since a figure does not wrap them. */
export function Lines({
  lines,
  y,
  step = 14,
  ...text
}: Omit<TextProps, 'children'> & { lines: readonly string[]; step?: number }) {
  return lines.map((line, place) => (
    <T key={line} {...text} y={y + place * step}>
      {line}
    </T>
  ));
}

/** A white card with a strip of its colour along the top or the left edge. */
export function Card({
  color,
  strip,
  thick,
  ...area
}: AreaProps & { color: Ink; strip: 'top' | 'left'; thick: number }) {
  const { x, y, w, h } = area;
  // Rounded like the card at its edge, straight towards its inside.
  const outline =
    strip === 'top'
      ? `M${x} ${y + thick}V${y + 4}a4 4 0 0 1 4 -4H${x + w - 4}a4 4 0 0 1 4 4V${y + thick}z`
      : `M${x + thick} ${y}H${x + 4}a4 4 0 0 0 -4 4V${y + h - 4}a4 4 0 0 0 4 4H${x + thick}z`;
  return (
    <>
      <Box {...area} stroke={color} />
      <path d={outline} fill={paint(color)} stroke={paint(color)} />
    </>
  );
}

/** A tinted box for what the reader should keep in mind: a bold line, and smaller ones under it. */
export function Note({
  color,
  head,
  lines = [],
  as = 's',
  anchor,
  ...area
}: AreaProps & { color: Tinted; head: string; lines?: readonly string[]; as?: 's' | 'b'; anchor?: 'middle' }) {
  const { x, y, w, h } = area;
  const left = anchor ? x + w / 2 : x + 16;
  // The lines stand in the middle of the box, whatever its height.
  const first = y + h / 2 - lines.length * 7.5 + 4;
  return (
    <>
      <Box {...area} stroke={color} fill={`${color}-lt`} />
      <T x={left} y={first} as="k" anchor={anchor}>
        {head}
      </T>
      <Lines x={left} y={first + 15} step={15} as={as} anchor={anchor} lines={lines} />
    </>
  );
}

interface LineProps {
  from: [x: number, y: number];
  to: [x: number, y: number];
  color?: Ink;
  width?: number;
  dashes?: string;
}

export function Line({ from, to, color = 'rule', width = 1, dashes }: LineProps) {
  return (
    <line
      x1={from[0]}
      y1={from[1]}
      x2={to[0]}
      y2={to[1]}
      stroke={paint(color)}
      strokeWidth={width}
      strokeDasharray={dashes}
    />
  );
}

interface CurveProps {
  points: [x: number, y: number][];
  color: Ink;
  width?: number;
  dashes?: string;
}

/** A line through several points. */
export function Curve({ points, color, width = 2.6, dashes }: CurveProps) {
  return (
    <polyline
      points={points.map((point) => point.join()).join(' ')}
      fill="none"
      stroke={paint(color)}
      strokeWidth={width}
      strokeDasharray={dashes}
    />
  );
}

export function Dot({ x, y, r, color }: { x: number; y: number; r: number; color: Ink }) {
  return <circle cx={x} cy={y} r={r} fill={paint(color)} />;
}

/** The left and the lower edge of a plot. */
export function Axes({ x, y, w, h }: AreaProps) {
  return (
    <Curve
      points={[
        [x, y],
        [x, y + h],
        [x + w, y + h],
      ]}
      color="rule"
      width={1}
    />
  );
}

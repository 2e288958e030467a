/*
 * Draws a half dial from a value and its range, with the value's text as the caption. Bands, value
 * and marker are placed as shares of the same range, so they can be compared by eye. The texts
 * come ready from the caller; only the words and colours of the status are found here, from the
 * limits.
 */
import { chartPalette, toneColors } from '../../core/reports/chart-colors';
import type { GaugeMarker } from '../../core/reports/chart-series';
import { bandOf, bandTexts, type ToneLimits } from '../../core/reports/tones';
import { ChartDrawing, inkOf } from '../../panes/charts/chart-figure';
import { dialArc, dialBands, dialLine, dialRadius, dialShare, dialSpot, endSpot, gaugeBox } from './gauge-drawing';
import './gauge.css';

interface GaugeProps extends ToneLimits {
  /**
   * With null the track, the bands and the marker are still drawn, but neither arc nor needle.
   */
  value: number | null;
  min: number;
  max: number;
  /** The value as it is told. */
  text: string;
  /** The texts at both ends of the dial. */
  ends: readonly [string, string] | null;
  /** Names it for assistive technology. */
  label: string;
  /** The colour of the value where no limits tell one. */
  accent?: string | undefined;
  marker?: GaugeMarker | undefined;
}

/** One figure on a half dial, with bands that tell where it is good. */
export function Gauge({ value, min, max, text, ends, good, bad, label, accent, marker }: GaugeProps) {
  const range = { min, max };
  // Without a status the value takes `accent`, or else the first colour of the palette, and the
  // caption has no status words.
  const status = bandOf(value, { good, bad });
  // Null must stay apart from 0: a value at or below `min` has the share 0 and still gets a
  // needle, and an arc of at least 0.002 of the dial so that something is seen.
  const share = value === null ? null : dialShare(value, range);
  return (
    <figure className="chart gauge">
      <ChartDrawing box={gaugeBox} label={`${label}: ${text === '–' ? 'no data' : text}`}>
        <path className="gauge-track" d={dialArc(0, 1, dialRadius)} />
        {dialBands(range, { good, bad }).map(({ tone, path }) => (
          <path key={tone} className={`gauge-band ${tone}`} style={inkOf(toneColors[tone])} d={path} />
        ))}
        {share !== null && (
          <>
            <path
              className="gauge-value"
              style={inkOf(status ? toneColors[status] : (accent ?? chartPalette[0]))}
              d={dialArc(0, Math.max(0.002, share), dialRadius)}
            />
            <path className="gauge-needle" d={dialLine(share, 0, 62)} />
          </>
        )}
        <circle className="gauge-hub" cx={dialSpot(0, 0).x} cy={dialSpot(0, 0).y} r={4} />
        {marker && <DialMarker share={dialShare(marker.value, range)} label={marker.label} />}
        {ends &&
          ([0, 1] as const).map((end) => (
            <text key={end} {...endSpot(end, ends[end])} textAnchor="middle">
              {ends[end]}
            </text>
          ))}
      </ChartDrawing>
      <figcaption className="gauge-figure">
        {text}
        {status && (
          <span className="gauge-status" style={inkOf(toneColors[status])}>
            <span>{bandTexts[status]}</span>
          </span>
        )}
      </figcaption>
    </figure>
  );
}

/**
 * The tick runs from 71 to 89, across the dial's own radius of 80, and the label stands outside it
 * at 97. Its text runs away from the dial: at a share of 0.3 it ends at its spot, at 0.7 it starts
 * there, and from 0.4 to 0.6 it is centred.
 */
function DialMarker({ share, label }: { share: number; label: string }) {
  return (
    <g className="gauge-marker" style={inkOf(toneColors.critical)}>
      <path d={dialLine(share, 71, 89)} />
      <text
        className="chart-label"
        {...dialSpot(share, 97)}
        textAnchor={share < 0.4 ? 'end' : share > 0.6 ? 'start' : 'middle'}
      >
        {label}
      </text>
    </g>
  );
}

import { curveDistribution } from '../../core/cost/curves';
import type { ResourceCurve } from '../../core/schedule/resources';
import './curves.css';

const slot = 12;
const height = 90;
const room = height - 6;

/** A curve as bars of the work at each point, with the line of what has been done by then. */
export function CurveChart({ curve }: { curve: ResourceCurve }) {
  const { name, values } = curve;
  const scale = Math.max(1, ...values);
  const spentBy = curveDistribution(curve);
  const line = values.map((_, place) => {
    const share = spentBy(place / (values.length - 1));
    return `${slot * (place + 0.5)},${height - share * room}`;
  });
  return (
    <svg
      className="curve-chart"
      viewBox={`0 0 ${slot * values.length} ${height}`}
      height={height}
      preserveAspectRatio="none"
      role="img"
      aria-label={`${name} curve`}
    >
      {values.map((value, place) => {
        const length = (value / scale) * room;
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: a point is its place
          <rect key={place} x={slot * place + 1} y={height - length} width={slot - 2} height={length} rx={2}>
            <title>{`${5 * place}%: ${value}`}</title>
          </rect>
        );
      })}
      <polyline points={line.join(' ')} />
    </svg>
  );
}

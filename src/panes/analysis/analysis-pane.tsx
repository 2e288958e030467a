import { type ReactNode, useRef } from 'react';
import { defaultAppConfig } from '../../state/app-config';
import { configStore } from '../../state/config-store';
import { classNames } from '../../ui/class-names';
import { useSize } from '../../ui/use-size';
import type { WantedBox } from '../charts/chart-place';
import { compactBox, lowBoxes, standardBox } from '../charts/scale';
import './analysis.css';

interface AnalysisPaneProps {
  /** What is chosen for the whole view. */
  bar: ReactNode;
  /** Its leading figures: a list of `MetricTile`. */
  tiles?: ReactNode;
  chart: (box: WantedBox) => ReactNode;
  /** The tables. */
  children: ReactNode;
}

/** A view of figures, a chart and tables, arranged by the room that its pane has. */
export function AnalysisPane({ bar, tiles, chart, children }: AnalysisPaneProps) {
  const pane = useRef<HTMLDivElement>(null);
  const { width, height } = useSize(pane, { width: 640, height: 640 });
  // Larger letters leave less room.
  const scale = configStore.useValue(({ config }) => config.fontSize) / defaultAppConfig.fontSize;
  const { shape, box } = arrangement(width / scale, height / scale, tiles !== undefined);
  return (
    <div ref={pane} className={classNames('analysis', shape)}>
      <div className="analysis-bar">{bar}</div>
      {tiles && <div className="analysis-tiles">{tiles}</div>}
      <div className="analysis-chart">{chart(box)}</div>
      <div className="analysis-tables">{children}</div>
    </div>
  );
}

interface Arrangement {
  shape?: 'low' | 'low narrow' | 'wide' | 'large';
  box: WantedBox;
}

/**
 * A low pane has everything side by side, a wide one the tables beside the rest, any other all in one column. In a large
 * one, such as a window of its own, the chart takes what room there is.
 */
function arrangement(width: number, height: number, hasTiles: boolean): Arrangement {
  if (width >= 760 && height < 400) {
    // Without tiles, the chart has their room.
    const room = hasTiles ? width : width + 290;
    if (room < 1060) return { shape: 'low narrow', box: lowBoxes.medium };
    if (room < 1200) return { shape: 'low', box: lowBoxes.narrow };
    if (room < 1480) return { shape: 'low', box: lowBoxes.medium };
    return { shape: 'low', box: height < 290 ? lowBoxes.wide : standardBox };
  }
  if (width >= 760 && height >= 600) return { shape: 'large', box: 'fitted' };
  if (width >= 1100) return { shape: 'wide', box: standardBox };
  if (width < 400) return { box: compactBox };
  return { box: width < 600 ? lowBoxes.medium : standardBox };
}

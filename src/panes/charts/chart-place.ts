import { type RefObject, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { keptIfSame } from '../../ui/use-size';
import { watchSize } from '../../ui/watch-size';
import { type ChartBox, chartHeight, chartWidth, fittedBox } from './scale';

/** One that is fitted has the size of its place, so that its texts are as large as those around it. */
export type WantedBox = ChartBox | 'fitted';

export interface ChartPlace {
  box: ChartBox;
  /** Goes to the element that is measured; absent where nothing is. */
  place?: RefObject<HTMLDivElement | null> | undefined;
}

/** The box of a chart, and where it is measured if it has to fit. */
export function useChartPlace(wanted: WantedBox, hasEndLabels = false): ChartPlace {
  const place = useRef<HTMLDivElement>(null);
  const isFitted = wanted === 'fitted';
  const [{ width, height }, setSize] = useState({ width: chartWidth, height: chartHeight });
  useLayoutEffect(() => {
    const element = place.current;
    if (!isFitted || !element) return;
    return watchSize(element, () => {
      const unit = Number.parseFloat(getComputedStyle(element).fontSize) / letters;
      const inUnits = (pixels: number) => Math.round(pixels / unit);
      setSize(keptIfSame({ width: inUnits(element.clientWidth), height: inUnits(element.clientHeight) }));
    });
  }, [isFitted]);
  const box = useMemo(
    () => (wanted === 'fitted' ? fittedBox(width, height, hasEndLabels) : wanted),
    [wanted, width, height, hasEndLabels],
  );
  return { box, place: isFitted ? place : undefined };
}

/** The size of the letters around a chart, in its own units: its own are a little smaller. */
const letters = 12;

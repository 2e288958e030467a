import { type RefObject, useEffectEvent, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { clamp, firstIndex } from '../basics/numbers';
import type { Time } from '../basics/time';
import type { Period } from '../core/cost/financial-periods';
import { defaultAppConfig } from '../state/app-config';
import { configStore } from '../state/config-store';
import { useSize } from '../ui/use-size';
import './periods-in-view.css';

interface PeriodColumns {
  periods: readonly Period[];
  /** How many signs a period must have room for. */
  signs: number;
  /** The width of the column between the names and the periods, in pixels at the standard text size. */
  besideWidth: number;
  /** The time that is shown first. */
  from: Time;
}

interface PeriodsInView {
  /** The first period in view, and how many there are. */
  start: number;
  shown: number;
  /** In pixels, as are all widths. */
  nameWidth: number;
  besideWidth: number;
  /** Of what is in view, and of the whole that is scrolled. */
  width: number;
  fullWidth: number;
  /** Scrolls to a period, drawn or not. */
  reveal: (place: number) => void;
}

/* In pixels at the standard text size. */
const leastNameWidth = 230;
const leastPeriodWidth = 58;
const mostPeriodWidth = 120;

/**
 * The widths of the columns of a table with a column for each period, and which periods are in view. The table stays in
 * its frame (`.grid.by-period`) while that is scrolled sideways, and shows other periods: half a figure at an edge would
 * read as another one.
 */
export function usePeriodsInView(
  frame: RefObject<HTMLElement | null>,
  { periods, signs, besideWidth: wantedBesideWidth, from }: PeriodColumns,
): PeriodsInView {
  const { width } = useSize(frame, { width: 900, height: 200 });
  const scale = Math.max(1, configStore.useValue(({ config }) => config.fontSize) / defaultAppConfig.fontSize);
  const periodWidth = Math.round(scale * clamp(8 * signs + 20, leastPeriodWidth, mostPeriodWidth));
  const besideWidth = Math.round(scale * wantedBesideWidth);
  const room = width - besideWidth;
  const shown = clamp(Math.floor((room - scale * leastNameWidth) / periodWidth), 1, periods.length);

  const [scrolled, setScrolled] = useState(0);
  useLayoutEffect(() => {
    const element = frame.current!;
    // Figures that came a frame later than the scroll would stand under the wrong periods.
    const follow = () => flushSync(() => setScrolled(Math.round(element.scrollLeft / periodWidth)));
    element.addEventListener('scroll', follow);
    return () => element.removeEventListener('scroll', follow);
  }, [frame, periodWidth]);

  const showFirst = useEffectEvent(() => {
    const current = firstIndex(periods, ({ end }) => end > from);
    frame.current!.scrollLeft = (current - 1) * periodWidth;
  });
  // Other periods stand in the place of those that were scrolled to.
  // biome-ignore lint/correctness/useExhaustiveDependencies: they say when, not what
  useLayoutEffect(() => showFirst(), [from, periods[0]?.start, periods[0]?.end]);
  const reveal = (place: number) => {
    const { scrollLeft } = frame.current!;
    frame.current!.scrollLeft = clamp(scrollLeft, (place + 1 - shown) * periodWidth, place * periodWidth);
  };
  return {
    start: clamp(scrolled, 0, periods.length - shown),
    shown,
    nameWidth: room - shown * periodWidth,
    besideWidth,
    width,
    fullWidth: width + (periods.length - shown) * periodWidth,
    reveal,
  };
}

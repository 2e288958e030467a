import { type RefObject, useEffect, useMemo, useState } from 'react';
import { type TextMeasure, textMeasure } from '../../ui/text-width';
import type { TierCell } from './tiers';
import type { Stretch } from './timescale';

type NamedCell = Pick<TierCell, 'left' | 'width' | 'names'>;

interface CellNamesOptions {
  /** The selector of an element whose letters the names have. */
  letters: string;
  /** What a name needs beside its letters, in pixels. */
  margins: number;
  /** None on paper, where all that is drawn can be seen. */
  pane: RefObject<HTMLElement | null> | undefined;
  drawn: Stretch;
  /** Of the columns that stay at the left edge of the pane. */
  coveredWidth?: number;
}

/** Names the cells above a chart as its pane is scrolled. */
export function useCellNames(options: CellNamesOptions): (cell: NamedCell) => string | undefined {
  const { letters, margins, pane, drawn, coveredWidth = 0 } = options;
  const [left, setLeft] = useState<number | null>(null);
  const [width, setWidth] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a pane of another width has another stretch drawn
  useEffect(() => {
    const element = pane?.current;
    if (!element) return;
    const note = () => {
      setLeft(element.scrollLeft);
      setWidth(element.clientWidth - coveredWidth);
    };
    note();
    element.addEventListener('scroll', note);
    return () => element.removeEventListener('scroll', note);
  }, [pane, drawn, coveredWidth]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: by then the letters are there, and their font may be another
  const widthOf = useMemo(() => textMeasure(letters), [letters, drawn]);
  const inSight = left === null ? drawn : { left, width };
  return (cell) => nameInSight(cell, inSight, (name) => widthOf(name) + margins);
}

/**
 * The longest name that can be read whole in the part of a cell that is in sight, so that no name is ever cut; none where
 * even the shortest has no room.
 */
export function nameInSight(
  { left, width, names }: NamedCell,
  inSight: Stretch,
  widthOf: TextMeasure,
): string | undefined {
  const room = Math.min(left + width, inSight.left + inSight.width) - Math.max(left, inSight.left);
  return names.find((name) => widthOf(name) <= room);
}

import { useMemo } from 'react';
import { clamp } from '../basics/numbers';
import { configStore } from '../state/config-store';
import type { GridColumn } from '../ui/controls/grid';
import { houseFont } from '../ui/fonts';
import { standardTextSize } from '../ui/text-size';
import { measureFiguresIn, useTextMeasure, widthForTexts } from '../ui/text-width';
import { useSettled } from '../ui/use-settled';

export interface FittedColumn<Row> extends GridColumn<Row> {
  /** What a cell says, where the column is to be as wide as the longest of its texts. */
  text?: (row: Row) => string;
  /** What holds the text, as it takes room beside it. */
  holder?: keyof typeof roomOfHolder;
}

/**
 * The columns of a grid with room for their texts, up to three times their own width. They stay as they are while something
 * is typed; what the texts are read from, besides the rows, is told by the source.
 */
export function useFittedColumns<Row>(
  columns: readonly FittedColumn<Row>[],
  rows: readonly Row[],
  source: unknown,
): GridColumn<Row>[] {
  const stack = configStore.useValue(({ config }) => houseFont(config.font).stack);
  const font = `${standardTextSize}px ${stack}`;
  const textWidth = useTextMeasure(font);
  const figuresWidth = useTextMeasure(font, measureFiguresIn);
  const settled = useSettled(source);
  // biome-ignore lint/correctness/useExhaustiveDependencies: columns and rows are made anew with every key
  const widths = useMemo(() => {
    const measured = rows.slice(0, mostMeasured);
    return columns.map(({ width, align, text, holder = 'cell' }) => {
      if (!width || !text) return width;
      const widthOf = align === 'right' ? figuresWidth : textWidth;
      return clamp(widthForTexts(measured.map(text), widthOf) + roomOfHolder[holder], width, 3 * width);
    });
  }, [settled, columns.length, textWidth, figuresWidth]);
  return columns.map((column, place) => {
    const width = widths[place];
    return width ? { ...column, width } : column;
  });
}

/** The column of what rows are told apart by, with room for each code. */
export function codeColumn<Row extends { code: string }>(head: string, width: number): FittedColumn<Row> {
  const code = (row: Row) => row.code;
  return { head, width, cell: code, text: code };
}

/** More rows would take too long after each edit. */
const mostMeasured = 3000;

/** In pixels at the standard text size. */
const roomOfHolder = { cell: 18, strong: 28, field: 26, choice: 46 };

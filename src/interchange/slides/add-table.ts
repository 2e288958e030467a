import type PptxGenJS from 'pptxgenjs';
import { clamp, sum } from '../../basics/numbers';
import { plainText } from '../../basics/texts';
import { contentBox, deckColors, deckFont } from './deck-look';
import type { DeckTable } from './deck-tables';
import { addFittedText } from './deck-texts';
import { brokenLines, fittedText, lineHeight, textWidth } from './text-fit';

/** Puts a table on a slide, and on further ones with its head where its rows are too high for one. */
export function addDeckTable(
  newSlide: () => PptxGenJS.Slide,
  { columns, rows, total, leftOut, missing }: DeckTable,
): void {
  const heads = columns.map(({ head }) => head);
  const lines = [...rows, ...(total ? [total] : [])];
  const widths = columnWidths(columns, [heads, ...lines]);
  const texts = lines.map((line) => line.map((text, place) => cellText(text, widths[place])));

  // The line below a table takes a little of its room.
  const [rowHeight, bottom] = leftOut > 0 ? [0.29, noteBox.y] : [0.3, contentBox.y + contentBox.h];
  const heightOf = (cells: readonly string[]) =>
    Math.max(rowHeight, ...cells.map((text, place) => cellHeight(text, widths[place])));
  const starts = pageStarts(texts.map(heightOf), bottom - contentBox.y - heightOf(heads));

  for (const [page, start] of starts.entries()) {
    const slide = newSlide();
    const shown = texts.slice(start, starts[page + 1]);
    const isLast = page === starts.length - 1;
    slide.addTable(
      [
        tableRow(heads, { bold: true, fill: { color: 'DFE6EE' } }),
        ...shown.map((cells, place) =>
          tableRow(cells, {
            bold: isLast && total !== undefined && place === shown.length - 1,
            fill: { color: deckColors.background },
          }),
        ),
      ],
      {
        x: contentBox.x,
        y: contentBox.y,
        w: contentBox.w,
        colW: widths,
        rowH: rowHeight,
        border: { type: 'solid', pt: 0.5, color: 'C9D1DA' },
        fontFace: deckFont,
        fontSize,
        color: deckColors.text,
        valign: 'middle',
      },
    );
    if (isLast && leftOut > 0) {
      addFittedText(slide, `${leftOut} more rows in the Excel export.`, noteBox, {
        fontSize: 9,
        color: deckColors.muted,
      });
    }
    if (missing) {
      const box = { ...contentBox, y: contentBox.y + 0.45, h: 0.4 };
      addFittedText(slide, missing, box, { fontSize: 14, color: deckColors.muted });
    }
  }

  function tableRow(cells: readonly string[], options: PptxGenJS.TableCellProps): PptxGenJS.TableRow {
    return cells.map((text, place) => ({
      text,
      options: { ...options, align: columns[place].isFigure ? 'right' : 'left' },
    }));
  }
}

const fontSize = 10;
const sideMargins = 0.2;
const noteBox = { x: 0.4, y: 6.75, w: 8, h: 0.25 };

/** Codes and figures stay in one line as far as there is room; names take what is left. */
function columnWidths(columns: DeckTable['columns'], lines: readonly (readonly string[])[]): number[] {
  const widths = columns.map(({ width }, place) => {
    if (width === 0) return 0;
    const longest = Math.max(...lines.map((line) => textWidth(line[place], fontSize)));
    return clamp(longest + sideMargins, width, 2);
  });
  const left = contentBox.w - sum(widths);
  return widths.map((width) => width || left);
}

/** One that would take more than four lines is cut. */
function cellText(text: string, width: number): string {
  const box = { w: width - sideMargins, h: 4.1 * lineHeight(fontSize) };
  return fittedText(plainText(text), box, fontSize, fontSize).text;
}

function cellHeight(text: string, width: number): number {
  return brokenLines(text, width - sideMargins, fontSize).length * lineHeight(fontSize) + 0.1;
}

/** The rows with which the slides of a table begin. */
function pageStarts(heights: readonly number[], room: number): number[] {
  const starts = [0];
  let height = 0;
  for (const [place, own] of heights.entries()) {
    // Sums of tenths can be off in their last digits.
    if (height + own > room + 0.001 && place > 0) {
      starts.push(place);
      height = 0;
    }
    height += own;
  }
  return starts;
}

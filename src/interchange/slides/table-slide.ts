import type PptxGenJS from 'pptxgenjs';
import { clamp, sum } from '../../basics/numbers';
import { onOneLine, plainText } from '../../basics/texts';
import type { ColorTone } from '../../core/reports/chart-colors';
import { contentBox, deckColors, deckFont } from './deck-look';
import type { DeckTable } from './deck-tables';
import { addLastLine } from './deck-texts';
import { countLines, fittedLine, lineHeight, textWidth } from './fitted-text';

/** Puts a table on a slide, in the largest letters in which it has room there. */
export function addDeckTable(slide: PptxGenJS.Slide, table: DeckTable): void {
  const { fontSize, widths, heights, texts } = layoutOf(table);
  const head = table.columns.map(({ holds }, place) => ({
    text: texts[0][place],
    options: { align: alignOf(holds), bold: true, fill: { color: headGround }, border: bordersOf(darkLine) },
  }));
  const lines = table.rows.map(({ cells, isTotal = false, beginsPart }, line) =>
    cells.map(({ tone, state }, place) => {
      const ownTone = state ? stateTones[state.tone] : tone;
      return {
        text: texts[line + 1][place],
        options: {
          align: alignOf(table.columns[place].holds),
          bold: isTotal || !!ownTone,
          fill: { color: isTotal ? deckColors.ground : deckColors.background },
          border: bordersOf(isTotal || beginsPart ? darkLine : deckColors.line),
          ...(ownTone && { color: deckColors[ownTone] }),
        },
      };
    }),
  );
  slide.addTable([head, ...lines], {
    x: contentBox.x,
    y: contentBox.y,
    w: contentBox.w,
    colW: widths,
    rowH: heights,
    margin: [0.02, sideMargin, 0.02, sideMargin],
    fontFace: deckFont,
    fontSize,
    color: deckColors.text,
    valign: 'middle',
  });
  if (table.leftOut) addLastLine(slide, table.leftOut);
}

const sideMargin = 0.12;
const headGround = 'DFE6EE';
const darkLine = '8A97A6';

const stateTones: Readonly<Partial<Record<ColorTone, 'good' | 'warning' | 'bad'>>> = {
  good: 'good',
  warning: 'warning',
  serious: 'warning',
  critical: 'bad',
};

/** Lines lie only between rows, each of which brings the one above it. */
function bordersOf(
  above: string,
): [PptxGenJS.BorderProps, PptxGenJS.BorderProps, PptxGenJS.BorderProps, PptxGenJS.BorderProps] {
  const none = { type: 'none' } as const;
  return [{ type: 'solid', pt: 0.75, color: above }, none, { type: 'solid', pt: 0.75, color: deckColors.line }, none];
}

function alignOf(holds: DeckTable['columns'][number]['holds']): 'left' | 'right' {
  return holds === 'figure' ? 'right' : 'left';
}

interface TableLayout {
  fontSize: number;
  widths: number[];
  /** Of the head and the rows. */
  heights: number[];
  texts: readonly (readonly string[])[];
  fits: boolean;
  /** Some row has more than one line. */
  hasWrapped: boolean;
}

const fontSizes = [20, 18, 16, 15, 14, 13, 12, 11, 10];
/** Names go on in a second line before letters become smaller than this, and are then this large at most. */
const wellReadable = 12;
const mostWrapped = 14;

function layoutOf({ columns, rows }: DeckTable): TableLayout {
  const lines = rows.map(({ cells }) => cells.map(({ text }) => plainText(onOneLine(text))));
  const texts = [columns.map(({ head }) => head), ...lines];
  const layouts = fontSizes.map((fontSize) => layoutIn(fontSize, columns, texts));
  const fitting = layouts.filter(({ fits }) => fits);
  return withAiryRows(
    fitting.find(({ hasWrapped, fontSize }) => !hasWrapped && fontSize >= wellReadable) ??
      fitting.find(({ fontSize }) => fontSize <= mostWrapped) ??
      withCutTexts(layouts[layouts.length - 1], columns),
  );
}

/** What is left of the slide is for the rows, as far as they still belong together. */
function withAiryRows({ fontSize, heights, ...layout }: TableLayout): TableLayout {
  const more = clamp((tableHeight - sum(heights)) / heights.length, 0, (1.1 * fontSize) / 72);
  return { ...layout, fontSize, heights: heights.map((height) => height + more) };
}

const tableHeight = contentBox.h - 0.06;

function layoutIn(fontSize: number, columns: DeckTable['columns'], texts: TableLayout['texts']): TableLayout {
  const [heads, ...rows] = texts;
  const widths = columns.map((column, place) => {
    const longest = Math.max(0, ...rows.map((row) => textWidth(row[place], fontSize, canBeBold(column))));
    const width = Math.max(headWidth(heads[place], fontSize), longest) + 2 * sideMargin;
    return column.holds === 'name' ? width : Math.min(width, widestCode);
  });
  // What is left over is for all columns, and what is missing is taken from the names.
  const left = contentBox.w - sum(widths);
  const shares = left > 0 ? columns.map(() => 1) : columns.map(({ holds }) => Number(holds === 'name'));
  const filling = widths.map((width, place) => width + (left * shares[place]) / sum(shares));
  const lines = texts.map((row) =>
    Math.max(
      ...row.map((text, place) => {
        const isBold = row === heads || canBeBold(columns[place]);
        return countLines(text, filling[place] - 2 * sideMargin, fontSize, isBold);
      }),
    ),
  );
  const heights = lines.map((count) => rowHeight(count, fontSize));
  const hasNamesRoom =
    left >= 0 || columns.every(({ holds }, place) => holds !== 'name' || filling[place] >= narrowestNames);
  return {
    fontSize,
    widths: filling,
    heights,
    texts,
    fits: hasNamesRoom && sum(heights) <= tableHeight,
    hasWrapped: lines.slice(1).some((count) => count > 1),
  };
}

/** Names are written plainly, other than figures and dates that are to be noticed. */
const canBeBold = ({ holds }: DeckTable['columns'][number]) => holds !== 'name';

const widestCode = 2.4;
const narrowestNames = 2.4;

function headWidth(head: string, fontSize: number): number {
  return Math.max(...head.split('\n').map((line) => textWidth(line, fontSize, true)));
}

/** With one line for each row below the head, whatever is lost of long names. */
function withCutTexts(layout: TableLayout, columns: DeckTable['columns']): TableLayout {
  const { fontSize, widths, heights, texts } = layout;
  const [heads, ...rows] = texts;
  const cut = (text: string, place: number) =>
    fittedLine(text, widths[place] - 2 * sideMargin, fontSize, canBeBold(columns[place]));
  return {
    ...layout,
    texts: [heads, ...rows.map((row) => row.map(cut))],
    heights: [heights[0], ...rows.map(() => rowHeight(1, fontSize))],
  };
}

function rowHeight(lines: number, fontSize: number): number {
  return lines * lineHeight(fontSize) + (0.3 * fontSize) / 72;
}

import type PptxGenJS from 'pptxgenjs';
import { sum } from '../../basics/numbers';
import { formatDecimals } from '../../core/reports/texts';
import type { ChartLayer, DeckChart } from './chart-data';
import { contentBox, deckColors, deckFont, type SlideBox } from './deck-look';
import { addFittedText, addLastLine } from './deck-texts';
import { countLines, fittedLine, lineHeight, textWidth } from './fitted-text';

/** Puts a chart that has something to draw on its slide: one without series would end the export. */
export function addDeckChart(slide: PptxGenJS.Slide, chart: DeckChart): void {
  const { layers, note } = chart;
  const [first] = layers;
  if (note) addLastLine(slide, note);
  if (first.type === 'ring') {
    addRing(slide, chart);
    return;
  }
  const types = layers.map((layer) => ({
    type: layerTypes[layer.type],
    data: sheetOf(layer, chart),
    options: {
      ...layerLooks[layer.type],
      // Where there are few points, a line can have just one, which would not be seen.
      lineDataSymbol: chart.categories.length < 4 ? 'circle' : 'none',
      chartColors: layer.colors.slice(0, layer.series.length),
    } as const,
  }));
  // With several types, the library takes the options in the place of the data.
  slide.addChart(types, { ...commonLook, ...axesLook(chart) } as unknown as []);
}

const commonLook: PptxGenJS.IChartOpts = {
  ...contentBox,
  showLegend: true,
  legendPos: 'b',
  legendFontSize: 12,
  legendFontFace: deckFont,
  legendColor: deckColors.text,
  dataLabelFontFace: deckFont,
  dataLabelColor: deckColors.text,
  // Otherwise a line would go on past the data date.
  displayBlanksAs: 'gap',
};

const ringBox: SlideBox = { ...contentBox, x: 0.9, w: contentBox.h };
const ringLook: PptxGenJS.IChartOpts = {
  ...ringBox,
  holeSize: 55,
  showPercent: true,
  // Figures of thin slices would lie upon each other.
  dataLabelFormatCode: '[<0.03]"";0%',
  dataLabelFontSize: 14,
  dataLabelFontBold: true,
  dataBorder: { pt: 1.5, color: deckColors.background },
  showLegend: false,
};

/** A ring beside a list of its parts: programs lay a long legend over the chart. */
function addRing(slide: PptxGenJS.Slide, chart: DeckChart): void {
  const [ring] = chart.layers;
  slide.addChart('doughnut', sheetOf(ring, chart), { ...commonLook, ...ringLook, chartColors: [...ring.colors] });

  const { y, h } = ringBox;
  const middle = { x: ringBox.x + ringBox.w / 2 - 0.8, w: 1.6 };
  const { value = '', caption = '' } = chart.total ?? {};
  const centre = { color: deckColors.text, align: 'center' } as const;
  addFittedText(slide, value, { ...middle, y: y + h / 2 - 0.5, h: 0.6 }, { ...centre, fontSize: 32, bold: true });
  addFittedText(slide, caption, { ...middle, y: y + h / 2 + 0.1, h: 0.35 }, { ...centre, fontSize: 14 });

  const { values } = ring.series[0];
  const { fontSize, names, heights } = partsLayout(chart.categories);
  const longest = Math.max(...names.map((name) => textWidth(name, fontSize)));
  const nameWidth = Math.min(widestName, longest + nameMargin);
  const rows = names.map((text, place) => [
    { text: '■', options: { color: ring.colors[place] } },
    { text },
    {
      text: chart.isPercent ? formatDecimals(values[place], 1, '%') : String(values[place]),
      options: { align: 'right', bold: true },
    } as const,
  ]);
  slide.addTable(rows, {
    x: ringBox.x + ringBox.w + 0.5,
    y: y + (h - sum(heights)) / 2,
    w: markWidth + nameWidth + numberWidth,
    colW: [markWidth, nameWidth, numberWidth],
    rowH: heights,
    margin: [0.02, 0.08, 0.02, 0.08],
    border: { type: 'none' },
    fontFace: deckFont,
    fontSize,
    color: deckColors.text,
    valign: 'middle',
  });
}

const [markWidth, widestName, numberWidth] = [0.4, 4.2, 1.2];

/** The parts of a ring in the largest letters in which all have room below each other. */
function partsLayout(texts: readonly string[]) {
  const width = widestName - nameMargin;
  const layoutIn = (fontSize: number, names = texts) => ({
    fontSize,
    names,
    heights: names.map((name) => (countLines(name, width, fontSize) + 0.4) * lineHeight(fontSize)),
  });
  const cut = texts.map((text) => fittedLine(text, width, smallestPart));
  const layouts = [18, 16, 14, 12, smallestPart].map((fontSize) => layoutIn(fontSize));
  return layouts.find(({ heights }) => sum(heights) <= ringBox.h) ?? layoutIn(smallestPart, cut);
}

const smallestPart = 11;
const nameMargin = 0.2;

const axisFontSize = 12;

function axesLook(chart: DeckChart): PptxGenJS.IChartOpts {
  const { isPercent, hasValueLabels = false } = chart;
  return {
    catAxisLabelFontSize: axisFontSize,
    catAxisLabelFontFace: deckFont,
    catAxisLabelColor: deckColors.label,
    catAxisLineColor: deckColors.line,
    catAxisMajorTickMark: 'none',
    ...categoriesLook(chart),
    valAxisLabelFontSize: axisFontSize,
    valAxisLabelFontFace: deckFont,
    valAxisLabelColor: deckColors.label,
    valAxisLineShow: false,
    valAxisMajorTickMark: 'none',
    valAxisLabelFormatCode: isPercent ? '0"%"' : amountFormat(chart),
    ...(isPercent && { valAxisMinVal: 0, valAxisMaxVal: 100, valAxisMajorUnit: 20 }),
    // Few columns do not become walls.
    barGapWidthPct: chart.categories.length > 2 ? 50 : 200,
    valGridLine: { color: 'E3E7EC', size: 0.5 },
    showValue: hasValueLabels,
    dataLabelFormatCode: '0.0',
    dataLabelFontSize: chart.categories.length > 8 ? 9 : 11,
  };
}

/** Names that have no room side by side stand below each other, beside lying bars. Of times, as many are shown as can be read. */
function categoriesLook({ categories, hasNames }: DeckChart): PptxGenJS.IChartOpts {
  const { length } = categories;
  const room = (contentBox.w - 0.8) / length;
  const widest = Math.max(0, ...categories.map((text) => textWidth(text, axisFontSize)));
  // Names go on in a second line.
  if (widest + 0.1 <= (hasNames ? 1.8 : 1) * room) return {};
  if (!hasNames) return { catAxisLabelRotate: -45, catAxisLabelFrequency: String(Math.ceil(0.3 / room)) };
  return {
    barDir: 'bar',
    // From the top down, which the library's types do not know.
    catAxisOrientation: 'maxMin' as 'minMax',
    catAxisLabelFontSize: Math.min(axisFontSize, Math.floor(240 / length)),
    catAxisLabelFrequency: '1',
  };
}

/** Large amounts in thousands or millions, as the axes of the screen have them. */
function amountFormat({ layers, unit }: DeckChart): string {
  const series = layers.flatMap((layer) => layer.series);
  const highest = layers[0].type === 'stack' ? sum : (values: number[]) => Math.max(...values);
  const peaks = series[0].values.map((_, place) => highest(series.map(({ values }) => values[place] ?? 0)));
  const peak = peaks.reduce((most, value) => Math.max(most, value), 0);
  const ending = unit ? `" ${unit}"` : '';
  const form =
    peak >= 10_000_000 ? '#,##0,,"M"' : peak >= 1_000_000 ? '0.0,,"M"' : peak >= 10_000 ? '#,##0,"k"' : '#,##0';
  return `[=0]0;${form}${ending}`;
}

const layerTypes = { line: 'line', area: 'area', columns: 'bar', stack: 'bar', ring: 'doughnut' } as const;

const layerLooks: Readonly<Record<ChartLayer['type'], PptxGenJS.IChartOpts>> = {
  line: { lineSize: 2.5 },
  // What lies behind shows through.
  area: { chartColorsOpacity: 20 },
  columns: { barGrouping: 'clustered' },
  stack: { barGrouping: 'stacked' },
  ring: {},
};

/** The series as the library writes them into the chart and its data sheet. */
function sheetOf({ series }: ChartLayer, { categories }: DeckChart): PptxGenJS.OptsChartData[] {
  return series.map(({ name, values }) => {
    const cells: number[] = [];
    for (const [place, value] of values.entries()) {
      // The library takes a plain zero for an empty cell. A place that is left out is one.
      if (value !== null) cells[place] = value === 0 ? Object(0) : value;
    }
    return { name, labels: [...categories], values: cells };
  });
}

import type PptxGenJS from 'pptxgenjs';
import type { ChartLayer, DeckChart } from './chart-data';
import { contentBox, deckColors, deckFont } from './deck-look';
import { addLastLine } from './deck-texts';

/** Puts a chart that has something to draw on its slide: one without series would end the export. */
export function addDeckChart(slide: PptxGenJS.Slide, chart: DeckChart): void {
  const { layers, note } = chart;
  const [first] = layers;
  if (note) addLastLine(slide, note);
  if (first.type === 'ring') {
    slide.addChart('doughnut', sheetOf(first, chart), { ...commonLook, ...ringLook, chartColors: [...first.colors] });
    return;
  }
  const types = layers.map((layer) => ({
    type: layerTypes[layer.type],
    data: sheetOf(layer, chart),
    options: { ...layerLooks[layer.type], chartColors: layer.colors.slice(0, layer.series.length) },
  }));
  // With several types, the library takes the options in the place of the data.
  slide.addChart(types, { ...commonLook, ...axesLook(chart) } as unknown as []);
}

const commonLook: PptxGenJS.IChartOpts = {
  ...contentBox,
  showLegend: true,
  legendPos: 'b',
  legendFontSize: 10,
  legendFontFace: deckFont,
  legendColor: deckColors.text,
  dataLabelFontFace: deckFont,
  dataLabelFontSize: 9,
  // Otherwise a line would go on past the data date.
  displayBlanksAs: 'gap',
};

const ringLook: PptxGenJS.IChartOpts = {
  holeSize: 55,
  showPercent: true,
  // Figures of thin slices would lie upon each other.
  dataLabelFormatCode: '[<0.03]"";0%',
  dataLabelFontSize: 12,
  dataLabelFontBold: true,
  legendPos: 'r',
};

function axesLook({ isPercent, hasValueLabels }: DeckChart): PptxGenJS.IChartOpts {
  return {
    catAxisLabelFontSize: 9,
    catAxisLabelFontFace: deckFont,
    catAxisLabelColor: deckColors.text,
    catAxisLabelRotate: -45,
    valAxisLabelFontSize: 9,
    valAxisLabelFontFace: deckFont,
    valAxisLabelColor: deckColors.text,
    barGapWidthPct: 50,
    valGridLine: { color: 'E3E7EC', size: 0.5 },
    ...(isPercent && { valAxisMinVal: 0, valAxisMaxVal: 100 }),
    valAxisLabelFormatCode: isPercent ? '0' : '#,##0',
    showValue: hasValueLabels ?? false,
    dataLabelFormatCode: '0.0',
  };
}

const layerTypes = { line: 'line', area: 'area', columns: 'bar', stack: 'bar', ring: 'doughnut' } as const;

const layerLooks: Readonly<Record<ChartLayer['type'], PptxGenJS.IChartOpts>> = {
  line: { lineSize: 2, lineDataSymbol: 'none' },
  // What lies behind shows through.
  area: { chartColorsOpacity: 45 },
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

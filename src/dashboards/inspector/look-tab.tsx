/*
 * Draws the controls for a widget's size and style, showing what the widget holds and sending each
 * change straight out through `onChange`, with no state kept here. Size and the chart settings are
 * fields of the widget itself, while the rest live in its `style` object and go through
 * `changeStyle`, which hands over that object as a whole. The chart part appears for kinds listed
 * in `chartSeries`. The option lists are built once, while the module loads.
 */
import { type Settings, withSettings } from '../../basics/unchanged';
import { clampWidgetWidth, widgetRows } from '../../core/reports/dashboard/dashboard';
import { backgroundColors, isDarkColor } from '../../core/reports/dashboard/page-colors';
import type { CardBorder, WidgetStyle } from '../../core/reports/widget';
import { chartSeries, hiddenSeries } from '../../core/reports/widgets/charts/hidden-series';
import { CheckBox, type Choice, FieldGroup, Select } from '../../ui/controls/choices';
import { Captioned, Field } from '../../ui/controls/fields';
import { SegmentedField } from '../../ui/controls/segmented';
import { ColourSwatches } from './color-swatches';
import type { WidgetTabProps } from './tab-props';

/** How large a card is, and how it is drawn. */
export function LookTab({ widget, onChange }: WidgetTabProps) {
  // A widget without a style gets an empty one for this render; nothing is stored until a setting
  // really changes.
  const { style = {} } = widget;
  // Merges first because `style` is a single setting of the widget: sending just the changed key
  // would drop the others.
  const changeStyle = (settings: Settings<WidgetStyle>) => {
    const changed = withSettings(style, settings);
    // Compared by identity, so a choice that changes nothing sends nothing. A style left without
    // keys goes out as undefined, which takes the field off the widget: unticking "Hide the title"
    // where that was the only setting does this.
    if (changed !== style) onChange({ style: Object.keys(changed).length > 0 ? changed : undefined });
  };
  // The card background sets the text colour in the same change: white on a dark background, and
  // undefined otherwise, so that no white text stays behind when a light one is chosen or the
  // background is removed.
  return (
    <>
      <Captioned label="Size" className="above">
        <div className="halves">
          <Select
            title="Width in twelfths"
            value={clampWidgetWidth(widget.w)}
            options={widths}
            onChange={(w) => onChange({ w })}
          />
          <Select title="Height" value={widgetRows(widget.h) / 2} options={heights} onChange={(h) => onChange({ h })} />
        </div>
        <small className="muted">Or drag the card's bottom-right corner.</small>
      </Captioned>
      <CheckBox
        label="Hide the title"
        checked={style.hideTitle}
        onChange={(isHidden) => changeStyle({ hideTitle: isHidden || undefined })}
      />
      <SegmentedField
        label="Title bar"
        value={style.header}
        options={titleBars}
        onChange={(header) => changeStyle({ header })}
      />
      <ColourSwatches
        label="Accent colour"
        none="Page"
        color={style.accent}
        onChange={(accent) => changeStyle({ accent })}
      />
      <ColourSwatches
        label="Card background"
        colors={backgroundColors}
        color={style.background}
        onChange={(background) =>
          changeStyle({ background, color: background && isDarkColor(background) ? '#ffffff' : undefined })
        }
      />
      <SegmentedField
        label="Card style"
        value={style.border}
        options={borders}
        onChange={(border) => changeStyle({ border })}
      />
      <Field label="Text size">
        <Select
          value={style.fontScale ?? 1}
          options={textSizes}
          onChange={(scale) => changeStyle({ fontScale: scale === 1 ? undefined : scale })}
        />
      </Field>
      <SegmentedField
        label="Align"
        value={style.align}
        options={alignments}
        onChange={(align) => changeStyle({ align })}
      />
      <ChartLook widget={widget} onChange={onChange} />
    </>
  );
}

/** What only charts with several series have. */
function ChartLook({ widget, onChange }: Pick<WidgetTabProps, 'widget' | 'onChange'>) {
  // A kind without an entry here has no series to choose from, and the tab ends with the
  // alignment.
  const series = chartSeries[widget.kind];
  if (!series) return null;
  // The list names what is hidden, so the boxes work the other way round: unticking adds an id and
  // ticking filters it out. The full list is sent each time.
  const hidden = hiddenSeries(widget);
  return (
    <>
      <SegmentedField
        label="Chart"
        value={widget.chart ?? 'line'}
        options={chartForms}
        onChange={(chart) => onChange({ chart })}
      />
      <CheckBox
        label="Legend"
        checked={widget.showLegend !== false}
        onChange={(isShown) => onChange({ showLegend: isShown ? undefined : false })}
      />
      <FieldGroup label="Series shown">
        {series.map(([id, label]) => (
          <CheckBox
            key={id}
            label={label}
            checked={!hidden.includes(id)}
            onChange={(isShown) =>
              onChange({ hiddenSeries: isShown ? hidden.filter((one) => one !== id) : [...hidden, id] })
            }
          />
        ))}
      </FieldGroup>
    </>
  );
}

/**
 * Has to stand before `widths`, which reads it while the module loads.
 */
const widthNames = new Map([
  [3, 'quarter'],
  [4, 'third'],
  [6, 'half'],
  [12, 'full'],
]);

/**
 * Place 4 gives `5/12`, and place 5 gives `6/12 (half)`.
 */
const widths = Array.from({ length: 12 }, (_, place): Choice<number> => {
  const w = place + 1;
  const name = widthNames.get(w);
  return [w, name ? `${w}/12 (${name})` : `${w}/12`];
});

/**
 * Runs from 0.5 to 8 in steps of a half. The tab halves `widgetRows` to land on these values: 3 is
 * shown as 1.5.
 */
const heights = Array.from({ length: 16 }, (_, place): Choice<number> => [(place + 1) / 2, `${(place + 1) / 2} × row`]);

const titleBars: Choice<WidgetStyle['header']>[] = [
  [undefined, 'Plain'],
  ['underline', 'Underline'],
  ['filled', 'Filled'],
];

const borders: Choice<CardBorder | undefined>[] = [
  [undefined, 'Page default'],
  ['card', 'Card'],
  ['line', 'Outline'],
  ['none', 'None'],
];

/**
 * Rounded because 1.15 * 100 comes out just below 115 in floating point. Scale 1 is the default,
 * which the tab stores as undefined.
 */
const textSizes = [0.85, 1, 1.15, 1.3, 1.5].map((scale): Choice<number> => [scale, `${Math.round(scale * 100)}%`]);

const alignments: Choice<WidgetStyle['align']>[] = [
  [undefined, 'Default'],
  ['left', 'Left'],
  ['center', 'Centre'],
  ['right', 'Right'],
];

const chartForms = [
  ['line', 'Lines'],
  ['area', 'Shaded area'],
] as const;

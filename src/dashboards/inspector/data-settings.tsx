import { useState } from 'react';
import { remembered } from '../../basics/remembered';
import { type DimensionOption, dimensionOptions } from '../../core/reports/progress/dimensions';
import { changeOfKind, changeOfMetric, widgetKinds } from '../../core/reports/widget-kinds';
import { usualQuantityKey } from '../../core/reports/widgets/charts/quantity-curve';
import type { CompleteSettings } from '../../core/reports/widgets/complete-settings';
import { fieldToday } from '../../core/schedule/field-names';
import type { ProjectListEntry } from '../../interchange/team/project-list';
import { CheckBox, type Choice, Select } from '../../ui/controls/choices';
import { Captioned, Field, NumberInput, SettledInput, TextInput } from '../../ui/controls/fields';
import { reportsStore } from '../state/reports-store';
import { FigureRowsEditor } from './figure-rows-editor';
import { ImageField } from './image-field';
import { MetricSelect } from './metric-select';
import type { WidgetTabProps } from './tab-props';
import { WeightageEditor } from './weightage-editor';

/* The settings that the data tab is made of. Those in lower case make one for a field of the widget. */

export interface SettingProps extends WidgetTabProps {
  label: string;
  /** The widget with what its card goes by where it does not say. */
  settings: CompleteSettings;
}

/** One of a few values. */
export function choice<
  Name extends 'measure' | 'basis' | 'filter' | 'split' | 'step' | 'cutoff' | 'weeks' | 'cardCols' | 'slicerStyle',
>(name: Name, options: readonly Choice<CompleteSettings[Name]>[]) {
  return ({ label, settings, onChange }: SettingProps) => (
    <Field label={label}>
      <Select value={settings[name]} options={options} onChange={(value) => onChange({ [name]: value })} />
    </Field>
  );
}

export function numbers(...offered: number[]): Choice<number>[] {
  return offered.map((number) => [number, String(number)]);
}

/** A setting that is either one value or not there, and a tick for whether it holds. */
export function tick(name: 'showDone' | 'showLabels', value: boolean) {
  return ({ label, widget, onChange }: SettingProps) => (
    <CheckBox
      label={label}
      checked={widget[name] ?? !value}
      onChange={(checked) => onChange({ [name]: checked === value ? value : undefined })}
    />
  );
}

/** A text, which the card can do without. */
export function text(name: 'title' | 'totalLabel', usual?: string) {
  return ({ label, settings, onChange }: SettingProps) => (
    <Field label={label}>
      <TextInput value={settings[name]} placeholder={usual} onChange={(value) => onChange({ [name]: value })} />
    </Field>
  );
}

interface WholeNumberOptions {
  least: number;
  most: number;
  /** Is set in place of less, or when the field is emptied; absent: the setting is removed. */
  otherwise?: number;
  /** Stands in the field while there is none. */
  none?: string;
}

export function wholeNumber(name: 'days' | 'limit', { least, most, otherwise, none }: WholeNumberOptions) {
  return ({ label, settings, onChange }: SettingProps) => (
    <Field label={label}>
      <NumberInput
        value={settings[name] ?? null}
        min={least}
        max={most}
        placeholder={none}
        onChange={(value) => onChange({ [name]: value < least ? otherwise : Math.min(Math.round(value), most) })}
        onClear={() => onChange({ [name]: otherwise })}
      />
    </Field>
  );
}

/** A bound of the tones of a figure, with examples for shares and for other figures. */
export function toneBound(name: 'good' | 'bad', example: { percent: string; number: string }) {
  return ({ label, settings, onChange }: SettingProps) => (
    <Field label={label}>
      <NumberInput
        value={settings[name] ?? null}
        step="any"
        placeholder={settings.metric === 'percentComplete' ? example.percent : example.number}
        onChange={(value) => onChange({ [name]: value })}
        onClear={() => onChange({ [name]: undefined })}
      />
    </Field>
  );
}

/** Explains what stands above it. */
export function Note({ label }: SettingProps) {
  return <p className="muted">{label}</p>;
}

export function Kind({ label, widget, onChange }: SettingProps) {
  return (
    <Field label={label}>
      <Select
        value={widget.kind}
        options={kinds}
        onChange={(kind) => onChange(changeOfKind(widget, widgetKinds.find((entry) => entry.kind === kind)!))}
      />
    </Field>
  );
}

const kinds = widgetKinds.map(({ kind, label }) => [kind, label] as const);

export function Project({ label, widget, onChange }: SettingProps) {
  const projects = reportsStore.useValue((state) => state.projects);
  return (
    <Field label={label}>
      <Select
        value={widget.projectId ?? ''}
        options={projectChoices(projects)}
        onChange={(id) => onChange({ projectId: id || undefined })}
      />
    </Field>
  );
}

const projectChoices = remembered((projects: readonly ProjectListEntry[]): readonly Choice<string>[] => [
  ['', "Dashboard's project"],
  ...projects.map(({ id, code }) => [id, code] as const),
]);

export function Metric({ label, widget, settings, onChange }: SettingProps) {
  return (
    <Field label={label}>
      <MetricSelect
        value={settings.metric}
        accepts={widget.kind === 'gauge' ? hasDial : undefined}
        onChange={(metric) => onChange(changeOfMetric(widget, metric))}
      />
    </Field>
  );
}

function hasDial(metric: string): boolean {
  return !['finish', 'dataDate', 'finishVariance', 'esFinish'].includes(metric);
}

export function Decimals({ label, widget, onChange }: SettingProps) {
  return (
    <Field label={label}>
      <Select
        value={widget.decimals ?? 'auto'}
        options={decimals}
        onChange={(chosen) => onChange({ decimals: chosen === 'auto' ? undefined : chosen })}
      />
    </Field>
  );
}

const decimals: readonly Choice<number | 'auto'>[] = [['auto', 'Auto'], ...numbers(0, 1, 2, 3)];

export function Affixes({ label, widget: { prefix = '', suffix = '' }, onChange }: SettingProps) {
  return (
    <Captioned label={label}>
      <div className="halves">
        <TextInput
          title="Prefix"
          placeholder="AED "
          value={prefix}
          onChange={(typed) => onChange({ prefix: typed || undefined })}
        />
        <TextInput
          title="Suffix"
          placeholder=" h"
          value={suffix}
          onChange={(typed) => onChange({ suffix: typed || undefined })}
        />
      </div>
    </Captioned>
  );
}

export function FigureRows({ widget: { rows = [] }, onChange }: SettingProps) {
  return <FigureRowsEditor rows={rows} onChange={(changed) => onChange({ rows: changed })} />;
}

/** Taken when it is whole: the elements of the model are gone through for each new one. */
export function QuantityKey({ label, settings, onChange }: SettingProps) {
  return (
    <Field label={label}>
      <SettledInput
        value={settings.quantityKey}
        placeholder={usualQuantityKey}
        onChange={(quantityKey) => onChange({ quantityKey })}
      />
    </Field>
  );
}

export function Dimension({ label, settings, schedule, onChange }: SettingProps) {
  return (
    <Field label={label}>
      <Select
        value={fieldToday(schedule, settings.dimension)}
        options={dimensionChoices(dimensionOptions(schedule))}
        // The weights were typed for the groups of the other one.
        onChange={(dimension) => onChange({ dimension, weightage: undefined })}
      />
    </Field>
  );
}

const dimensionChoices = remembered((options: readonly DimensionOption[]) =>
  options.map(({ value, label }) => [value, label] as const),
);

/**
 * The weights of a widget that offers none, but still goes by those that were typed before it became one of its kind.
 * They stay in sight once all are removed: the field must not go while it is typed into.
 */
export function KeptWeightage(props: SettingProps) {
  const [isShown, setShown] = useState(false);
  if (!isShown && props.widget.weightage) setShown(true);
  return isShown && <WeightageEditor {...props} />;
}

export function LongText({ label, widget, onChange }: SettingProps) {
  return (
    <Field label={label}>
      <textarea rows={5} value={widget.text ?? ''} onChange={({ target }) => onChange({ text: target.value })} />
    </Field>
  );
}

export function CardImage({ label, widget: { title, image }, settings, onChange }: SettingProps) {
  return (
    <Captioned label={label}>
      <div className="stack">
        <ImageField
          alt={title || label}
          image={image}
          longestSide={1200}
          change="Change image…"
          onChange={(chosen) => onChange({ image: chosen })}
        />
        <Select title="Fit" value={settings.fit} options={fits} onChange={(fit) => onChange({ fit })} />
      </div>
    </Captioned>
  );
}

const fits: readonly Choice<CompleteSettings['fit']>[] = [
  ['contain', 'Fit inside'],
  ['cover', 'Fill the card'],
];

/*
 * Edits a list of rows that each have a label and either a chosen metric or a typed value. Nothing
 * is kept here: each edit builds a new array from `rows` and sends it whole through `onChange`, so
 * a change shows only once the caller passes the new list back in.
 */
import { changedAt } from '../../basics/lists';
import type { FigureRow } from '../../core/reports/widget';
import { FieldGroup } from '../../ui/controls/choices';
import { TextInput } from '../../ui/controls/fields';
import { RemovalButton } from '../../ui/controls/removal-button';
import { ToolButton } from '../../ui/controls/tool-button';
import './figure-rows-editor.css';
import { MetricSelect } from './metric-select';

interface FigureRowsEditorProps {
  rows: readonly FigureRow[];
  onChange: (rows: FigureRow[]) => void;
}

/** The lines of key figures, each computed or typed. */
export function FigureRowsEditor({ rows, onChange }: FigureRowsEditorProps) {
  return (
    <FieldGroup label="Rows">
      <div className="stack" data-rows>
        {rows.map(({ label, metric, value }, place) => {
          // Names only the edited field, so choosing a metric leaves the typed `value` alone.
          // Choosing "Typed value" gives an empty id, stored as null, which brings the value field
          // back.
          const change = (fields: Partial<FigureRow>) => onChange(changedAt(rows, place, fields));
          // Places count from 0 and titles from 1: place 0 becomes "row 1".
          const name = `row ${place + 1}`;
          return (
            // biome-ignore lint/suspicious/noArrayIndexKey: rows have no names of their own and hold no state
            <div key={place} className="figure-row">
              <TextInput title={`Label of ${name}`} value={label} onChange={(label) => change({ label })} />
              <MetricSelect
                title={`Figure of ${name}`}
                none="Typed value"
                value={metric ?? ''}
                onChange={(id) => change({ metric: id || null })}
              />
              <RemovalButton title={`Remove ${name}`} onRemove={() => onChange(rows.toSpliced(place, 1))} />
              {!metric && (
                <TextInput
                  title={`Value of ${name}`}
                  placeholder="value"
                  value={value}
                  onChange={(value) => change({ value })}
                />
              )}
            </div>
          );
        })}
      </div>
      <div>
        <ToolButton label="+ Row" onClick={() => onChange([...rows, newRow])} />
      </div>
    </FieldGroup>
  );
}

/**
 * The null metric makes a new row start with its value field showing. This one object is appended
 * on each click, so it must not be changed in place.
 */
const newRow: FigureRow = { label: 'New row', metric: null, value: '' };

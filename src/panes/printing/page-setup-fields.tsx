/*
 * Draws the fields for orientation, paper size, header and footer. It keeps no state: a change
 * hands `onChange` a copy of the whole setup with one property replaced, so `showLegend` passes
 * through untouched, and the caller has to pass the new setup back in.
 */
import { type Choice, Select } from '../../ui/controls/choices';
import { Field, TextInput } from '../../ui/controls/fields';
import { type PageSetup, paperSizes } from './page-setup';

interface PageSetupFieldsProps {
  setup: PageSetup;
  onChange: (setup: PageSetup) => void;
}

const orientations: readonly Choice<PageSetup['orientation']>[] = [
  ['landscape', 'Landscape'],
  ['portrait', 'Portrait'],
];
/**
 * A size is its own label. Without `as const` each pair would be typed as an array of sizes, not
 * as a pair of value and label.
 */
const sizes = paperSizes.map((size) => [size, size] as const);

/** Paper, header and footer of printed layouts. */
export function PageSetupFields({ setup, onChange }: PageSetupFieldsProps) {
  return (
    <>
      <div className="halves">
        <Field label="Orientation">
          <Select
            value={setup.orientation}
            options={orientations}
            onChange={(orientation) => onChange({ ...setup, orientation })}
          />
        </Field>
        <Field label="Paper size">
          <Select value={setup.size} options={sizes} onChange={(size) => onChange({ ...setup, size })} />
        </Field>
      </div>
      <Field label="Header">
        <TextInput value={setup.header} onChange={(header) => onChange({ ...setup, header })} />
      </Field>
      <Field label="Footer">
        <TextInput value={setup.footer} onChange={(footer) => onChange({ ...setup, footer })} />
      </Field>
    </>
  );
}

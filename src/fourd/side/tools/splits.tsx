/*
 * Lets the planner describe how to cut elements, and starts the splitting or joining of the
 * selected ones. The inputs are local state, from which each render builds one description of the
 * split. That same description decides whether the button is enabled and goes to `splitSelection`,
 * so the two cannot differ. Parts and selection come from the project store, and show the result
 * once the work is done.
 */
import { useState } from 'react';
import { clamp } from '../../../basics/numbers';
import { counted } from '../../../basics/texts';
import type { Axis } from '../../../core/model/records';
import { partsOf, type Split, splitAmong, typedCuts } from '../../../core/model/splitting';
import { projectStore } from '../../../state/project-store';
import { type Choice, Select } from '../../../ui/controls/choices';
import { Field, NumberInput, TextInput } from '../../../ui/controls/fields';
import { Button, Section } from '../sections';
import { splitSelection, unsplitSelection } from './change-parts';

const typeChoices: readonly Choice<Split['type']>[] = [
  ['equal', 'Equal parts along one axis'],
  ['at', 'At positions along one axis (uneven)'],
  ['grid', 'Grid: columns × rows × layers'],
];

const axisChoices: readonly Choice<Axis>[] = [
  ['x', 'Along X (west–east)'],
  ['z', 'Along Z (south–north)'],
  ['y', 'Along Y (height)'],
];

/**
 * The first of each pair is a key of the `grid` state, by which one input reads and writes its own
 * number.
 */
const gridFields = [
  ['columns', 'Columns (X)'],
  ['rows', 'Rows (Z)'],
  ['layers', 'Layers (height)'],
] as const;

/** Cuts elements into parts that have activities of their own. */
export function Splits() {
  const hasSelection = projectStore.useValue((state) => state.selectedElements.size > 0);
  // True as soon as the selection touches one element that has been split, even if the others are
  // whole.
  const canUnsplit = projectStore.useValue((state) => splitAmong(state.segments, state.selectedElements).size > 0);
  const partCount = projectStore.useValue((state) => state.segments.length);
  const [type, setType] = useState<Split['type']>('equal');
  const [axis, setAxis] = useState<Axis>('x');
  // What is typed is rounded and held between 2 and 50: 2.6 becomes 3, and 60 becomes 50.
  const [count, setCount] = useState(3);
  // Kept as typed and turned into cuts at each render, so that a half-written list is not changed
  // under the cursor.
  const [positions, setPositions] = useState('30, 60');
  // Each number is held between 1 and 20, so a direction can be left uncut with 1. The numbers
  // multiply: 2 columns, 2 rows and 1 layer make 4 parts of each element.
  const [grid, setGrid] = useState({ columns: 2, rows: 2, layers: 1 });
  const [name, setName] = useState('Pour');
  // Takes only the inputs of the chosen type. The others keep their values in the state and are
  // back when their type is chosen again.
  const split: Split =
    type === 'grid'
      ? { type, ...grid }
      : type === 'at'
        ? { type, axis, cuts: typedCuts(positions) }
        : { type, axis, count };
  // Counts the parts of a single element, for which the id does not matter. A grid of 1 × 1 × 1
  // gives one part, which would be no split, so the button is disabled.
  const canSplit = hasSelection && partsOf('', split).length > 1;
  return (
    <Section title="Split into pours / bays">
      <p className="side-note">Cut the selected elements into parts. Each part can then be linked to its own task.</p>
      {/* Its choices are too long to stand beside a label. */}
      <Select title="Split type" value={type} options={typeChoices} onChange={setType} />
      <div className="form-lines long-labels">
        {type !== 'grid' && (
          <Field label="Axis">
            <Select value={axis} options={axisChoices} onChange={setAxis} />
          </Field>
        )}
        {type === 'equal' && (
          <Field label="Parts">
            <NumberInput
              title="Number of parts"
              min={2}
              max={50}
              value={count}
              onChange={(typed) => setCount(clamp(Math.round(typed), 2, 50))}
            />
          </Field>
        )}
        {type === 'at' && (
          <Field label="Cuts at %">
            <TextInput
              title="Cut positions in % of the element, for example 30, 60"
              value={positions}
              onChange={setPositions}
            />
          </Field>
        )}
        {type === 'grid' &&
          gridFields.map(([field, label]) => (
            <Field key={field} label={label}>
              <NumberInput
                min={1}
                max={20}
                value={grid[field]}
                onChange={(typed) => setGrid({ ...grid, [field]: clamp(Math.round(typed), 1, 20) })}
              />
            </Field>
          ))}
        <Field label="Part name">
          <TextInput title="Part name" value={name} onChange={setName} />
        </Field>
      </div>
      {type === 'at' && (
        <p className="side-note">
          Type the cut positions in percent of the element, for example 30, 60 for three parts of 30%, 30% and 40%.
        </p>
      )}
      <div className="side-buttons">
        <Button isMain disabled={!canSplit} onClick={() => splitSelection(split, name.trim() || undefined)}>
          Split selection
        </Button>
        <Button disabled={!canUnsplit} onClick={unsplitSelection}>
          Unsplit
        </Button>
      </div>
      <p className="side-note">{counted(partCount, 'part')} in the model.</p>
    </Section>
  );
}

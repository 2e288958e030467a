/*
 * Turns scheduling options into check boxes, radio groups and selects that are driven by two
 * tables, one of switches and one of choices. The parent holds the options: each control reads its
 * value from them and reports a change as an object with just the field it edits. The critical
 * float threshold is the exception to the tables, as it is stored in hours but typed in days.
 */
import { hoursAsDays } from '../../core/schedule/lookups';
import type { ScheduleOptions } from '../../core/schedule/options';
import { CheckBox, type Choice, RadioGroup, Select } from '../../ui/controls/choices';
import { Field, NumberInput } from '../../ui/controls/fields';

/**
 * The const assertion keeps the names as literal types, so that options[name] below is known to be
 * a switch and not just any option.
 */
const switches = [
  ['ignoreExternal', 'Ignore relationships to and from other projects'],
  ['openEndsCritical', 'Make open-ended activities critical'],
  ['useExpectedFinish', 'Use Expected Finish Dates'],
  ['autoSchedule', 'Schedule automatically when a change affects dates'],
  ['levelWhenScheduling', 'Level resources during scheduling'],
  ['recalcCosts', 'Recalculate assignment costs after scheduling'],
] as const;

type ChosenOption = 'outOfSequence' | 'ssLagFrom' | 'criticalBy' | 'floatBasis' | 'floatType' | 'lagCalendar';

/**
 * The mapped type ties each list to its own option: a value that the option does not allow, or an
 * option of the union without a list, fails to compile.
 */
const choices: { [Name in ChosenOption]: readonly Choice<ScheduleOptions[Name]>[] } = {
  outOfSequence: [
    ['retained-logic', 'Retained Logic'],
    ['progress-override', 'Progress Override'],
    ['actual-dates', 'Actual Dates'],
  ],
  ssLagFrom: [
    ['early-start', 'Early Start'],
    ['actual-start', 'Actual Start'],
  ],
  criticalBy: [
    ['float', 'Total Float less than or equal to'],
    ['longest-path', 'Longest Path'],
  ],
  floatBasis: [
    ['each-project', 'Each project'],
    ['opened-projects', 'Opened projects'],
  ],
  floatType: [
    ['finish', 'Finish Float = Late Finish - Early Finish'],
    ['start', 'Start Float = Late Start - Early Start'],
    ['smallest', 'Smallest of Start Float and Finish Float'],
  ],
  lagCalendar: [
    ['predecessor', 'Predecessor Activity Calendar'],
    ['successor', 'Successor Activity Calendar'],
    ['24h', '24-Hour Calendar'],
    ['project', 'Project Default Calendar'],
  ],
};

interface GeneralOptionsProps {
  options: ScheduleOptions;
  hoursPerDay: number;
  /**
   * Gets the changed fields only, so the receiver has to merge them into the options it holds.
   */
  onChange: (fields: Partial<ScheduleOptions>) => void;
}

/** All scheduling options but the float paths. */
export function GeneralOptions({ options, hoursPerDay, onChange }: GeneralOptionsProps) {
  // Bundles what a radio group or select needs for one option. The type parameter keeps value,
  // choices and handler on the same option: picking 'start' from choiceOf('floatType') calls
  // onChange with floatType 'start' and nothing else.
  const choiceOf = <Name extends ChosenOption>(name: Name) => ({
    value: options[name],
    options: choices[name],
    onChange: (value: ScheduleOptions[Name]) => onChange({ [name]: value }),
  });
  // Converts in both directions with hoursPerDay. At 8 hours per day, typing 1.5 reports
  // criticalFloatHours 12. The input is disabled unless critical activities are defined by float,
  // since the threshold belongs to that choice.
  const threshold = (
    <>
      <NumberInput
        title="Critical float threshold in days"
        step={0.5}
        disabled={options.criticalBy !== 'float'}
        value={hoursAsDays(options.criticalFloatHours, hoursPerDay, 2)}
        onChange={(days) => onChange({ criticalFloatHours: days * hoursPerDay })}
      />
      d
    </>
  );
  // The beside callback gives false for the longest path, so the threshold stands next to the
  // float choice alone, where it stays visible even when it is disabled.
  return (
    <>
      <div className="stack">
        {switches.map(([name, label]) => (
          <CheckBox key={name} label={label} checked={options[name]} onChange={(isOn) => onChange({ [name]: isOn })} />
        ))}
      </div>
      <RadioGroup label="When scheduling progressed activities use" inRow {...choiceOf('outOfSequence')} />
      <RadioGroup label="Calculate start-to-start lag from" inRow {...choiceOf('ssLagFrom')} />
      <RadioGroup
        label="Define critical activities as"
        inRow
        beside={(choice) => choice === 'float' && threshold}
        {...choiceOf('criticalBy')}
      />
      <RadioGroup label="Calculate float based on finish date of" inRow {...choiceOf('floatBasis')} />
      <div className="form-lines wide">
        <Field label="Compute Total Float as">
          <Select {...choiceOf('floatType')} />
        </Field>
        <Field label="Calendar for scheduling Relationship Lag">
          <Select {...choiceOf('lagCalendar')} />
        </Field>
      </div>
    </>
  );
}

/*
 * Edits the values that new activities start with and the numbering of their IDs. The inputs show
 * what projectDefaults gives for the project, and nearly all write back through `change`, which
 * stores one field at a time with withProjectDefaults. The project's default calendar is the
 * exception: it is a field of the schedule itself and is written there directly. Numbers are
 * brought into range before they are stored.
 */
import { clamp } from '../../basics/numbers';
import { withFields } from '../../basics/unchanged';
import { projectDefaults } from '../../core/edits/new-activity';
import { withProjectDefaults } from '../../core/edits/project-details';
import { activityTypeLabels, durationTypeLabels, percentTypeLabels } from '../../core/fields/labels';
import { largestNumber } from '../../core/schedule/activity-ids';
import { byId } from '../../core/schedule/lookups';
import type { ProjectDefaults, Schedule } from '../../core/schedule/schedule';
import { choicesByName, labelChoices } from '../../ui/controls/choice-lists';
import { CheckBox, FieldGroup, Select } from '../../ui/controls/choices';
import { Field, NumberInput, TextInput } from '../../ui/controls/fields';
import { editProject } from './edit-project';

/**
 * The choices depend on fixed labels, so they are made once and not at each render.
 */
const durationTypes = labelChoices(durationTypeLabels);
const percentTypes = labelChoices(percentTypeLabels);
const activityTypes = labelChoices(activityTypeLabels);

/** What new activities start with. */
export function DefaultDetails({ project }: { project: Schedule }) {
  const { calendars, defaultCalendarId } = project;
  const defaults = projectDefaults(project);
  // The edit is named after the first key, so callers pass exactly one field. With two, both would
  // be stored but only the first would name the edit.
  const change = (fields: Partial<ProjectDefaults>) =>
    editProject(Object.keys(fields)[0], (current) => withProjectDefaults(current, fields));
  // A dash stands in when no default calendar is set or its id is not among the calendars.
  const projectCalendar = byId(calendars).get(defaultCalendarId ?? '')?.name ?? '—';
  // Choosing the project default as calendar stores null instead of an id, so the activity default
  // names no calendar of its own. The duration is only kept from going below 0 and may have
  // fractions: 2.5 stays 2.5, and -2 becomes 0. An increment of 0 is replaced by 10 before
  // wholeFrom sees it, whereas -3 goes through and ends as 1.
  return (
    <>
      <FieldGroup label="Defaults for New Activities">
        <div className="form-lines wide">
          <Field label="Duration Type">
            <Select
              value={defaults.durationType}
              options={durationTypes}
              onChange={(durationType) => change({ durationType })}
            />
          </Field>
          <Field label="Percent Complete Type">
            <Select value={defaults.pctType} options={percentTypes} onChange={(pctType) => change({ pctType })} />
          </Field>
          <Field label="Activity Type">
            <Select
              value={defaults.activityType}
              options={activityTypes}
              onChange={(activityType) => change({ activityType })}
            />
          </Field>
          <Field label="Calendar">
            <Select
              value={defaults.calendarId ?? ''}
              options={choicesByName(calendars, `Project default (${projectCalendar})`)}
              onChange={(id) => change({ calendarId: id || null })}
            />
          </Field>
          <Field label="Original Duration (days)">
            <NumberInput
              min={0}
              step={0.5}
              value={defaults.durationDays}
              onChange={(days) => change({ durationDays: Math.max(0, days) })}
            />
          </Field>
          <Field label="Project Default Calendar">
            <Select
              value={defaultCalendarId ?? ''}
              options={choicesByName(calendars)}
              onChange={(id) =>
                editProject('defaultCalendarId', (current) => withFields(current, { defaultCalendarId: id }))
              }
            />
          </Field>
        </div>
      </FieldGroup>
      <FieldGroup label="Auto-numbering Defaults">
        <div className="form-lines wide">
          <Field label="Activity ID Prefix">
            <TextInput value={defaults.idPrefix} onChange={(idPrefix) => change({ idPrefix })} />
          </Field>
          <Field label="Activity ID Suffix">
            <NumberInput
              min={0}
              value={defaults.idSuffix}
              onChange={(number) => change({ idSuffix: wholeFrom(0, number) })}
            />
          </Field>
          <Field label="Increment">
            <NumberInput
              min={1}
              value={defaults.idIncrement}
              onChange={(number) => change({ idIncrement: wholeFrom(1, number || 10) })}
            />
          </Field>
        </div>
        <CheckBox
          label="Increment Activity ID based on selected activity"
          checked={defaults.incrementFromSelected}
          onChange={(incrementFromSelected) => change({ incrementFromSelected })}
        />
      </FieldGroup>
    </>
  );
}

/**
 * Rounds first and limits afterwards, so the result is whole and not below `least`: with a least
 * of 1, 0.4 rounds to 0 and is raised to 1, and 12.4 becomes 12. The upper limit is the largest
 * number that activity IDs allow for.
 */
function wholeFrom(least: number, number: number): number {
  return clamp(Math.round(number), least, largestNumber);
}

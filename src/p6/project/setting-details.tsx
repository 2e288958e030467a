/*
 * Edits the project settings: each field shows the stored value or its default and sends a change
 * through editProject, where withProjectSettings puts it into the current schedule. The separator
 * has a small input of its own, because it may look empty while the project holds a dot. The rule
 * for critical activities is only shown, read from the schedule options.
 */
import { withProjectSettings } from '../../core/edits/project-details';
import { evBaselineLabels } from '../../core/fields/labels';
import type { ProjectSettings, Schedule } from '../../core/schedule/schedule';
import { labelChoices } from '../../ui/controls/choice-lists';
import { type Choice, Select } from '../../ui/controls/choices';
import { Field, TextInput, useDraft } from '../../ui/controls/fields';
import { editProject } from './edit-project';

/**
 * Months are stored counting from 1, while map counts from 0: January at place 0 becomes 1 and
 * December at place 11 becomes 12.
 */
const months = [
  'January',
  'February',
  'March',
  'April',
  'May',
  'June',
  'July',
  'August',
  'September',
  'October',
  'November',
  'December',
].map((name, place): Choice<number> => [place + 1, name]);

const evBaselines = labelChoices(evBaselineLabels);

/** How the project is counted and written. */
export function SettingDetails({ project: { projectSettings = {}, scheduleOptions } }: { project: Schedule }) {
  // These defaults are for display. Opening the tab writes nothing, and a change passes on only
  // the field that was touched.
  const { wbsSeparator = '.', fiscalYearStartMonth = 1, evBaseline = 'project' } = projectSettings;
  const change = (fields: Partial<ProjectSettings>) =>
    editProject(Object.keys(fields)[0], (current) => withProjectSettings(current, fields));
  return (
    <div className="form-lines wide">
      <Field label="Character for separating code from WBS hierarchy">
        <SeparatorInput value={wbsSeparator} onChange={(wbsSeparator) => change({ wbsSeparator })} />
      </Field>
      <Field label="Fiscal year begins on the 1st day of">
        <Select
          value={fiscalYearStartMonth}
          options={months}
          onChange={(fiscalYearStartMonth) => change({ fiscalYearStartMonth })}
        />
      </Field>
      <Field label="Baseline for earned value calculations">
        <Select value={evBaseline} options={evBaselines} onChange={(evBaseline) => change({ evBaseline })} />
      </Field>
      <Field label="Define critical activities as">
        <output>
          {scheduleOptions?.criticalBy === 'longest-path'
            ? 'Longest Path'
            : 'Total Float ≤ threshold (Schedule Options)'}
        </output>
      </Field>
    </div>
  );
}

/** One character. Emptied, it is a dot, which the field shows once it is left. */
function SeparatorInput({ value, onChange }: { value: string; onChange: (value: string) => void }) {
  // A draft of null means that the field shows the stored value. An empty draft is not null, so ??
  // keeps it and the field stays empty.
  const [draft, setDraft] = useDraft(value);
  return (
    <TextInput
      maxLength={1}
      value={draft ?? value}
      onChange={(text) => {
        // Clearing the field makes the draft empty but reports a dot. Without the draft the dot
        // would be back at once and, with room for one character, would be in the way of the next
        // one typed.
        setDraft(text);
        onChange(text || '.');
      }}
      onBlur={() => setDraft(null)}
    />
  );
}

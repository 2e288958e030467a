/*
 * Edits the float path options of a parent that owns all the values; nothing is stored here. The
 * check box switches paths between null and a fresh set of options, and the other inputs are
 * disabled while it is null. The typed end code travels apart from the options, through onEndCode,
 * and this component does not turn it into an endActivityId.
 */
import { useId, useMemo } from 'react';
import { floatPathEndSuggestions } from '../../core/edits/schedule-settings';
import type { Activity } from '../../core/schedule/activity';
import { defaultFloatPathCount, type FloatPathOptions } from '../../core/schedule/options';
import { CheckBox } from '../../ui/controls/choices';
import { Field, NumberInput, TextInput } from '../../ui/controls/fields';

interface FloatPathFieldsProps {
  activities: readonly Activity[];
  /**
   * Null means that no float paths are calculated.
   */
  paths: FloatPathOptions | null;
  onChange: (paths: FloatPathOptions | null) => void;
  /** The Activity ID of the end, as it is typed. */
  endCode: string;
  onEndCode: (code: string) => void;
}

/** Whether float paths are calculated, how many, and to which activity. */
export function FloatPathFields({ activities, paths, onChange, endCode, onEndCode }: FloatPathFieldsProps) {
  // The text input finds its datalist by this id, which must be unique in the page; a fixed one
  // would clash if the fields were shown twice.
  const listId = useId();
  const suggestions = useMemo(() => floatPathEndSuggestions(activities), [activities]);
  // Switching off passes null and so discards the count; switching on again starts from the
  // default with no end activity. A typed count is rounded down and kept at 1 or more: 7.8 becomes
  // 7 and 0 becomes 1.
  return (
    <>
      <CheckBox
        label="Calculate multiple float paths"
        checked={paths !== null}
        onChange={(isOn) => onChange(isOn ? { endActivityId: null, count: defaultFloatPathCount } : null)}
      />
      <div className="form-lines">
        <Field label="Display multiple float paths ending with activity">
          <TextInput placeholder="Activity ID" list={listId} disabled={!paths} value={endCode} onChange={onEndCode} />
        </Field>
        <Field label="Number of paths to calculate">
          <NumberInput
            min={1}
            max={50}
            disabled={!paths}
            value={paths?.count ?? defaultFloatPathCount}
            onChange={(count) => onChange(paths && { ...paths, count: Math.max(1, Math.floor(count)) })}
          />
        </Field>
      </div>
      <datalist id={listId}>
        {suggestions.map(({ id, code, name }) => (
          <option key={id} value={code} label={name} />
        ))}
      </datalist>
      <p className="muted">
        Paths are ranked by the least relationship free float to the ending activity: path 1 drives it. Show the Float
        Path and Float Path Order columns and group by Float Path to read them.
      </p>
    </>
  );
}

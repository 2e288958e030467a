import { useState } from 'react';
import { textOf, withText } from '../../basics/keyed-texts';
import { compareNatural } from '../../basics/texts';
import { codeTypesInUse, codeValuesOfOthers } from '../../core/schedule/names-in-use';
import { projectStore } from '../../state/project-store';
import type { Choice } from '../../ui/controls/choices';
import { Field } from '../../ui/controls/fields';
import { SuggestingInput } from '../../ui/controls/suggesting-input';
import { NamedTextRow } from './named-text-row';
import type { SectionProps } from './section';

/** The values that an activity has of each code type in the project. */
export function CodeSection({ schedule: { activities }, activity }: SectionProps) {
  const inUse = codeTypesInUse(activities);
  // A type whose only value is just being retyped is not in use, but its field must not go from under the fingers.
  const [typing, setTyping] = useState<string | null>(null);
  const types = typing === null || inUse.includes(typing) ? inUse : [...inUse, typing].sort();
  const set = (type: string, value: string) =>
    projectStore
      .getState()
      .updateActivity(activity.id, { codes: withText(activity.codes, type, value) }, `Edit code ${type}`);
  const valuesOf = (type: string) =>
    [...codeValuesOfOthers(activities, type, activity)]
      .sort(compareNatural)
      .map((value): Choice<string> => [value, '']);
  return (
    <section className="details-named">
      <h3>Activity codes</h3>
      {types.length > 0 && (
        <div className="details-lines">
          {types.map((type) => (
            <Field key={type} label={type}>
              <SuggestingInput
                list={`code-values-${type}`}
                suggestions={() => valuesOf(type)}
                value={textOf(activity.codes, type)}
                onBlur={() => setTyping(null)}
                onChange={(value) => {
                  setTyping(type);
                  set(type, value);
                }}
              />
            </Field>
          ))}
        </div>
      )}
      <NamedTextRow
        action="Assign"
        nameLabel="Code type"
        textLabel="Code value"
        needsText
        onAdd={(type, value) => set(type, value.trim())}
      />
    </section>
  );
}

/*
 * Lists a field for each code type and stores what is typed as the activity's value of that type.
 * The types come from the project's definitions and from values already in use, so a type needs no
 * definition to appear. A row at the end assigns a value under a new type name, through the same
 * `set` as the fields.
 */
import { useState } from 'react';
import { textOf, withText } from '../../basics/keyed-texts';
import { compareNatural } from '../../basics/texts';
import { codeTypesInUse, codeValuesOfOthers } from '../../core/schedule/names-in-use';
import { projectStore } from '../../state/project-store';
import { useTerms } from '../../state/terms';
import type { Choice } from '../../ui/controls/choices';
import { Field } from '../../ui/controls/fields';
import { SuggestingInput } from '../../ui/controls/suggesting-input';
import { NamedTextRow } from './named-text-row';
import type { SectionProps } from './section';

/** The values that an activity has of each code type in the project, whether a file or the user brought it. */
export function CodeSection({ schedule: { activities, codeTypes = [] }, activity }: SectionProps) {
  // A type whose only value is just being retyped is not in use, but its field must not go from under the fingers.
  const [typing, setTyping] = useState<string | null>(null);
  const names = [
    ...codeTypes.map(({ name }) => name),
    ...codeTypesInUse(activities),
    ...(typing === null ? [] : [typing]),
  ];
  // A type that is both defined and in use is named twice above; the set keeps one, as the name is
  // also the React key.
  const types = [...new Set(names)].sort();
  // The type is part of the edit label, so edits of different codes are named apart.
  const set = (type: string, value: string) =>
    projectStore
      .getState()
      .updateActivity(activity.id, { codes: withText(activity.codes, type, value) }, `Edit code ${type}`);
  // Joins the defined values with those other activities use. With A (described) and B defined and
  // B and C in use, it offers A, B and C, C with an empty description. The activity's own value is
  // not counted as used, or each half-typed text would suggest itself.
  const valuesOf = (type: string) => {
    const defined = codeTypes.find(({ name }) => name === type)?.values ?? [];
    const described = new Map(defined.map(({ value, description = '' }) => [value, description]));
    const values = new Set([...described.keys(), ...codeValuesOfOthers(activities, type, activity)]);
    return [...values].sort(compareNatural).map((value): Choice<string> => [value, described.get(value) ?? '']);
  };
  return (
    <section className="details-named">
      <h3>{useTerms().activity} codes</h3>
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
                  // Emptying the only value of an undefined type takes the type out of use at
                  // once. This keeps its name in the list until the field is left.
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

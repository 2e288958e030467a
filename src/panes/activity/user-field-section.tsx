/*
 * Lists the user fields of one activity, each with an input for its type, and a row that adds
 * another. The names come from the project's definitions together with the activity's own values,
 * which are texts kept by field name. Typing and removing go through updateActivity, while adding
 * may take the path of a typed table cell.
 */
import { textOf, withText } from '../../basics/keyed-texts';
import { typeIntoCell } from '../../commands/activities/cells';
import { isCalculated } from '../../core/edits/user-fields';
import { columnContext } from '../../core/fields/column-context';
import { columnsById } from '../../core/fields/columns';
import { useShownLayout } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { Field } from '../../ui/controls/fields';
import { RemovalButton } from '../../ui/controls/removal-button';
import { UserFieldInput } from '../user-field-input';
import { NamedTextRow } from './named-text-row';
import type { SectionProps } from './section';

/**
 * The user fields that an activity has, and those of the project that it could have. One stays, whatever is typed into
 * it, until it is removed.
 */
export function UserFieldSection({ schedule, activity }: SectionProps) {
  const { udfDefs = [] } = schedule;
  const { id, userFields = {} } = activity;
  const layout = useShownLayout();
  // A name that only the activity has is missing here, and its input falls back to plain text.
  const types = new Map(udfDefs.map(({ name, type }) => [name, type]));
  // A calculated field is not offered for typing merely because the project defines it.
  const defined = udfDefs.filter((field) => !isCalculated(field)).map(({ name }) => name);
  // The set drops repeated names and keeps the first place of each: A and B defined, with B and C
  // on the activity, give A, B, C.
  const names = [...new Set([...defined, ...Object.keys(userFields)])];
  const { updateActivity } = projectStore.getState();
  // Keeps the name even when its text is emptied, so the field does not vanish while somebody
  // retypes it.
  const set = (name: string, text: string, edit = `Edit user field ${name}`) =>
    updateActivity(id, { userFields: { ...userFields, [name]: text } }, edit);
  const add = (name: string, text: string) => {
    const column = columnsById(schedule).get(`user:${name}`);
    // Where the project has a kept column for the name, the text is entered as if typed into that
    // cell; otherwise it is stored directly under the name.
    if (column?.kept) typeIntoCell(activity, column, text, columnContext(schedule));
    else set(name, text, `Add user field ${name}`);
  };
  // A field that the project defines stays listed after its value is removed, because its name
  // also comes from the definitions.
  const remove = (name: string) =>
    updateActivity(id, { userFields: withText(userFields, name, '') }, `Remove user field ${name}`);
  return (
    <section className="details-named">
      <h3>User fields</h3>
      {names.length > 0 && (
        <div className="details-lines" data-rows>
          {names.map((name) => (
            <div key={name} className="details-user-field">
              <Field label={name}>
                <UserFieldInput
                  type={types.get(name) ?? 'text'}
                  text={textOf(userFields, name)}
                  onChange={(text) => set(name, text)}
                />
              </Field>
              {Object.hasOwn(userFields, name) && (
                <RemovalButton title={`Remove ${name}`} onRemove={() => remove(name)} />
              )}
            </div>
          ))}
        </div>
      )}
      <NamedTextRow action="Add" nameLabel="Field" textLabel="Value" onAdd={add} />
      {layout === '4d' && <p className="muted">User fields can drive link rules (Rules tab → Task field).</p>}
    </section>
  );
}

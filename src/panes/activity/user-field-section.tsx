import { withText } from '../../basics/keyed-texts';
import { projectStore } from '../../state/project-store';
import { Field, TextInput } from '../../ui/controls/fields';
import { RemovalButton } from '../../ui/controls/removal-button';
import { NamedTextRow } from './named-text-row';
import type { SectionProps } from './section';

/** The user fields that an activity has. One stays, whatever is typed into it, until it is removed. */
export function UserFieldSection({ activity: { id, userFields = {} } }: Pick<SectionProps, 'activity'>) {
  const { updateActivity } = projectStore.getState();
  const set = (name: string, text: string, edit = `Edit user field ${name}`) =>
    updateActivity(id, { userFields: { ...userFields, [name]: text } }, edit);
  const remove = (name: string) =>
    updateActivity(id, { userFields: withText(userFields, name, '') }, `Remove user field ${name}`);
  return (
    <section className="details-named">
      <h3>User fields</h3>
      {Object.keys(userFields).length > 0 && (
        <div className="details-lines" data-rows>
          {Object.entries(userFields).map(([name, text]) => (
            <div key={name} className="details-user-field">
              <Field label={name}>
                <TextInput value={text} onChange={(typed) => set(name, typed)} />
              </Field>
              <RemovalButton title={`Remove ${name}`} onRemove={() => remove(name)} />
            </div>
          ))}
        </div>
      )}
      <NamedTextRow
        action="Add"
        nameLabel="Field"
        textLabel="Value"
        onAdd={(name, text) => set(name, text, `Add user field ${name}`)}
      />
      <p className="muted">User fields can drive link rules (Rules tab → activity field).</p>
    </section>
  );
}

import { textOf, withText } from '../../basics/keyed-texts';
import { isCalculated } from '../../core/edits/user-fields';
import { useShownLayout } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { Field, TextInput } from '../../ui/controls/fields';
import { RemovalButton } from '../../ui/controls/removal-button';
import { FigureTextInput } from '../figure-text-input';
import { NamedTextRow } from './named-text-row';
import type { SectionProps } from './section';

/**
 * The user fields that an activity has, and those of the project that it could have. One stays, whatever is typed into
 * it, until it is removed.
 */
export function UserFieldSection({ schedule: { udfDefs = [] }, activity: { id, userFields = {} } }: SectionProps) {
  const layout = useShownLayout();
  const amounts = new Set(udfDefs.filter(({ type }) => type === 'cost').map(({ name }) => name));
  const defined = udfDefs.filter((field) => !isCalculated(field)).map(({ name }) => name);
  const names = [...new Set([...defined, ...Object.keys(userFields)])];
  const { updateActivity } = projectStore.getState();
  const set = (name: string, text: string, edit = `Edit user field ${name}`) =>
    updateActivity(id, { userFields: { ...userFields, [name]: text } }, edit);
  const remove = (name: string) =>
    updateActivity(id, { userFields: withText(userFields, name, '') }, `Remove user field ${name}`);
  return (
    <section className="details-named">
      <h3>User fields</h3>
      {names.length > 0 && (
        <div className="details-lines" data-rows>
          {names.map((name) => {
            const Input = amounts.has(name) ? FigureTextInput : TextInput;
            return (
              <div key={name} className="details-user-field">
                <Field label={name}>
                  <Input value={textOf(userFields, name)} onChange={(typed) => set(name, typed)} />
                </Field>
                {Object.hasOwn(userFields, name) && (
                  <RemovalButton title={`Remove ${name}`} onRemove={() => remove(name)} />
                )}
              </div>
            );
          })}
        </div>
      )}
      <NamedTextRow
        action="Add"
        nameLabel="Field"
        textLabel="Value"
        onAdd={(name, text) => set(name, text, `Add user field ${name}`)}
      />
      {layout === '4d' && <p className="muted">User fields can drive link rules (Rules tab → Task field).</p>}
    </section>
  );
}

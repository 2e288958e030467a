/*
 * Builds rules that link elements to tasks by comparing an element property with a task field, and
 * runs them. The form holds one rule as local state, which can be run once or added to the saved
 * rules in the project store. A search of the model can suggest property and field pairs, and
 * using one fills in the form without running anything. Saved rules can be run together or
 * removed, and the links that exist can be cleared.
 */
import { useDeferredValue, useRef, useState } from 'react';
import { randomUuid } from '../../basics/ids';
import { remembered } from '../../basics/remembered';
import { counted } from '../../basics/texts';
import { findLinkRules, runLinkRules } from '../../commands/element-links/run-rules';
import { isLossConfirmed } from '../../commands/questions';
import { activityFieldOptions, type FieldOption } from '../../core/model/linking/link-rules';
import type { LinkRule, RuleSuggestion } from '../../core/model/records';
import { fieldToday } from '../../core/schedule/field-names';
import { byId } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { CheckBox, type Choice, Select } from '../../ui/controls/choices';
import { EmptyList } from '../../ui/controls/empty-list';
import { Field } from '../../ui/controls/fields';
import { RemovalButton } from '../../ui/controls/removal-button';
import { ProfileChooser, PropertyChooser, useChosenProfile, useChosenProperty } from './choosers';
import { Button, Entries, PropertyName, Section } from './sections';

const matchChoices: readonly Choice<LinkRule['match']>[] = [
  ['equals', 'equals'],
  ['contains', 'contains'],
  ['startsWith', 'starts with'],
];

/**
 * Only the label changes, for instance from 'Activity ID' to 'Task ID'; the value stays, so rules
 * still name the field as the rest of the program does. The word is replaced only at the start of
 * a label. Being remembered, the list need not be built anew on each render.
 */
const calledTasks = remembered((fields: readonly FieldOption[]) =>
  fields.map(({ value, label }): FieldOption => ({ value, label: label.replace(/^Activity\b/, 'Task') })),
);

/**
 * A rule compares elements with activities, so running or searching needs both a schedule and at
 * least one element. Adding a rule to the saved ones does not.
 */
const hasBothSides = ({ schedule, elements }: ProjectStoreState) => schedule !== null && elements.length > 0;

/** Links many elements at once, by what their properties have in common with the activities. */
export function RulesTab() {
  // Finding the fields takes all activities, so a key press in the details is drawn first.
  const schedule = useDeferredValue(projectStore.useValue((state) => state.schedule));
  const fields = calledTasks(activityFieldOptions(schedule));
  const canRun = projectStore.useValue(hasBothSides);
  const [elementProperty, setElementProperty] = useChosenProperty('Name');
  const [activityField, setActivityField] = useState('code');
  const [match, setMatch] = useState<LinkRule['match']>('equals');
  const [profile, setProfile] = useChosenProfile();
  const [caseSensitive, setCaseSensitive] = useState(false);
  // The rule is put together anew from the form on each render. Its fixed id serves only for a
  // single run and for comparison with the suggestions.
  const rule: LinkRule = { id: 'adhoc', elementProperty, activityField, match, caseSensitive, profileId: profile.id };
  const buttons = useRef<HTMLDivElement>(null);

  // A suggestion stands for an exact match, so the match and the case setting are reset along with
  // the two fields. Without that, an earlier 'contains' would stay in force. The profile is left
  // as chosen, and the buttons are scrolled into view since running is a separate step.
  const take = (suggestion: RuleSuggestion) => {
    setElementProperty(suggestion.elementProperty);
    setActivityField(suggestion.activityField);
    setMatch('equals');
    setCaseSensitive(false);
    buttons.current?.scrollIntoView({ block: 'nearest' });
  };
  const add = () => {
    const { rules, setRules } = projectStore.getState();
    // The saved rule gets an id of its own, since the list below uses ids as keys and the form's
    // fixed id would repeat with the second rule added.
    setRules([...rules, { ...rule, id: randomUuid() }]);
  };
  return (
    <>
      <AutoDetect fields={fields} edited={rule} onUse={take} />
      <Section title="New rule">
        <p className="side-note">Link elements whose property matches a task field.</p>
        <div className="form-lines long-labels">
          <PropertyChooser label="Element property" value={elementProperty} onChange={setElementProperty} />
          <Field label="Match">
            <Select value={match} options={matchChoices} onChange={setMatch} />
          </Field>
          <Field label="Task field">
            <Select
              value={activityField}
              options={fields.map(({ value, label }) => [value, label])}
              onChange={setActivityField}
            />
          </Field>
          <ProfileChooser value={profile.id} onChange={setProfile} />
          <CheckBox label="Case sensitive" checked={caseSensitive} onChange={setCaseSensitive} />
        </div>
        <div ref={buttons} className="side-buttons">
          <Button onClick={add}>Add rule</Button>
          <Button isMain disabled={!canRun} onClick={() => runLinkRules([rule])}>
            Run once
          </Button>
        </div>
      </Section>
      <SavedRules fields={fields} schedule={schedule} />
    </>
  );
}

interface AutoDetectProps {
  fields: readonly FieldOption[];
  /** The rule in the form; the suggestion that it follows is marked. */
  edited: LinkRule;
  /**
   * Called when a suggestion is picked; the form above takes it over, and nothing is linked yet.
   */
  onUse: (suggestion: RuleSuggestion) => void;
}

function AutoDetect({ fields, edited, onUse }: AutoDetectProps) {
  const canSearch = projectStore.useValue(hasBothSides);
  const elements = projectStore.useValue((state) => state.elements);
  const opened = projectStore.useValue((state) => state.opened);
  // The result is stored together with the elements and the project marker it was made for. It is
  // undefined before a search, and its found part may be null, in which case neither the notice
  // nor the list appears. An empty list brings the notice.
  const [search, setSearch] = useState<{ found: RuleSuggestion[] | null; elements: unknown; opened: number }>();
  // What was found holds only for the model and the project that were searched.
  if (search && (search.elements !== elements || search.opened !== opened)) setSearch(undefined);
  const found = search?.found;
  // Profile and case setting are ignored, so changing them keeps the mark. Switching the match to
  // 'contains' removes it.
  const isEdited = ({ elementProperty, activityField }: RuleSuggestion) =>
    elementProperty === edited.elementProperty && activityField === edited.activityField && edited.match === 'equals';
  return (
    <Section title="Auto-detect">
      <p className="side-note">Scan the model for a property that already holds Task IDs, names, WBS or task codes.</p>
      <div className="side-buttons">
        <Button
          disabled={!canSearch}
          onClick={async () => setSearch({ found: await findLinkRules(), elements, opened })}
        >
          Find matching properties
        </Button>
      </div>
      {found?.length === 0 && (
        <p className="side-notice">No exact matches. Try a "contains" rule, or link by selection.</p>
      )}
      {found && found.length > 0 && (
        <ul className="side-entries">
          {found.map((one) => (
            <li key={`${one.elementProperty}\n${one.activityField}`} aria-current={isEdited(one)}>
              <div>
                <code>
                  <PropertyName name={one.elementProperty} />
                </code>{' '}
                = <code>{labelOf(one.activityField, fields)}</code>
                <p className="side-note">
                  {counted(one.elementMatches, 'element')} → {counted(one.activityMatches, 'task')}
                </p>
              </div>
              <button type="button" className="link" onClick={() => onUse(one)}>
                use
              </button>
            </li>
          ))}
        </ul>
      )}
    </Section>
  );
}

/**
 * Lists the stored rules with their profile names, or the bare profile id if the project has no
 * such profile. The stored field goes through fieldToday with the open schedule before its label
 * is looked up.
 */
function SavedRules({ fields, schedule }: { fields: readonly FieldOption[]; schedule: Schedule | null }) {
  const rules = projectStore.useValue((state) => state.rules);
  const profiles = projectStore.useValue((state) => state.profiles);
  const linkCount = projectStore.useValue((state) => state.links.length);
  const { setRules, setLinks, setStatus } = projectStore.getState();
  // Clearing empties the whole list of links, however they were made, and leaves the rules as they
  // are. The rules can therefore be run again afterwards.
  const clearLinks = async () => {
    if (!(await isLossConfirmed(`Clear ${counted(linkCount, 'link')} to the model? This cannot be undone.`))) return;
    setLinks([]);
    setStatus('All links cleared.');
  };
  const remove = async (rule: LinkRule) => {
    if (!(await isLossConfirmed(`Remove the rule for "${rule.elementProperty}"?`))) return;
    // The rules are read afresh after the question, so rules added in the meantime are kept. The
    // removed one is found by identity. Links are not touched here.
    setRules(projectStore.getState().rules.filter((one) => one !== rule));
  };
  return (
    <Section title={`Saved rules (${rules.length})`}>
      {rules.length === 0 ? (
        <EmptyList of="rules">Those that you run above are kept here.</EmptyList>
      ) : (
        <Entries>
          {rules.map((rule) => (
            <li key={rule.id}>
              <div>
                <code>
                  <PropertyName name={rule.elementProperty} />
                </code>{' '}
                {rule.match} <code>{labelOf(fieldToday(schedule, rule.activityField), fields)}</code> →{' '}
                {byId(profiles).get(rule.profileId)?.name ?? rule.profileId}
              </div>
              <RemovalButton isLink title="remove" onRemove={() => remove(rule)} />
            </li>
          ))}
        </Entries>
      )}
      <div className="side-buttons">
        <Button isMain disabled={rules.length === 0 || !schedule} onClick={() => runLinkRules(rules)}>
          Run all rules
        </Button>
        <Button disabled={linkCount === 0} onClick={clearLinks}>
          Clear all links
        </Button>
      </div>
      <p className="side-note">{counted(linkCount, 'link')} in project.</p>
    </Section>
  );
}

function labelOf(field: string, fields: readonly FieldOption[]): string {
  // A field that is not among the options, for instance while no schedule offers it, is shown by
  // its raw name instead of as a blank.
  return fields.find(({ value }) => value === field)?.label ?? field;
}

/*
 * Saves the selected elements as a named group, adds further ones to it and removes it. Groups are
 * kept in the project store, and each change hands it a new list in which the untouched groups
 * stay the same objects. Only the name being typed is local.
 */
import { useState } from 'react';
import { randomUuid } from '../../../basics/ids';
import { counted } from '../../../basics/texts';
import type { ElementGroup } from '../../../core/model/records';
import { projectStore } from '../../../state/project-store';
import { AddRow } from '../../../ui/controls/add-row';
import { TextInput } from '../../../ui/controls/fields';
import { Entries, Section } from '../sections';
import { Entry } from './entry';

const groupColor = '#7c3aed';

/** Keeps selections under names, by which rules and searches find their elements. */
export function Groups() {
  const groups = projectStore.useValue((state) => state.groups);
  const hasSelection = projectStore.useValue((state) => state.selectedElements.size > 0);
  const { setGroups } = projectStore.getState();
  const [typed, setTyped] = useState('');
  // Blanks alone give no name, so they do not enable the saving.
  const name = typed.trim();
  const save = () => {
    // The selection is read at the click. The component itself subscribes only to whether there is
    // one, and need not render for each element added.
    const { selectedElements, setStatus } = projectStore.getState();
    const elementIds = [...selectedElements];
    // The ids are copied into an array, so the group keeps what was selected now, whatever is
    // selected later.
    setGroups([...groups, { id: randomUuid(), name, color: groupColor, elementIds }]);
    setStatus(`Group "${name}" saved with ${counted(elementIds.length, 'element')}.`);
    setTyped('');
  };
  const addSelection = (group: ElementGroup) => {
    // The set drops duplicates and keeps the order: a group of a and b with b and c selected
    // becomes a, b, c.
    const elementIds = [...new Set([...group.elementIds, ...projectStore.getState().selectedElements])];
    // The group is found by identity, which holds as `group` comes from the same render as
    // `groups`.
    setGroups(groups.map((one) => (one === group ? { ...group, elementIds } : one)));
  };
  return (
    <Section title={`Groups (${groups.length})`}>
      <p className="side-note">
        Save a selection as a named group (a crane, a pour, a zone). Groups show up as a "Group" property for rules and
        selection.
      </p>
      <AddRow
        action="Save selection"
        canAdd={hasSelection && name !== ''}
        onAdd={save}
        isEmpty={typed === ''}
        className="field-row"
      >
        <TextInput placeholder="Group name" aria-label="Group name" value={typed} onChange={setTyped} />
      </AddRow>
      {groups.length > 0 && (
        <Entries>
          {groups.map((group) => (
            <Entry
              key={group.id}
              of={group}
              onDelete={() => setGroups(groups.filter((one) => one !== group))}
              links={
                <button type="button" className="link" disabled={!hasSelection} onClick={() => addSelection(group)}>
                  add selection
                </button>
              }
            >
              ({group.elementIds.length})
            </Entry>
          ))}
        </Entries>
      )}
    </Section>
  );
}

import { useState } from 'react';
import { randomUuid } from '../../../basics/ids';
import type { ElementGroup } from '../../../core/model/records';
import { projectStore } from '../../../state/project-store';
import { TextInput } from '../../../ui/controls/fields';
import { Button, Entries, Section } from '../sections';
import { Entry } from './entry';

const groupColor = '#7c3aed';

/** Keeps selections under names, by which rules and searches find their elements. */
export function Groups() {
  const groups = projectStore.useValue((state) => state.groups);
  const hasSelection = projectStore.useValue((state) => state.selectedElements.size > 0);
  const { setGroups } = projectStore.getState();
  const [typed, setTyped] = useState('');
  const name = typed.trim();
  const canSave = hasSelection && name !== '';
  const save = () => {
    if (!canSave) return;
    const { selectedElements, setStatus } = projectStore.getState();
    const elementIds = [...selectedElements];
    setGroups([...groups, { id: randomUuid(), name, color: groupColor, elementIds }]);
    setStatus(`Group "${name}" saved with ${elementIds.length} element(s).`);
    setTyped('');
  };
  const addSelection = (group: ElementGroup) => {
    const elementIds = [...new Set([...group.elementIds, ...projectStore.getState().selectedElements])];
    setGroups(groups.map((one) => (one === group ? { ...group, elementIds } : one)));
  };
  return (
    <Section title={`Groups (${groups.length})`}>
      <p className="side-note">
        Save a selection as a named group (a crane, a pour, a zone). Groups show up as a "Group" property for rules and
        selection.
      </p>
      <form
        className="tool-name"
        onSubmit={(event) => {
          event.preventDefault();
          save();
        }}
      >
        <TextInput placeholder="Group name" aria-label="Group name" value={typed} onChange={setTyped} />
        <Button type="submit" disabled={!canSave}>
          Save selection
        </Button>
      </form>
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

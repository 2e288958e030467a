import { type KeyboardEvent, useEffect, useRef } from 'react';
import type { EpsEntry } from '../../core/company/eps-entries';
import { obsTree } from '../../core/schedule/obs';
import { useEpsManagers } from '../../state/company-settings';
import { projectStore } from '../../state/project-store';
import { Select } from '../../ui/controls/choices';
import { Field, TextInput, useDraft } from '../../ui/controls/fields';
import { focusToRetype } from '../../ui/focus';
import { chooseEpsManager, renameEps } from './eps-editor';

interface EpsDetailsProps {
  entry: EpsEntry;
  /** Its ID gets the focus, to be typed. */
  isNew: boolean;
  busy: boolean;
}

/** What a node of the enterprise structure is called, and who is responsible for it. */
export function EpsDetails({ entry, isNew, busy }: EpsDetailsProps) {
  const schedule = projectStore.useValue((state) => state.schedule);
  const manager = useEpsManagers().get(entry.key) ?? '';
  const names = new Set(obsTree(schedule ?? {}).map(({ node }) => node.name));
  const people = [...names].filter(Boolean).map((name) => [name, name] as const);
  return (
    <div className="stack">
      <EpsNames entry={entry} isNew={isNew} busy={busy} />
      <Field label="Responsible Manager">
        <Select
          value={manager}
          options={[['', 'Enterprise'], ...people]}
          disabled={busy}
          onChange={(name) => void chooseEpsManager(name)}
        />
      </Field>
    </div>
  );
}

/** The two names are taken together, when both fields are left or on Enter: each would else move all projects. */
function EpsNames({ entry, isNew, busy }: EpsDetailsProps) {
  const node = entry.path.join('\n');
  const [id, setId] = useDraft(node);
  const [name, setName] = useDraft(node);
  const idField = useRef<HTMLInputElement>(null);
  /** What is typed has not been asked for yet. */
  const isFresh = useRef(false);
  const newKey = isNew ? entry.key : null;
  useEffect(() => {
    if (newKey !== null) focusToRetype(idField.current);
  }, [newKey]);

  const type = (set: (text: string) => void) => (text: string) => {
    isFresh.current = true;
    set(text);
  };
  const settle = () => {
    isFresh.current = false;
    void renameEps(entry, id ?? entry.id, name ?? entry.name);
  };
  const settleOnEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || (id === null && name === null)) return;
    event.preventDefault();
    settle();
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it hears when its fields are left
    <div
      className="halves narrow-first"
      onKeyDown={settleOnEnter}
      onBlur={({ currentTarget, relatedTarget }) => {
        if (isFresh.current && !currentTarget.contains(relatedTarget)) settle();
      }}
    >
      <Field label="EPS ID">
        <TextInput ref={idField} value={id ?? entry.id} onChange={type(setId)} readOnly={busy} />
      </Field>
      <Field label="EPS Name">
        <TextInput value={name ?? entry.name} onChange={type(setName)} readOnly={busy} />
      </Field>
    </div>
  );
}

/*
 * Edits a draft of one filter and hands it over only when OK is pressed, so cancelling leaves the
 * given filter as it was. The name, the match and the rules all change through one function that
 * merges fields into the draft. Add and Delete stand among the side buttons, apart from the rules
 * they act on, so the marked row is kept here and shared with the rules editor.
 */
import { useState } from 'react';
import { finishedFilter, newRule } from '../../core/fields/filter-drafts';
import type { ActivityFilter } from '../../core/fields/filters';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideAnswers, SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { RadioGroup } from '../../ui/controls/choices';
import { Field, TextInput } from '../../ui/controls/fields';
import { checkDialogDates } from '../../ui/dialogs/dialog';
import { FilterRulesEditor } from './filter-rules-editor';

interface FilterEditorProps {
  filter: ActivityFilter;
  onSave: (filter: ActivityFilter) => void;
  onCancel: () => void;
}

/** The second page of the Filters dialog: the name and the rules of one filter. */
export function FilterEditor({ filter, onSave, onCancel }: FilterEditorProps) {
  // The filter is read at mounting only. A parent that passes another one has to mount the editor
  // anew to show it.
  const [draft, setDraft] = useState(filter);
  const [marked, setMarked] = useState<number | null>(null);
  // Affects the title alone: a filter already among the custom ones is named there, any other is
  // called "New Filter".
  const isKept = p6LayoutStore.useValue(({ customFilters }) => customFilters.some(({ id }) => id === filter.id));
  const { name, match, rules } = draft;
  // Falsy while the draft is not fit to save, which disables OK. This result, and not the draft,
  // is what gets saved.
  const finished = finishedFilter(draft);
  // Merges into the draft of the current render, so two calls within one event would lose the
  // first. Pass fields that change together in one call.
  const change = (fields: Partial<ActivityFilter>) => {
    setDraft({ ...draft, ...fields });
    // The mark is a place, at which another rule stands once one has gone.
    if (fields.rules && fields.rules.length < rules.length) setMarked(null);
  };
  const addRule = () => {
    change({ rules: [...rules, newRule()] });
    // The length is still the old one here, which is just the place of the new rule: with rules at
    // 0, 1 and 2, it stands at 3.
    setMarked(rules.length);
  };

  // The two assertions lean on the disabled buttons: OK needs a finished filter, Delete a marked
  // rule. Even then OK saves only if checkDialogDates agrees.
  const foot = (
    <>
      <SideAnswers
        label="OK"
        disabled={!finished}
        onClick={() => checkDialogDates() && onSave(finished!)}
        onCancel={onCancel}
      />
      <SideGap />
      <SideButton label="Add" onClick={addRule} />
      <SideButton
        label="Delete"
        disabled={marked === null}
        onClick={() => change({ rules: rules.toSpliced(marked!, 1) })}
      />
    </>
  );

  return (
    <P6DialogFrame
      title={isKept ? `Filter: ${name || 'untitled'}` : 'New Filter'}
      wide
      help="filters"
      foot={foot}
      onClose={onCancel}
    >
      <Field label="Filter Name">
        <TextInput value={name} onChange={(name) => change({ name })} />
      </Field>
      <RadioGroup
        label="Show activities where"
        inRow
        value={match}
        options={[
          ['all', 'All of the following are met'],
          ['any', 'Any of the following are met'],
        ]}
        onChange={(match) => change({ match })}
      />
      <FilterRulesEditor
        rules={rules}
        onChange={(rules) => change({ rules })}
        marked={marked}
        onMark={setMarked}
        height={240}
      />
    </P6DialogFrame>
  );
}

/*
 * Edits a sort field and direction as a draft in the dialog's own state, so the sheet keeps its
 * order until OK. OK stores the draft in mspUiStore, Reset stores ascending order by id at once,
 * and both close the dialog.
 */
import { useState } from 'react';
import type { MspSort } from '../../../core/tasks/sheet/records';
import { mspSorts } from '../../../core/tasks/sheet/sorting';
import { closeMspDialog, mspUiStore } from '../../../state/msp-ui-store';
import { labelChoices } from '../../../ui/controls/choice-lists';
import { CheckBox, FieldGroup, RadioGroup, Select } from '../../../ui/controls/choices';
import { ToolButton } from '../../../ui/controls/tool-button';
import { MspDialogFrame } from '../msp-dialog-frame';

/**
 * A label such as "by name" becomes "name" here, since the field is already headed "Sort by".
 */
const sorts = labelChoices(mspSorts).map(([id, label]) => [id, label.replace(/^by /, '')] as const);

/** Chooses by what the tasks are sorted under their summary tasks. */
export function MspSortDialog() {
  const [sort, setSort] = useState(() => mspUiStore.getState().sort);
  // Reset passes its sort in directly, because after setSort the draft in this closure would still
  // be the old one.
  const apply = (chosen: MspSort) => {
    mspUiStore.setState({ sort: chosen });
    closeMspDialog();
  };
  return (
    <MspDialogFrame
      title="Sort"
      width={380}
      onOk={() => apply(sort)}
      extra={<ToolButton label="Reset" onClick={() => apply({ by: 'id', desc: false })} />}
    >
      <FieldGroup label="Sort by">
        <Select label="Sort by" value={sort.by} options={sorts} onChange={(by) => setSort({ ...sort, by })} />
        <RadioGroup
          label="Order"
          isBare
          inRow
          value={sort.desc ? 'descending' : 'ascending'}
          options={orders}
          onChange={(order) => setSort({ ...sort, desc: order === 'descending' })}
        />
      </FieldGroup>
      <CheckBox label="Keep outline structure" checked disabled onChange={() => {}} />
    </MspDialogFrame>
  );
}

/**
 * Read only when the dialog renders, after the module has been evaluated, so it can stand below
 * the component.
 */
const orders = [
  ['ascending', 'Ascending'],
  ['descending', 'Descending'],
] as const;

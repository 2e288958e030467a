/*
 * Lists the activity code types of one scope at a time and opens the chosen one for editing. The
 * types and the function that saves them come from one hook and are handed down to both the
 * details and the row that adds a type. The dialog itself keeps only the scope and the choice, and
 * works out the rest at each render. The choice is held by name, so an accepted rename has to be
 * passed back up.
 */
import { useState } from 'react';
import { counted } from '../../basics/texts';
import { parseIdName } from '../../core/company/eps-path';
import { type CodeScope, codeTypeScope } from '../../core/edits/code-types';
import type { CodeType, Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { AddRow } from '../../ui/controls/add-row';
import { RadioGroup, Select } from '../../ui/controls/choices';
import { EmptyList, noneYet } from '../../ui/controls/empty-list';
import { TextInput } from '../../ui/controls/fields';
import { ListWithDetails } from '../../ui/controls/list-with-details';
import { ActivityCodeType } from './activity-code-type';
import { codeScopeChoices } from './code-scopes';
import './codes.css';
import { useActivityCodes } from './use-activity-codes';

/** Maintains the activity code types that the open project sees, those that it shares with others too. */
export function ActivityCodesDialog({ schedule }: { schedule: Schedule }) {
  const [types, save] = useActivityCodes(schedule);
  const [scope, setScope] = useState<CodeScope>('project');
  // The details start afresh with each choice, but not when their type gets another name.
  const [chosen, setChosen] = useState({ name: types.at(0)?.name, choice: 0 });
  // The count goes up even when the same name is chosen again. It serves as the key of the
  // details, so React builds them anew and drops what was half typed.
  const choose = (name: string) => setChosen(({ choice }) => ({ name, choice: choice + 1 }));
  // The order from the top is kept, since others take the last node as the nearest. Nodes without
  // an id are dropped.
  const nodes = (schedule.eps ?? []).map((node) => parseIdName(node).id).filter(Boolean);
  const offered = types.filter((type) => codeTypeScope(type) === scope);
  // After a change of scope the chosen name is usually not on offer, so the first type stands in.
  // If Area was chosen and the new scope offers Phase first, Phase is shown, with its own name as
  // the key.
  const current = offered.find(({ name }) => name === chosen.name) ?? offered.at(0);
  // The lookup cannot fail as long as the choices hold every scope, so a new scope has to be added
  // there too.
  const scopeName = codeScopeChoices.find(([value]) => value === scope)![1];
  const hints: Record<CodeScope, string> = {
    global: 'Global codes are available to every project.',
    eps: 'EPS codes are available to every project under their EPS node.',
    project: `Project codes belong to ${schedule.projectCode} only.`,
  };

  // The new type is chosen only after it is saved. The result goes back to the input row, which
  // empties its field on success.
  const add = (type: CodeType) => {
    const isAdded = save({ now: type }, 'Activity codes');
    if (isAdded) choose(type.name);
    return isAdded;
  };
  return (
    <P6DialogFrame title="Activity Codes" width={1040}>
      <div className="code-scopes">
        <RadioGroup label="Code scope" inRow value={scope} options={codeScopeChoices} onChange={setScope} />
        <p className="muted">{hints[scope]}</p>
      </div>
      <ListWithDetails
        title={`${scopeName} activity codes`}
        entries={offered.map(({ name, epsNode, values }) => ({
          id: name,
          label: name,
          hint: `${scope === 'eps' && epsNode ? `${epsNode} · ` : ''}${counted(values.length, 'value')}`,
        }))}
        current={current?.name ?? null}
        onCurrent={choose}
        empty={noneYet('code types', 'Add one below.')}
        tools={<NewCodeType scope={scope} nodes={nodes} types={types} onAdd={add} />}
      >
        {current ? (
          <ActivityCodeType
            key={current.name === chosen.name ? chosen.choice : current.name}
            type={current}
            types={types}
            nodes={nodes}
            activities={schedule.activities}
            onSave={save}
            onRenamed={(name) => setChosen({ ...chosen, name })}
          />
        ) : (
          <EmptyList of={`${scope} activity codes`}>Add a code type such as Area, Discipline or Phase.</EmptyList>
        )}
      </ListWithDetails>
    </P6DialogFrame>
  );
}

interface NewCodeTypeProps {
  scope: CodeScope;
  /** The ids of the EPS nodes above the project, from the top. */
  nodes: readonly string[];
  /**
   * Types of every scope, not just the one on show, because a name may be used only once among
   * them.
   */
  types: readonly CodeType[];
  onAdd: (type: CodeType) => boolean;
}

function NewCodeType({ scope, nodes, types, onAdd }: NewCodeTypeProps) {
  const [typed, setTyped] = useState('');
  // Starts at the node nearest to the project; an empty text means that there is none.
  const [node, setNode] = useState(nodes.at(-1) ?? '');
  const name = typed.trim();
  // A node is required for the EPS scope alone. With no nodes, a new name can still be added as a
  // global or project type.
  const canAdd = name !== '' && !types.some((type) => type.name === name) && (scope !== 'eps' || node !== '');
  const add = () => {
    // A project type is stored without a scope field, and only an EPS type carries a node.
    const scoping = { project: {}, global: { scope: 'global' }, eps: { scope: 'eps', epsNode: node } } as const;
    if (onAdd({ name, ...scoping[scope], values: [] })) setTyped('');
  };
  // Without a node the Add button stays off in the EPS scope, so the hint tells what to do first.
  const hasNoPath = scope === 'eps' && nodes.length === 0;
  return (
    <AddRow
      className="field-row"
      action="Add"
      hint={hasNoPath ? 'Place the project in the EPS first (Project Details › General)' : undefined}
      canAdd={canAdd}
      onAdd={add}
    >
      <div className="stack">
        {scope === 'eps' && (
          <Select
            title="EPS node"
            value={node}
            options={nodes.map((id) => [id, id])}
            disabled={nodes.length === 0}
            onChange={setNode}
          />
        )}
        <TextInput title="New code type" placeholder="New code type" value={typed} onChange={setTyped} />
      </div>
    </AddRow>
  );
}

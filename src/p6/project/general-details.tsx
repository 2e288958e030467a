/*
 * Shows the main facts of a project as a form and turns each edit into a function from the current
 * schedule to a changed one, which goes out through editProject. The values are read from the
 * project prop. The component's own state is one flag, whether the name still follows the ID. The
 * priority goes through withPriority instead of the plain field change, and the EPS path is only
 * shown.
 */
import { useState } from 'react';
import { withFields } from '../../basics/unchanged';
import { parseIdName } from '../../core/company/eps-path';
import { defaultPriority, withPriority } from '../../core/edits/project-details';
import { projectStatusLabels } from '../../core/fields/labels';
import { proposedNames } from '../../core/schedule/names-in-files';
import type { ObsNode, Schedule } from '../../core/schedule/schedule';
import { choicesByName, labelChoices } from '../../ui/controls/choice-lists';
import { Select } from '../../ui/controls/choices';
import { Field, NumberInput, TextInput } from '../../ui/controls/fields';
import { editProject } from './edit-project';

const statuses = labelChoices(projectStatusLabels);

/** What the project is called, how it stands and who answers for it. */
export function GeneralDetails({ project }: { project: Schedule }) {
  // The defaults stand in for undefined only. A null obsId passes through and is turned into the
  // empty choice at its field.
  const {
    projectCode,
    projectName,
    projectStatus = 'active',
    obsId,
    obs = noObs,
    strategicPriority,
    eps = [],
  } = project;
  // Reports are titled with both, so a new project whose ID alone was typed would be handed on as "New Project".
  const [isNameProposed, setNameProposed] = useState(projectName === proposedNames.name);
  // The first key becomes the field name given to editProject, so key order matters: an ID that
  // carries the name along is still filed under projectCode.
  const change = (fields: Partial<Schedule>) =>
    editProject(Object.keys(fields)[0], (current) => withFields(current, fields));
  return (
    <div className="form-lines wide">
      <Field label="Project ID">
        <TextInput
          value={projectCode}
          onChange={(projectCode) => change({ projectCode, ...(isNameProposed && { projectName: projectCode }) })}
        />
      </Field>
      <Field label="Project Name">
        <TextInput
          value={projectName}
          onChange={(projectName) => {
            // Typing a name ends the following for as long as the form stays mounted, even if the
            // proposed name is typed back.
            setNameProposed(false);
            change({ projectName });
          }}
        />
      </Field>
      <Field label="Status">
        <Select value={projectStatus} options={statuses} onChange={(projectStatus) => change({ projectStatus })} />
      </Field>
      <Field label="Responsible Manager">
        <Select
          value={obsId ?? ''}
          options={choicesByName(obs, 'Enterprise')}
          onChange={(id) => change({ obsId: id || null })}
        />
      </Field>
      <Field label="Strategic Priority">
        <NumberInput
          min={1}
          max={10_000}
          value={strategicPriority ?? defaultPriority}
          onChange={(priority) => editProject('priority', (current) => withPriority(current, priority))}
        />
      </Field>
      <Field label="EPS">
        <output>{eps.map((node) => parseIdName(node).name).join(' / ') || '(top level)'}</output>
      </Field>
    </div>
  );
}

/**
 * One shared list, so that a project without obs does not get a new array at each render.
 */
const noObs: readonly ObsNode[] = [];

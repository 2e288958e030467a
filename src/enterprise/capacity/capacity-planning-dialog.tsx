/*
 * Sums the demand of the projects in a chosen portfolio and sets it against capacity by month, for
 * resources or for roles. The hook hands over projects as they are read, their demands are
 * gathered into one list, and the plan for the table is worked out from that list and the mode.
 * The status line and the table's empty text follow the same progress.
 */
import { useMemo, useState } from 'react';
import { counted } from '../../basics/texts';
import { type CapacityMode, capacityOfProjects, projectDemand } from '../../core/company/capacity';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { type Choice, Select } from '../../ui/controls/choices';
import { Field } from '../../ui/controls/fields';
import { PortfolioSelect } from '../stored-projects/portfolio-select';
import { outsideSumsNote, portfolioFigures, usePortfolioFigures } from '../stored-projects/use-portfolio-figures';
import './capacity.css';
import { noneYet } from '../../ui/controls/empty-list';
import { CapacityTable } from './capacity-table';

/**
 * Made once outside the component, so the hook gets the same function at each render.
 */
const demandOfProject = portfolioFigures(projectDemand);

const modes: readonly Choice<CapacityMode>[] = [
  ['resource', 'Resources'],
  ['role', 'Roles'],
];

/** Holds what projects ask of resources against what these can give. */
export function CapacityPlanningDialog() {
  const [portfolioId, setPortfolioId] = useState('');
  const [mode, setMode] = useState<CapacityMode>('resource');
  const { projects, isComplete, remark } = usePortfolioFigures(demandOfProject, portfolioId);
  // Projects marked isOutsideSums add nothing here, which is why demands can be shorter than
  // projects and the note at the foot appears. The memo keeps the list the same while only the
  // mode changes.
  const demands = useMemo(
    () => projects.flatMap(({ figures, isOutsideSums }) => (isOutsideSums ? [] : figures)),
    [projects],
  );
  const plan = useMemo(() => capacityOfProjects(demands, mode), [demands, mode]);
  // A project without a code is counted but not named: codes A, none and B give a count of 3 and
  // the text "A, B".
  const codes = demands.flatMap(({ projectCode }) => projectCode || []).join(', ') || 'none';
  // True only until the first demand arrives. After that the count grows while the rest is read.
  const isStarting = !isComplete && demands.length === 0;
  const found = isStarting ? 'Loading projects…' : `${counted(demands.length, 'project')}: ${codes}`;
  const rest = isStarting ? '' : remark;
  return (
    <P6DialogFrame title="Capacity Planning" help="capacity" width={1180}>
      <div className="capacity-choices">
        <PortfolioSelect value={portfolioId} onChange={setPortfolioId} all="All Projects" />
        <Field label="Show" className="inline">
          <Select value={mode} options={modes} onChange={setMode} />
        </Field>
        <p role="status" aria-busy={!isComplete} className="muted" title={found + rest}>
          <span>{found}</span>
          <span>{rest}</span>
        </p>
      </div>
      <CapacityTable
        plan={plan}
        head={mode === 'role' ? 'Role' : 'Resource'}
        empty={isComplete ? noneYet('resource demand', 'Assign resources to the activities of the projects.') : ''}
      />
      <p className="muted">
        Units per month across the projects (hover a cell for each project's share). Capacity is each resource's max
        units per hour, or those of its shift, × its calendar's working hours, counted once per resource ID, or per name
        where several share an ID; red marks months where demand is higher.
        {demands.length < projects.length && ` ${outsideSumsNote}`}
      </p>
    </P6DialogFrame>
  );
}

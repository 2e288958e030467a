import { Folder } from 'lucide-react';
import { formatShortDate } from '../../basics/time';
import type { ProjectTreeRow } from '../../core/company/project-tree';
import { formatNumber } from '../../core/fields/display';
import type { Schedule } from '../../core/schedule/schedule';
import { TreeCell } from '../../ui/controls/tree-cell';
import { PriorityField } from './priority-field';
import { extrasOf, type ProjectExtras, type ProjectListRow } from './project-extras';

/** The columns of the window, with their widths in pixels at the standard text size. */
export const columns = [
  { head: 'Project ID', width: 200 },
  { head: 'Project Name' },
  { head: 'Total Activities', width: 116, align: 'right' },
  { head: 'Strategic Priority', width: 126, align: 'right' },
  { head: 'Project Baseline', width: 140 },
  { head: 'Baseline Data Date', width: 138 },
  { head: 'Status', width: 164 },
] as const;

interface EpsCellsProps {
  node: ProjectTreeRow;
  isCollapsed: boolean;
  onToggle: () => void;
}

export function EpsCells({ node: { id, name, depth, activities }, isCollapsed, onToggle }: EpsCellsProps) {
  return (
    <>
      <td>
        <TreeCell depth={depth}>
          <button
            type="button"
            className="projects-toggle"
            aria-label={isCollapsed ? 'Expand' : 'Collapse'}
            // The arrows do the same for the row, which keeps the focus.
            tabIndex={-1}
            onMouseDown={(event) => event.preventDefault()}
            onClick={(event) => {
              event.stopPropagation();
              onToggle();
            }}
          >
            {isCollapsed ? '+' : '−'}
          </button>
          <span className="projects-node" aria-hidden>
            ◆
          </span>
          {id}
        </TreeCell>
      </td>
      <td>{name}</td>
      <td className="right">{formatNumber(activities)}</td>
      <td />
      <td />
      <td />
      <td />
    </>
  );
}

/** What is said of the projects that stand apart. */
export function ApartCells({ isReading }: { isReading: boolean }) {
  return (
    <td colSpan={columns.length} className="muted">
      {isReading
        ? 'Being read. They take their places in the EPS together, when all have been read.'
        : 'Could not be read'}
    </td>
  );
}

interface ProjectCellsProps {
  project: ProjectListRow;
  depth: number;
  /** The Project ID of the one that it reflects; none when that is no longer there. */
  sourceCode: string | undefined;
  isOpen: boolean;
  /** Whether Tab comes to the fields of this row. */
  isStop: boolean;
  /** None while the user may not change it. */
  onPriority: ((priority: number) => Promise<boolean>) | undefined;
}

export function ProjectCells({ project, depth, sourceCode, isOpen, isStop, onPriority }: ProjectCellsProps) {
  const { code, name, extras } = project;
  return (
    <>
      <td>
        <TreeCell depth={depth}>
          <Folder className="projects-folder" size={14} aria-hidden />
          {code}
        </TreeCell>
      </td>
      <td>{extras?.reflectionOf ? `${name} (reflection of ${sourceCode ?? 'deleted project'})` : name}</td>
      <td className="right">{extras && formatNumber(extras.activities)}</td>
      <td className="right">
        {extras && onPriority ? (
          <PriorityField code={code} priority={extras.priority} isStop={isStop} onChange={onPriority} />
        ) : (
          extras?.priority
        )}
      </td>
      <BaselineCells extras={extras} />
      <td>{isOpen && 'Open'}</td>
    </>
  );
}

interface UnsavedCellsProps {
  schedule: Schedule;
  /** None while something else is under way. */
  onSave: (() => void) | undefined;
}

/** The open project, as long as it is stored nowhere. */
export function UnsavedCells({ schedule, onSave }: UnsavedCellsProps) {
  const extras = extrasOf(schedule);
  return (
    <>
      <td>
        <TreeCell depth={0}>
          <Folder className="projects-folder" size={14} aria-hidden />
          {schedule.projectCode}
        </TreeCell>
      </td>
      <td>{schedule.projectName}</td>
      <td className="right">{formatNumber(extras.activities)}</td>
      <td className="right">{extras.priority}</td>
      <BaselineCells extras={extras} />
      <td>
        <button type="button" className="link" aria-disabled={!onSave} onClick={onSave}>
          Open, not saved – save
        </button>
      </td>
    </>
  );
}

function BaselineCells({ extras }: { extras: ProjectExtras | undefined }) {
  return (
    <>
      <td>{extras?.baseline}</td>
      <td>{formatShortDate(extras?.baselineDate)}</td>
    </>
  );
}

import { Folder } from 'lucide-react';
import type { ReactNode } from 'react';
import { formatDay } from '../../basics/dates';
import type { ProjectTreeRow } from '../../core/company/project-tree';
import { formatNumber } from '../../core/fields/display';
import type { Schedule } from '../../core/schedule/schedule';
import { TreeCell } from '../../ui/controls/tree-cell';
import { PriorityField } from './priority-field';
import { extrasOf, type ProjectListRow } from './project-extras';

/** The columns of the window, with their widths in pixels at the standard text size. */
export const columns = [
  { head: 'Project ID', width: 218 },
  { head: 'Project Name' },
  { head: 'Total Activities', width: 116, align: 'right' },
  { head: 'Strategic Priority', width: 126, align: 'right' },
  { head: 'Project Baseline', width: 140 },
  { head: 'Baseline Data Date', width: 138 },
  { head: 'Status', width: 164 },
] as const;

/** What the columns hold for a row, in their order; a single content stands across all of them. */
export type ProjectRowCells = readonly ReactNode[];

interface NodeCellsOptions {
  isCollapsed: boolean;
  onToggle: () => void;
}

export function epsCells(node: ProjectTreeRow, { isCollapsed, onToggle }: NodeCellsOptions): ProjectRowCells {
  const { id, name, depth, activities } = node;
  return [
    <TreeCell key="id" depth={depth}>
      <button
        type="button"
        className="projects-toggle offer"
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
      <b>{id}</b>
    </TreeCell>,
    <b key="name">{name}</b>,
    formatNumber(activities),
  ];
}

/** What is said of the projects that stand apart. */
export function apartCells(isReading: boolean): ProjectRowCells {
  const text = isReading
    ? 'Being read. They take their places in the EPS together, when all have been read.'
    : 'Could not be read';
  return [
    <span key="note" className="muted">
      {text}
    </span>,
  ];
}

interface ProjectCellsOptions {
  depth: number;
  /** The Project ID of the one that it reflects; none when that is no longer there. */
  sourceCode: string | undefined;
  isOpen: boolean;
  /** Whether Tab comes to the fields of this row. */
  isStop: boolean;
  /** None while the user may not change it. */
  onPriority: ((priority: number) => Promise<boolean>) | undefined;
}

export function projectCells(project: ProjectListRow, options: ProjectCellsOptions): ProjectRowCells {
  const { code, name, extras } = project;
  const { depth, sourceCode, isOpen, isStop, onPriority } = options;
  return [
    <ProjectCode key="id" code={code} depth={depth} />,
    extras?.reflectionOf ? `${name} (reflection of ${sourceCode ?? 'deleted project'})` : name,
    extras && formatNumber(extras.activities),
    extras && onPriority ? (
      <PriorityField key="priority" code={code} priority={extras.priority} isStop={isStop} onChange={onPriority} />
    ) : (
      extras?.priority
    ),
    extras?.baseline,
    formatDay(extras?.baselineDate),
    isOpen && 'Open',
  ];
}

/** The open project, as long as it is stored nowhere. It cannot be saved while something else is under way. */
export function unsavedCells(schedule: Schedule, onSave: (() => void) | undefined): ProjectRowCells {
  const extras = extrasOf(schedule);
  return [
    <ProjectCode key="id" code={schedule.projectCode} depth={0} />,
    schedule.projectName,
    formatNumber(extras.activities),
    extras.priority,
    extras.baseline,
    formatDay(extras.baselineDate),
    <button key="save" type="button" className="link" aria-disabled={!onSave} onClick={onSave}>
      Open, not saved<span className="offer"> – save</span>
    </button>,
  ];
}

function ProjectCode({ code, depth }: { code: string; depth: number }) {
  return (
    <TreeCell depth={depth}>
      <Folder className="projects-folder" size={14} aria-hidden />
      {code}
    </TreeCell>
  );
}

import type { ReactNode } from 'react';
import type { TrackedProject, TrackingBand } from '../../core/company/tracking/tracking-bands';
import type { FittedColumn } from '../../panes/fitted-columns';
import type { GridColumn } from '../../ui/controls/grid';
import { outsideSumsNote } from '../stored-projects/use-portfolio-figures';

/** What each view gets. */
export interface BandsProps {
  bands: readonly TrackingBand[];
  /** Whether the bands say anything: there can be one that holds all projects. */
  isGrouped: boolean;
}

/** A line of a view: a project, or without one the heading of its band. */
export interface TrackingLine {
  band: TrackingBand;
  project?: TrackedProject;
}

export function projectLines(bands: readonly TrackingBand[]): TrackingLine[] {
  return bands.flatMap((band) => band.projects.map((project) => ({ band, project })));
}

/** The projects, each band of them under its heading. */
export function linesWithHeadings({ bands, isGrouped }: BandsProps): TrackingLine[] {
  return isGrouped ? bands.flatMap((band) => [{ band }, ...projectLines([band])]) : projectLines(bands);
}

export function isBandHeading({ project }: TrackingLine): boolean {
  return !project;
}

export function lineKey({ band, project }: TrackingLine): string {
  return project ? `project ${project.id}` : `band ${band.key}`;
}

/** A column that is about the projects alone. */
export function projectColumn(
  head: string,
  width: number,
  cell: (project: TrackedProject) => ReactNode,
): GridColumn<TrackingLine> {
  return { head, width, cell: ({ project }) => project && cell(project) };
}

/** Says which project it is; the first column holds the label of a band too. */
export const identityColumns: readonly FittedColumn<TrackingLine>[] = [
  {
    head: 'Project ID',
    width: 110,
    text: ({ project }) => [project?.code, project?.isOutsideSums && outsideSums].filter(Boolean).join(' '),
    cell: ({ band, project }) => (project ? <ProjectId project={project} /> : band.label),
  },
  projectColumn('Project Name', 220, ({ name }) => name),
];

const outsideSums = '(not in totals)';

function ProjectId({ project: { code, isOutsideSums } }: { project: TrackedProject }) {
  if (!isOutsideSums) return code;
  return (
    <>
      {code}{' '}
      <span className="muted" title={outsideSumsNote}>
        {outsideSums}
      </span>
    </>
  );
}

import type { LayoutMode } from './app-config';
import { configStore } from './config-store';

/** The words of one layout for what all of them show. */
export interface TermSet {
  modeName: string;
  activity: string;
  activities: string;
  activityId: string;
  activityName: string;
  wbs: string;
  dataDate: string;
  totalFloat: string;
  freeFloat: string;
  originalDuration: string;
  remainingDuration: string;
  percentComplete: string;
  predecessors: string;
  successors: string;
  relationship: string;
  baseline: string;
  schedule: string;
  resources: string;
  constraint: string;
  milestone: string;
  project: string;
  projects: string;
  playbackDate: string;
  durationUnit: string;
}

const layoutTerms: Record<LayoutMode, TermSet> = {
  p6: {
    modeName: 'P6 style',
    activity: 'Activity',
    activities: 'Activities',
    activityId: 'Activity ID',
    activityName: 'Activity Name',
    wbs: 'WBS',
    dataDate: 'Data Date',
    totalFloat: 'Total Float',
    freeFloat: 'Free Float',
    originalDuration: 'Original Duration',
    remainingDuration: 'Remaining Duration',
    percentComplete: 'Physical % Complete',
    predecessors: 'Predecessors',
    successors: 'Successors',
    relationship: 'Relationship',
    baseline: 'Baseline',
    schedule: 'Schedule',
    resources: 'Resources',
    constraint: 'Primary Constraint',
    milestone: 'Milestone',
    project: 'Project',
    projects: 'Projects',
    playbackDate: 'Timescale date',
    durationUnit: 'd',
  },
  msp: {
    modeName: 'MS Project style',
    activity: 'Task',
    activities: 'Tasks',
    activityId: 'ID',
    activityName: 'Task Name',
    wbs: 'Outline',
    dataDate: 'Status Date',
    totalFloat: 'Total Slack',
    freeFloat: 'Free Slack',
    originalDuration: 'Duration',
    remainingDuration: 'Remaining Duration',
    percentComplete: '% Complete',
    predecessors: 'Predecessors',
    successors: 'Successors',
    relationship: 'Link',
    baseline: 'Baseline',
    schedule: 'Calculate',
    resources: 'Resource Names',
    constraint: 'Constraint Type',
    milestone: 'Milestone',
    project: 'Project',
    projects: 'Projects',
    playbackDate: 'Date',
    durationUnit: ' days',
  },
  '4d': {
    modeName: '4D style',
    activity: 'Task',
    activities: 'Tasks',
    activityId: 'Task ID',
    activityName: 'Task Name',
    wbs: 'WBS',
    dataDate: 'Data Date',
    totalFloat: 'Total Float',
    freeFloat: 'Free Float',
    originalDuration: 'Planned Duration',
    remainingDuration: 'Remaining Duration',
    percentComplete: '% Complete',
    predecessors: 'Predecessors',
    successors: 'Successors',
    relationship: 'Dependency',
    baseline: 'Baseline',
    schedule: 'Reschedule',
    resources: 'Resources',
    constraint: 'Constraint',
    milestone: 'Milestone',
    project: 'Project',
    projects: 'Projects',
    playbackDate: 'Focus date',
    durationUnit: 'd',
  },
};

/** The words of the layout in use. */
export function useTerms(): TermSet {
  return layoutTerms[configStore.useValue(({ config }) => config.mode)];
}

/** What a user reads where the layout is chosen. */
interface LayoutCard {
  title: string;
  blurb: string;
  points: string[];
}

export const layoutModes: Record<LayoutMode, LayoutCard> = {
  p6: {
    title: 'P6 style',
    blurb: "Laid out like Primavera P6 Professional's Activities window.",
    points: [
      'Menu bar, Directory bar left, Command bar right',
      'Activity table and Gantt with WBS bands',
      'Activity Details tabs: General, Status, Resources, Predecessors, Successors, Codes',
      'Schedule, data date and total float as in P6',
    ],
  },
  msp: {
    title: 'MS Project style',
    blurb: "Laid out like Microsoft Project's Gantt Chart view.",
    points: [
      'Ribbon: Task, Resource, Report, Project, View',
      'Timeline above the Gantt Chart',
      'Row numbers, Duration, Predecessors, Resource Names',
      'Task Form (Details), Tracking Gantt and Resource Usage',
    ],
  },
  '4d': {
    title: '4D style',
    blurb: 'Model-first, for 4D planning and reviews.',
    points: [
      '3D model in the middle',
      'Gantt on the left, linking tools on the right',
      'Timeline with play controls along the bottom',
      'Linking, profiles and paths one click away',
    ],
  },
};

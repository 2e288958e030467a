import type { LayoutMode } from './app-config';
import { configStore, useShownLayout } from './config-store';

/*
 * What lies below the stores is handed the words that it needs. Files and dashboards speak of activities to everybody: their
 * readers use all layouts.
 */

/** The words of one layout for what all of them show. */
export interface TermSet {
  activity: string;
  activities: string;
  activityId: string;
  wbs: string;
  dataDate: string;
  totalFloat: string;
  percentComplete: string;
  schedule: string;
  project: string;
  projects: string;
  playbackDate: string;
}

const layoutTerms: Record<LayoutMode, TermSet> = {
  p6: {
    activity: 'Activity',
    activities: 'Activities',
    activityId: 'Activity ID',
    wbs: 'WBS',
    dataDate: 'Data Date',
    totalFloat: 'Total Float',
    percentComplete: 'Physical % Complete',
    schedule: 'Schedule',
    project: 'Project',
    projects: 'Projects',
    playbackDate: 'Timescale date',
  },
  msp: {
    activity: 'Task',
    activities: 'Tasks',
    activityId: 'ID',
    wbs: 'Outline',
    dataDate: 'Status Date',
    totalFloat: 'Total Slack',
    percentComplete: '% Complete',
    schedule: 'Calculate',
    project: 'Project',
    projects: 'Projects',
    playbackDate: 'Date',
  },
  '4d': {
    activity: 'Task',
    activities: 'Tasks',
    activityId: 'Task ID',
    wbs: 'WBS',
    dataDate: 'Data Date',
    totalFloat: 'Total Float',
    percentComplete: '% Complete',
    schedule: 'Reschedule',
    project: 'Project',
    projects: 'Projects',
    playbackDate: 'Focus date',
  },
};

/** The words of the layout in use. */
export function useTerms(): TermSet {
  return layoutTerms[useShownLayout()];
}

/** What a layout calls things in its sentences: status lines, questions, undo steps, notes. */
export interface Words {
  activity: string;
  activities: string;
  /** With its article. */
  anActivity: string;
  /** The column by which files, models and links know an activity. */
  activityId: string;
  relationship: string;
  dataDate: string;
  totalFloat: string;
  float: string;
  /** The command that schedules the project. */
  schedule: string;
  /** The command that stores it. */
  save: string;
  /** Says where resources get their limits. */
  setLimits: string;
}

/** What stands over columns and on tabs, as sentences have it. */
function inSentences({ activity, activities, activityId, dataDate, totalFloat }: TermSet) {
  const one = activity.toLowerCase();
  return {
    activity: one,
    activities: activities.toLowerCase(),
    anActivity: `${/^[aeiou]/.test(one) ? 'an' : 'a'} ${one}`,
    activityId,
    dataDate: dataDate.toLowerCase(),
    totalFloat: totalFloat.toLowerCase(),
  };
}

const layoutWords: Record<LayoutMode, Words> = {
  p6: {
    ...inSentences(layoutTerms.p6),
    relationship: 'relationship',
    float: 'float',
    schedule: 'Schedule',
    save: 'Commit',
    setLimits: 'Set limits in the Resources window.',
  },
  msp: {
    ...inSentences(layoutTerms.msp),
    // Its "ID" is the number of a row, which changes.
    activityId: 'Activity ID',
    relationship: 'link',
    float: 'slack',
    schedule: 'Calculate Project',
    save: 'Save',
    // The sheet shows 100% where there is none.
    setLimits: 'Type limits into the Resource Sheet, even 100%.',
  },
  '4d': {
    ...inSentences(layoutTerms['4d']),
    // Its links are those between the model and the tasks.
    relationship: 'relationship',
    float: 'float',
    schedule: 'Reschedule',
    save: 'Save',
    setLimits: 'Set limits in the Resources window of the P6 layout.',
  },
};

/** The words for a sentence that several layouts can show, as in `counted(3, words().activity)`. */
export function words(): Words {
  return layoutWords[configStore.getState().config.mode];
}

/** The same for what is drawn. */
export function useWords(): Words {
  return layoutWords[useShownLayout()];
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

import {
  CalendarClock,
  CalendarRange,
  ChartGantt,
  Columns3,
  FileCog,
  FileSpreadsheet,
  FileText,
  Funnel,
  GitCompare,
  Globe,
  Group,
  LayoutTemplate,
  type LucideIcon,
  Scale,
  SlidersHorizontal,
  SpellCheck,
  UserCog,
} from 'lucide-react';
import { type Command, hasProject } from '../commands/command';
import { type P6DialogId, p6UiStore } from '../state/p6-ui-store';

function opening(dialog: P6DialogId, label: string, icon: LucideIcon): Command {
  return { label, icon, action: 'Opening the dialog', run: () => p6UiStore.getState().open(dialog) };
}

export const openLayouts = opening('layouts', 'Layout: Open…', LayoutTemplate);
export const openColumns = opening('columns', 'Columns…', Columns3);
export const openFilters = opening('filters', 'Filters…', Funnel);
export const openGroupAndSort = opening('groupSort', 'Group and Sort…', Group);
export const openBarOptions = opening('bars', 'Bar Chart Options…', ChartGantt);
export const openTimescale = opening('timescale', 'Timescale…', CalendarRange);
export const openPreferences = opening('preferences', 'User Preferences…', UserCog);

export const openPageSetup: Command = { ...opening('pageSetup', 'Page Setup…', FileCog), enabled: hasProject };

export const openSchedule: Command = {
  ...opening('scheduleRun', 'Schedule…', CalendarClock),
  keys: ['F9'],
  inFields: 'always',
  enabled: hasProject,
};

export const openScheduleOptions: Command = {
  ...opening('scheduleOptions', 'Schedule Options…', SlidersHorizontal),
  enabled: hasProject,
};

export const openScheduleLog: Command = {
  ...opening('scheduleLog', 'Schedule Log…', FileText),
  enabled: hasProject,
};

export const openLeveling: Command = {
  ...opening('level', 'Level Resources…', Scale),
  keys: ['F10'],
  inFields: 'always',
  enabled: hasProject,
};

export const openSpelling: Command = { ...opening('spelling', 'Spell Check…', SpellCheck), enabled: hasProject };

export const openPublishWebSite: Command = {
  ...opening('publishSite', 'Publish Project Web Site…', Globe),
  enabled: hasProject,
};

export const openClaimDigger: Command = {
  ...opening('claimDigger', 'Claim Digger (compare schedules)…', GitCompare),
  enabled: hasProject,
};

export const openExcelImport: Command = {
  ...opening('excelImport', 'Import from Excel…', FileSpreadsheet),
  enabled: hasProject,
};

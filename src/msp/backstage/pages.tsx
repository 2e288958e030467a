/*
 * Holds the contents of the File page as plain data, which the Backstage component turns into
 * buttons and tiles. Each entry becomes a button in the order of the list, and its content decides
 * what a press does: a page is shown beside the buttons, while a command closes the File page and
 * runs. The tiles of a page also lead to commands, which are defined elsewhere and only get a
 * title and a note here. No state is kept in the list, so one constant serves however often the
 * page is opened.
 */
import type { ReactNode } from 'react';
import type { Command } from '../../commands/command';
import { exportCsv, exportMspdi, exportXer } from '../../commands/files/export-schedule';
import { importSchedule, newFromSchedule } from '../../commands/files/import-schedule';
import { newProject } from '../../commands/files/new-project';
import { openProjectFile, saveProjectFile } from '../../commands/files/project-file';
import { sampleCommand } from '../../commands/files/samples';
import { importP6, openProjectList, saveAsNew, saveProject } from '../../commands/files/stored-projects';
import { openSettings } from '../../commands/settings';
import {
  openProjectInformation,
  openProjectOptions,
  openProjectStatistics,
  openWorkingTime,
} from '../dialogs/dialog-commands';
import { printFromFilePage, printProject } from '../printing/print-view';
import { PrintSettings } from './print-settings';
import { ProjectFacts } from './project-facts';

/** An entry of the File page. It leads to a page, or does something at once. */
export interface BackstageEntry {
  /**
   * Also the identity of the entry: it is the React key, the value remembered as chosen and what
   * the page is looked up by, so no two entries may share one. Backstage starts with the literal
   * titles 'Info' and 'New', which have to be changed there too if they are renamed here.
   */
  title: string;
  /**
   * Without an open project the button is marked as disabled and ignores clicks. When this is left
   * out, the entry can be pressed at any time.
   */
  needsProject?: true;
  /**
   * The two are told apart by whether there is a 'run' in the object, so a page must never get a
   * member of that name.
   */
  content: BackstagePage | Command;
}

interface BackstagePage {
  tiles: readonly BackstageTile[];
  /** They lie side by side. */
  isWide?: true;
  /** What stands above and below them. */
  intro?: ReactNode;
  /**
   * The element is created once with the list but mounted anew whenever its page is shown, so the
   * component starts with fresh state each time.
   */
  settings?: ReactNode;
  /** What stands beside them. */
  facts?: ReactNode;
}

/** The face of a command on a page. */
export interface BackstageTile {
  /**
   * Serves as the React key among the tiles of its page, so it must differ from the others there.
   */
  title: string;
  /** A function where it names the place in which projects are kept. */
  note: string | ((place: string) => string);
  /**
   * Supplies the icon and decides whether the tile is enabled. The same command may stand on
   * several pages, as exportXer does under Save As and Export.
   */
  command: Command;
}

const importNote = 'P6 .xer or MS Project .xml (File › Save As › XML in MS Project)';

/**
 * With no project open, New, Open and Options remain usable. New must stay among them, because it
 * is the page shown first in that case. Save is the one entry that runs a command instead of
 * showing a page.
 */
export const backstageEntries: readonly BackstageEntry[] = [
  {
    title: 'Info',
    needsProject: true,
    content: {
      tiles: [
        {
          title: 'Project Information',
          note: 'Start and finish dates, status date, calendar and priority.',
          command: openProjectInformation,
        },
        {
          title: 'Project Statistics',
          note: 'Current, baseline and actual dates, work and cost.',
          command: openProjectStatistics,
        },
        { title: 'Change Working Time', note: 'Calendars, holidays and work weeks.', command: openWorkingTime },
      ],
      facts: <ProjectFacts />,
    },
  },
  {
    title: 'New',
    content: {
      isWide: true,
      tiles: [
        { title: 'Blank Project', note: 'An empty plan to type tasks into', command: newProject },
        { title: '220 kV GIS Substation', note: 'Sample project (UAE)', command: sampleCommand('gis') },
        { title: 'RC Building', note: 'Small sample project', command: sampleCommand('rc') },
        {
          title: 'New from an existing schedule…',
          note: 'P6 XER or Microsoft Project XML',
          command: newFromSchedule,
        },
      ],
    },
  },
  {
    title: 'Open',
    content: {
      tiles: [
        { title: 'Projects', note: (place) => `Open a project from ${place}`, command: openProjectList },
        { title: 'Browse', note: 'Open a Vantrel project file (.vantrel.json)', command: openProjectFile },
        { title: 'Import XER / Microsoft Project XML', note: importNote, command: importSchedule },
        { title: 'Import from P6', note: 'Pull a project from a P6 connection', command: importP6 },
      ],
    },
  },
  { title: 'Save', needsProject: true, content: saveProject },
  {
    title: 'Save As',
    needsProject: true,
    content: {
      tiles: [
        { title: 'Save as new project', note: (place) => `A copy in ${place}`, command: saveAsNew },
        { title: 'Microsoft Project XML (*.xml)', note: 'Opens in MS Project 2010 and later', command: exportMspdi },
        { title: 'Primavera P6 XER (*.xer)', note: 'Import into P6 Professional or EPPM', command: exportXer },
        {
          title: 'Vantrel project file (*.vantrel.json)',
          note: 'Schedule, model links and settings',
          command: saveProjectFile,
        },
      ],
    },
  },
  {
    title: 'Print',
    needsProject: true,
    content: {
      intro: <p>Prints the current view with all of its rows. The Gantt chart is fitted to the width of the page.</p>,
      isWide: true,
      tiles: [{ title: 'Print', note: 'Current view', command: printFromFilePage }],
      settings: <PrintSettings />,
    },
  },
  {
    title: 'Export',
    needsProject: true,
    content: {
      tiles: [
        { title: 'Create PDF/XPS Document', note: 'Print the current view to PDF', command: printProject },
        { title: 'Save Project as File: XML', note: 'Microsoft Project XML', command: exportMspdi },
        { title: 'Save Project as File: Excel (CSV)', note: 'Task list for Excel', command: exportCsv },
        { title: 'Save Project as File: XER', note: 'Primavera P6', command: exportXer },
      ],
    },
  },
  {
    title: 'Options',
    content: {
      tiles: [
        {
          title: 'Project Options',
          note: 'New task mode, calculation, currency, critical slack',
          command: openProjectOptions,
        },
        { title: 'Vantrel Settings', note: 'Interface, data, P6 connections, email, users', command: openSettings },
      ],
    },
  },
];

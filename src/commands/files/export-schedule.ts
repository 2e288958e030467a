import { FileCode, FileOutput, FileSpreadsheet } from 'lucide-react';
import { isMadeId } from '../../basics/ids';
import { type AsyncSteps, type Steps, stages } from '../../basics/steps';
import { counted } from '../../basics/texts';
import { withSettings } from '../../basics/unchanged';
import { unreadableExpenses } from '../../core/cost/expenses';
import { mapActivities } from '../../core/edits/change-activities';
import { asOneProjectInSteps } from '../../core/edits/one-project';
import type { Activity } from '../../core/schedule/activity';
import { countedActivities } from '../../core/schedule/counted';
import { isFromMsProject } from '../../core/schedule/lookups';
import { statusDateOf } from '../../core/schedule/own-project';
import type { Schedule } from '../../core/schedule/schedule';
import { xerSourceOf } from '../../core/schedule/xer-source';
import { writeScheduleCsvInSteps } from '../../interchange/csv';
import { leftOutOfMspXml, leftOutOfXer } from '../../interchange/left-out';
import { withNextExport } from '../../interchange/update/known-in-p6';
import { expensesOfActivities } from '../../interchange/xer/write-costs';
import { exportXerInSteps } from '../../interchange/xer/write-schedule';
import { fileParts, saveBlob } from '../../platform/files';
import { projectStore } from '../../state/project-store';
import { words } from '../../state/terms';
import { markAsNumbered } from '../../state/unsaved-work';
import { finishAutomaticRun } from '../automatic-scheduling';
import { type Command, hasProject } from '../command';
import { announceWork, laterChangesNote } from '../long-work';
import { fewerDatesNotes, nowOneNote } from './one-project-notes';

export const exportXer = exportSchedule({
  label: 'P6 XER',
  icon: FileOutput,
  ending: '-vantrel.xer',
  type: 'application/octet-stream',
  *write(schedule, onPart, onKept) {
    // P6 takes them as one project, in which it wants no Activity ID twice. The open ones keep theirs.
    const [joining, writing, keeping] = stages([1, 8, 1]);
    const project = yield* joining(asOneProjectInSteps(schedule));
    const { lostCharacters, sentXer } = yield* writing(exportXerInSteps(project, onPart));
    if (project === schedule) {
      // Another export may have ended since this one was asked for.
      const sent = yield* keeping(withNextExport(projectStore.getState().schedule ?? {}, sentXer));
      onKept(({ keepExports }) => keepExports(sent));
    }
    return xerStatus(project, lostCharacters, [...nowOneNote(schedule), ...fewerDatesNotes(schedule, 'the file')]);
  },
});

export const exportCsv = exportSchedule({
  label: 'CSV (Excel)',
  icon: FileSpreadsheet,
  ending: '.csv',
  type: 'text/csv',
  *write(schedule, onPart) {
    // Without the byte-order mark, Excel garbles all but plain English letters.
    onPart('\ufeff');
    yield* writeScheduleCsvInSteps(schedule, onPart);
    return 'CSV exported.';
  },
});

export const exportMspdi = exportSchedule({
  label: 'MS Project XML',
  icon: FileCode,
  ending: '.xml',
  type: 'application/xml',
  async *write(schedule, onPart, onKept) {
    const { writeMspXmlInSteps } = await import('../../interchange/mspdi/write-schedule');
    const [joining, writing] = stages([1, 9]);
    const project = yield* joining(asOneProjectInSteps(schedule));
    const uids = yield* writing(writeMspXmlInSteps(project, onPart));
    onKept(({ amend }) => {
      amend((open) => withUids(open, uids));
      const numbered = schedule.activities.find(({ id, mspUid }) => mspUid === undefined && uids.has(id));
      if (numbered) markAsNumbered(numbered);
    });
    const done =
      'Saved as Microsoft Project XML. In MS Project use File › Open, choose XML Format, and open it as a new project.';
    const { activity, activityId } = words();
    const leftOut = leftOutNote(leftOutOfMspXml(project, activity, activityId));
    return [done, ...fewerDatesNotes(schedule, 'the file', statusDateOf), ...leftOut].join(' ');
  },
});

type OpenProject = ReturnType<typeof projectStore.getState>;

interface FileKind extends Pick<Command, 'label' | 'icon'> {
  ending: string;
  type: string;
  /**
   * Hands on the file part by part, and what the open project keeps of it, so that it knows its activities again when they
   * come back; the result is what the status line says then. It is called at once, and its steps are taken when their turn
   * comes.
   */
  write: (
    schedule: Schedule,
    onPart: (part: BlobPart) => void,
    onKept: (keep: (project: OpenProject) => void) => void,
  ) => Steps<string> | AsyncSteps<string>;
}

/** The command that offers the open schedule, as it is at that moment, as a file that is named after the project. */
export function exportSchedule({ ending, type, write, ...face }: FileKind): Command {
  return {
    ...face,
    enabled: hasProject,
    action: 'Export',
    run: async () => {
      finishAutomaticRun();
      const { schedule, session, setStatus } = projectStore.getState();
      if (!schedule) return;
      const name = `${schedule.projectCode || 'project'}${ending}`;
      const file = fileParts();
      let keep: ((project: OpenProject) => void) | undefined;
      const steps = write(schedule, file.add, (kept) => {
        keep = kept;
      });
      await announceWork(`Writing ${name}…`, async (run) => {
        const done = await run(steps);
        saveBlob(name, await file.blob(type));
        setStatus(projectStore.getState().schedule === schedule ? done : `${done} ${laterChangesNote}`);
        if (projectStore.getState().session === session) keep?.(projectStore.getState());
      });
    },
  };
}

/** A project whose tasks have unique ids: their own, else those that a file has dealt out to them. */
function withUids(schedule: Schedule, uids: ReadonlyMap<string, number>): Schedule {
  // Where all others came with the numbers of a file, it may take the name to know one that was added here.
  const isKnownByName = ({ id }: Activity) => isFromMsProject(schedule) && isMadeId(id);
  return mapActivities(schedule, (activity) =>
    withSettings(activity, {
      mspUid: activity.mspUid ?? uids.get(activity.id),
      mspName: isKnownByName(activity) ? activity.name : undefined,
    }),
  );
}

/** What to do with an XER file, and what it could not take as it is. */
function xerStatus(schedule: Schedule, lostCharacters: number, notes: readonly string[]): string {
  const done = xerSourceOf(schedule)
    ? "XER exported. In P6 use File > Import > XER and choose 'Update Existing Project' to bring the dates back."
    : 'XER exported as a new P6 project.';
  const status = [done, ...notes];
  if (lostCharacters > 0)
    status.push(
      `${counted(lostCharacters, 'character that an XER file cannot hold was', 'characters that an XER file cannot hold were')} written as "?".`,
    );
  const idle = schedule.activities.length - countedActivities(schedule.activities).length;
  if (idle > 0)
    status.push(`P6 knows no inactive ${words().activities}: ${idle} in the file will count there like any other.`);
  status.push(...leftOutNote(leftOutOfXer(schedule, words().activity)));
  const unreadable = unreadableExpenses(expensesOfActivities(schedule));
  if (unreadable.length > 0) {
    const first = unreadable[0].values['Expense Item'];
    status.push(
      `${counted(unreadable.length, 'expense has an amount', 'expenses have an amount')} that cannot be read${first ? ` (first: "${first}")` : ''}; ` +
        'the file keeps the amount it had, or 0 for a new expense.',
    );
  }
  return status.join(' ');
}

function leftOutNote(kinds: readonly string[]): string[] {
  return kinds.length > 0 ? [`Not written: ${kinds.join(', ')}. Save a project file to keep them.`] : [];
}

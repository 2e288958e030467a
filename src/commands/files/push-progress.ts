/*
 * Defines the command that sends the progress of the open project to P6 through the configured
 * backend. Once the user agrees, the schedule is stripped of its file tables, what they tell of
 * imported progress is added in short form, and the backend's answer becomes the status line. A
 * push that fails is not caught here but passes on to whoever runs the command.
 */
import { Upload } from 'lucide-react';
import { counted } from '../../basics/texts';
import { withoutFileTables } from '../../core/schedule/xer-source';
import { changedInP6Note, notSentNote, type P6PushResult } from '../../interchange/team/connections';
import { importedProgress } from '../../interchange/xer/imported-progress';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { words } from '../../state/terms';
import { runInSteps } from '../../ui/timing';
import type { Command } from '../command';
import { showProgress } from '../long-work';
import { scheduleIfConfirmed } from '../questions';

/** There only for a project that came from P6 EPPM: nothing else of P6 takes progress. */
export const pushP6: Command = {
  label: 'Update P6',
  icon: Upload,
  offered: ({ schedule }) => schedule?.p6Source?.kind === 'eppm',
  action: 'P6 update',
  run: pushProgressToP6,
};

async function pushProgressToP6(): Promise<void> {
  const code = projectStore.getState().schedule?.projectCode;
  const schedule = await scheduleIfConfirmed(
    `Send progress (actual dates, % complete, remaining duration) for ${code} back to P6?`,
  );
  // Ends without a push when there is no confirmed schedule, and narrows `p6Source` for the call
  // below.
  if (!schedule?.p6Source) return;
  const { backend } = configStore.getState();
  const onProgress = showProgress(`Sending progress for ${code} to P6…`);
  // The tables are the larger part of a project, and what they tell of its progress is soon said.
  const { reflectionOf, ...project } = withoutFileTables(schedule);
  // Needs the full `schedule`: `project` has already lost the tables this is read from.
  const imported = await runInSteps(importedProgress(schedule));
  // Without a result the key is left out altogether, not sent as undefined.
  const sent = { ...project, ...(imported && { importedProgress: imported }) };
  const answer = await backend.p6Push(schedule.p6Source.connectionId, sent, onProgress);
  projectStore.getState().setStatus(outcomeOf(answer));
}

function outcomeOf(answer: P6PushResult): string {
  // Has to come first: an answer that awaits approval carries no `updated` or `skipped` to report.
  if ('pendingApproval' in answer) {
    return 'Sent for approval: an admin reviews the change in Settings > Security before it goes to P6.';
  }
  // The notes are spread as lists, so an empty one leaves no gap: 12 updated and none skipped
  // gives "Sent progress for 12 tasks to P6. Reschedule in P6 (F9)."
  return [
    `Sent progress for ${counted(answer.updated, words().activity)} to P6.`,
    ...notSentNote('new in Vantrel, use XER', answer.skipped),
    ...changedInP6Note(answer),
    'Reschedule in P6 (F9).',
  ].join(' ');
}

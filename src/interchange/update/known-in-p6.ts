import { type Steps, stages } from '../../basics/steps';
import { isFromMsProject } from '../../core/schedule/lookups';
import type { Schedule, XerTables } from '../../core/schedule/schedule';
import { xerSourceOf } from '../../core/schedule/xer-source';
import { readXerScheduleInSteps } from '../xer/read-schedule';

/** The open project as P6 knows it: as it was sent there last, and as it came from there before. */
export interface KnownInP6 {
  sent?: Schedule | undefined;
  came?: Schedule | undefined;
}

/** The newest first. */
export const issuesOf = ({ sent, came }: KnownInP6): Schedule[] => [sent, came].filter((issue) => issue !== undefined);

/** Reads the open project as P6 knows it, which takes the longest of an update; nothing of one that P6 has never seen. */
export function* olderIssueInSteps(open: Schedule, imported: Schedule): Steps<KnownInP6> {
  if (isFromMsProject(imported)) return {};
  const { projectId, sentXer } = open;
  const [came, sent] = [xerSourceOf(open), sentXer && xerSourceOf({ sourceXer: sentXer, projectId })];
  const [ofCame, ofSent] = stages([came ? 1 : 0, sent ? 1 : 0]);
  const read = (tables: XerTables) => readXerScheduleInSteps({ ...tables, TASKPRED: [] }, { projectId });
  return { sent: sent ? yield* ofSent(read(sent)) : undefined, came: came ? yield* ofCame(read(came)) : undefined };
}

/*
 * Checks which data date is left when a schedule from P6, dated May throughout, is imported over a
 * project whose progress was recorded later. The date has to go with the progress that P6 has, not
 * with the old date in its file. Before each test, the plan is imported without progress, and
 * September is then recorded with two activities complete and a third begun.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { at, exampleProject } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { exportXer } from '../../interchange/xer/write-schedule';
import { projectStore } from '../../state/project-store';
import { askBeforeLoss, askToConfirm } from '../../ui/dialogs/questions';
import { enterMemoryPlace } from '../database/memory-place.fixture';
import { createReflection, mergeOpenReflection } from '../database/reflections';
import { importScheduleBytes } from './import-schedule';
import { openProjectFromBackend } from './open-from-backend';
import { saveProjectToBackend } from './save-to-backend';

vi.mock('../../ui/dialogs/questions');
vi.stubGlobal('document', { hidden: true });

const open = () => projectStore.getState().schedule!;
const [may, september, october] = [at('2026-05-04'), at('2026-09-01'), at('2026-10-01')];

/** A project of which some activities are complete, and the next has some hours left. */
function withProgress(schedule: Schedule, complete: number, left = 40): Schedule {
  // With 2 complete and 16 hours left, places 0 and 1 are finished, place 2 is at 100 - 16 × 2.5 =
  // 60 percent, and the rest come back as they were. The default of 40 hours left puts no activity
  // in progress.
  const activities = schedule.activities.map((activity, place) => {
    const actualStart = may + place * 24 * 3_600_000;
    const begun = { ...activity, actualStart, start: actualStart };
    if (place < complete)
      return {
        ...begun,
        status: 'complete' as const,
        percentComplete: 100,
        remainingDurationHours: 0,
        actualFinish: actualStart + 8 * 3_600_000,
      };
    return place === complete && left < 40
      ? { ...begun, status: 'in-progress' as const, percentComplete: 100 - left * 2.5, remainingDurationHours: left }
      : activity;
  });
  return { ...schedule, activities };
}

/** Takes what P6 has, where nobody has scheduled since May. */
function takeFromP6(complete: number, left?: number): Promise<void> {
  const plan = exampleProject({ A: {}, B: {}, C: {}, D: {}, E: {}, F: {} }, [], { dataDate: may });
  return importScheduleBytes('plan.xer', exportXer(withProgress(plan, complete, left)).bytes);
}

function record(dataDate: number, complete: number, left?: number): void {
  projectStore.getState().commit({ ...withProgress(open(), complete, left), dataDate }, 'Update Progress');
}

beforeEach(async () => {
  vi.resetAllMocks();
  // The reset has taken the mocks' answers away, so they are given again before the first import.
  vi.mocked(askToConfirm).mockResolvedValue(true);
  vi.mocked(askBeforeLoss).mockResolvedValue(true);
  projectStore.setState({ schedule: null });
  await takeFromP6(0);
  record(september, 2, 16);
});

test('the data date goes with the progress that P6 has', async () => {
  const dates: (number | null)[] = [];
  const take = async (complete: number, left?: number) => {
    await takeFromP6(complete, left);
    dates.push(open().dataDate);
  };
  await take(2, 16);
  await take(2, 24);
  // October is recorded with five complete. P6 still has two and a begun third, so the date falls
  // back to September, and then to May once P6 has no progress.
  record(october, 5);
  await take(2, 24);
  await take(0);
  expect(dates).toEqual([september, september, september, may]);
});

test('progress of work that P6 does not have says nothing of that there', async () => {
  const own = exampleProject({ X: {}, Y: {}, Z: {}, W: {} }).activities;
  // These four are complete, but P6 has none of them. Their progress must not count as something
  // that P6 lacks, or September could not stand.
  const { activities } = withProgress({ ...open(), activities: own }, 4);
  projectStore.getState().commit({ ...open(), activities: [...open().activities, ...activities] }, 'Add');
  await takeFromP6(2, 16);
  expect(open().dataDate).toBe(september);
});

test.each(['source', 'copy'])('a merge leaves the data date to which the %s has moved on', async (side) => {
  const place = enterMemoryPlace({ source: open() });
  await createReflection('source');
  const [source, copy] = place.ids();
  // Both sides take the same progress from P6 and are stored, so they are level before one of them
  // records October.
  for (const id of [source, copy]) {
    await openProjectFromBackend(id);
    await takeFromP6(2, 16);
    await saveProjectToBackend();
  }
  await openProjectFromBackend(side === 'source' ? source : copy);
  record(october, 5);
  await saveProjectToBackend();
  // The merge starts from the copy, whichever side has moved on, and the source has to end with
  // October either way.
  await openProjectFromBackend(copy);
  await mergeOpenReflection();
  expect(vi.mocked(askBeforeLoss).mock.lastCall?.[0]).toMatch(/since it was copied stay\.$/);
  expect(place.schedule('source').dataDate).toBe(october);
});

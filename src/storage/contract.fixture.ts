/*
 * Runs one vitest suite against a storage backend, so that each kind of place is held to the same
 * rules. The caller hands in a function that opens an empty place for two users, and a fresh pair
 * is opened before each test. Tests mostly write through one user and read through the other,
 * which shows what the place holds and not what one backend remembers. The builders for projects
 * and dashboards give small inputs that differ in code and name, and the peculiarities leave tests
 * out or swap them for others.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { Dashboard } from '../core/reports/dashboard/dashboard';
import { newReportSchedule } from '../core/reports/report-schedule';
import type { Schedule, XerTables } from '../core/schedule/schedule';
import type { ProjectFile } from '../interchange/project-file';
import { buildSampleProject } from '../interchange/samples/registry';
import { headerRow } from '../interchange/xer/tables';
import { type StorageBackend, VersionConflictError } from './backend';

/** Where a place is meant to differ from the others. */
interface Peculiarities {
  /** It refuses report schedules. */
  noSchedules?: true;
  /** It gives projects only whole. */
  noScheduleAlone?: true;
}

/**
 * The trip through JSON leaves just what JSON can hold, so a place that stores JSON can give back
 * an equal value.
 */
const sample: ProjectFile = JSON.parse(JSON.stringify(buildSampleProject('rc')));

/** A small project with its XER tables, under another code and name. */
export function projectNamed(projectCode: string, projectName = `${projectCode} works`): ProjectFile {
  // The copy is shallow: all projects share the nested values of the one sample, so a test must
  // spread them anew and not change them in place.
  return { ...sample, schedule: { ...sample.schedule!, projectCode, projectName } };
}

/**
 * The fixed time lies far in the past, so a test can tell whether a save has put its own time
 * there.
 */
export function dashboardNamed(id: string, name = id): Dashboard {
  const widgets = [{ id: 'w1', kind: 'kpi' as const, title: 'SPI', w: 3, h: 1, metric: 'spi' }];
  return { id, name, projectId: null, widgets, updatedAt: '2020-01-01T00:00:00.000Z' };
}

/** What holds wherever projects are kept. `openEmpty` gives a place without anything in it, as two users reach it. */
export function describeContract(
  title: string,
  openEmpty: () => Promise<[mine: StorageBackend, theirs: StorageBackend]>,
  { noSchedules, noScheduleAlone }: Peculiarities = {},
): void {
  describe(title, () => {
    let mine: StorageBackend;
    let theirs: StorageBackend;
    beforeEach(async () => {
      [mine, theirs] = await openEmpty();
    });
    // Undefined when the project is missing or has no schedule, so a comparison with a name fails
    // in both cases.
    const storedName = async (id: string) => (await mine.getProject(id))?.project.schedule?.projectName;

    it('has nothing at first', async () => {
      expect(await Promise.all([mine.listProjects(), mine.listDashboards(), mine.listSchedules()])).toEqual([
        [],
        [],
        [],
      ]);
      expect(await Promise.all([mine.getProject('none'), mine.getDashboard('none')])).toEqual([null, null]);
      // Deleting what is not there must resolve; a rejection would fail the test here.
      await mine.deleteProject('none');
      expect(mine.place).toBe(theirs.place);
    });

    it('gives a project back as it was saved, and lists all by their codes', async () => {
      // Umlauts, Chinese characters, a NUL and quotes must all survive storing.
      const project = { ...projectNamed('B', 'Brücke 建設 \u0000 "x"'), filedAnew: { from: 1, to: 1 } };
      expect(await mine.saveProject('one', project)).toBe(1);
      await mine.saveProject('two', projectNamed('A'));
      await mine.saveProject('three', { ...project, schedule: null });

      expect(await theirs.getProject('one')).toEqual({ project, version: 1 });
      // Saved as B, A and one without a schedule, but listed with A first, so the order of saving
      // does not pass for the order by codes. The last one gets its code, name and empty data date
      // from defaults.
      const list = await theirs.listProjects();
      expect(list).toMatchObject([
        { id: 'two', code: 'A', name: 'A works', dataDate: project.schedule!.dataDate, version: 1 },
        { id: 'one', code: 'B' },
        { id: 'three', code: 'PROJECT', name: 'Untitled', dataDate: null },
      ]);
      // Ten minutes leave room for a host whose clock differs. A time ahead of this clock passes
      // too, as the difference is then negative.
      expect(Date.now() - Date.parse(list[0].updatedAt)).toBeLessThan(600_000);
    });

    it.skipIf(noScheduleAlone)(
      'gives a schedule without the tables of its files, if they were read as today',
      async () => {
        const project = projectNamed('P');
        const today = { ERMHDR: [headerRow()], TASK: [] };
        const earlier = { ERMHDR: [{ quotes: 'typed', limits: 'read' }], TASK: [] };
        const sentXer = { ...today, PROJECT: [{ proj_id: '1' }] };
        const sentBefore = { tables: { PROJECT: [{ from: 0, count: 1 }], TASK: [{ task_id: '1' }] } };
        // Each case pairs the tables that are saved with the `sourceXer` that the schedule alone
        // must show. A header as written today gives null; one with other values keeps its tables.
        const cases: [Partial<Schedule>, XerTables | null][] = [
          [{ sourceXer: today }, null],
          [{ sourceXer: today, sentXer, sentBefore }, null],
          [{ sentXer, sentBefore }, null],
          [{ sourceXer: earlier }, earlier],
        ];
        for (const [tables, read] of cases) {
          await mine.saveProject('p', { ...project, schedule: { ...project.schedule!, ...tables } });
          // The null in front counts a missing `sourceXer` the same as one that is null.
          expect({ sourceXer: null, ...(await theirs.getSchedule!('p')) }).toEqual({
            ...project.schedule,
            sourceXer: read,
          });
          // Read whole, the same project must still have the tables that were saved.
          expect((await theirs.getProject('p'))?.project.schedule).toMatchObject(tables);
        }
        expect(await mine.getSchedule!('none')).toBeNull();
      },
    );

    it('counts versions, and refuses a save that started from an older one', async () => {
      // An expected version means nothing where no project is stored: 3 is passed, and the count
      // still begins at 1.
      expect(await mine.saveProject('p', projectNamed('P', 'first'), 3)).toBe(1);
      expect(await theirs.saveProject('p', projectNamed('P', 'theirs'), 1)).toBe(2);

      // The catch turns the rejection into a value. Should the save succeed, `refusal` is a number
      // and the next check fails.
      const refusal = await mine.saveProject('p', projectNamed('P', 'late'), 1).catch((error) => error);
      expect(refusal).toBeInstanceOf(VersionConflictError);
      expect(refusal.version).toBe(2);
      expect(await storedName('p')).toBe('theirs');

      // Without an expected version the save goes through. It gets 3, right after 2, so the
      // refused save has used up no number.
      expect(await mine.saveProject('p', projectNamed('P', 'in any case'))).toBe(3);
      expect(await theirs.getProject('p')).toMatchObject({ version: 3 });
    });

    it('lets exactly one of two saves at the same moment win', async () => {
      await mine.saveProject('p', projectNamed('P'));
      // Both start from version 1, and each project is named by its index, 0 or 1, so the stored
      // name tells which save won.
      const saves = [mine, theirs].map((backend, place) => backend.saveProject('p', projectNamed('P', `${place}`), 1));
      const ends = (await Promise.allSettled(saves)).map(({ status }) => status);
      // Sorted, because either of the two may win.
      expect(ends.toSorted()).toEqual(['fulfilled', 'rejected']);
      expect(await storedName('p')).toBe(`${ends.indexOf('fulfilled')}`);
      expect(await mine.listProjects()).toMatchObject([{ version: 2 }]);
    });

    it('keeps both of two projects that are saved at the same moment', async () => {
      // Neither save may overwrite the other's entry where the list is kept as one shared record.
      await Promise.all([mine.saveProject('a', projectNamed('A')), theirs.saveProject('b', projectNamed('B'))]);
      expect(await mine.listProjects()).toMatchObject([
        { id: 'a', version: 1 },
        { id: 'b', version: 1 },
      ]);
    });

    it('deletes one project and no other', async () => {
      await mine.saveProject('a', projectNamed('A'));
      await mine.saveProject('b', projectNamed('B'));
      await theirs.deleteProject('a');
      expect(await mine.getProject('a')).toBeNull();
      expect(await mine.listProjects()).toMatchObject([{ id: 'b' }]);
    });

    it('counts on when a deleted project is saved again, and stops who still holds it from before', async () => {
      for (let version = 1; version <= 3; version++)
        expect(await mine.saveProject('p', projectNamed('P'))).toBe(version);
      await theirs.deleteProject('p');
      await theirs.deleteProject('p');
      // The count outlives the deletion: 3 is followed by 4, and deleting twice changes nothing.
      // The expected 2 is not held against the save, since no project is there.
      expect(await mine.saveProject('p', projectNamed('P', 'again'), 2)).toBe(4);
      // Had the count begun again at 1, whoever still held the first version would match and
      // overwrite the new project unnoticed.
      for (const held of [1, 3]) {
        const refusal = await theirs.saveProject('p', projectNamed('P', 'late'), held).catch((error) => error);
        expect(refusal).toBeInstanceOf(VersionConflictError);
      }
      expect(await storedName('p')).toBe('again');
      expect(await mine.listProjects()).toMatchObject([{ version: 4 }]);
    });

    // These would go astray if used raw in a path, a URL or as a key of a plain object.
    it.each(['a b/c', "../it's 100% \\ #1?", '__proto__'])('takes %s for an id and a name', async (id) => {
      await mine.saveProject(id, projectNamed(id, id));
      await mine.saveDashboard(dashboardNamed(id));
      expect(await theirs.listProjects()).toMatchObject([{ id, code: id, name: id }]);
      expect(await storedName(id)).toBe(id);
      expect(await theirs.getDashboard(id)).toMatchObject({ id, name: id });
      await theirs.deleteProject(id);
      await theirs.deleteDashboard(id);
      expect(await Promise.all([mine.listProjects(), mine.listDashboards()])).toEqual([[], []]);
    });

    it('keeps dashboards by their names, each with the time of its last save', async () => {
      await mine.saveDashboard(dashboardNamed('d1', 'Old name'));
      await mine.saveDashboard(dashboardNamed('d2', 'Board'));
      // The same id replaces the dashboard, and its new name decides its place in the list: Board,
      // then Client.
      await theirs.saveDashboard(dashboardNamed('d1', 'Client'));
      expect(await mine.listDashboards()).toMatchObject([{ id: 'd2' }, { id: 'd1' }]);
      const stored = await mine.getDashboard('d1');
      expect(stored).toEqual({ ...dashboardNamed('d1', 'Client'), updatedAt: expect.any(String) });
      expect(stored!.updatedAt).not.toBe(dashboardNamed('d1').updatedAt);
    });

    if (noSchedules) {
      it('refuses report schedules', async () => {
        await expect(mine.saveSchedule(newReportSchedule('d1'))).rejects.toThrow('Vantrel Server');
        expect(await mine.listSchedules()).toEqual([]);
      });
      // Tests below this return are not registered for such a place, so whatever does not concern
      // schedules belongs above it.
      return;
    }

    it('keeps a report schedule with its next run', async () => {
      await mine.saveDashboard(dashboardNamed('d1'));
      const schedule = newReportSchedule('d1');
      expect(await mine.saveSchedule({ ...schedule, enabled: false })).toMatchObject({ nextRunAt: null });
      // The same id again, now enabled: the list further down must hold this one alone, also after
      // the refused weekday 9.
      const stored = await mine.saveSchedule(schedule);
      expect(Date.parse(stored.nextRunAt!)).toBeGreaterThan(Date.now());
      await expect(mine.saveSchedule({ ...schedule, weekdays: [9] })).rejects.toThrow();
      expect(await theirs.listSchedules()).toEqual([stored]);
      await theirs.deleteSchedule(schedule.id);
      expect(await mine.listSchedules()).toEqual([]);
    });

    it('deletes the schedules of a dashboard with it, and only those', async () => {
      for (const id of ['d1', 'd2']) await mine.saveDashboard(dashboardNamed(id));
      // Two for `d1`, so that deleting just the first one found would show.
      for (const id of ['d1', 'd1', 'd2']) await mine.saveSchedule(newReportSchedule(id));
      await theirs.deleteDashboard('d1');
      expect(await mine.listDashboards()).toMatchObject([{ id: 'd2' }]);
      expect(await mine.listSchedules()).toMatchObject([{ dashboardId: 'd2' }]);
    });
  });
}

/*
 * Checks the schedule log, both as sections of lines and as the text of a file. The first test
 * runs the scheduler and compares the whole text; the others build the log straight from a
 * prepared project and look at one or two sections. Some find a section by its index, which holds
 * only as long as the optional section on stray dates comes third, or is absent.
 */
import { expect, test } from 'vitest';
import { mergeProjects } from '../merged-projects/merge';
import { at, exampleProject } from '../schedule/example-project.fixture';
import { buildScheduleLog, formatScheduleLog } from './schedule-log';
import { scheduleProject } from './schedule-project';

test('the log names what a planner has to look at', () => {
  // Each activity is there for some section: B starts before A is finished, after the data date,
  // and is suspended; C breaks its constraint; E spans nothing. E is missing from the count of 3
  // activities and from the open ends, yet its warning is still printed.
  const project = exampleProject(
    {
      A: {},
      B: { status: 'in-progress', actualStart: at('2026-03-10 08:00'), suspendDate: at('2026-03-11 08:00') },
      C: { constraint: { type: 'finish-on', date: at('2026-03-10 17:00') } },
      E: { type: 'loe' },
    },
    ['A FS B'],
    { scheduleOptions: { criticalFloatHours: 8 }, mustFinishBy: at('2026-04-01 17:00') },
  );
  const { schedule, warnings } = scheduleProject(project);
  const log = buildScheduleLog(schedule, warnings, at('2026-03-09 10:30'));
  // The 8 hours of critical float read as 1d. A has not finished, so the out-of-sequence line ends
  // without a date. B's suspension appears twice, in its own section and among the other warnings,
  // since only warnings about open ends are taken out there.
  expect(formatScheduleLog(schedule, log).split('\r\n')).toEqual([
    'Schedule log – EX Example',
    'Generated 2026-03-09 10:30 UTC',
    '',
    'Scheduling options',
    '------------------',
    '  Data date 09-Mar-26; must finish by 01-Apr-26',
    '  Out-of-sequence progress: retained logic; total float: finish float; critical: total float ≤ 1d',
    '  SS lag from actual start; open ends critical: no; level when scheduling: no; expected finish: ignored',
    '',
    'Statistics',
    '----------',
    '  3 activities: 2 not started, 1 in progress, 0 completed; 1 relationship',
    '  Project start 09-Mar-26, finish 20-Mar-26',
    '  1 critical, 2 on the longest path, 1 with negative float',
    '',
    'Out-of-sequence activities (1)',
    '------------------------------',
    '  B started 10-Mar-26 before predecessor A finished',
    '',
    'Activities without predecessors (2)',
    '-----------------------------------',
    '  A Activity A: no predecessor',
    '  C Activity C: no predecessor',
    '',
    'Activities without successors (2)',
    '---------------------------------',
    '  B Activity B: no successor',
    '  C Activity C: no successor',
    '',
    'Constraints (1)',
    '---------------',
    '  C Activity C: finish-on 10-Mar-26 · total float -3d',
    '',
    'Actual dates after the data date (1)',
    '------------------------------------',
    '  B: actual start 10-Mar-26 is after the data date 09-Mar-26',
    '',
    'Suspended activities (1)',
    '------------------------',
    '  B: suspended 11-Mar-26, no resume date',
    '',
    'Other warnings (2)',
    '------------------',
    '  B: suspended with no resume date',
    '  E: level-of-effort has no predecessor and successor to span',
    '',
  ]);
});

test('dates that the logic does not set are listed with the constraints', () => {
  const dates = { start: at('2026-03-16 08:00'), finish: at('2026-03-20 17:00') };
  const lateness = { deadline: at('2026-03-18 17:00'), totalFloatHours: -16 };
  // No run takes place, so the float of -16 hours is logged as given: -2d at 8 hours a day. C is
  // placed by hand like A but is already under way, and so gets no line. D and E both lack a date,
  // which is worth a remark only for E, whose constraint needs one.
  const schedule = exampleProject({
    A: { ...dates, taskMode: 'manual' },
    B: { ...dates, ...lateness, constraint: { type: 'start-on', date: dates.start } },
    C: { ...dates, taskMode: 'manual', status: 'in-progress', actualStart: dates.start },
    D: { constraint: { type: 'as-late-as-possible', date: null } },
    E: { constraint: { type: 'start-on', date: null } },
    F: { secondaryConstraint: { type: 'finish-on', date: dates.finish } },
  });
  const constraints = buildScheduleLog(schedule).sections.find(({ title }) => title.startsWith('Constraints'));
  expect(constraints!.lines.map(({ text }) => text)).toEqual([
    'A Activity A: manually scheduled 16-Mar-26 to 20-Mar-26',
    'B Activity B: start-on 16-Mar-26; deadline 18-Mar-26 · total float -2d',
    'D Activity D: as-late-as-possible',
    'E Activity E: start-on without a date',
    'F Activity F: finish-on 20-Mar-26 (secondary)',
  ]);
});

test('mistyped years are listed with their whole year', () => {
  const dates = { start: at('2026-03-09'), finish: at('2026-03-13') };
  const schedule = exampleProject({ A: dates, B: { ...dates, baselineFinish: at('4637-11-24 17:00') } });
  // Index 2 is the place right after the options and statistics, where this section is put only if
  // such dates exist.
  expect(buildScheduleLog(schedule).sections[2]).toEqual({
    title: 'Dates decades away from all others (1)',
    lines: [{ activity: 'B', text: 'B Activity B: baseline finish 24-Nov-4637' }],
  });
});

test('a schedule without a data date has nothing after it', () => {
  const log = buildScheduleLog(exampleProject({ A: { actualStart: 5 } }, [], { dataDate: null }));
  expect(log.sections[0].lines[0].text).toBe('Data date —');
  // Without stray dates the section on actual dates is at index 6. It stays in the log when empty,
  // with a count of 0.
  expect(log.sections[6]).toEqual({ title: 'Actual dates after the data date (0)', lines: [] });
});

test('with several projects open, each line tells which of the namesakes it is about', () => {
  const member = (activities: Parameters<typeof exampleProject>[0]) => {
    return { schedule: exampleProject(activities) };
  };
  const merged = mergeProjects([member({ A: {} }), member({ A: { status: 'complete' }, B: {} })]);
  const withoutPredecessors = buildScheduleLog(merged).sections[3];
  // Both projects have an A, but the second one is complete and needs no predecessor any more. The
  // prefix of the key keeps the two apart.
  expect(withoutPredecessors.lines.map(({ activity }) => activity)).toEqual(['p1~A', 'p2~B']);
});

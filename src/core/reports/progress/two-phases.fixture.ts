/*
 * Builds a small project for tests, with two work phases, a finish milestone and an activity of
 * level of effort. The data date of 16 March falls inside the piles and after the baseline start
 * of the cables, so that both lateness and a missed start can be shown.
 */
import { standardCalendar } from '../../calendar/calendar';
import { at, exampleCalendar, exampleProject } from '../../schedule/example-project.fixture';
import type { WbsNode } from '../../schedule/schedule';

const node = (id: string, name: string, parentId: string | null = null): WbsNode => ({
  id,
  code: id,
  name,
  parentId,
  seq: 0,
});
/**
 * The piles hang on "c2", two levels below the root "c", and the cables directly on the root "e".
 */
const wbs = [node('c', 'Civil'), node('c1', 'Piles', 'c'), node('c2', 'Bored', 'c1'), node('e', 'Electrical')];
/** So many hours a day that either phase takes 40 hours. */
const partTime = (id: string, hours: string) => exampleCalendar(Array(5).fill(hours), id);
/**
 * Piles: 20 working days of 2 hours. Cables: 10 of 4.
 */
const dates = (start: string, finish: string) => ({ start: at(start), finish: at(finish) });

/** For tests: two phases by the middle of March. The piles are behind, and the cables should have begun. */
export const twoPhases = exampleProject(
  {
    Piles: {
      ...dates('2026-03-02', '2026-03-30'),
      wbsId: 'c2',
      status: 'in-progress',
      percentComplete: 25,
      remainingDurationHours: 20,
      calendarId: 'two',
      actualStart: at('2026-03-02'),
      codes: { Area: 'North' },
    },
    Cables: {
      ...dates('2026-03-23', '2026-04-06'),
      baselineStart: at('2026-03-09'),
      baselineFinish: at('2026-03-30'),
      calendarId: 'four',
      wbsId: 'e',
    },
    Handover: { ...dates('2026-04-06', '2026-04-06'), type: 'finish-milestone', hours: 0 },
    Site: { ...dates('2026-03-02', '2026-04-06'), type: 'loe' },
  },
  ['Piles FS Cables', 'Cables FS Handover'],
  {
    wbs,
    dataDate: at('2026-03-16'),
    calendars: [standardCalendar(), partTime('two', '8-10'), partTime('four', '8-12')],
  },
);

/** XML from nested records; a list is an element that repeats. Texts are taken as they stand. */
export function elements(record: object): string {
  // Entries come out in the order in which the record lists them, so the caller decides the order
  // of the elements. Because of flat(), one value and a list take the same path: { A: [1, 2] }
  // gives two A elements, { A: 1 } gives one, and an empty list gives none. Objects are written by
  // recursion. Null counts as an object too and would make Object.entries throw, and undefined
  // would come out as that word, so a field without a value has to be left out of the record.
  return Object.entries(record)
    .flatMap(([tag, value]) =>
      [value].flat().map((one) => `<${tag}>${typeof one === 'object' ? elements(one) : one}</${tag}>`),
    )
    .join('');
}

/** A Microsoft Project XML text with some tasks. */
export function mspXml(tasks: readonly object[], rest: object = {}): string {
  // Tasks is set after the spread, so it replaces a Tasks entry in the rest and otherwise comes
  // last. Assignments thus stand ahead of the tasks that they refer to.
  const content = elements({ ...rest, Tasks: { Task: tasks } });
  // The text begins with a line break ahead of the XML declaration, so whoever reads it has to
  // accept leading white space. The default namespace stands on Project alone and holds for the
  // elements within it.
  return `\n<?xml version="1.0"?>\n<Project xmlns="http://schemas.microsoft.com/project">${content}</Project>`;
}

/**
 * Used twice below, as a weekday entry of DayType 0 and as an exception, so a reader that added up
 * both would count each day double. The period runs to the last minute of the 26th, which makes
 * three whole days.
 */
const christmas = { FromDate: '2026-12-24T00:00:00', ToDate: '2026-12-26T23:59:00' };

/** A small project that shows most of what such a file can hold. */
export const exampleMspXml = mspXml(
  [
    { UID: 0, ID: 0, Name: 'Plant', OutlineNumber: 0, Summary: 1 },
    {
      UID: 12,
      ID: 1,
      Name: 'Permit',
      OutlineNumber: 1,
      Type: 0,
      Milestone: 1,
      Duration: 'PT0H0M0S',
      Start: '2026-03-02T08:00:00',
      Finish: '2026-03-02T08:00:00',
      ActualFinish: '2026-03-02T08:00:00',
      CalendarUID: -1,
    },
    { UID: 9, ID: 2, Name: 'Civil', WBS: 'CIV', OutlineNumber: 2, Summary: 1, PredecessorLink: { PredecessorUID: 12 } },
    {
      UID: 4,
      ID: 3,
      Name: ' Dig &#233; ',
      OutlineNumber: '2.1',
      Type: 1,
      Priority: 700,
      Start: '2026-03-02T08:00:00',
      Finish: '2026-03-09T16:30:00',
      Duration: 'PT40H0M0S',
      RemainingDuration: 'PT7H30M0S',
      PercentComplete: 81,
      ActualStart: '2026-03-02T08:00:00',
      TotalSlack: -2400,
      Critical: 1,
      CalendarUID: 1,
      Notes: 'Mind the\n<![CDATA[<gas main>]]>',
      Baseline: [
        { Number: 0, Start: '2026-03-02T08:00:00', Finish: '2026-03-05T17:00:00', Work: 'PT16H0M0S', Cost: 96050 },
        { Number: 3, Start: '2026-02-02T08:00:00', Work: 'PT0H0M0S', Cost: 5000, FixedCost: 1000 },
        { Number: 11, Start: '2026-02-02T08:00:00' },
      ],
    },
    {
      UID: 5,
      ID: 4,
      Name: 'Pour',
      OutlineNumber: '2.2',
      Type: 2,
      Manual: 1,
      Start: '2026-03-11T08:00:00',
      Finish: '2026-03-12T17:00:00',
      Duration: 'PT16H0M0S',
      ConstraintType: 4,
      ConstraintDate: '2026-03-10T08:00:00',
      PredecessorLink: [
        { PredecessorUID: 4, Type: 1, LinkLag: 4800 },
        { PredecessorUID: 4, Type: 3 },
      ],
    },
    { UID: 6, ID: 5, IsNull: 1 },
  ],
  {
    Name: 'Plant.XML',
    Title: 'Pump &amp; valve house',
    StartDate: '2026-03-02T08:00:00',
    CurrencyCode: 'GBP',
    StatusDate: '2026-03-09T08:00:00.000+04:00',
    CalendarUID: 1,
    Calendars: {
      Calendar: {
        UID: 1,
        Name: 'Site',
        WeekDays: {
          WeekDay: [
            { DayType: 7, DayWorking: 1, WorkingTimes: { WorkingTime: { FromTime: '22:00:00', ToTime: '00:00:00' } } },
            { DayType: 0, DayWorking: 0, TimePeriod: christmas },
          ],
        },
        Exceptions: {
          Exception: [
            { TimePeriod: christmas, Type: 1, DayWorking: 0 },
            {
              TimePeriod: { FromDate: '2026-04-05T00:00:00', ToDate: '2026-04-05T00:00:00' },
              DayWorking: 1,
              WorkingTimes: { WorkingTime: { FromTime: '8:30:00', ToTime: '12:00:00' } },
            },
          ],
        },
      },
    },
    Resources: {
      Resource: [
        { UID: 0 },
        { UID: 7, Name: 'Crew', Initials: 'CR', Type: 1, MaxUnits: 0.5, StandardRate: 60, AccrueAt: 2, CalendarUID: 1 },
        { UID: 3, Name: 'Concrete', Type: 0, MaterialLabel: 'm3', MaxUnits: 1, CostPerUse: 123, CalendarUID: 8 },
      ],
    },
    Assignments: {
      Assignment: [
        {
          UID: 2,
          TaskUID: 4,
          ResourceUID: 7,
          Units: 0.5,
          Work: 'PT20H0M0S',
          ActualWork: 'PT15H0M0S',
          RemainingWork: 'PT5H0M0S',
          Cost: 120000,
          ActualCost: 90000,
          RemainingCost: 30000,
        },
        { UID: 3, TaskUID: 9, ResourceUID: 7 },
      ],
    },
  },
);

/*
 * Describes a small building as two tables, fourteen activities and the links between them, and
 * turns them into XER text. tasksOf first gives the bare days of each row their times of day and
 * its float in hours; buildSampleXer then adds the work breakdown, resources and loads and writes
 * everything out. The parts refer to each other by plain text: links, loads, overruns and
 * subcontractors use activity codes, and rows use the WBS ids 11 to 14. A changed code has to
 * change everywhere, since a load under an unknown code is skipped without an error.
 */
import { standardCalendar } from '../../core/calendar/calendar';
import { type SampleRow, tasksOf } from './sample-rows';
import { buildSampleXer, type SampleLink } from './sample-xer';

// biome-ignore format: a table
const tasks: SampleRow[] = [
  [1000, 'MS-000', 'Notice to Proceed', 11, '2026-02-02', '2026-02-02', 100, 0, '', { type: 'TT_Mile' }],
  [1010, 'SW-100', 'Excavation', 11, '2026-02-02', '2026-02-13', 100, 0, 'Z0'],
  [1020, 'SW-110', 'Pile Caps & Footings', 11, '2026-02-16', '2026-03-06', 100, 0, 'Z0', { bFinish: '2026-03-02' }],
  [1030, 'SW-120', 'Ground Floor Slab', 11, '2026-03-09', '2026-03-20', 100, 0, 'Z0'],
  [1040, 'TW-010', 'Scaffolding Erect & Strike', 14, '2026-03-23', '2026-05-29', 55, 5, ''],
  [1050, 'ST-200', 'Level 1 Columns', 12, '2026-03-23', '2026-04-03', 100, 0, 'Z1'],
  [1060, 'ST-210', 'Level 1 Slab', 12, '2026-04-06', '2026-04-24', 70, 0, 'Z1', { bFinish: '2026-04-17' }],
  [1070, 'ST-300', 'Level 2 Columns', 12, '2026-04-27', '2026-05-08', 0, 0, 'Z2', { bStart: '2026-04-20', bFinish: '2026-05-01' }],
  [1080, 'ST-310', 'Roof Slab', 12, '2026-05-11', '2026-05-29', 0, 0, 'Z2', { bStart: '2026-05-04', bFinish: '2026-05-22' }],
  [1090, 'TW-020', 'Level 1 Falsework Erect & Strike', 14, '2026-04-06', '2026-05-01', 60, 2, ''],
  [1100, 'EN-400', 'External Walls Ground Floor', 13, '2026-04-27', '2026-05-15', 0, 3, 'Z1'],
  [1110, 'EN-410', 'External Walls Level 1', 13, '2026-06-01', '2026-06-19', 0, 0, 'Z2'],
  [1120, 'MS-999', 'Structure & Envelope Complete', 13, '2026-06-19', '2026-06-19', 0, 0, '', { type: 'TT_FinMile' }],
  [1130, 'LG-100', 'Mobile Crane Lifts (L1 to Roof)', 14, '2026-03-23', '2026-05-29', 45, 5, ''],
];

// biome-ignore format: a table
const rels: SampleLink[] = [
  ['MS-000', 'SW-100'], ['SW-100', 'SW-110'], ['SW-110', 'SW-120'], ['SW-120', 'ST-200'], ['SW-120', 'TW-010'],
  ['ST-200', 'ST-210'], ['ST-210', 'ST-300'], ['ST-200', 'TW-020'], ['ST-210', 'EN-400'], ['ST-300', 'ST-310'],
  ['ST-310', 'EN-410'], ['EN-410', 'MS-999'], ['EN-400', 'MS-999'], ['SW-120', 'LG-100'],
];

/** The schedule of a two-storey building of reinforced concrete. */
export function rcSampleXer(): string {
  // One calendar serves both steps: tasksOf takes the hours of morning and evening from it, and
  // buildSampleXer counts working hours with it. With two different ones, a day's work could begin
  // or end outside the hours that are counted.
  const calendar = standardCalendar('1');
  // SW-110 shows how the figures combine. Its 15 working days are 120 hours, so 4 of GANG make a
  // budget of 480 hours, and the overrun of 1.12 makes 537.6 hours used. C40 is a material, so its
  // 47 is already the total. Rows with blank codes get an empty Zone, which matches no value in
  // codeNames, so no code is assigned to them.
  return buildSampleXer({
    projId: '100',
    projCode: 'DEMO-RC',
    dataDate: '2026-04-20 08:00',
    calendar,
    wbs: [
      ['10', '', 'DEMO-RC', 'Demo RC Building'],
      ['11', '10', '1', 'Substructure'],
      ['12', '10', '2', 'Superstructure'],
      ['13', '10', '3', 'Envelope'],
      ['14', '10', '4', 'Temporary Works'],
    ],
    tasks: tasksOf(tasks, calendar, ['Zone']),
    codeNames: { Zone: { Z0: 'Zone Z0', Z1: 'Zone Z1', Z2: 'Zone Z2' } },
    resources: [
      ['1', 'GANG', 'Concrete Gang', 'RT_Labor', 'h', 55],
      ['2', 'CARP', 'Formwork Carpenters', 'RT_Labor', 'h', 48],
      ['3', 'MASON', 'Blockwork Masons', 'RT_Labor', 'h', 45],
      ['4', 'SCAF', 'Scaffolders', 'RT_Labor', 'h', 40],
      ['5', 'EXC', 'Excavator 30t', 'RT_Equip', 'h', 150],
      ['6', 'CRANE', 'Mobile Crane 60t', 'RT_Equip', 'h', 180],
      ['7', 'C40', 'Concrete C40/50', 'RT_Mat', 'm3', 120],
    ],
    loading: {
      'SW-100': { EXC: 1, SCAF: 1 },
      'SW-110': { GANG: 4, CARP: 3, C40: 47 },
      'SW-120': { GANG: 6, C40: 63 },
      'TW-010': { SCAF: 3 },
      'ST-200': { GANG: 3, CARP: 4, C40: 8.5 },
      'ST-210': { GANG: 6, CARP: 6, C40: 62 },
      'ST-300': { GANG: 3, CARP: 4, C40: 8.5 },
      'ST-310': { GANG: 6, CARP: 6, C40: 62 },
      'TW-020': { CARP: 4 },
      'EN-400': { MASON: 6 },
      'EN-410': { MASON: 6 },
      'LG-100': { CRANE: 0.5 },
    },
    overrun: { 'SW-110': 1.12, 'ST-210': 1.08 },
    rels,
    udfLabel: 'Subcontractor',
    udf: { 'SW-100': 'Tarnwick Earthworks', 'EN-400': 'Olbury Masonry', 'EN-410': 'Olbury Masonry' },
    units: { h: 'Hour', m3: 'Cubic metre' },
  });
}

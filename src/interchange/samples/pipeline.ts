/*
 * Describes a sample project for a 25 km water pipeline as plain data: WBS, zones, resources,
 * activities and boxes for the model. The common activities stand in pipelineSampleSpec, and
 * sectionWork repeats one chain of five for each section. The two parts are tied together by
 * activity codes written as text, so a code changed in one has to be changed in the other.
 */
import { numbered } from './boxes';
import { box, inZone, type SampleActivitySpec, type SampleGeometry, type SampleSpec, work } from './generate';

/**
 * The place of a letter sets its kilometres, its position in the model and its predecessor: C is
 * at place 2 and covers km 10–15. Commissioning waits for WP-E-50 by name, so another last section
 * needs that link changed too.
 */
const sections = ['A', 'B', 'C', 'D', 'E'];

export function pipelineSampleSpec(): SampleSpec {
  return {
    kind: 'pipeline',
    projId: '340',
    code: 'WTP-25',
    name: 'Ain Dorrah water transmission pipeline – 25 km DN1200',
    eps: ['Nemarin Demo', 'Water'],
    start: '2026-06-29',
    dataDate: '2026-10-19',
    sixDay: true,
    modelName: 'Demo model: 25 km water pipeline',
    wbs: {
      PM: 'Project management',
      ENG: 'Engineering and permits',
      PRC: 'Procurement',
      PIPE: 'Pipeline construction',
      PS: 'Pump station',
      COM: 'Testing and commissioning',
    },
    zones: Object.fromEntries(
      sections.map((letter, s) => [`S${letter}`, `Section ${letter} (km ${5 * s}–${5 * s + 5})`]),
    ),
    resources: [
      ['LAB', 'General labour', 'RT_Labor', 'h', 25],
      ['WELD', 'Pipe welders', 'RT_Labor', 'h', 65],
      ['ELEC', 'Electricians', 'RT_Labor', 'h', 46],
      ['ENGR', 'Engineers', 'RT_Labor', 'h', 180],
      ['SURV', 'Survey crew', 'RT_Labor', 'h', 90],
      ['EXC', 'Excavator 45 t', 'RT_Equip', 'h', 190],
      ['DOZ', 'Dozer', 'RT_Equip', 'h', 210],
      ['SIDE', 'Pipelayer side boom', 'RT_Equip', 'h', 260],
      ['CONC', 'Concrete C35', 'RT_Mat', 'm3', 310],
    ],
    acts: [
      work('WP-0000', 'Notice to proceed', 'PM', 0),
      work('WP-0010', 'Route survey and design', 'ENG', 35, ['WP-0000'], { res: { ENGR: 3, SURV: 2 } }),
      work('WP-0020', 'Supply of DN1200 steel pipes', 'PRC', 40, ['WP-0010'], { delay: 7 }),
      work('WP-0030', 'Right-of-way permits', 'ENG', 25, ['WP-0010']),
      ...sections.flatMap(sectionWork),
      work('WP-0400', 'Pump station civil works', 'PS', 50, ['WP-0010'], {
        res: { LAB: 10, CONC: 900 },
        geo: [box('IfcBuilding', 'Pump station building', [-14, 2.5, 0], [12, 5, 9], '#d9cfc0', 'Pump station')],
      }),
      work('WP-0410', 'Pumps and MEP installation', 'PS', 30, ['WP-0400'], {
        delay: 6,
        res: { WELD: 2, ELEC: 4 },
        geo: numbered(3, pump),
      }),
      work('WP-0500', 'Flushing, disinfection and commissioning', 'COM', 15, ['WP-E-50', 'WP-0410'], {
        res: { ENGR: 2 },
      }),
      work('WP-0900', 'Pipeline in service', 'COM', 0, ['WP-0500'], { finishMilestone: true }),
    ],
  };
}

/**
 * The zone passed to inZone must be a key of zones in the spec, which is built from the same
 * letter.
 */
function sectionWork(letter: string, s: number): SampleActivitySpec[] {
  const code = (step: number) => `WP-${letter}-${step}`;
  // Sections join end to end, 25 long around their middle: at s = 2 the middle is 62.5 and the box
  // runs from 50 to 75. In height, y is the middle too, so the trench reaches from 0 down to -3,
  // with the pipe between -1.6 and -2.8 and the backfill from 0 to -1.5.
  const stretch = (type: string, name: string, y: number, high: number, wide: number, color: string) => [
    box(type, `${name} section ${letter}`, [25 * s + 12.5, y, 0], [25, high, wide], color),
  ];
  // Only the first section waits for the permits. Each later one starts its clearance with a lag
  // of 6 after the start of the one before, so the crews follow each other along the route.
  // Section C alone has a delay in its trench.
  return inZone(`S${letter}`, `section ${letter}`, [
    work(code(10), 'ROW clearance', 'PIPE', 6, [s === 0 ? 'WP-0030' : [`WP-${sections[s - 1]}-10`, 'SS', 6]], {
      res: { DOZ: 1 },
    }),
    work(code(20), 'Trench excavation', 'PIPE', 12, [code(10)], {
      delay: letter === 'C' ? 5 : 0,
      res: { EXC: 2 },
      profile: 'temporary',
      geo: stretch('IfcEarthworksCut', 'Open trench', -1.5, 3, 4, '#8b6f47'),
    }),
    work(code(30), 'Pipe stringing and welding', 'PIPE', 14, [[code(20), 'SS', 4], 'WP-0020'], {
      res: { WELD: 6, SIDE: 1 },
      geo: stretch('IfcPipeSegment', 'DN1200 pipe', -2.2, 1.2, 1.2, '#3b7dd8'),
    }),
    work(code(40), 'Lowering, bedding and backfill', 'PIPE', 12, [code(30)], {
      res: { EXC: 1, LAB: 6 },
      geo: stretch('IfcEarthworksFill', 'Backfill', -0.75, 1.5, 4, '#c2a878'),
    }),
    work(code(50), 'Hydrostatic test', 'PIPE', 4, [code(40)], { res: { ENGR: 1 } }),
  ]);
}

/**
 * Pump 1 stands at x = -18 and the next ones 4 further on each. The building reaches from -20 to
 * -8, so three fit inside and a fourth, at -6, would stand outside.
 */
function pump(n: number): SampleGeometry {
  return box('IfcPump', `Pump ${n}`, [4 * n - 22, 0.8, 0], [2, 1.6, 1.6], '#2f8f83', 'Pump station');
}

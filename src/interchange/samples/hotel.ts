/*
 * Describes the fit-out of a hotel as activities with their links, crews and boxes, for the
 * generator to schedule and draw. The same five steps are made for each level, and the levels are
 * chained by their ductwork; supply and plant run beside them until testing joins the paths.
 * Activities refer to one another by code alone, so a code that changes must change in the links
 * to it too.
 */
import { numbered } from './boxes';
import { box, inZone, type SampleActivitySpec, type SampleGeometry, type SampleSpec, work } from './generate';

/**
 * Some texts don't follow this number: the name of the first activity speaks of floors 1–6, and
 * two later activities wait for codes of level 6.
 */
const levelCount = 6;
const levelHeight = 3.6;

export function hotelSampleSpec(): SampleSpec {
  return {
    kind: 'hotel',
    projId: '330',
    code: 'HTL-MEP',
    name: 'Corvessa Bay Hotel – MEP fit-out (G+6)',
    eps: ['Nemarin Demo', 'Buildings'],
    start: '2026-07-13',
    dataDate: '2026-10-19',
    modelName: 'Demo model: hotel MEP fit-out',
    wbs: {
      GEN: 'General',
      ENG: 'Engineering',
      PRC: 'Procurement',
      FLR: 'Floors – MEP first and second fix',
      PLT: 'Central plant and systems',
      TC: 'Testing, commissioning and handover',
    },
    zones: Object.fromEntries(numbered(levelCount, (n) => [`L${n}`, `Level ${n}`])),
    resources: [
      ['DUCT', 'Duct fitters', 'RT_Labor', 'h', 42],
      ['PLMB', 'Plumbers', 'RT_Labor', 'h', 44],
      ['ELEC', 'Electricians', 'RT_Labor', 'h', 46],
      ['ENGR', 'MEP engineers', 'RT_Labor', 'h', 170],
      ['CRANE', 'Mobile crane 80 t', 'RT_Equip', 'h', 380],
    ],
    acts: [
      work('HT-0000', 'Access to floors 1–6, structure handed over', 'GEN', 0, [], {
        profile: 'maintain',
        geo: [...numbered(levelCount + 1, slab), ...numbered(levelCount, core)],
      }),
      work('HT-0010', 'MEP shop drawings and approvals', 'ENG', 30, ['HT-0000'], { res: { ENGR: 3 } }),
      work('HT-0020', 'Chillers and AHUs supply', 'PRC', 60, ['HT-0010'], { delay: 9 }),
      work('HT-0030', 'LV panels and MDB supply', 'PRC', 45, ['HT-0010']),
      ...numbered(levelCount, levelWork).flat(),
      work('HT-0100', 'Chillers and AHUs installation on the roof', 'PLT', 15, ['HT-0020'], {
        res: { DUCT: 4, CRANE: 0.5 },
        geo: [
          box('IfcChiller', 'Chiller 1', [10, 26.4, 6], [6, 2.4, 2.5], '#5f9ea8', 'Roof'),
          box('IfcChiller', 'Chiller 2', [10, 26.4, 14], [6, 2.4, 2.5], '#5f9ea8', 'Roof'),
          box('IfcUnitaryEquipment', 'AHU roof', [28, 26.2, 10], [8, 2, 3], '#8fa3b8', 'Roof'),
        ],
      }),
      work('HT-0110', 'LV panels and MDB installation', 'PLT', 15, ['HT-0030'], { res: { ELEC: 6 } }),
      work('HT-0120', 'BMS and fire alarm systems', 'PLT', 20, ['HT-L6-30'], { res: { ELEC: 4, ENGR: 1 } }),
      work('HT-0200', 'Testing and commissioning', 'TC', 25, ['HT-0100', 'HT-0110', 'HT-0120', 'HT-L6-50'], {
        res: { ENGR: 4 },
      }),
      work('HT-0210', 'Civil defence inspection and approval', 'TC', 5, ['HT-0200']),
      work('HT-0900', 'MEP handover', 'TC', 0, ['HT-0210'], { finishMilestone: true }),
    ],
  };
}

function slab(n: number): SampleGeometry {
  const solid = box('IfcSlab', `Slab level ${n}`, [20, levelHeight * n, 10], [40, 0.3, 20], '#cfc9be', `L${n}`);
  // It would hide all the work below it.
  return { ...solid, opacity: 0.2 };
}

function core(n: number): SampleGeometry {
  // The core of level 1 reaches from 0.15 to 3.75 m, the top of that level's slab. The next one
  // begins there, so the cores stack without gaps.
  const y = levelHeight * n - 1.65;
  return box('IfcColumn', `Core level ${n}`, [20, y, 10], [6, 3.6, 6], '#b8b2a7', `L${n}`);
}

/**
 * `run` takes only the types that have a colour here, so a new kind of run needs an entry first.
 */
const colors = { IfcDuctSegment: '#aeb8c4', IfcPipeSegment: '#c8553d', IfcCableCarrierSegment: '#e0a526' };

function levelWork(n: number): SampleActivitySpec[] {
  // The links from testing and from the alarm systems spell these codes out, such as "HT-L6-50",
  // so both must keep the same form.
  const code = (step: number) => `HT-L${n}-${step}`;
  /** A run along the whole floor, at a height above it. */
  const run = (type: keyof typeof colors, name: string, y: number, z: number, high: number, wide: number) =>
    box(type, `${name} level ${n}`, [20, levelHeight * n + y, z], [36, high, wide], colors[type]);
  // Level 1 waits for the drawings; each level above starts its ductwork 5 days after that of the
  // level below has started, which puts level 6 at least 25 days behind level 1. Within a level
  // the three first fixes overlap, and the inspection waits for all of them. The runs hang below
  // the next slab, whose underside is 3.45 m above the centre of this one: the sprinkler main, at
  // 3.35 m and 0.2 m high, just touches it.
  return inZone(`L${n}`, `level ${n}`, [
    work(code(10), 'Ductwork first fix', 'FLR', 8, [n === 1 ? 'HT-0010' : [`HT-L${n - 1}-10`, 'SS', 5]], {
      res: { DUCT: 6 },
      geo: [
        run('IfcDuctSegment', 'Main duct', 2.9, 4, 0.6, 1.2),
        run('IfcDuctSegment', 'Branch duct', 2.9, 16, 0.5, 0.9),
      ],
    }),
    work(code(20), 'Plumbing and sprinkler first fix', 'FLR', 8, [[code(10), 'SS', 3]], {
      res: { PLMB: 6 },
      geo: [
        run('IfcPipeSegment', 'Sprinkler main', 3.35, 8, 0.2, 0.2),
        run('IfcPipeSegment', 'Water riser branch', 3.3, 12, 0.15, 0.15),
      ],
    }),
    work(code(30), 'Cable trays and containment', 'FLR', 6, [[code(10), 'SS', 2]], {
      delay: n === 3 ? 4 : 0,
      res: { ELEC: 6 },
      geo: [run('IfcCableCarrierSegment', 'Cable tray', 3.15, 10, 0.1, 0.6)],
    }),
    work(code(40), 'Above-ceiling inspection', 'FLR', 2, [code(10), code(20), code(30)], { res: { ENGR: 1 } }),
    work(code(50), 'Second fix and terminals', 'FLR', 6, [code(40)], { res: { ELEC: 4, PLMB: 3, DUCT: 2 } }),
  ]);
}

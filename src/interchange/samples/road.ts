/*
 * Describes a road of three sections as a spec from which a schedule and a model can be generated.
 * Each section runs through the same seven steps, from clearing to wearing course, and each step
 * brings a flat box for its layer. Around these chains stand the activities for the whole project
 * and two structures, which refer to section steps by written codes such as 'RD-S3-60'. Positions
 * along the road follow one scale, so sections, structures, barriers and lighting line up.
 */
import { numbered } from './boxes';
import { box, inZone, type SampleActivitySpec, type SampleGeometry, type SampleSpec, work } from './generate';

/**
 * The x is the middle of a section 160 long: 80, 240 and 400 for n of 1, 2 and 3. As 160 stands
 * for 4 km, one kilometre is 40, which puts the culvert at km 2.5 at x 100 and the underpass at km
 * 7 at x 280. A change of scale has to reach those numbers too.
 */
const sections = numbered(3, (n) => ({ n, zone: `S${n}`, km: `km ${4 * n - 4}–${4 * n}`, x: 160 * n - 80 }));

export function roadSampleSpec(): SampleSpec {
  // Only some delays move the end. The 8 days on RD-0110 pass through cut and fill in S3 to
  // RD-S3-60, RD-0400 and RD-0420, taking the finish from day 184 to day 192. The 6 more in S2
  // bring its wearing course to day 159, and the 10 on the underpass end it on day 108, both too
  // early to matter. The start is a Sunday, so with a six-day week the notice to proceed falls on
  // the Monday.
  return {
    kind: 'road',
    projId: '310',
    code: 'HWY-12',
    name: 'Wadi Selmar link road – 12 km dual carriageway',
    eps: ['Nemarin Demo', 'Infrastructure'],
    start: '2026-05-31',
    dataDate: '2026-10-19',
    sixDay: true,
    modelName: 'Demo model: 12 km dual carriageway',
    wbs: {
      GEN: 'General and preliminaries',
      ENG: 'Engineering and approvals',
      EW: 'Earthworks',
      PAV: 'Pavement',
      STR: 'Structures',
      RF: 'Road furniture and lighting',
    },
    zones: Object.fromEntries(sections.map(({ n, zone, km }) => [zone, `Section ${n} (${km})`])),
    resources: [
      ['LAB', 'General labour', 'RT_Labor', 'h', 25],
      ['ENGR', 'Design engineers', 'RT_Labor', 'h', 180],
      ['SURV', 'Survey crew', 'RT_Labor', 'h', 90],
      ['ELEC', 'Electricians', 'RT_Labor', 'h', 45],
      ['EXC', 'Excavator 30 t', 'RT_Equip', 'h', 160],
      ['DOZ', 'Dozer D8', 'RT_Equip', 'h', 210],
      ['TRK', 'Dump truck 25 t', 'RT_Equip', 'h', 95],
      ['GRAD', 'Motor grader', 'RT_Equip', 'h', 150],
      ['ROLL', 'Roller', 'RT_Equip', 'h', 85],
      ['PAVR', 'Asphalt paver', 'RT_Equip', 'h', 260],
      ['CRANE', 'Crawler crane 100 t', 'RT_Equip', 'h', 420],
      ['AGG', 'Aggregate', 'RT_Mat', 't', 38],
      ['ASPH', 'Asphalt mix', 'RT_Mat', 't', 245],
      ['CONC', 'Concrete C40', 'RT_Mat', 'm3', 330],
    ],
    acts: [
      work('RD-0000', 'Notice to proceed', 'GEN', 0),
      work('RD-0010', 'Mobilisation and site camp', 'GEN', 20, ['RD-0000'], { res: { LAB: 6 } }),
      work('RD-0020', 'Survey and setting out', 'GEN', 15, ['RD-0000'], { res: { SURV: 2 } }),
      work('RD-0100', 'Detailed design of roads and drainage', 'ENG', 40, ['RD-0000'], { res: { ENGR: 3 } }),
      work('RD-0110', 'Authority approvals', 'ENG', 30, ['RD-0100'], { delay: 8 }),
      ...sections.flatMap(sectionWork),
      work('RD-0300', 'Box culvert at km 2.5', 'STR', 35, ['RD-S1-10'], {
        zone: 'S1',
        res: { LAB: 8, CONC: 420 },
        geo: [box('IfcCivilElement', 'Box culvert km 2.5', [100, -0.2, 0], [12, 3, 30], concrete)],
      }),
      work('RD-0310', 'Vehicle underpass at km 7', 'STR', 60, ['RD-S2-10'], {
        zone: 'S2',
        delay: 10,
        res: { LAB: 12, CONC: 1650, CRANE: 0.5 },
        geo: [
          box('IfcBridge', 'Underpass deck', [280, 1.2, 0], [30, 1.2, 34], concrete),
          box('IfcWall', 'Underpass abutment west', [266, -1, 0], [2, 4, 34], concrete),
          box('IfcWall', 'Underpass abutment east', [294, -1, 0], [2, 4, 34], concrete),
        ],
      }),
      work('RD-0400', 'Kerbs, safety barriers and fencing', 'RF', 30, ['RD-S3-60', 'RD-0300', 'RD-0310'], {
        res: { LAB: 10 },
        geo: sections.flatMap((section) => [barrier(section, 'north', 12), barrier(section, 'south', -12)]),
      }),
      work('RD-0410', 'Street lighting', 'RF', 25, [['RD-0400', 'SS', 10]], {
        res: { ELEC: 6 },
        geo: numbered(12, lightingColumn),
      }),
      work('RD-0420', 'Road marking and traffic signs', 'RF', 15, ['RD-S3-70', 'RD-0400'], { res: { LAB: 4 } }),
      work('RD-0900', 'Road opened to traffic', 'RF', 0, ['RD-0410', 'RD-0420'], { finishMilestone: true }),
    ],
  };
}

type Section = (typeof sections)[number];

/**
 * Used by roadSampleSpec further up, which works because that function is called only after this
 * module has loaded.
 */
const concrete = '#b8b2a7';

function sectionWork({ n, zone, km, x }: Section): SampleActivitySpec[] {
  // Gives codes such as RD-S1-10. Later sections and the activities of the whole road write these
  // out by hand, so a new scheme must be repeated there.
  const code = (step: number) => `RD-${zone}-${step}`;
  // Takes the underside of a layer, while a box is placed by its middle, hence the half thickness.
  // The embankment from -0.4 with 0.6 is centred at -0.1 and ends at 0.2, where the subgrade
  // begins. The layers above follow without gaps up to 1.18, so a new thickness shifts every base
  // after it.
  const layer = (type: string, name: string, base: number, thickness: number, color: string): SampleGeometry[] => [
    box(type, `${name} ${zone}`, [x, base + thickness / 2, 0], [160, thickness, 24], color),
  ];
  // Clearing moves along the road: the first section waits for camp and survey and starts on day
  // 20, the next two start 10 days after the one before, on days 30 and 40. As clearing takes 8
  // days, no two sections are cleared at once. Cut and fill also waits for the approvals, which
  // end later, so it can start in all three together.
  const before: SampleActivitySpec['preds'] = n === 1 ? ['RD-0020', 'RD-0010'] : [[`RD-S${n - 1}-10`, 'SS', 10]];
  return inZone(zone, km, [
    work(code(10), 'Clearing and grubbing', 'EW', 8, before, {
      res: { DOZ: 1, LAB: 4 },
      profile: 'remove',
      geo: layer('IfcGeographicElement', 'Existing ground', -0.6, 0.4, '#7f8f5a'),
    }),
    work(code(20), 'Cut and fill', 'EW', 25, [code(10), 'RD-0110'], {
      delay: n === 2 ? 6 : 0,
      res: { EXC: 2, DOZ: 1, TRK: 6 },
      geo: layer('IfcEarthworksFill', 'Embankment', -0.4, 0.6, '#b08d57'),
    }),
    work(code(30), 'Subgrade preparation', 'EW', 12, [code(20)], {
      res: { GRAD: 1, ROLL: 1 },
      geo: layer('IfcCourse', 'Subgrade', 0.2, 0.3, '#c2a878'),
    }),
    work(code(40), 'Granular subbase', 'PAV', 12, [code(30)], {
      res: { GRAD: 1, ROLL: 2, AGG: 4800 },
      geo: layer('IfcCourse', 'Subbase', 0.5, 0.3, '#a9a394'),
    }),
    work(code(50), 'Road base', 'PAV', 12, [code(40)], {
      res: { GRAD: 1, ROLL: 2, AGG: 3600 },
      geo: layer('IfcCourse', 'Road base', 0.8, 0.2, '#8c8a84'),
    }),
    work(code(60), 'Asphalt base course', 'PAV', 8, [code(50)], {
      res: { PAVR: 1, ROLL: 2, ASPH: 2900 },
      geo: layer('IfcCourse', 'Asphalt base course', 1, 0.12, '#55585d'),
    }),
    work(code(70), 'Wearing course', 'PAV', 6, [code(60)], {
      res: { PAVR: 1, ROLL: 2, ASPH: 1900 },
      geo: layer('IfcCourse', 'Wearing course', 1.12, 0.06, '#36393e'),
    }),
  ]);
}

function barrier({ zone, km, x }: Section, side: string, z: number): SampleGeometry {
  const name = `Safety barrier ${side} ${km}`;
  // The zone is given to the box itself, since RD-0400 covers all sections and names none. At z of
  // 12 and -12 the barriers stand on the edges of the layers, which are 24 wide.
  return box('IfcRailing', name, [x, 1.6, z], [160, 0.8, 0.3], '#c9ced6', zone);
}

function lightingColumn(n: number): SampleGeometry {
  // Four columns stand in each section: column 4 at x 140 belongs to S1, column 5 at x 180 to S2.
  // Another spacing or section length would need another divisor.
  const storey = `S${Math.ceil(n / 4)}`;
  return box('IfcLightFixture', `Lighting column ${n}`, [40 * n - 20, 6, 0], [0.5, 10, 0.5], '#e6d27a', storey);
}

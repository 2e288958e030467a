import { numbered } from './boxes';
import { inZone, type SampleActivitySpec, type SampleGeometry, type SampleSpec } from './generate';

const sections = numbered(3, (n) => ({ n, zone: `S${n}`, km: `km ${4 * n - 4}–${4 * n}`, x: 160 * n - 80 }));

export function roadSampleSpec(): SampleSpec {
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
      { code: 'RD-0000', name: 'Notice to proceed', wbs: 'GEN', d: 0 },
      { code: 'RD-0010', name: 'Mobilisation and site camp', wbs: 'GEN', d: 20, preds: ['RD-0000'], res: { LAB: 6 } },
      { code: 'RD-0020', name: 'Survey and setting out', wbs: 'GEN', d: 15, preds: ['RD-0000'], res: { SURV: 2 } },
      {
        code: 'RD-0100',
        name: 'Detailed design of roads and drainage',
        wbs: 'ENG',
        d: 40,
        preds: ['RD-0000'],
        res: { ENGR: 3 },
      },
      { code: 'RD-0110', name: 'Authority approvals', wbs: 'ENG', d: 30, preds: ['RD-0100'], delay: 8 },
      ...sections.flatMap(sectionWork),
      {
        code: 'RD-0300',
        name: 'Box culvert at km 2.5',
        wbs: 'STR',
        zone: 'S1',
        d: 35,
        preds: ['RD-S1-10'],
        res: { LAB: 8, CONC: 420 },
        geo: [
          { type: 'IfcCivilElement', name: 'Box culvert km 2.5', c: [100, -0.2, 0], s: [12, 3, 30], color: concrete },
        ],
      },
      {
        code: 'RD-0310',
        name: 'Vehicle underpass at km 7',
        wbs: 'STR',
        zone: 'S2',
        d: 60,
        preds: ['RD-S2-10'],
        delay: 10,
        res: { LAB: 12, CONC: 1650, CRANE: 0.5 },
        geo: [
          { type: 'IfcBridge', name: 'Underpass deck', c: [280, 1.2, 0], s: [30, 1.2, 34], color: concrete },
          { type: 'IfcWall', name: 'Underpass abutment west', c: [266, -1, 0], s: [2, 4, 34], color: concrete },
          { type: 'IfcWall', name: 'Underpass abutment east', c: [294, -1, 0], s: [2, 4, 34], color: concrete },
        ],
      },
      {
        code: 'RD-0400',
        name: 'Kerbs, safety barriers and fencing',
        wbs: 'RF',
        d: 30,
        preds: ['RD-S3-60', 'RD-0300', 'RD-0310'],
        res: { LAB: 10 },
        geo: sections.flatMap((section) => [barrier(section, 'north', 12), barrier(section, 'south', -12)]),
      },
      {
        code: 'RD-0410',
        name: 'Street lighting',
        wbs: 'RF',
        d: 25,
        preds: [['RD-0400', 'SS', 10]],
        res: { ELEC: 6 },
        geo: numbered(12, lightingColumn),
      },
      {
        code: 'RD-0420',
        name: 'Road marking and traffic signs',
        wbs: 'RF',
        d: 15,
        preds: ['RD-S3-70', 'RD-0400'],
        res: { LAB: 4 },
      },
      {
        code: 'RD-0900',
        name: 'Road opened to traffic',
        wbs: 'RF',
        d: 0,
        preds: ['RD-0410', 'RD-0420'],
        finishMilestone: true,
      },
    ],
  };
}

type Section = (typeof sections)[number];

const concrete = '#b8b2a7';

function sectionWork({ n, zone, km, x }: Section): SampleActivitySpec[] {
  const code = (step: number) => `RD-${zone}-${step}`;
  const layer = (type: string, name: string, base: number, thickness: number, color: string): SampleGeometry[] => [
    { type, name: `${name} ${zone}`, c: [x, base + thickness / 2, 0], s: [160, thickness, 24], color },
  ];
  const work: SampleActivitySpec[] = [
    {
      code: code(10),
      name: 'Clearing and grubbing',
      wbs: 'EW',
      d: 8,
      preds: n === 1 ? ['RD-0020', 'RD-0010'] : [[`RD-S${n - 1}-10`, 'SS', 10]],
      res: { DOZ: 1, LAB: 4 },
      profile: 'remove',
      geo: layer('IfcGeographicElement', 'Existing ground', -0.6, 0.4, '#7f8f5a'),
    },
    {
      code: code(20),
      name: 'Cut and fill',
      wbs: 'EW',
      d: 25,
      preds: [code(10), 'RD-0110'],
      delay: n === 2 ? 6 : 0,
      res: { EXC: 2, DOZ: 1, TRK: 6 },
      geo: layer('IfcEarthworksFill', 'Embankment', -0.4, 0.6, '#b08d57'),
    },
    {
      code: code(30),
      name: 'Subgrade preparation',
      wbs: 'EW',
      d: 12,
      preds: [code(20)],
      res: { GRAD: 1, ROLL: 1 },
      geo: layer('IfcCourse', 'Subgrade', 0.2, 0.3, '#c2a878'),
    },
    {
      code: code(40),
      name: 'Granular subbase',
      wbs: 'PAV',
      d: 12,
      preds: [code(30)],
      res: { GRAD: 1, ROLL: 2, AGG: 4800 },
      geo: layer('IfcCourse', 'Subbase', 0.5, 0.3, '#a9a394'),
    },
    {
      code: code(50),
      name: 'Road base',
      wbs: 'PAV',
      d: 12,
      preds: [code(40)],
      res: { GRAD: 1, ROLL: 2, AGG: 3600 },
      geo: layer('IfcCourse', 'Road base', 0.8, 0.2, '#8c8a84'),
    },
    {
      code: code(60),
      name: 'Asphalt base course',
      wbs: 'PAV',
      d: 8,
      preds: [code(50)],
      res: { PAVR: 1, ROLL: 2, ASPH: 2900 },
      geo: layer('IfcCourse', 'Asphalt base course', 1, 0.12, '#55585d'),
    },
    {
      code: code(70),
      name: 'Wearing course',
      wbs: 'PAV',
      d: 6,
      preds: [code(60)],
      res: { PAVR: 1, ROLL: 2, ASPH: 1900 },
      geo: layer('IfcCourse', 'Wearing course', 1.12, 0.06, '#36393e'),
    },
  ];
  return inZone(zone, km, work);
}

function barrier({ zone, km, x }: Section, side: string, z: number): SampleGeometry {
  const name = `Safety barrier ${side} ${km}`;
  return { type: 'IfcRailing', name, c: [x, 1.6, z], s: [160, 0.8, 0.3], color: '#c9ced6', storey: zone };
}

function lightingColumn(n: number): SampleGeometry {
  const storey = `S${Math.ceil(n / 4)}`;
  return {
    type: 'IfcLightFixture',
    name: `Lighting column ${n}`,
    c: [40 * n - 20, 6, 0],
    s: [0.5, 10, 0.5],
    color: '#e6d27a',
    storey,
  };
}

import { numbered } from './boxes';
import { inZone, type SampleActivitySpec, type SampleGeometry, type SampleSpec } from './generate';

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
      {
        code: 'HT-0000',
        name: 'Access to floors 1–6, structure handed over',
        wbs: 'GEN',
        d: 0,
        profile: 'maintain',
        geo: [...numbered(levelCount + 1, slab), ...numbered(levelCount, core)],
      },
      {
        code: 'HT-0010',
        name: 'MEP shop drawings and approvals',
        wbs: 'ENG',
        d: 30,
        preds: ['HT-0000'],
        res: { ENGR: 3 },
      },
      { code: 'HT-0020', name: 'Chillers and AHUs supply', wbs: 'PRC', d: 60, preds: ['HT-0010'], delay: 9 },
      { code: 'HT-0030', name: 'LV panels and MDB supply', wbs: 'PRC', d: 45, preds: ['HT-0010'] },
      ...numbered(levelCount, levelWork).flat(),
      {
        code: 'HT-0100',
        name: 'Chillers and AHUs installation on the roof',
        wbs: 'PLT',
        d: 15,
        preds: ['HT-0020'],
        res: { DUCT: 4, CRANE: 0.5 },
        geo: [
          {
            type: 'IfcChiller',
            name: 'Chiller 1',
            c: [10, 26.4, 6],
            s: [6, 2.4, 2.5],
            color: '#5f9ea8',
            storey: 'Roof',
          },
          {
            type: 'IfcChiller',
            name: 'Chiller 2',
            c: [10, 26.4, 14],
            s: [6, 2.4, 2.5],
            color: '#5f9ea8',
            storey: 'Roof',
          },
          {
            type: 'IfcUnitaryEquipment',
            name: 'AHU roof',
            c: [28, 26.2, 10],
            s: [8, 2, 3],
            color: '#8fa3b8',
            storey: 'Roof',
          },
        ],
      },
      {
        code: 'HT-0110',
        name: 'LV panels and MDB installation',
        wbs: 'PLT',
        d: 15,
        preds: ['HT-0030'],
        res: { ELEC: 6 },
      },
      {
        code: 'HT-0120',
        name: 'BMS and fire alarm systems',
        wbs: 'PLT',
        d: 20,
        preds: ['HT-L6-30'],
        res: { ELEC: 4, ENGR: 1 },
      },
      {
        code: 'HT-0200',
        name: 'Testing and commissioning',
        wbs: 'TC',
        d: 25,
        preds: ['HT-0100', 'HT-0110', 'HT-0120', 'HT-L6-50'],
        res: { ENGR: 4 },
      },
      { code: 'HT-0210', name: 'Civil defence inspection and approval', wbs: 'TC', d: 5, preds: ['HT-0200'] },
      { code: 'HT-0900', name: 'MEP handover', wbs: 'TC', d: 0, preds: ['HT-0210'], finishMilestone: true },
    ],
  };
}

function slab(n: number): SampleGeometry {
  const y = levelHeight * n;
  return {
    type: 'IfcSlab',
    name: `Slab level ${n}`,
    c: [20, y, 10],
    s: [40, 0.3, 20],
    color: '#cfc9be',
    // Solid, the slabs would hide all the work between them.
    opacity: 0.2,
    storey: `L${n}`,
  };
}

function core(n: number): SampleGeometry {
  const y = levelHeight * n - 1.65;
  return {
    type: 'IfcColumn',
    name: `Core level ${n}`,
    c: [20, y, 10],
    s: [6, 3.6, 6],
    color: '#b8b2a7',
    storey: `L${n}`,
  };
}

const colors = { IfcDuctSegment: '#aeb8c4', IfcPipeSegment: '#c8553d', IfcCableCarrierSegment: '#e0a526' };

function levelWork(n: number): SampleActivitySpec[] {
  const code = (step: number) => `HT-L${n}-${step}`;
  /** A run along the whole floor, at a height above it. */
  const run = (
    type: keyof typeof colors,
    name: string,
    y: number,
    z: number,
    high: number,
    wide: number,
  ): SampleGeometry => ({
    type,
    name: `${name} level ${n}`,
    c: [20, levelHeight * n + y, z],
    s: [36, high, wide],
    color: colors[type],
  });
  return inZone(`L${n}`, `level ${n}`, [
    {
      code: code(10),
      name: 'Ductwork first fix',
      wbs: 'FLR',
      d: 8,
      preds: [n === 1 ? 'HT-0010' : [`HT-L${n - 1}-10`, 'SS', 5]],
      res: { DUCT: 6 },
      geo: [
        run('IfcDuctSegment', 'Main duct', 2.9, 4, 0.6, 1.2),
        run('IfcDuctSegment', 'Branch duct', 2.9, 16, 0.5, 0.9),
      ],
    },
    {
      code: code(20),
      name: 'Plumbing and sprinkler first fix',
      wbs: 'FLR',
      d: 8,
      preds: [[code(10), 'SS', 3]],
      res: { PLMB: 6 },
      geo: [
        run('IfcPipeSegment', 'Sprinkler main', 3.35, 8, 0.2, 0.2),
        run('IfcPipeSegment', 'Water riser branch', 3.3, 12, 0.15, 0.15),
      ],
    },
    {
      code: code(30),
      name: 'Cable trays and containment',
      wbs: 'FLR',
      d: 6,
      preds: [[code(10), 'SS', 2]],
      delay: n === 3 ? 4 : 0,
      res: { ELEC: 6 },
      geo: [run('IfcCableCarrierSegment', 'Cable tray', 3.15, 10, 0.1, 0.6)],
    },
    {
      code: code(40),
      name: 'Above-ceiling inspection',
      wbs: 'FLR',
      d: 2,
      preds: [code(10), code(20), code(30)],
      res: { ENGR: 1 },
    },
    {
      code: code(50),
      name: 'Second fix and terminals',
      wbs: 'FLR',
      d: 6,
      preds: [code(40)],
      res: { ELEC: 4, PLMB: 3, DUCT: 2 },
    },
  ]);
}

import { numbered } from './boxes';
import { inZone, type SampleActivitySpec, type SampleGeometry, type SampleSpec } from './generate';

const blockCount = 4;

export function solarSampleSpec(): SampleSpec {
  return {
    kind: 'solar',
    projId: '320',
    code: 'PV-50',
    name: 'Ras Tavira 50 MWp solar PV plant',
    eps: ['Nemarin Demo', 'Energy'],
    start: '2026-05-26',
    dataDate: '2026-10-19',
    sixDay: true,
    modelName: 'Demo model: 50 MWp solar PV plant',
    wbs: {
      PM: 'Project management',
      ENG: 'Engineering',
      PRC: 'Procurement',
      CIV: 'Civil works',
      MECH: 'Mechanical installation',
      ELEC: 'Electrical works',
      COM: 'Commissioning',
    },
    zones: Object.fromEntries(numbered(blockCount, (n) => [`B${n}`, `Block ${n}`])),
    resources: [
      ['LAB', 'Installation crew', 'RT_Labor', 'h', 28],
      ['ELEC', 'Electricians', 'RT_Labor', 'h', 48],
      ['ENGR', 'Engineers', 'RT_Labor', 'h', 190],
      ['PILE', 'Pile driver', 'RT_Equip', 'h', 240],
      ['TELE', 'Telehandler', 'RT_Equip', 'h', 110],
      ['DOZ', 'Dozer', 'RT_Equip', 'h', 210],
      ['GRAD', 'Motor grader', 'RT_Equip', 'h', 150],
      ['EXC', 'Excavator', 'RT_Equip', 'h', 160],
      ['CRANE', 'Mobile crane 60 t', 'RT_Equip', 'h', 300],
    ],
    acts: [
      { code: 'PV-0000', name: 'Notice to proceed', wbs: 'PM', d: 0 },
      { code: 'PV-0010', name: 'Mobilisation', wbs: 'PM', d: 15, preds: ['PV-0000'], res: { LAB: 6 } },
      {
        code: 'PV-0100',
        name: 'Geotechnical survey and pull-out tests',
        wbs: 'ENG',
        d: 15,
        preds: ['PV-0000'],
        res: { ENGR: 2 },
      },
      { code: 'PV-0110', name: 'Detailed design and layout', wbs: 'ENG', d: 30, preds: ['PV-0100'], res: { ENGR: 4 } },
      { code: 'PV-0200', name: 'Supply of PV modules', wbs: 'PRC', d: 70, preds: ['PV-0110'], delay: 12 },
      { code: 'PV-0210', name: 'Supply of trackers and piles', wbs: 'PRC', d: 55, preds: ['PV-0110'] },
      { code: 'PV-0220', name: 'Supply of inverter stations', wbs: 'PRC', d: 80, preds: ['PV-0110'] },
      {
        code: 'PV-0300',
        name: 'Site grading and access roads',
        wbs: 'CIV',
        d: 25,
        preds: ['PV-0010', 'PV-0110'],
        res: { DOZ: 2, GRAD: 1 },
        geo: [
          {
            type: 'IfcGeographicElement',
            name: 'Graded site',
            c: [100, -0.1, 70],
            s: [210, 0.2, 150],
            color: '#d2bd8f',
          },
        ],
      },
      ...numbered(blockCount, blockWork).flat(),
      {
        code: 'PV-0500',
        name: 'Inverter stations installation',
        wbs: 'ELEC',
        d: 15,
        preds: ['PV-0220', 'PV-0300'],
        res: { ELEC: 6, CRANE: 0.4 },
        geo: numbered(blockCount, inverterStation),
      },
      {
        code: 'PV-0510',
        name: 'MV cabling and trenching',
        wbs: 'ELEC',
        d: 25,
        preds: ['PV-0500', ['PV-B2-40', 'SS', 0]],
        res: { ELEC: 8, EXC: 1 },
      },
      {
        code: 'PV-0520',
        name: '132 kV substation and grid tie-in',
        wbs: 'ELEC',
        d: 30,
        preds: ['PV-0300'],
        delay: 5,
        res: { ELEC: 6, ENGR: 1 },
        geo: [
          {
            type: 'IfcTransformer',
            name: 'Step-up transformer 132/33 kV',
            c: [205, 2.5, 140],
            s: [8, 5, 6],
            color: '#6f8a7a',
            storey: 'Substation',
          },
          {
            type: 'IfcBuilding',
            name: 'Substation control building',
            c: [190, 2, 140],
            s: [12, 4, 8],
            color: '#d9cfc0',
            storey: 'Substation',
          },
        ],
      },
      {
        code: 'PV-0600',
        name: 'Cold commissioning',
        wbs: 'COM',
        d: 10,
        preds: ['PV-B4-40', 'PV-0510', 'PV-0520'],
        res: { ENGR: 3 },
      },
      {
        code: 'PV-0610',
        name: 'Hot commissioning and grid synchronisation',
        wbs: 'COM',
        d: 10,
        preds: ['PV-0600'],
        res: { ENGR: 3 },
      },
      {
        code: 'PV-0900',
        name: 'Commercial operation date (COD)',
        wbs: 'COM',
        d: 0,
        preds: ['PV-0610'],
        finishMilestone: true,
      },
    ],
  };
}

/** The blocks lie two by two. */
function blockOrigin(n: number): { x: number; z: number } {
  return { x: ((n - 1) % 2) * 105 + 5, z: Math.floor((n - 1) / 2) * 72 + 5 };
}

function blockWork(n: number): SampleActivitySpec[] {
  const zone = `B${n}`;
  const code = (step: number) => `PV-${zone}-${step}`;
  const { x, z: z0 } = blockOrigin(n);
  const rows = numbered(6, (r) => ({ row: `${zone}-R${r}`, z: z0 + 10 * r - 4 }));
  const piles = rows.flatMap(({ row, z }) =>
    numbered<SampleGeometry>(5, (p) => ({
      type: 'IfcPile',
      name: `Pile ${row}-${p}`,
      c: [x + 20 * p - 10, 0.8, z],
      s: [0.25, 1.6, 0.25],
      color: '#9aa1ab',
    })),
  );
  const tubes = rows.map<SampleGeometry>(({ row, z }) => ({
    type: 'IfcMember',
    name: `Tracker torque tube ${row}`,
    c: [x + 50, 1.7, z],
    s: [92, 0.25, 0.4],
    color: '#c9ced6',
  }));
  const modules = rows.map<SampleGeometry>(({ row, z }) => ({
    type: 'IfcSolarDevice',
    name: `PV modules ${row}`,
    c: [x + 50, 1.9, z],
    s: [92, 0.08, 4.4],
    color: '#27477a',
  }));
  return inZone(zone, zone, [
    {
      code: code(10),
      name: 'Piling',
      wbs: 'MECH',
      d: 15,
      preds: n === 1 ? ['PV-0300', 'PV-0210'] : [[`PV-B${n - 1}-10`, 'SS', 8]],
      res: { PILE: 2, LAB: 6 },
      geo: piles,
    },
    {
      code: code(20),
      name: 'Tracker installation',
      wbs: 'MECH',
      d: 15,
      preds: [code(10)],
      res: { LAB: 12 },
      geo: tubes,
    },
    {
      code: code(30),
      name: 'Module installation',
      wbs: 'MECH',
      d: 12,
      preds: [code(20), 'PV-0200'],
      res: { LAB: 16, TELE: 2 },
      geo: modules,
    },
    { code: code(40), name: 'DC cabling and string tests', wbs: 'ELEC', d: 10, preds: [code(30)], res: { ELEC: 8 } },
  ]);
}

function inverterStation(n: number): SampleGeometry {
  const { x, z } = blockOrigin(n);
  return {
    type: 'IfcElectricDistributionBoard',
    name: `Inverter station B${n}`,
    c: [x + 98, 1.5, z + 31],
    s: [6, 3, 2.5],
    color: '#e4e6ea',
    storey: `B${n}`,
  };
}

/*
 * Builds the specification of a sample solar plant: breakdown, zones, resources, linked activities
 * and the boxes that stand for them in the model. Work for the whole site is written out by hand,
 * while the work of a block is generated from its number. The rows of a block and its inverter
 * station are both set out from the same block origin. Activities name their predecessors by code
 * as plain text, so a changed code has to change there too.
 */
import type { Point3 } from '../../core/model/records';
import { numbered } from './boxes';
import { box, inZone, type SampleActivitySpec, type SampleGeometry, type SampleSpec, work } from './generate';

/**
 * Zones, block activities and inverter stations follow this count, but two links do not: MV
 * cabling names PV-B2-40 and cold commissioning names PV-B4-40. With fewer than four blocks, the
 * latter would point to an activity that is not in the list.
 */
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
      work('PV-0000', 'Notice to proceed', 'PM', 0),
      work('PV-0010', 'Mobilisation', 'PM', 15, ['PV-0000'], { res: { LAB: 6 } }),
      work('PV-0100', 'Geotechnical survey and pull-out tests', 'ENG', 15, ['PV-0000'], { res: { ENGR: 2 } }),
      work('PV-0110', 'Detailed design and layout', 'ENG', 30, ['PV-0100'], { res: { ENGR: 4 } }),
      work('PV-0200', 'Supply of PV modules', 'PRC', 70, ['PV-0110'], { delay: 12 }),
      work('PV-0210', 'Supply of trackers and piles', 'PRC', 55, ['PV-0110']),
      work('PV-0220', 'Supply of inverter stations', 'PRC', 80, ['PV-0110']),
      work('PV-0300', 'Site grading and access roads', 'CIV', 25, ['PV-0010', 'PV-0110'], {
        res: { DOZ: 2, GRAD: 1 },
        geo: [box('IfcGeographicElement', 'Graded site', [100, -0.1, 70], [210, 0.2, 150], '#d2bd8f')],
      }),
      ...numbered(blockCount, blockWork).flat(),
      work('PV-0500', 'Inverter stations installation', 'ELEC', 15, ['PV-0220', 'PV-0300'], {
        res: { ELEC: 6, CRANE: 0.4 },
        geo: numbered(blockCount, inverterStation),
      }),
      work('PV-0510', 'MV cabling and trenching', 'ELEC', 25, ['PV-0500', ['PV-B2-40', 'SS', 0]], {
        res: { ELEC: 8, EXC: 1 },
      }),
      work('PV-0520', '132 kV substation and grid tie-in', 'ELEC', 30, ['PV-0300'], {
        delay: 5,
        res: { ELEC: 6, ENGR: 1 },
        geo: [
          box('IfcTransformer', 'Step-up transformer 132/33 kV', [205, 2.5, 140], [8, 5, 6], '#6f8a7a', 'Substation'),
          box('IfcBuilding', 'Substation control building', [190, 2, 140], [12, 4, 8], '#d9cfc0', 'Substation'),
        ],
      }),
      work('PV-0600', 'Cold commissioning', 'COM', 10, ['PV-B4-40', 'PV-0510', 'PV-0520'], { res: { ENGR: 3 } }),
      work('PV-0610', 'Hot commissioning and grid synchronisation', 'COM', 10, ['PV-0600'], { res: { ENGR: 3 } }),
      work('PV-0900', 'Commercial operation date (COD)', 'COM', 0, ['PV-0610'], { finishMilestone: true }),
    ],
  };
}

/** The blocks lie two by two. */
function blockOrigin(n: number): { x: number; z: number } {
  // Block 1 starts at (5, 5), block 2 at (110, 5), block 3 at (5, 77) and block 4 at (110, 77).
  return { x: ((n - 1) % 2) * 105 + 5, z: Math.floor((n - 1) / 2) * 72 + 5 };
}

/**
 * The four steps of a block form a chain, and modules also wait for their supply. Blocks are
 * joined to each other by piling only: the first waits for grading and piles, and each later one
 * is tied to the start of the previous piling with a lag of 8, so that blocks can overlap.
 */
function blockWork(n: number): SampleActivitySpec[] {
  const zone = `B${n}`;
  const code = (step: number) => `PV-${zone}-${step}`;
  const { x, z: z0 } = blockOrigin(n);
  const rows = numbered(6, (r) => ({ row: `${zone}-R${r}`, z: z0 + 10 * r - 4 }));
  // Five piles in each of six rows make 30 to a block. They stand from x + 10 to x + 90, so x +
  // 50, where tubes and modules are placed, is their middle.
  const piles = rows.flatMap(({ row, z }) =>
    numbered(5, (p) => box('IfcPile', `Pile ${row}-${p}`, [x + 20 * p - 10, 0.8, z], [0.25, 1.6, 0.25], '#9aa1ab')),
  );
  const tubes = rows.map(({ row, z }) =>
    box('IfcMember', `Tracker torque tube ${row}`, [x + 50, 1.7, z], [92, 0.25, 0.4], '#c9ced6'),
  );
  const modules = rows.map(({ row, z }) =>
    box('IfcSolarDevice', `PV modules ${row}`, [x + 50, 1.9, z], [92, 0.08, 4.4], '#27477a'),
  );
  return inZone(zone, zone, [
    work(code(10), 'Piling', 'MECH', 15, n === 1 ? ['PV-0300', 'PV-0210'] : [[`PV-B${n - 1}-10`, 'SS', 8]], {
      res: { PILE: 2, LAB: 6 },
      geo: piles,
    }),
    work(code(20), 'Tracker installation', 'MECH', 15, [code(10)], { res: { LAB: 12 }, geo: tubes }),
    work(code(30), 'Module installation', 'MECH', 12, [code(20), 'PV-0200'], {
      res: { LAB: 16, TELE: 2 },
      geo: modules,
    }),
    work(code(40), 'DC cabling and string tests', 'ELEC', 10, [code(30)], { res: { ELEC: 8 } }),
  ]);
}

function inverterStation(n: number): SampleGeometry {
  const { x, z } = blockOrigin(n);
  // Rows lie from z + 6 to z + 56, so z + 31 falls halfway between rows 3 and 4.
  const place: Point3 = [x + 98, 1.5, z + 31];
  return box('IfcElectricDistributionBoard', `Inverter station B${n}`, place, [6, 3, 2.5], '#e4e6ea', `B${n}`);
}

import { numbered } from './boxes';
import { inZone, type SampleActivitySpec, type SampleGeometry, type SampleSpec } from './generate';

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
      { code: 'WP-0000', name: 'Notice to proceed', wbs: 'PM', d: 0 },
      {
        code: 'WP-0010',
        name: 'Route survey and design',
        wbs: 'ENG',
        d: 35,
        preds: ['WP-0000'],
        res: { ENGR: 3, SURV: 2 },
      },
      { code: 'WP-0020', name: 'Supply of DN1200 steel pipes', wbs: 'PRC', d: 40, preds: ['WP-0010'], delay: 7 },
      { code: 'WP-0030', name: 'Right-of-way permits', wbs: 'ENG', d: 25, preds: ['WP-0010'] },
      ...sections.flatMap(sectionWork),
      {
        code: 'WP-0400',
        name: 'Pump station civil works',
        wbs: 'PS',
        d: 50,
        preds: ['WP-0010'],
        res: { LAB: 10, CONC: 900 },
        geo: [
          {
            type: 'IfcBuilding',
            name: 'Pump station building',
            c: [-14, 2.5, 0],
            s: [12, 5, 9],
            color: '#d9cfc0',
            storey: 'Pump station',
          },
        ],
      },
      {
        code: 'WP-0410',
        name: 'Pumps and MEP installation',
        wbs: 'PS',
        d: 30,
        preds: ['WP-0400'],
        delay: 6,
        res: { WELD: 2, ELEC: 4 },
        geo: numbered(3, pump),
      },
      {
        code: 'WP-0500',
        name: 'Flushing, disinfection and commissioning',
        wbs: 'COM',
        d: 15,
        preds: ['WP-E-50', 'WP-0410'],
        res: { ENGR: 2 },
      },
      { code: 'WP-0900', name: 'Pipeline in service', wbs: 'COM', d: 0, preds: ['WP-0500'], finishMilestone: true },
    ],
  };
}

function sectionWork(letter: string, s: number): SampleActivitySpec[] {
  const code = (step: number) => `WP-${letter}-${step}`;
  const stretch = (
    type: string,
    name: string,
    y: number,
    high: number,
    wide: number,
    color: string,
  ): SampleGeometry[] => [
    { type, name: `${name} section ${letter}`, c: [25 * s + 12.5, y, 0], s: [25, high, wide], color },
  ];
  return inZone(`S${letter}`, `section ${letter}`, [
    {
      code: code(10),
      name: 'ROW clearance',
      wbs: 'PIPE',
      d: 6,
      preds: [s === 0 ? 'WP-0030' : [`WP-${sections[s - 1]}-10`, 'SS', 6]],
      res: { DOZ: 1 },
    },
    {
      code: code(20),
      name: 'Trench excavation',
      wbs: 'PIPE',
      d: 12,
      preds: [code(10)],
      delay: letter === 'C' ? 5 : 0,
      res: { EXC: 2 },
      profile: 'temporary',
      geo: stretch('IfcEarthworksCut', 'Open trench', -1.5, 3, 4, '#8b6f47'),
    },
    {
      code: code(30),
      name: 'Pipe stringing and welding',
      wbs: 'PIPE',
      d: 14,
      preds: [[code(20), 'SS', 4], 'WP-0020'],
      res: { WELD: 6, SIDE: 1 },
      geo: stretch('IfcPipeSegment', 'DN1200 pipe', -2.2, 1.2, 1.2, '#3b7dd8'),
    },
    {
      code: code(40),
      name: 'Lowering, bedding and backfill',
      wbs: 'PIPE',
      d: 12,
      preds: [code(30)],
      res: { EXC: 1, LAB: 6 },
      geo: stretch('IfcEarthworksFill', 'Backfill', -0.75, 1.5, 4, '#c2a878'),
    },
    { code: code(50), name: 'Hydrostatic test', wbs: 'PIPE', d: 4, preds: [code(40)], res: { ENGR: 1 } },
  ]);
}

function pump(n: number): SampleGeometry {
  return {
    type: 'IfcPump',
    name: `Pump ${n}`,
    c: [4 * n - 22, 0.8, 0],
    s: [2, 1.6, 1.6],
    color: '#2f8f83',
    storey: 'Pump station',
  };
}

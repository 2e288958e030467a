/*
 * Checks how an edit of one code type spreads: to the type list itself, to the activities,
 * resources or projects that have its codes, to formulas that name it, and to lists that others
 * may have changed meanwhile. Each test builds an edit with a helper such as renameCodeType and
 * hands it to the function that applies it. Types are written and compared as short texts, with
 * the scope or EPS node after the @ and a value's description after its equals sign.
 */
import { expect, test } from 'vitest';
import { mergeProjects } from '../merged-projects/merge';
import { exampleProject, exampleResource } from '../schedule/example-project.fixture';
import { openProjects } from '../schedule/own-project';
import type { CodeType, UdfDefinition } from '../schedule/schedule';
import {
  type CodeTypeEdit,
  changeCodeValue,
  deleteCodeType,
  isNameOfOther,
  renameCodeType,
  rescopeCodeType,
  sharedTypesAfter,
  storedTypesAfter,
  withCodeTypeEdit,
  withProjectCodeEdit,
  withResourceCodeEdit,
} from './code-type-edits';
import { collectActivityCodeTypes } from './code-types';
import { codeType, codeTypeTexts } from './code-types.fixture';

/** Describes the first value of a type. */
const describe = (old: CodeType): CodeTypeEdit =>
  changeCodeValue(old, old.values[0], { ...old.values[0], description: 'mine' });

/**
 * One row of the table below: `own` are the types in the project's copy, which may be out of date,
 * and `stored` are the shared ones at the time of the edit.
 */
interface SharedCase {
  says: string;
  own?: string[];
  stored: string[];
  /** The type that is edited, by its name. */
  on?: string;
  edit: (old: CodeType) => CodeTypeEdit;
  /** The shared types afterwards; null when the edit is ignored. */
  becomes: string[] | null;
}

const shared: SharedCase[] = [
  {
    says: 'an own type leaves its shared namesake alone',
    own: ['Area: A1'],
    stored: ['Area@global: Team'],
    edit: describe,
    becomes: ['Area@global: Team'],
  },
  {
    says: 'so does deleting it',
    own: ['Area: A1'],
    stored: ['Area@global: Team'],
    edit: deleteCodeType,
    becomes: ['Area@global: Team'],
  },
  {
    says: 'a new own type does not touch one of another EPS node',
    stored: ['Area@MEP: M1'],
    on: '',
    // A new type has no old one, so the edit ignores its argument and the row looks up no type by
    // name.
    edit: () => ({ now: codeType('Area: A1') }),
    becomes: ['Area@MEP: M1'],
  },
  {
    says: 'an old copy keeps what others have added and described since',
    own: ['Area@global: A1 A2', 'Crew@global: C1'],
    stored: ['Area@global: A1=north A2=south A3', 'Crew@global: C1 C2', 'Phase@global: P1'],
    edit: describe,
    becomes: ['Area@global: A1=mine A2=south A3', 'Crew@global: C1 C2', 'Phase@global: P1'],
  },
  {
    says: 'a removed value goes, and a type that only this project has left comes back',
    own: ['Area@global: A1 A2', 'Crew@global: C1'],
    stored: ['Area@global: A1 A2 A3'],
    // A1 goes although the stored type still has it, because the old copy knew it. A3 was unknown
    // to that copy, so it counts as added by others and stays.
    edit: (old) => changeCodeValue(old, old.values[0], null),
    becomes: ['Area@global: A2 A3', 'Crew@global: C1'],
  },
  {
    says: 'renaming takes the stored values along',
    own: ['Area@global: A1'],
    stored: ['Area@global: A1 A2'],
    // The stored type is found by the old name. A2, which the project's copy lacks, is added to
    // the renamed type.
    edit: (old) => renameCodeType(old, 'Zone'),
    becomes: ['Zone@global: A1 A2'],
  },
  {
    says: 'the project scope takes a type from the others',
    stored: ['Area@global: A1', 'Crew@global: C1'],
    // A type with project scope is no longer shared, so its stored twin is taken out and nothing
    // is put in its place.
    edit: (old) => ({ old, now: rescopeCodeType(old, 'project', '') }),
    becomes: ['Crew@global: C1'],
  },
  {
    says: 'a type does not become global over its namesake',
    own: ['Area: A1'],
    stored: ['Area@global: Team'],
    // The old type belongs to the project alone and has no stored twin, so the shared Area counts
    // as another type and blocks the name.
    edit: (old) => ({ old, now: rescopeCodeType(old, 'global', '') }),
    becomes: null,
  },
  {
    says: 'nor is one renamed or added under the name of an unseen one',
    stored: ['Area@global: A1', 'Crew@MEP: M1'],
    // Crew belongs to a node that this project does not see, yet the name check goes through all
    // stored types, visible or not.
    edit: (old) => renameCodeType(old, 'Crew'),
    becomes: null,
  },
  {
    says: 'an edit that meets an unseen namesake stays in the project',
    own: ['Area@CIVIL: A1'],
    stored: ['Area@MEP: M1'],
    edit: describe,
    becomes: ['Area@MEP: M1'],
  },
];

test.each(shared)('of shared code types, $says', ({ own = [], stored, on = 'Area', edit, becomes }) => {
  // The project sits under CIVIL, so types of MEP are stored but not visible to it.
  const schedule = exampleProject({}, [], { eps: ['CIVIL'], codeTypes: own.map(codeType) });
  const known = stored.map(codeType);
  const types = collectActivityCodeTypes(schedule, known);
  const made = edit(types.find(({ name }) => name === on)!);
  // An edit that keeps name and scope is not ignored here, even if an unseen type has the same
  // name. In the last row sharedTypesAfter then leaves the stored list as it was.
  const isIgnored = isNameOfOther(known, schedule, made);
  expect(isIgnored ? null : codeTypeTexts(sharedTypesAfter(known, schedule, types, made))).toEqual(becomes);
});

test('a shared type that has another name elsewhere is not brought back by a copy', () => {
  const own = ['Area@global: A1', 'Crew@global: C1', 'Lot (global)@global: L1'].map(codeType);
  // Area is now stored as Zone and is recognised by its former name. The project's "Lot (global)"
  // is recognised as the full name of the stored Lot. Without both checks they would come back as
  // lacking types.
  const stored = [renameCodeType(own[0], 'Zone').now!, own[1], codeType('Lot@global: L1')];
  const after = sharedTypesAfter(stored, exampleProject({}, [], { codeTypes: own }), own, describe(own[1]));
  expect(codeTypeTexts(after)).toEqual(['Crew@global: C1=mine', 'Lot@global: L1', 'Zone@global: A1']);
});

test('formulas follow a code type, unless they mean a user field of its name', () => {
  const formulaAfter = (...names: string[]) => {
    const fields = names.map((name): UdfDefinition => ({ name, type: 'number' }));
    // The formula writes the label in lower case while the type is called Lot, so the renaming has
    // to find it regardless of case.
    const udfDefs: UdfDefinition[] = [{ name: 'Double', type: 'number', formula: '[lot] * 2' }, ...fields];
    const schedule = exampleProject({ A: { codes: { Lot: '7' } } }, [], { udfDefs });
    const types = collectActivityCodeTypes(schedule);
    return withCodeTypeEdit(schedule, types, renameCodeType(types[0], 'Batch')).udfDefs![0].formula;
  };
  // With no field called Lot the label means the code type and becomes Batch. With such a field
  // the label means the field, and the formula stays.
  expect([formulaAfter(), formulaAfter('Lot')]).toEqual(['[Batch] * 2', '[lot] * 2']);
});

test('activities follow the type and the value that they have, and stay the same list otherwise', () => {
  const schedule = exampleProject({ A: { codes: { Area: 'A1', Crew: 'C' } }, B: { codes: { Area: 'A2' } }, C: {} });
  const types = collectActivityCodeTypes(schedule);
  const [area] = types;
  const codesAfter = (edit: CodeTypeEdit) =>
    withCodeTypeEdit(schedule, types, edit).activities.map(({ codes }) => codes);
  expect(codesAfter(renameCodeType(area, 'Zone'))).toEqual([{ Zone: 'A1', Crew: 'C' }, { Zone: 'A2' }, {}]);
  expect(codesAfter(deleteCodeType(area))).toEqual([{ Crew: 'C' }, {}, {}]);
  // Only A has the value A1, so B keeps A2.
  expect(codesAfter(changeCodeValue(area, area.values[0], { value: 'A9' }))).toEqual([
    { Area: 'A9', Crew: 'C' },
    { Area: 'A2' },
    {},
  ]);
  expect(codesAfter(changeCodeValue(area, area.values[1], null))).toEqual([{ Area: 'A1', Crew: 'C' }, {}, {}]);
  const described = withCodeTypeEdit(schedule, types, describe(area));
  // A new description changes no value that an activity could have, so the edit has no `codes`
  // function and the activities are not even mapped.
  expect(described.activities).toBe(schedule.activities);
  // Crew is listed too, because the schedule keeps all types that it was given, not only the
  // edited one.
  expect(codeTypeTexts(described.codeTypes!)).toEqual(['Area: A1=mine A2', 'Crew: C']);
});

test('resources follow the type and the value that they have, which keeps its place', () => {
  const resources = [
    exampleResource('A', { codes: { Trade: 'Steel', Team: 'T1' } }),
    exampleResource('B', { codes: { Trade: 'Paint' } }),
    exampleResource('C'),
  ];
  const [trade, team] = ['Trade: Steel Paint', 'Team: T1'].map(codeType);
  const schedule = exampleProject({}, [], { resources, resourceCodeTypes: [trade, team] });
  const after = (edit: CodeTypeEdit) => {
    const edited = withResourceCodeEdit(schedule, edit);
    // C has no codes, so each edit must hand back the same object. That is why the texts below
    // cover only the first two resources.
    expect(edited.resources[2]).toBe(resources[2]);
    // Entries are joined in their stored order, so a renamed type that moved behind Team would
    // fail the comparison.
    const owned = edited.resources.map(({ codes = {} }) => Object.entries(codes).join(' '));
    return [...codeTypeTexts(edited.resourceCodeTypes!), ...owned.slice(0, 2)];
  };
  expect(after(renameCodeType(trade, 'Craft'))).toEqual([
    ...['Craft: Steel Paint', 'Team: T1'],
    ...['Craft,Steel Team,T1', 'Craft,Paint'],
  ]);
  expect(after(changeCodeValue(trade, trade.values[0], { value: 'Iron' }))).toEqual([
    ...['Trade: Iron Paint', 'Team: T1'],
    ...['Trade,Iron Team,T1', 'Trade,Paint'],
  ]);
  // Paint was B's only code, so its text becomes empty, while A with Steel is untouched.
  expect(after(changeCodeValue(trade, trade.values[1], null))).toEqual([
    ...['Trade: Steel', 'Team: T1'],
    ...['Trade,Steel Team,T1', ''],
  ]);
  expect(after(deleteCodeType(trade))).toEqual(['Team: T1', 'Team,T1', '']);
});

test('nobody follows a value that has no name, or whose name another one still has', () => {
  // Both values are called V2. After one is renamed or removed the other still bears the name, so
  // an owner of V2 cannot be told to change.
  const type = codeType('Trade: V2 V2');
  const nameless = { value: '' };
  const edits = [
    changeCodeValue(type, type.values[1], { value: 'Steel' }),
    changeCodeValue(type, type.values[0], null),
    changeCodeValue({ ...type, values: [nameless] }, nameless, { value: 'Steel' }),
  ];
  expect(edits.map(({ codes }) => codes)).toEqual([undefined, undefined, undefined]);
});

test('each open project follows an edit of the project codes, with what came with its file', () => {
  const [region, sector] = ['Region: N S', 'Sector: Oil'].map(codeType);
  // The file of this project brought only the value N, while the edited type also has S. Its own
  // list must follow the edit without gaining S.
  const own = exampleProject({}, [], {
    projectCodes: { Region: 'N', Sector: 'Oil' },
    projectCodeTypes: [sector, codeType('Region: N')],
  });
  const other = exampleProject({}, [], { projectCode: 'B', projectCodes: { Region: 'S' } });
  const merged = mergeProjects([{ schedule: own }, { schedule: other }]);
  const after = (edit: CodeTypeEdit) =>
    openProjects(withProjectCodeEdit(merged, edit)).map(({ projectCodes, projectCodeTypes = [] }) => [
      ...codeTypeTexts(projectCodeTypes),
      Object.entries(projectCodes!).join(' '),
    ]);
  // The second project has S and so keeps it. In the first, both the code and the type from its
  // file turn from N to North, and Region stays behind Sector.
  expect(after(changeCodeValue(region, region.values[0], { value: 'North' }))).toEqual([
    ['Sector: Oil', 'Region: North', 'Region,North Sector,Oil'],
    ['Region,S'],
  ]);
  expect(after(renameCodeType(region, 'Area'))).toEqual([['Sector: Oil', 'Area: N', 'Area,N Sector,Oil'], ['Area,S']]);
  expect(after(deleteCodeType(region))).toEqual([['Sector: Oil', 'Sector,Oil'], ['']]);
  const unused = codeType('Phase: P1');
  // The first two edits find no project with a Phase code or type. The other two return early: a
  // description changes nobody's codes, and a new type has no old one to follow.
  const edits = [deleteCodeType(unused), renameCodeType(unused, 'Stage'), describe(region), { now: unused }];
  for (const edit of edits) expect(withProjectCodeEdit(merged, edit)).toBe(merged);
});

test('an edit of an old copy of the project codes keeps what others have stored since', () => {
  const types = ['Region: N S', 'Sector: Oil', 'Phase: P1'].map(codeType);
  // Since the copy in `types` was made, others have described N, added W, Gas and Owner, and
  // dropped S and Phase.
  const stored = ['Sector: Oil Gas', 'Owner: City', 'Region: N=North W'].map(codeType);
  const [region, sector] = types;
  const after = (edit: CodeTypeEdit) => codeTypeTexts(storedTypesAfter(stored, types, edit));
  // S becomes East as edited, N takes the stored description and W is added. Types keep the order
  // of the copy, and Owner, which only the stored list has, comes last.
  expect(after(changeCodeValue(region, region.values[1], { value: 'East' }))).toEqual([
    'Region: N=North East W',
    'Sector: Oil Gas',
    'Phase: P1',
    'Owner: City',
  ]);
  // The stored Sector is left out as the twin of the deleted type, or the union would bring it
  // back. S returns to Region because the copy still has it and this edit does not touch it.
  expect(after({ old: sector })).toEqual(['Region: N=North W S', 'Phase: P1', 'Owner: City']);
  // Gas is found through the old name Sector and moves along to Trade.
  expect(after({ old: sector, now: { ...sector, name: 'Trade' } })[1]).toBe('Trade: Oil Gas');
});

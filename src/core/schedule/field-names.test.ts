/*
 * Checks that a field id kept elsewhere, such as "code:Area", still leads to the right code type
 * or user field after renames, additions and deletions. The step helper builds definitions through
 * the real renaming function, so the former names under test are the ones it records. Those
 * definitions go into an example project, where single ids are looked up or the activity codes of
 * another state are translated.
 */
import { expect, test } from 'vitest';
import { exampleProject } from './example-project.fixture';
import { calledAsToday, fieldToday, withNewNames } from './field-names';
import type { CodeType } from './schedule';

const type = (name: string): CodeType => ({ name, values: [] });

/** Code types after some steps: "A>B" gives A the name B, "A>B B>A" swaps them, "+A" adds one and "-A" deletes it. */
function after(steps: string[]): CodeType[] {
  let types = [type('Area')];
  for (const step of steps) {
    const name = step.slice(1);
    // A whole step becomes one map, so both halves of a swap apply to the names before it; one
    // after the other, they would merge the two types.
    if (step.startsWith('+')) types.push(type(name));
    else if (step.startsWith('-')) types = types.filter((one) => one.name !== name);
    else types = withNewNames(types, new Map(step.split(' ').map((one) => one.split('>') as [string, string])));
  }
  return types;
}

// In the fifth case, renaming the new Area to Site also takes "Area" from the former names of
// Zone, so the kept id leads to Site.
test.each<[says: string, steps: string[], means: string]>([
  ['another name', ['Area>Zone'], 'Zone'],
  ['two other names', ['Area>Zone', 'Zone>Site'], 'Site'],
  ['a name and back', ['Area>Zone', 'Zone>Area'], 'Area'],
  ['a new type of its name', ['Area>Zone', '+Area'], 'Area'],
  ['a new type of its name, which got another', ['Area>Zone', '+Area', 'Area>Site'], 'Site'],
  ['a new type of its name, which was deleted', ['Area>Zone', '+Area', '-Area'], 'Zone'],
  ['swapped names', ['+Crew', 'Area>Crew Crew>Area'], 'Area'],
  ['deleted under another name', ['Area>Zone', '-Zone'], 'Area'],
])('what is kept by the name of a code type: %s', (_, steps, means) => {
  const codeTypes = after(steps);
  expect(fieldToday(exampleProject({}, [], { codeTypes }), 'code:Area')).toBe(`code:${means}`);
});

test('a code type is found by the name that it has where another one is called alike', () => {
  const codeTypes: CodeType[] = [
    { ...type('Zone'), scope: 'global', formerNames: ['Area'] },
    type('Crew'),
    { ...type('Crew (global)'), scope: 'global' },
  ];
  // The scope in brackets is matched for former names too: "Area (global)" gives Zone. "Crew
  // (global)" is itself a name in use, so it stays.
  const kept = ['code:Area (global)', 'code:Zone (global)', 'code:Crew (project)', 'code:Crew (global)'];
  const found = kept.map((id) => fieldToday(exampleProject({}, [], { codeTypes }), id));
  expect(found).toEqual(['code:Zone', 'code:Zone', 'code:Crew', 'code:Crew (global)']);
});

test('a name that only activities use is no former one, and codes are no user fields', () => {
  const udfDefs = after(['Area>Zone']).map(({ values: _, ...field }) => ({ ...field, type: 'text' as const }));
  const project = exampleProject({ A: {} }, [], { udfDefs });
  const kept = ['user:Area', 'udf:Area', 'code:Area', 'tf'];
  expect(kept.map((id) => fieldToday(project, id))).toEqual(['user:Zone', 'udf:Zone', 'code:Area', 'tf']);
  // The value on activity A puts "Area" in use, which outweighs its being a former name of Zone.
  const inUse = exampleProject({ A: { userFields: { Area: 'North' } } }, [], { udfDefs });
  expect(fieldToday(inUse, 'user:Area')).toBe('user:Area');
});

test.each([
  ['a former name', { Region: 'N' }, { Zone: 'N' }],
  ['several former names', { Area: 'N', Region: 'S' }, { Area: 'N', Zone: 'S' }],
  ['a former name beside that of today', { Area: 'N', Zone: 'S' }, { Area: 'N', Zone: 'S' }],
])('codes of another state that has %s', (_, codes, today) => {
  // Zone now remembers Area, then Region. The latest one found in the other state is translated,
  // and none if Zone is there already.
  const project = exampleProject({}, [], { codeTypes: after(['Area>Region', 'Region>Zone']) });
  expect(calledAsToday(project, exampleProject({ A: { codes } })).activities[0].codes).toEqual(today);
});

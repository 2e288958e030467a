/*
 * Times two costly ways of linking model elements to activities against the cheap "equals" rule.
 * Project and model are built on first use and then shared. That happens in the untimed first run
 * that timeOf makes, so it does not count in the figures.
 */
import { resultOf } from '../src/basics/steps';
import { applyLinkRules, suggestLinkRulesInSteps } from '../src/core/model/linking/link-rules';
import type { LinkRule, ModelElement } from '../src/core/model/records';
import { makeLargeProject } from './large-project';
import { compare, once, type Subject } from './measure';

const project = once(() => makeLargeProject(10_000));

/** Each element holds an Activity ID, alone and within its name, beside 20 of 2,000 other properties. */
const model = once(() =>
  Array.from({ length: 50_000 }, (_, n): ModelElement => {
    // Five elements share each activity: element 10,003 gets the code of activity 3.
    const { code } = project().activities[n % 10_000];
    const others = Array.from({ length: 20 }, (_, k) => [`Pset_${n % 100}.Property ${k}`, `Value ${(n * k) % 977}`]);
    return {
      id: `element-${n}`,
      expressId: n,
      ifcType: 'IfcWall',
      name: `Basic Wall: concrete 200 mm ${code} (${n})`,
      properties: { Tag: code, ...Object.fromEntries(others) },
    };
  }),
);

function run(elementProperty: string, match: LinkRule['match']): void {
  // Its text is compared with the activity's code, so Tag suits "equals" and Name, which only
  // includes the code, needs "contains".
  const rule = { id: '', elementProperty, activityField: 'code', match, caseSensitive: false, profileId: 'install' };
  applyLinkRules([rule], model(), project());
}

/** Linking 50,000 elements to 10,000 activities, against the rule that takes one look-up for each element. */
export const linkSubjects: Subject[] = [
  againstEquals('"contains" link rule', 5, () => run('Name', 'contains')),
  againstEquals('suggesting link rules', 5, () => resultOf(suggestLinkRulesInSteps(model(), project()))),
];

function againstEquals(name: string, goal: number, subject: () => unknown): Subject {
  // Five rounds instead of the default 15.
  const measure = () => compare({ subject, yardstick: () => run('Tag', 'equals'), rounds: 5 });
  return { name: `${name}, 50,000 × 10,000 / "equals" rule`, goal, measure };
}

import { messageOf } from '../../basics/errors';
import { type Steps, stages } from '../../basics/steps';
import { counted } from '../../basics/texts';
import { linkedElementIds, mergeLinksInSteps } from '../../core/model/linking/element-links';
import { applyLinkRulesInSteps, suggestLinkRulesInSteps } from '../../core/model/linking/link-rules';
import type { ElementLink, LinkRule, RuleSuggestion } from '../../core/model/records';
import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { announceWork } from '../long-work';

/** Adds the links that rules make to the project; a pair that is linked already takes the profile of the rule. */
export async function runLinkRules(rules: readonly LinkRule[]): Promise<void> {
  const asked = projectStore.getState();
  const { schedule, elements, setLinks, setStatus } = asked;
  if (!schedule) return;
  const [matching, merging] = stages([2, 1]);
  const link = function* (): Steps {
    const made = yield* matching(applyLinkRulesInSteps(rules, elements, schedule));
    const links = yield* merging(mergedIntoProject(made));
    if (isReplaced(asked)) throw new Error(replacedMeanwhile);
    setLinks(links);
    setStatus(`Rules created ${counted(made.length, 'link')} on ${counted(linkedElementIds(made).size, 'element')}.`);
  };
  try {
    await announceWork('Running rules…', (run) => run(link()));
  } catch (error) {
    setStatus(`Linking failed: ${messageOf(error)}`);
  }
}

/** The rules that the model and the schedule suggest; null when the search came to no end. */
export async function findLinkRules(): Promise<RuleSuggestion[] | null> {
  const asked = projectStore.getState();
  const { schedule, elements, setStatus } = asked;
  if (!schedule) return null;
  let found: RuleSuggestion[] | null = null;
  try {
    await announceWork('Scanning the model…', async (run) => {
      const suggestions = await run(suggestLinkRulesInSteps(elements, schedule));
      if (isReplaced(asked)) throw new Error(replacedMeanwhile);
      found = suggestions;
      const none = 'No property in the model matches schedule values exactly.';
      setStatus(found.length > 0 ? `Found ${counted(found.length, 'candidate rule')}.` : none);
    });
  } catch (error) {
    setStatus(`Scanning the model failed: ${messageOf(error)}`);
  }
  return found;
}

const replacedMeanwhile = 'the project or its model was replaced meanwhile.';

function isReplaced(before: ProjectStoreState): boolean {
  const { opened, elements } = projectStore.getState();
  return opened !== before.opened || elements !== before.elements;
}

/** The planner can go on linking by hand between the steps; then the merge begins anew. */
function* mergedIntoProject(made: readonly ElementLink[]): Steps<ElementLink[]> {
  for (;;) {
    const { links } = projectStore.getState();
    const merged = yield* mergeLinksInSteps(links, made);
    if (projectStore.getState().links === links) return merged;
  }
}

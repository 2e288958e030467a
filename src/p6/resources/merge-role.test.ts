/*
 * Checks that deleting a role with recorded work takes two calls, and that the questions and
 * status texts say what happens each time. It runs against the real project store, while the
 * dialogs are mocked to answer at once.
 */
import { expect, test, vi } from 'vitest';
import { exampleAssignment, exampleProject } from '../../core/schedule/example-project.fixture';
import type { Role } from '../../core/schedule/resources';
import { projectStore } from '../../state/project-store';
import { askForText, askToConfirm } from '../../ui/dialogs/questions';
import { deleteOrMergeRole } from './merge-role';

vi.mock('../../ui/dialogs/questions');

const role = (code: string): Role => ({ id: code, code, name: '', pricePerUnit: 50 });
const merge =
  'MASON is used by 1 assignment. Type the Role ID to merge it into, or leave empty to remove the role from it:';

// With no other role there is nothing to merge into, so a plain confirmation is expected; with
// ELEC present the merge question comes instead, and the empty answer means deletion.
test.each([
  { others: [], ask: askToConfirm, question: 'Delete MASON?\n\n' },
  { others: [role('ELEC')], ask: askForText, question: `${merge}\n\nIf left empty, ` },
])(
  'a role that has recorded something is deleted in two steps, and each says what becomes of it: $question',
  async ({ others, ask, question }) => {
    // The 140 hours done at the role's price of 50 make the cost of 7000, which the texts show as
    // 7.0k.
    const done = { budgetQty: 200, actualQty: 140, remainingQty: 60, actualCost: 7000 };
    projectStore.getState().setSchedule(
      exampleProject({ Wall: { status: 'in-progress' } }, [], {
        roles: [role('MASON'), ...others],
        assignments: [{ ...exampleAssignment('Wall', '', done), roleId: 'MASON' }],
      }),
    );
    vi.mocked(askToConfirm).mockResolvedValue(true);
    vi.mocked(askForText).mockResolvedValue('');
    // The schedule is read anew on each call, so the second call starts from what the first one
    // left.
    const remove = () => deleteOrMergeRole(projectStore.getState().schedule!, role('MASON'));

    expect(await remove()).toBeUndefined();
    const stays = '7.0k that it has recorded stays, and so does the role, with nothing left to do.';
    expect(vi.mocked(ask).mock.lastCall![0]).toBe(question + stays);
    expect(projectStore.getState().status).toMatch(/^MASON has nothing left to do\. 7\.0k /);

    expect(await remove()).toBeNull();
    expect(vi.mocked(ask).mock.lastCall![0]).toBe(`${question}7.0k that it has recorded goes with it.`);
    expect(projectStore.getState()).toMatchObject({
      schedule: { roles: others, assignments: [] },
      status: 'Deleted MASON, and 7.0k that it had recorded.',
    });
  },
);

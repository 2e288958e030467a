import { remembered } from '../basics/remembered';
import { treeRows } from '../basics/tree';
import { wbsTree } from '../core/schedule/lookups';
import type { WbsNode } from '../core/schedule/schedule';
import type { Choice } from '../ui/controls/choices';

/** The WBS to choose from, as the table shows it: namesakes are told apart by the element that they stand under. */
export const wbsChoices = remembered((wbs: readonly WbsNode[]): readonly Choice<string>[] =>
  treeRows(wbsTree(wbs)).map(({ node: { id, code, name }, depth }) => [id, `${'\u2003'.repeat(depth)}${code} ${name}`]),
);

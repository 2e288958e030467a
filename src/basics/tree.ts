import { groupedBy } from './grouping';

interface TreeNode {
  id: string;
  parentId: string | null;
}

/** Nodes that name their parents, as a tree that is sound whatever the parent fields hold. */
interface Tree<Node> {
  byId: ReadonlyMap<string, Node>;
  /** The parent of each node; null for top nodes, among them those whose parent is missing or that sit in a loop. */
  parentOf: ReadonlyMap<string, Node | null>;
  /** Children by the id of their parent, top nodes under null, in order. */
  childrenOf: ReadonlyMap<string | null, readonly Node[]>;
  /** Every node after its parent. */
  topDown: readonly Node[];
}

export function makeTree<Node extends TreeNode>(
  nodes: readonly Node[],
  compare: (a: Node, b: Node) => number,
): Tree<Node> {
  const byId = new Map(nodes.map((node) => [node.id, node]));
  const parentOf = new Map<string, Node | null>();
  for (const node of byId.values()) {
    if (parentOf.has(node.id)) continue;
    // Walk up to a node that is settled; when the walk meets itself, it has found a loop.
    const path = new Set<Node>();
    let current: Node | undefined = node;
    while (current && !parentOf.has(current.id) && !path.has(current)) {
      path.add(current);
      current = current.parentId == null ? undefined : byId.get(current.parentId);
    }
    let inLoop = false;
    for (const step of path) {
      if (step === current) inLoop = true;
      const parent = step.parentId == null ? undefined : byId.get(step.parentId);
      parentOf.set(step.id, inLoop || parent === undefined ? null : parent);
    }
  }
  const childrenOf = groupedBy([...byId.values()], (node) => parentOf.get(node.id)?.id ?? null);
  for (const siblings of childrenOf.values()) siblings.sort(compare);
  const topDown = [...(childrenOf.get(null) ?? [])];
  for (const node of topDown) for (const child of childrenOf.get(node.id) ?? []) topDown.push(child);
  return { byId, parentOf, childrenOf, topDown };
}

/** The ids of a node and of all nodes below it; none when there is no such node. */
export function subtreeIds<Node extends TreeNode>(tree: Tree<Node>, id: string): Set<string> {
  const ids = new Set(tree.byId.has(id) ? [id] : []);
  for (const above of ids) for (const child of tree.childrenOf.get(above) ?? []) ids.add(child.id);
  return ids;
}

/** The nodes from the top down to one of them; none when there is no such node. */
export function pathTo<Node extends TreeNode>(tree: Tree<Node>, id: string | null | undefined): Node[] {
  const path: Node[] = [];
  let node = id == null ? null : tree.byId.get(id);
  while (node) {
    path.push(node);
    node = tree.parentOf.get(node.id);
  }
  return path.reverse();
}

/** Of longer paths only the end is kept: the lengths of all would add up to the square of the depth. */
const longestPath = 2000;

/** The names from the top down to each node, by its id. */
export function treePaths<Node extends TreeNode>(
  { topDown, parentOf }: Tree<Node>,
  nameOf: (node: Node) => string,
  separator = '.',
): Map<string, string> {
  const paths = new Map<string, string>();
  for (const node of topDown) {
    const parent = parentOf.get(node.id);
    const path = parent ? paths.get(parent.id) + separator + nameOf(node) : nameOf(node);
    paths.set(node.id, path.slice(-longestPath));
  }
  return paths;
}

/** The nodes as an indented list: each with its depth, followed by all that is below it unless it is closed. */
export function treeRows<Node extends TreeNode>(
  tree: Tree<Node>,
  closed: ReadonlySet<string> = new Set(),
): { node: Node; depth: number }[] {
  const rows: { node: Node; depth: number }[] = [];
  const waiting: { node: Node; depth: number }[] = [];
  const wait = (parentId: string | null, depth: number) => {
    const children = tree.childrenOf.get(parentId) ?? [];
    for (let i = children.length - 1; i >= 0; i--) waiting.push({ node: children[i], depth });
  };
  wait(null, 0);
  for (let next = waiting.pop(); next; next = waiting.pop()) {
    rows.push(next);
    if (!closed.has(next.node.id)) wait(next.node.id, next.depth + 1);
  }
  return rows;
}

import { messageOf } from '../../basics/errors';
import { counted, withProgress } from '../../basics/texts';
import { type EpsTree, loadEpsTree } from '../../commands/database/load-eps-tree';
import { moveEpsPath } from '../../commands/database/move-eps-path';
import { copiedEpsPaths, type EpsEntry, previousSibling } from '../../core/company/eps-entries';
import {
  type EpsPath,
  epsNodeText,
  epsPathKey,
  epsPathStartsWith,
  movedEpsPath,
  newEpsPath,
  withoutEpsNode,
} from '../../core/company/eps-path';
import { setEpsManager, writeEpsList } from '../../state/company-settings';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { createStore } from '../../ui/create-store';
import type { ActionState } from '../../ui/use-action';

/*
 * What the dialog of the enterprise structure shows and does. It stands beside the dialog, as a move over many projects
 * goes on when that is closed.
 */

interface EpsEditorState extends ActionState {
  /** Undefined until something is known of it; null when it cannot be read. */
  tree: EpsTree | null | undefined;
  selected: EpsPath | null;
  /** The key of the node that has just been added, whose ID is to be typed. */
  added: string | null;
  clipboard: { path: EpsPath; isCut: boolean } | null;
}

export const epsEditor = createStore<EpsEditorState>(() => ({
  tree: undefined,
  selected: null,
  added: null,
  clipboard: null,
  busy: false,
  message: '',
  failed: false,
}));

const set = epsEditor.setState;

/** The selected node, as long as it is there. */
export function selectedEntry({ tree, selected }: EpsEditorState): EpsEntry | undefined {
  return selected ? entryAt(tree, selected) : undefined;
}

export function openEpsEditor(): Promise<void> {
  set({ tree: undefined, selected: null, added: null });
  return run(async () => {});
}

export function selectEps({ path }: EpsEntry): void {
  set({ selected: path, added: null });
}

export function takeEps(isCut: boolean): void {
  set(({ selected }) => ({ clipboard: selected && { path: selected, isCut } }));
}

/** Adds a node below the selected one. */
export function addEps(): Promise<void> {
  return run(async () => {
    const parent = current()?.path ?? [];
    let path: EpsPath = [];
    await writeEpsList((list) => {
      path = newEpsPath(parent, [...entries().map((entry) => entry.path), ...list]);
      return [...list, path];
    });
    return () => ({ selected: path, added: epsPathKey(path) });
  });
}

/** Deletes the selected node with those below it, unless a project is filed there. */
export function deleteEps(): Promise<void> {
  return run(async () => {
    const node = current();
    if (!node) return;
    if (node.projects > 0) {
      throw new Error(
        `${node.id} holds ${node.projects} project(s). Move them to another EPS first (Projects window › Move to).`,
      );
    }
    await writeEpsList((list) => withoutEpsNode(list, node.path));
    return () => ({ selected: null });
  });
}

/** Gives a node the ID and name that were typed. */
export function renameEps({ path }: EpsEntry, typedId: string, typedName: string): Promise<void> {
  return run(async () => {
    const node = entryAt(epsEditor.getState().tree, path);
    // Another command may have moved it since.
    if (!node) return;
    const id = typedId.trim();
    if (id === '') throw new Error('The EPS ID cannot be empty.');
    if (id !== node.id && /[|/]/.test(id)) throw new Error('An EPS ID cannot contain "|" or "/".');
    return moveTo(node, [...path.slice(0, -1), epsNodeText(id, typedName.trim())]);
  });
}

/** Makes the selected node a sibling of its parent. */
export function moveEpsLeft(): Promise<void> {
  return run(async () => {
    const node = current();
    return node && node.depth > 0 ? moveUnder(node, node.path.slice(0, -2)) : undefined;
  });
}

/** Moves the selected node under the one before it. */
export function moveEpsRight(): Promise<void> {
  return run(async () => {
    const node = current();
    const sibling = node && previousSibling(entries(), node);
    return sibling && moveUnder(node, sibling.path);
  });
}

/** Brings what was cut or copied under the selected node. */
export function pasteEps(): Promise<void> {
  return run(async () => {
    const { clipboard, tree } = epsEditor.getState();
    if (!clipboard) return undefined;
    const target = current()?.path ?? [];
    if (!clipboard.isCut) {
      const copies = copiedEpsPaths(entries(), clipboard.path, target);
      await writeEpsList((list) => [...list, ...copies]);
      return undefined;
    }
    const node = entryAt(tree, clipboard.path);
    if (!node) return () => ({ clipboard: null });
    const follow = await moveUnder(node, target);
    // Until here it stays cut: after a failure, another Paste goes on.
    return (state) => ({ ...follow({ ...state, selected: node.path }), clipboard: null });
  });
}

/** Makes somebody responsible for the selected node; the empty name stands for the enterprise. */
export function chooseEpsManager(name: string): Promise<void> {
  return run(async () => {
    const node = current();
    if (node) await setEpsManager(node.key, name);
  });
}

const entries = () => epsEditor.getState().tree?.entries ?? [];
const current = () => selectedEntry(epsEditor.getState());

function entryAt(tree: EpsTree | null | undefined, path: EpsPath): EpsEntry | undefined {
  const key = epsPathKey(path);
  return tree?.entries.find((entry) => entry.key === key);
}

/** What becomes of the selection once the structure has been read again. */
type Outcome = (state: EpsEditorState) => Partial<EpsEditorState>;

function moveUnder(node: EpsEntry, parent: EpsPath): Promise<Outcome> {
  return moveTo(node, [...parent, ...node.path.slice(-1)]);
}

async function moveTo({ path: from, id }: EpsEntry, to: EpsPath): Promise<Outcome> {
  await moveEpsPath(from, to, (share) => tellProgress(withProgress(`Moving the projects of ${id}…`, share)));
  const follow = (path: EpsPath) => (epsPathStartsWith(path, from) ? movedEpsPath(path, from, to) : path);
  return ({ selected, clipboard }) => ({
    selected: selected && follow(selected),
    clipboard: clipboard && { ...clipboard, path: follow(clipboard.path) },
    added: null,
  });
}

type EpsCommand = () => Promise<Outcome | undefined>;

const waiting: EpsCommand[] = [];

/** The click that ends the typing of a name is still to press its button, so a quick command disables none. */
const quickMs = 300;

/**
 * Commands follow each other, each on the structure that the one before has left. When one fails, those that were asked
 * for behind it are dropped: they were meant for another structure.
 */
async function run(command: EpsCommand): Promise<void> {
  waiting.push(command);
  if (waiting.length > 1) return;
  tell('');
  const timer = setTimeout(() => set({ busy: true }), quickMs);
  let failure: unknown;
  const fail = (error: unknown): undefined => {
    failure ??= error;
  };
  for (const next of waiting) {
    const outcome = await next().catch(fail);
    await reload(outcome).catch(fail);
    if (failure) break;
  }
  waiting.length = 0;
  clearTimeout(timer);
  set(({ tree = null }) => ({ tree, busy: false }));
  if (failure) tell(messageOf(failure), true);
  if (failure && p6UiStore.getState().dialog !== 'eps') projectStore.getState().setStatus(messageOf(failure));
}

async function reload(outcome: Outcome | undefined): Promise<void> {
  // Nodes whose projects are read again stay in view until that is done.
  const isFirst = !epsEditor.getState().tree;
  const tree = await loadEpsTree((known) => {
    const { left, projects } = known;
    tellProgress(`Reading projects: ${projects.length - left} of ${projects.length}…`);
    if (isFirst) set({ tree: known });
  });
  tell(tree.failed > 0 ? `${counted(tree.failed, 'project')} could not be read.` : '');
  set((state) => ({ ...outcome?.(state), tree }));
}

function tell(message: string, failed = false): void {
  set({ message, failed });
}

/** A line that is there for a blink would only make the dialog jump. */
function tellProgress(message: string): void {
  if (epsEditor.getState().busy) tell(message);
}

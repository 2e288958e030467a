import { messageOf } from '../../basics/errors';
import { counted, nounFor, withProgress } from '../../basics/texts';
import { takingTurns } from '../../basics/turns';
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
import { configStore } from '../../state/config-store';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { sendWindowEvent } from '../../state/window-events';
import { createStore } from '../../ui/create-store';
import { askBeforeLoss } from '../../ui/dialogs/questions';
import type { ActionState } from '../../ui/use-action';

/*
 * What the dialog of the enterprise structure shows and does. It stands beside the dialog, as a move over many projects
 * goes on when that is closed.
 */

interface EpsEditorState extends ActionState {
  /** Undefined until something is known of it. */
  tree: EpsTree | undefined;
  /** A path to no node stands for none. */
  selected: EpsPath;
  /** The key of the node that has just been added, whose ID is to be typed. */
  added: string | null;
  clipboard: { path: EpsPath; isCut: boolean } | null;
}

export const epsEditor = createStore<EpsEditorState>(() => ({
  tree: undefined,
  selected: [],
  added: null,
  clipboard: null,
  busy: false,
  message: '',
  failed: false,
}));

const set = epsEditor.setState;

export function selectedEntry(state = epsEditor.getState()): EpsEntry | undefined {
  return entryAt(state.selected, state);
}

/** What Paste brings: it may have been renamed or deleted since it was cut or copied. */
export function takenEntry(state = epsEditor.getState()): EpsEntry | undefined {
  return state.clipboard ? entryAt(state.clipboard.path, state) : undefined;
}

export function openEpsEditor(): Promise<void> {
  set({ tree: undefined, selected: [], added: null });
  return run(async () => {});
}

export function selectEps({ path }: EpsEntry): void {
  set({ selected: path, added: null });
}

export function takeEps(isCut: boolean): void {
  set(({ selected: path }) => ({ clipboard: { path, isCut } }));
}

/** Adds a node below the selected one. */
export function addEps(): Promise<void> {
  return run(async () => {
    const parent = selectedEntry()?.path ?? [];
    let path: EpsPath = [];
    await writeEpsList((list) => {
      path = newEpsPath(parent, [...entries().map((entry) => entry.path), ...list]);
      return [...list, path];
    });
    set({ added: epsPathKey(path) });
    return () => path;
  });
}

/** Deletes the selected node with those below it, unless a project is filed there. */
export function deleteEps(): Promise<void> {
  return run(async () => {
    const node = selectedEntry();
    if (!node) return;
    if (node.projects > 0) {
      throw new Error(
        `${node.id} holds ${counted(node.projects, 'project')}. Move ${nounFor(node.projects, 'it', 'them')} to another EPS first (Projects window › Move to).`,
      );
    }
    const below = entries().filter(({ path }) => epsPathStartsWith(path, node.path)).length - 1;
    const question = `Delete ${node.id} and the ${counted(below, 'node')} below it?`;
    if (below > 0 && !(await askBeforeLoss(question))) return;
    await writeEpsList((list) => withoutEpsNode(list, node.path));
    return (selected) => (epsPathStartsWith(selected, node.path) ? [] : selected);
  });
}

/** Gives a node the ID and name that were typed. */
export function renameEps({ path }: EpsEntry, typedId: string, typedName: string): Promise<void> {
  return run(async () => {
    const node = entryAt(path);
    // Enter and the leaving of the field may have asked for the same.
    if (!node) return;
    const id = typedId.trim();
    if (id === '') throw new Error('The EPS ID cannot be empty.');
    if (id.includes('|')) throw new Error('An EPS ID cannot contain "|".');
    return moveTo(node, [...path.slice(0, -1), epsNodeText(id, typedName.trim())]);
  });
}

/** Makes the selected node a sibling of its parent. */
export function moveEpsLeft(): Promise<void> {
  return run(async () => {
    const node = selectedEntry();
    return node && node.depth > 0 ? moveUnder(node, node.path.slice(0, -2)) : undefined;
  });
}

/** Moves the selected node under the one before it. */
export function moveEpsRight(): Promise<void> {
  return run(async () => {
    const node = selectedEntry();
    const sibling = node && previousSibling(entries(), node);
    return sibling && moveUnder(node, sibling.path);
  });
}

/** Brings what was cut or copied under the selected node. */
export function pasteEps(): Promise<void> {
  return run(async () => {
    const node = takenEntry();
    if (!node) return;
    const target = selectedEntry()?.path ?? [];
    if (!epsEditor.getState().clipboard?.isCut) {
      const copies = copiedEpsPaths(entries(), node, target);
      await writeEpsList((list) => [...list, ...copies]);
      return;
    }
    const follow = await moveUnder(node, target);
    // Until here it stays cut: after a failure, another Paste goes on.
    set({ clipboard: null });
    return () => follow(node.path);
  });
}

/** Makes somebody responsible for the selected node; the empty name stands for the enterprise. */
export function chooseEpsManager(name: string): Promise<void> {
  return run(async () => {
    const node = selectedEntry();
    if (node) await setEpsManager(node.key, name);
  });
}

const entries = () => epsEditor.getState().tree?.entries ?? [];

function entryAt(path: EpsPath, { tree } = epsEditor.getState()): EpsEntry | undefined {
  const key = epsPathKey(path);
  return tree?.entries.find((entry) => entry.key === key);
}

/** Tells which node is selected once the structure has been read again. The planner may have clicked another meanwhile. */
type Follow = (selected: EpsPath) => EpsPath;

function moveUnder(node: EpsEntry, parent: EpsPath): Promise<Follow> {
  return moveTo(node, [...parent, ...node.path.slice(-1)]);
}

async function moveTo({ path: from, id }: EpsEntry, to: EpsPath): Promise<Follow> {
  await moveEpsPath(from, to, (share) => tellProgress(withProgress(`Moving the projects of ${id}…`, share)));
  return (selected) => movedEpsPath(selected, from, to);
}

/** The click that ends the typing of a name is still to press its button, so a quick command disables none. */
const quickMs = 300;

const inTurn = takingTurns();
let failures = 0;

/**
 * Commands follow each other, each on the structure that the one before has left. Those that were asked for behind one
 * that fails, or in a place that has been left since, are dropped: they were meant for another structure.
 */
function run(command: () => Promise<Follow | undefined>): Promise<void> {
  const failuresBefore = failures;
  const { place } = configStore.getState().backend;
  return inTurn(async () => {
    if (failures > failuresBefore || configStore.getState().backend.place !== place) return;
    tell('');
    const timer = setTimeout(() => set({ busy: true }), quickMs);
    let failure: unknown;
    const fail = (error: unknown): undefined => {
      failure ??= error;
    };
    const follow = await command().catch(fail);
    // What a failed command has done is to be seen too, also in the window behind.
    if (failure) sendWindowEvent('vantrel:portfolios', 'vantrel.eps.v1');
    await reload(follow).catch(fail);
    clearTimeout(timer);
    set({ busy: false });
    if (!failure) return;
    failures++;
    tell(messageOf(failure), true);
    if (p6UiStore.getState().dialog !== 'eps') projectStore.getState().setStatus(messageOf(failure));
  });
}

async function reload(follow: Follow = (selected) => selected): Promise<void> {
  const tree = await loadEpsTree((known) => {
    const { left, projects } = known;
    tellProgress(`Reading projects: ${projects.length - left} of ${projects.length}…`);
    // What is found later is shown all at once: one node after the other would move those in view.
    set(({ tree }) => ({ tree: tree ?? known }));
  });
  tell(tree.failed > 0 ? `${counted(tree.failed, 'project')} could not be read.` : '');
  set(({ selected }) => ({ tree, selected: follow(selected) }));
}

function tell(message: string, failed = false): void {
  set({ message, failed });
}

/** A line that is there for a blink would only make the dialog jump. */
function tellProgress(message: string): void {
  if (epsEditor.getState().busy) tell(message);
}

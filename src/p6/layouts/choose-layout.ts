import { sayUnlessKept } from '../../commands/say-unless-kept';
import type { P6Layout } from '../../core/layouts/layout';
import { hasUnsavedLayout, isOwnLayout, p6LayoutStore } from '../../state/p6-layout-store';
import { askBeforeLoss, askForText, askToSave } from '../../ui/dialogs/questions';

/* Layouts have no undo, so whatever takes the place of a changed one asks first. */

/** Makes another layout the current one, unless the planner rather stays with the changes to this one. */
export async function chooseLayout(layout: P6Layout): Promise<boolean> {
  const isOwn = p6LayoutStore.getState().saved.includes(layout);
  if (!(await mayLeaveLayout())) return false;
  const { saved, open } = p6LayoutStore.getState();
  // Its changes may have been saved just now.
  open((isOwn && saved.find(({ name }) => name === layout.name)) || layout);
  return true;
}

/** Asks what becomes of changes to the current layout, if there are any; tells whether another one may follow. */
export async function mayLeaveLayout(): Promise<boolean> {
  const { layout, saveAs, saveSizes } = p6LayoutStore.getState();
  if (!hasUnsavedLayout()) {
    saveSizes();
    return true;
  }
  if (isOwnLayout()) {
    const answer = await askToSave(`Save the changes to the layout "${layout.name}"?`);
    if (answer === 'save') sayUnlessKept(saveAs(layout.name), `layout ${layout.name}`);
    return answer !== null;
  }
  const question = `The layout "${layout.name}" has been changed. Save it as a layout of your own?`;
  const answer = await askToSave(question, 'Save As…');
  if (answer !== 'save') return answer === 'drop';
  const name = (await askForText('Name of the layout:', `${layout.name} (changed)`))?.trim();
  if (!name || !(await mayTakeName(name))) return false;
  sayUnlessKept(saveAs(name), `layout ${name}`);
  return true;
}

/** Asks before a layout takes the place of a saved one that is not itself an earlier state of it. */
export async function mayTakeName(name: string): Promise<boolean> {
  const { saved } = p6LayoutStore.getState();
  if (!saved.some((one) => one.name === name)) return true;
  return askBeforeLoss(`There is a layout "${name}" already. Replace it?`);
}

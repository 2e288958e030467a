import { messageOf } from '../../basics/errors';
import { counted } from '../../basics/texts';
import { setStatusText } from '../../commands/commit-schedule';
import { untilClosed } from '../../commands/say-unless-kept';
import { besideOwnFilters, layoutFileName, readLayoutFile, writeLayoutFile } from '../../interchange/layout-file';
import { pickFile, saveBlob } from '../../platform/files';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { type DialogTone, showInDialog } from '../../ui/dialogs/dialog';
import { mayLeaveLayout, mayTakeName } from './choose-layout';

/** Offers the current layout and all of the user's filters as a file. */
export function exportLayout(): void {
  const { layout, customFilters } = p6LayoutStore.getState();
  const name = layoutFileName(layout);
  saveBlob(name, writeLayoutFile({ layout, filters: customFilters }), 'application/json');
  report(`Exported layout as ${name}.`, 'done');
}

/** Lets the user choose a layout file; its layout is opened and kept, and so are its filters, beside the user's own. */
export async function importLayout(): Promise<void> {
  const file = await pickFile('.json');
  if (!file) return;
  try {
    const { unreadableFilters, ...read } = readLayoutFile(await file.text());
    if (!(await mayLeaveLayout()) || !(await mayTakeName(read.layout.name))) return;
    const { customFilters, saveFilter, open, saveAs } = p6LayoutStore.getState();
    const { layout, filters } = besideOwnFilters(read, customFilters);
    const areKept = filters.map(saveFilter);
    open(layout);
    const isKept = saveAs(layout.name) && !areKept.includes(false);
    const leftOut =
      unreadableFilters > 0
        ? ` ${counted(unreadableFilters, 'filter that cannot be read was', 'filters that cannot be read were')} left out.`
        : '';
    const done = isKept ? `Imported layout ${layout.name}.` : untilClosed(`imported layout ${layout.name}`);
    report(done + leftOut, isKept ? 'done' : 'error');
  } catch (error) {
    report(`Could not import ${file.name}: ${messageOf(error)}`, 'error');
  }
}

/** The status line lies under the dialog's backdrop, so the dialog says it too. */
function report(text: string, tone: DialogTone): void {
  setStatusText(text);
  showInDialog(text, tone);
}

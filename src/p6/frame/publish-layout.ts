import { Globe } from 'lucide-react';
import { type Command, hasProject } from '../../commands/command';
import { type TextCell, type TextTable, writeLayoutHtml } from '../../interchange/layout-html';
import { saveBlob } from '../../platform/files';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { projectStore } from '../../state/project-store';

/** Offers the rows that the activity table draws at this moment as a web page. */
export const publishLayoutHtml: Command = {
  label: 'Publish Layout as HTML',
  icon: Globe,
  enabled: hasProject,
  action: 'Publishing',
  run: () => {
    const { schedule } = projectStore.getState();
    if (!schedule) return;
    const page = writeLayoutHtml(schedule, p6LayoutStore.getState().layout.name, drawnTable());
    saveBlob(`${schedule.projectCode || 'layout'}.html`, page, 'text/html');
  },
};

function drawnTable(): TextTable {
  return {
    head: Array.from(document.querySelectorAll('.p6t-title'), textCell),
    rows: Array.from(document.querySelectorAll('.p6t-row'), (row) =>
      Array.from(row.querySelectorAll('.p6t-td'), textCell),
    ),
  };
}

/** The words of a cell, without the signs that only serve the mouse. */
function textCell(cell: Element): TextCell {
  const words = cell.cloneNode(true) as Element;
  for (const sign of words.querySelectorAll('[aria-hidden="true"]')) sign.remove();
  return { text: words.textContent.trim(), span: Number(cell.ariaColSpan ?? 1) };
}

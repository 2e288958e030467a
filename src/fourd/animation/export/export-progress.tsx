import { ToolButton } from '../../../ui/controls/tool-button';
import { exportStore } from './export-animation';
import './export.css';

/** How far an export is, with the button that cancels it. */
export function ExportProgress({ onCancel }: { onCancel: () => void }) {
  const progress = exportStore.useValue((state) => state.progress);
  if (!progress) return null;
  const { i, n } = progress;
  const text = `Exporting frame ${i} of ${n}…`;
  return (
    <div ref={handFocusOn} className="export-progress">
      <span>{text}</span>
      <progress aria-label="Frames exported" value={i} max={n} />
      <ToolButton label="Cancel" onClick={onCancel} />
    </div>
  );
}

/** The button that cancels goes with the export, and may have the focus. */
function handFocusOn(row: HTMLElement | null): () => void {
  return () => {
    if (row?.contains(document.activeElement)) row.closest<HTMLElement>('.anim')?.focus({ preventScroll: true });
  };
}

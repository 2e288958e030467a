/*
 * Joins the rows of the editor to three stores: the project's animations, the editor's choice and
 * flags, and the progress of an export. From the first two comes the one animation that the
 * tracks, the key row and the dialog work on. While a preview runs, the frame loop calls
 * `advancePreview`. Options confirmed in the dialog close it and start an export, which runs
 * outside the component and shows up here through `exportStore`.
 */
import { type MouseEvent, useEffect, useRef } from 'react';
import { projectStore } from '../../state/project-store';
import { takeFreeFocus } from '../../ui/focus';
import { isField } from '../../ui/keys';
import { useFrameLoop } from '../../ui/use-frame-loop';
import { viewerStore } from '../viewport/viewer-store';
import { isRemoval, removeSelectedKey } from './edit-keyframes';
import { animationToShow, editorStore, showHead } from './editor-store';
import { cancelExport, exportAnimation, exportStore } from './export/export-animation';
import { AnimationExportDialog } from './export/export-dialog';
import { ExportProgress } from './export/export-progress';
import { HeadRow } from './head-row';
import { KeyRow } from './key-row';
import { advancePreview, stopPreview } from './preview';
import { Tracks } from './tracks';
import './animation-editor.css';

/** The band below the 3D view in which animations are made, previewed and exported. */
export function AnimationEditor() {
  const animations = projectStore.useValue((state) => state.presentation.animations);
  const chosen = editorStore.useValue((state) => state.chosen);
  const isPreviewing = editorStore.useValue((state) => state.isPreviewing);
  const isExportOpen = editorStore.useValue((state) => state.isExportOpen);
  const isExporting = exportStore.useValue(({ progress }) => progress !== null);
  // Undefined only when the project has no animations: a choice that is null or no longer found
  // falls back to the first.
  const animation = animationToShow(animations, chosen);
  const band = useRef<HTMLElement>(null);
  /** For what takes its own button away with it. */
  const takeFocus = () => band.current!.focus({ preventScroll: true });
  const removeKey = () => {
    takeFocus();
    removeSelectedKey();
  };
  useFrameLoop(isPreviewing, advancePreview);
  // The effect only hands over `leave` as its cleanup. Without the empty list it would run at
  // every render and stop the preview that had just begun.
  useEffect(() => leave, []);
  return (
    <>
      <section
        ref={band}
        className="anim"
        aria-label="Animation editor"
        tabIndex={-1}
        onKeyDown={(event) => {
          // Without a selected key, or while the user types in a field, the key press keeps its
          // usual meaning.
          if (!isRemoval(event) || isField(event.target) || !editorStore.getState().selected) return;
          event.preventDefault();
          // During an export the press is still swallowed, but the key stays.
          if (!isExporting) removeKey();
        }}
        onMouseDown={takeFocusOfTracks}
      >
        <HeadRow animations={animations} animation={animation} isExporting={isExporting} />
        {animation ? (
          <>
            {/* What moves the view by itself must not be disturbed. */}
            <Tracks animation={animation} isResting={isPreviewing || isExporting} />
            <KeyRow animation={animation} onRemove={removeKey} isResting={isExporting} />
          </>
        ) : (
          <p className="muted">
            Click New to make an animation of the whole schedule. Then add keys: move the camera, change the date or the
            view, and click in a channel.
          </p>
        )}
        <ExportProgress
          onCancel={() => {
            // Before the cancelling, since the pressed button goes once the progress is null.
            takeFocus();
            cancelExport();
          }}
        />
      </section>
      {isExportOpen && animation && (
        <AnimationExportDialog
          animation={animation}
          onCancel={closeExport}
          onExport={(options) => {
            closeExport();
            // Not awaited: a failure while the film is made ends up in the status line.
            void exportAnimation(animation, options, showHead);
          }}
        />
      )}
    </>
  );
}

/** An export goes on without the editor, where another layout has taken its place. */
function leave(): void {
  stopPreview();
  closeExport();
  if (exportStore.getState().progress) {
    projectStore.getState().setStatus('The export goes on. The 4D layout shows how far it is, and can cancel it.');
  }
  takeFreeFocus(viewerStore.getState().viewer?.canvas ?? null);
}

function closeExport(): void {
  editorStore.setState({ isExportOpen: false });
}

/** A press on a track means the nearest key, which need not be the one below the pointer. */
function takeFocusOfTracks(event: MouseEvent<HTMLElement>): void {
  if (!(event.target as Element).closest('.anim-track')) return;
  // Keeps the browser from focusing what was pressed, so that the band has the focus and its
  // `onKeyDown` hears Delete.
  event.preventDefault();
  event.currentTarget.focus({ preventScroll: true });
}

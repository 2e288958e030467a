/*
 * Draws the top bar of the animation editor: the choice of animation with New, Rename and Delete
 * and, once there is an animation, its length, the preview button, the clock and the export. The
 * animation comes in as a property, while the head and the preview state are read from the editor
 * store by the small components that show them, so that a moving head concerns the clock and not
 * the whole row. Changes go out through functions of the neighbouring modules. All that is held
 * here is the animation from which an entry of the length began.
 */
import { Pause, Play, Plus, Trash2, X } from 'lucide-react';
import { useRef } from 'react';
import { formatDay } from '../../basics/dates';
import { playbackSpan } from '../../commands/playback';
import { animationDateAt, leastSeconds, mostSeconds } from '../../core/model/animation';
import type { Animation } from '../../core/model/records';
import { projectStore } from '../../state/project-store';
import { type Choice, Select } from '../../ui/controls/choices';
import { Field, NumberInput } from '../../ui/controls/fields';
import { IconButton } from '../../ui/controls/icon-button';
import { ToolButton } from '../../ui/controls/tool-button';
import { toggleEditor } from '../toolbar/open-panels';
import { addAnimation, chooseAnimation, deleteAnimation, renameAnimation, setLength } from './edit-animation';
import { editorStore } from './editor-store';
import { startPreview, stopPreview } from './preview';

interface HeadRowProps {
  animations: readonly Animation[];
  /**
   * When undefined, the choice shows "No animations" with an empty value, and everything that
   * needs an animation is left out.
   */
  animation: Animation | undefined;
  /**
   * While true, the export button gets no handler.
   */
  isExporting: boolean;
}

/** Which animation is edited, and what is done with it as a whole. */
export function HeadRow({ animations, animation, isExporting }: HeadRowProps) {
  // Reduced to a yes or no in the selector, since New only needs to know whether there is a span
  // to play; without one it gets no handler.
  const hasSpan = projectStore.useValue((state) => playbackSpan(state) !== null);
  const names = animations.map(({ id, name }): Choice<string> => [id, name]);
  return (
    <header className="anim-head">
      <div className="anim-groups">
        <div className="anim-group">
          <h3>Animation</h3>
          <Select
            label="Animation"
            value={animation?.id ?? ''}
            options={animation ? names : [['', 'No animations']]}
            onChange={chooseAnimation}
          />
          <ToolButton
            label="New"
            icon={Plus}
            title="A new animation of the whole schedule"
            onClick={hasSpan ? addAnimation : undefined}
          />
          {animation && (
            <>
              <ToolButton label="Rename" onClick={() => renameAnimation(animation)} />
              <IconButton icon={Trash2} title="Delete the animation" onClick={() => deleteAnimation(animation)} />
            </>
          )}
        </div>
        {animation && (
          <div className="anim-group">
            <Length key={animation.id} animation={animation} />
            <PreviewButton />
            <Clock animation={animation} />
            <ToolButton
              label="Export…"
              primary
              onClick={isExporting ? undefined : () => editorStore.setState({ isExportOpen: true })}
            />
          </div>
        )}
      </div>
      <IconButton icon={X} title="Close the animation editor" onClick={toggleEditor} />
    </header>
  );
}

function Length({ animation }: { animation: Animation }) {
  // Every change during one entry is applied to the animation as it was at focus. If typing 45
  // passes through 4, the 45 still works from the original and not from the outcome of the 4.
  const entered = useRef(animation);
  return (
    <div className="anim-length">
      <Field label="Length">
        <NumberInput
          value={animation.duration}
          min={leastSeconds}
          max={mostSeconds}
          step="any"
          onFocus={() => {
            // Taken again at each focus, because the animation may have changed since the last
            // entry.
            entered.current = animation;
          }}
          onChange={(seconds) => setLength(entered.current, seconds)}
        />
      </Field>
      <span className="muted">s</span>
    </div>
  );
}

function PreviewButton() {
  const isPreviewing = editorStore.useValue((state) => state.isPreviewing);
  const Icon = isPreviewing ? Pause : Play;
  return (
    <button
      type="button"
      className="tb framed anim-preview"
      title="Preview"
      onClick={isPreviewing ? stopPreview : startPreview}
    >
      <Icon size={12} fill="currentColor" aria-hidden />
      {isPreviewing ? 'Pause' : 'Preview'}
    </button>
  );
}

function Clock({ animation }: { animation: Animation }) {
  // The whole text is made in the selector, so heads of 3.21 and 3.24 on the same day give the
  // same "3.2 s" and nothing new to draw.
  const text = editorStore.useValue(({ head }) => {
    const date = animationDateAt(animation.time, head);
    return `${head.toFixed(1)} s${date === null ? '' : ` · ${formatDay(date)}`}`;
  });
  return <span className="anim-clock">{text}</span>;
}

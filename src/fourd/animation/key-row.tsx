/*
 * Draws the bottom row of the animation editor: a button per channel that adds a key, and the
 * actions for the selected key. The selection comes from the editor store, the keys from the
 * animation passed in; removal is left to the parent through a callback.
 */
import { isKeyAt } from '../../core/model/animation';
import type { Animation, CameraKey } from '../../core/model/records';
import { type Choice, Select } from '../../ui/controls/choices';
import { ToolButton } from '../../ui/controls/tool-button';
import { animationChannelLabels, channels } from './channels';
import { addKey, keyTitle, setMovement } from './edit-keyframes';
import { editorStore } from './editor-store';

const movements: readonly Choice<CameraKey['interp']>[] = [
  ['smooth', 'Smooth'],
  ['linear', 'Linear'],
  ['step', 'Jump'],
];

interface KeyRowProps {
  animation: Animation;
  onRemove: () => void;
  /**
   * Makes the whole row inert, so that it takes neither clicks nor focus.
   */
  isResting: boolean;
}

/** The buttons that add a key at the head, and what can be done with the selected one. */
export function KeyRow({ animation, onRemove, isResting }: KeyRowProps) {
  const selected = editorStore.useValue((state) => state.selected);
  // The selection is a channel and a time, not a key, so the key is looked up at every draw. If
  // none is found, only the choice of movement goes; the title and the remove button stay.
  const cameraKey =
    selected?.channel === 'camera' ? animation.camera.find((key) => isKeyAt(key, selected.t)) : undefined;
  return (
    <footer className="anim-keys" inert={isResting}>
      <div className="anim-group">
        {channels.map((channel) => (
          <ToolButton
            key={channel}
            label={`Key ${animationChannelLabels[channel].toLowerCase()}`}
            onClick={() => addKey(channel)}
          />
        ))}
      </div>
      {selected && (
        <div className="anim-group">
          <span className="anim-selected">{keyTitle(selected.channel, selected.t)}</span>
          {cameraKey && (
            <Select
              title="Camera movement to the next key"
              value={cameraKey.interp}
              options={movements}
              onChange={(interp) => setMovement(cameraKey.t, interp)}
            />
          )}
          <ToolButton label="Remove key" onClick={onRemove} />
        </div>
      )}
    </footer>
  );
}

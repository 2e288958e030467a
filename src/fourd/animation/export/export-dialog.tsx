/*
 * Holds all export options in one state object, which each control changes in part and which goes
 * to `onExport` whole; the export itself is started by the caller. The first format depends on
 * whether the browser can record single pictures, the other first values are fixed. The note below
 * the controls is worked out anew at each render, so it follows every change.
 */
import { useState } from 'react';
import { counted } from '../../../basics/texts';
import { frameTimes } from '../../../core/model/animation';
import type { Animation } from '../../../core/model/records';
import { recordsSinglePictures } from '../../../platform/video';
import { CheckBox, type Choice, Select } from '../../../ui/controls/choices';
import { Field } from '../../../ui/controls/fields';
import { AnswerButtons } from '../../../ui/dialogs/answers';
import { Dialog } from '../../../ui/dialogs/dialog';
import type { AnimationExportOptions } from './export-animation';
import './export.css';

interface AnimationExportDialogProps {
  animation: Animation;
  onCancel: () => void;
  onExport: (options: AnimationExportOptions) => void;
}

/**
 * The heights must differ, because the height alone is the value of the choice and the width is
 * looked up by it.
 */
const exportResolutions = [
  { width: 1280, height: 720, label: '1280 × 720 (HD)' },
  { width: 1920, height: 1080, label: '1920 × 1080 (Full HD)' },
  { width: 2560, height: 1440, label: '2560 × 1440' },
  { width: 3840, height: 2160, label: '3840 × 2160 (4K)' },
] as const;
const resolutions = exportResolutions.map(({ height, label }): Choice<number> => [height, label]);
const frameRates = [15, 25, 30, 60].map((fps): Choice<number> => [fps, `${fps} frames per second`]);
const formats: readonly Choice<AnimationExportOptions['format']>[] = [
  ['video', 'Video (WebM)'],
  ['images', 'Series of images (PNG, in a zip file)'],
];

/**
 * The format is left out because it is known only once the browser has been asked.
 */
const defaults: Omit<AnimationExportOptions, 'format'> = {
  width: exportResolutions[1].width,
  height: exportResolutions[1].height,
  fps: 25,
  date: true,
  legend: true,
  grid: true,
};

/** Asks how an animation is to become a file. */
export function AnimationExportDialog({ animation, onCancel, onExport }: AnimationExportDialogProps) {
  // Passed as a function, not called, so React asks for the first state only and the answer stays
  // the same while the dialog is open.
  const [canFilm] = useState(recordsSinglePictures);
  const [options, setOptions] = useState<AnimationExportOptions>({ ...defaults, format: canFilm ? 'video' : 'images' });
  // Builds on the options of this render. Two calls in one handler would lose the first change, so
  // fields that belong together go in one call.
  const change = (fields: Partial<AnimationExportOptions>) => setOptions({ ...options, ...fields });
  const { height, fps, format, date, legend, grid } = options;
  return (
    <Dialog title="Export animation" width={400} className="export-dialog" onClose={onCancel}>
      <h2>Export "{animation.name}"</h2>
      <div data-dialog-body>
        <Field label="Resolution">
          <Select
            value={height}
            options={resolutions}
            onChange={(chosen) => {
              // Always found, since the choices are made from the same list: 1440 gives a width of
              // 2560.
              const { width } = exportResolutions.find((one) => one.height === chosen)!;
              change({ width, height: chosen });
            }}
          />
        </Field>
        <Field label="Frame rate">
          <Select value={fps} options={frameRates} onChange={(chosen) => change({ fps: chosen })} />
        </Field>
        <Field label="Output">
          <Select
            value={format}
            options={canFilm ? formats : formats.filter(([id]) => id !== 'video')}
            onChange={(chosen) => change({ format: chosen })}
          />
        </Field>
        {!canFilm && (
          <p className="muted">
            This browser cannot record a video frame by frame, as Chrome and Edge do. Video programs can make one of the
            images.
          </p>
        )}
        <CheckBox label="Show the date" checked={date} onChange={(on) => change({ date: on })} />
        <CheckBox label="Show the legend" checked={legend} onChange={(on) => change({ legend: on })} />
        <CheckBox label="Show the ground grid" checked={grid} onChange={(on) => change({ grid: on })} />
        <p className="muted">{noteOn(animation.duration, options)}</p>
      </div>
      <footer className="dialog-buttons">
        <AnswerButtons ok="Export" onOk={() => onExport(options)} onCancel={onCancel} />
      </footer>
    </Dialog>
  );
}

/**
 * The frame count comes from `frameTimes`, as in the export itself, so both give the same number
 * for the same duration and rate.
 */
function noteOn(duration: number, { fps, format }: AnimationExportOptions): string {
  const effort =
    format === 'video'
      ? `The video export takes at least ${Math.ceil(duration)} s, the length of the animation.`
      : 'Each frame is one PNG file.';
  return `${counted(frameTimes(duration, fps).length, 'frame')}. ${effort} Tip: hold the last view for a few seconds at the end.`;
}

import { dayInFilesAndReports } from '../../../basics/time';
import { animationFrameAt } from '../../../core/model/animation';
import { drawFrameCaption } from '../../../core/model/frame-caption';
import { legendItems } from '../../../core/model/playback/legend';
import type { Animation } from '../../../core/model/records';
import { beginFilm } from '../../viewport/show-project';
import { currentView } from '../../viewport/view-settings';
import { viewerStore } from '../../viewport/viewer-store';

export interface PictureOptions {
  width: number;
  height: number;
  date: boolean;
  legend: boolean;
  grid: boolean;
}

export interface FilmPictures {
  /** Shows one picture after the other. */
  canvas: HTMLCanvasElement;
  /** Paints the animation as it is at a time, in seconds. */
  paint: (t: number) => void;
  /** Gives the 3D view back as it was. */
  end: () => void;
}

/** Takes the 3D view to paint the pictures of an animation. What has no key stays as it is now. */
export function beginPictures(animation: Animation, options: PictureOptions): FilmPictures {
  const { width, height } = options;
  const { viewer } = viewerStore.getState();
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const pen = canvas.getContext('2d', { alpha: false });
  if (!viewer || !pen) throw new Error('The 3D view gives no picture.');
  const view = currentView();
  const camera = viewer.getCamera();
  const film = beginFilm();
  const { sim, profiles, links, schedule, time } = film.project;
  viewer.setGridVisible(options.grid);
  viewer.holdSize({ width, height, isOnTheMove: animation.camera.length > 1 });
  return {
    canvas,
    paint: (t) => {
      const frame = animationFrameAt(animation, t);
      const date = frame.date ?? time;
      const shownView = frame.view ?? view;
      film.show(date, shownView);
      // Set anew for every picture: the hand may have moved it since.
      viewer.setCamera(frame.camera ?? camera);
      viewer.renderNow();
      // It comes back by itself after a while, but until then the pictures are empty.
      const isLost = viewer.canvas.getContext('webgl2')?.isContextLost();
      if (isLost) throw new Error('The graphics card has dropped the 3D view.');
      pen.drawImage(viewer.canvas, 0, 0, width, height);
      const shownSim = { ...sim, colorMode: shownView.colorMode ?? sim.colorMode };
      drawFrameCaption(pen, width, height, {
        title: null,
        date: options.date ? dayInFilesAndReports(date) : null,
        items: options.legend ? legendItems(shownSim, profiles, links, schedule) : null,
      });
    },
    end: () => {
      viewer.setGridVisible(true);
      // Before the project: a new model brings a camera of its own.
      viewer.setCamera(camera);
      film.end();
      viewer.holdSize(null);
    },
  };
}

import { clamp } from '../basics/numbers';
import {
  aFlag,
  aNumberFrom,
  aText,
  aTime,
  distinctRecords,
  isRecord,
  listOf,
  numbersOf,
  oneOf,
  orNull,
  recordOf,
  recordOver,
  recordWith,
} from '../basics/shapes';
import { leastSeconds, mostSeconds, sortKeys, withKeysAt } from '../core/model/animation';
import {
  type Animation,
  type CameraKey,
  type CameraPose,
  type DateKey,
  type Key,
  type Point3,
  type Presentation,
  type SectionPlane,
  type ViewKey,
  type Viewpoint,
  type ViewSettings,
  wholeSectionBox,
} from '../core/model/records';
import { aPoint } from './stored-model-parts';

/**
 * The viewpoints and animations of a stored project, whatever was stored. What cannot be shown is left out: a viewpoint
 * without a camera, a key without its value. Other damaged fields take their defaults.
 */
export function normalizePresentation(stored: unknown): Presentation {
  const { viewpoints, animations } = isRecord(stored) ? stored : {};
  return {
    viewpoints: distinctRecords(aViewpoint, viewpoints),
    animations: distinctRecords(anAnimation, animations).map(keysWithinLength),
  };
}

const seconds = aNumberFrom(0, 1e9);

const aPose = recordWith<CameraPose>(
  { pos: aPoint, target: aPoint, fov: aNumberFrom(1, 170) },
  ['pos', 'target'],
  () => ({ fov: 45 }),
);

/** A fraction of the model's extent. Where a smaller issue of the model is loaded, a section can lie beyond it. */
const aPlace = aNumberFrom(-1e6, 1e6);

const aPlane = recordWith<SectionPlane>(
  { id: aText, axis: oneOf(['x', 'y', 'z']), pos: aPlace, flip: aFlag, on: aFlag },
  ['id', 'axis', 'pos'],
  () => ({ flip: false, on: true }),
);

const aCorner = numbersOf<Point3>(3, aPlace);
const aBox = recordOver(wholeSectionBox, { on: aFlag, min: aCorner, max: aCorner });

const aView = recordWith<ViewSettings>(
  {
    cuts: (value) => distinctRecords(aPlane, value),
    box: orNull(aBox),
    legend: aFlag,
    colorMode: oneOf(['profile', 'status', 'plan-vs-actual']),
    dateSource: oneOf(['current', 'baseline']),
  },
  [],
  () => ({ cuts: [], box: null }),
);

const aViewpoint = recordWith<Viewpoint>(
  { id: aText, name: aText, time: orNull(aTime), camera: aPose, view: aView, createdAt: aText },
  ['id', 'camera'],
  () => ({ name: 'Viewpoint', time: null, view: aView({})!, createdAt: '' }),
);

const aCameraKey = recordWith<CameraKey>(
  { t: seconds, camera: aPose, interp: oneOf(['smooth', 'linear', 'step']) },
  ['t', 'camera'],
  () => ({ interp: 'smooth' }),
);

const anAnimation = recordWith<Animation>(
  {
    id: aText,
    name: aText,
    duration: seconds,
    camera: listOf(aCameraKey),
    time: listOf(recordOf<DateKey>({ t: seconds, date: aTime }, ['t', 'date'])),
    view: listOf(recordOf<ViewKey>({ t: seconds, view: aView }, ['t', 'view'])),
  },
  ['id'],
  ({ camera = [], time = [], view = [] }) => ({
    name: 'Animation',
    duration: sortKeys<Key>([...camera, ...time, ...view]).at(-1)?.t || 30,
    camera,
    time,
    view,
  }),
);

/** Keys beyond the end could neither be seen nor reached. */
function keysWithinLength(animation: Animation): Animation {
  const duration = clamp(animation.duration, leastSeconds, mostSeconds);
  return withKeysAt({ ...animation, duration }, (t) => Math.min(t, duration));
}

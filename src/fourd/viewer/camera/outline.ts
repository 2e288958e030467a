import { Box3, Vector3 } from 'three';
import { entryOf } from '../../../basics/grouping';
import { boxAroundAll } from '../../../interchange/models/main-box';

/** What the camera has to show of some things. */
export interface Outline {
  /** The box around them. Their distance and their middle go by it. */
  box: Box3;
  /** Points around all of them, and around what else must not be cut off. */
  corners: readonly Vector3[];
}

const cellsAcross = 8;

/** The outline of things with these boxes, and of others that go with them. */
export function outlineOf(things: readonly Box3[], others: readonly Box3[] = []): Outline {
  const boxes = [...things, ...others].filter((box) => !box.isEmpty());
  return { box: boxAroundAll(things), corners: joined(boxes).flatMap(cornersOf) };
}

/** The outline of things around which the camera will turn by an angle. */
export function outlineInTurn(outline: Outline, angle: number): Outline {
  if (angle === 0) return outline;
  const { box, corners } = outline;
  const centre = box.getCenter(new Vector3());
  const turned = [0, 1 / 3, 2 / 3, 1].flatMap((share) =>
    corners.map((corner) =>
      corner
        .clone()
        .sub(centre)
        .applyAxisAngle(upright, -share * angle)
        .add(centre),
    ),
  );
  return { box, corners: turned };
}

const upright = new Vector3(0, 1, 0);

/** Few boxes that hold many: those that begin and end in the same parts of the space become one. */
function joined(boxes: readonly Box3[]): Box3[] {
  const all = boxAroundAll(boxes);
  const size = all.getSize(new Vector3());
  const cellOf = (place: number, axis: 'x' | 'y' | 'z') =>
    Math.min(cellsAcross - 1, Math.floor((cellsAcross * (place - all.min[axis])) / (size[axis] || 1)));
  const groups = new Map<number, Box3>();
  for (const { min, max } of boxes) {
    let key = 0;
    for (const axis of ['x', 'y', 'z'] as const) {
      key = (key * cellsAcross + cellOf(min[axis], axis)) * cellsAcross + cellOf(max[axis], axis);
    }
    entryOf(groups, key, () => new Box3())
      .expandByPoint(min)
      .expandByPoint(max);
  }
  return [...groups.values()];
}

function cornersOf({ min, max }: Box3): Vector3[] {
  return [min.x, max.x].flatMap((x) => [min.y, max.y].flatMap((y) => [min.z, max.z].map((z) => new Vector3(x, y, z))));
}

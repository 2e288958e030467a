import { ModelViewer } from '../src/fourd/viewer/model-viewer';
import type { DemoBox } from '../src/interchange/samples/boxes';

export const [width, height] = [900, 600];

/** A 3D view in the page, and what brings its picture up to date. */
export function emptyView() {
  const container = document.body.appendChild(document.createElement('div'));
  container.style.cssText = `width: ${width}px; height: ${height}px`;
  const viewer = new ModelViewer(container);
  const draw = () => {
    viewer.renderNow();
    awaitPicture(viewer.canvas);
  };
  return { viewer, draw };
}

/** Twenty storeys of fifty by fifty boxes. */
export function boxAt(index: number): DemoBox {
  return {
    element: { id: `box-${index}`, expressId: index + 1, ifcType: 'IfcColumn', name: 'Column', properties: {} },
    center: [(index % 50) * 3, Math.floor(index / 2500) * 3, (Math.floor(index / 50) % 50) * 3],
    size: [2, 2, 2],
    color: '#b9b4aa',
  };
}

/** Drawing only hands orders to the graphics card. Reading a pixel waits until they are carried out. */
export function awaitPicture(canvas: HTMLCanvasElement): void {
  const gl = canvas.getContext('webgl2')!;
  gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
}

/** The 3D view. */
export function Viewport() {
  return <div className="viewport" />;
}

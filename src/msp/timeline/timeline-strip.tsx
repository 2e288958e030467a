export function TimelineStrip() {
  return <div className="msp-tl" />;
}

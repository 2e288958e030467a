import { usePrinting } from '../../ui/use-printing';
import './picture.css';
import type { FreeWidgetProps } from './widget-props';

/** A picture that lies in the dashboard itself. As an `img`, one in SVG can run no scripts. */
export function PictureWidget({ widget: { title, image, fit } }: FreeWidgetProps) {
  const isPrinting = usePrinting();
  if (!image) return isPrinting ? null : <p className="muted">Choose an image in the widget settings.</p>;
  return (
    <div className="picture">
      <img src={image} alt={title} style={{ objectFit: fit ?? 'contain' }} />
    </div>
  );
}

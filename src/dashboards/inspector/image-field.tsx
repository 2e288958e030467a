import { ImageUp, LoaderCircle } from 'lucide-react';
import { useState } from 'react';
import { pickFile } from '../../platform/files';
import { downscaleImage } from '../../platform/pictures';
import './image-field.css';

interface ImageFieldProps {
  /** What the image is, for its preview. */
  alt: string;
  /** A data address. */
  image: string | undefined;
  /** Takes the chosen image, made as small as it has to be. That can take seconds, in which all else may change. */
  onChange: (image: string) => void;
  /** The longest side that it may have, in pixels. */
  longestSide: number;
  /** What the button says where there is an image already. */
  change: string;
}

/** Lets the user choose a picture, and shows it. A file that is none changes nothing. */
export function ImageField({ alt, image, onChange, longestSide, change }: ImageFieldProps) {
  const [isReading, setReading] = useState(false);
  const choose = async () => {
    const file = await pickFile('image/png,image/jpeg,image/svg+xml,image/webp');
    if (!file) return;
    setReading(true);
    const smaller = await downscaleImage(file, longestSide).catch(() => null);
    setReading(false);
    if (smaller !== null) onChange(smaller);
  };
  return (
    <span className="image-field">
      {image && <img src={image} alt={alt} />}
      <button type="button" className="tb framed" aria-disabled={isReading} onClick={isReading ? undefined : choose}>
        {isReading ? <LoaderCircle size={14} className="turning" aria-hidden /> : <ImageUp size={14} aria-hidden />}
        {image ? change : 'Choose image…'}
      </button>
    </span>
  );
}

interface ImageFieldProps {
  /** What the image is, for its preview. */
  alt: string;
  /** A data address. */
  image: string | undefined;
  /** Takes the chosen image, made as small as it has to be. */
  onChange: (image: string) => void;
  /** The longest side that it may have, in pixels. */
  longestSide: number;
  /** What the button says where there is an image already. */
  change: string;
}

/** Lets the user choose a picture, and shows it. */
export function ImageField(_props: ImageFieldProps) {
  return null;
}

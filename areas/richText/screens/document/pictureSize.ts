import type { RichImageAttributes } from '../../document/records';

const usualWidth = 180;
const leastWidth = 48;

interface PictureSize {
  width: number;
  height: number;
  /** Too tall to be shown whole: it fills its box, cropped. */
  isCropped: boolean;
}

/** The room that a picture takes, known before the picture itself is there. */
export function pictureSizeOf(
  { width: wished, height }: Pick<RichImageAttributes, 'width' | 'height'>,
  maxWidth: number,
): PictureSize {
  const ownWidth = wished || usualWidth;
  const width = Math.min(Math.max(ownWidth, leastWidth), maxWidth);
  const whole = height
    ? Math.min(Math.max((height * width) / ownWidth, 32), 720)
    : Math.round(0.67 * width);
  const isCropped = whole > 1.5 * width;
  return { width, height: isCropped ? Math.round(1.2 * width) : whole, isCropped };
}

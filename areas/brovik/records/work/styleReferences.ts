import { type Fields, firstText, textOf } from '@/base/fields';

/** A picture or video of how the garment should look. */
export interface StyleReference {
  type: 'image' | 'video';
  uri: string;
  /** From 1, or a word. */
  sequence: string;
}

export function styleReferenceOf(reference: Fields): StyleReference {
  return {
    type: reference.type === 'video' ? 'video' : 'image',
    uri: firstText(reference, 'url', 'uri'),
    sequence: textOf(reference.sequence),
  };
}

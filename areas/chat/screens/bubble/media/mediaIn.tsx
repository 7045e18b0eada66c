import type { ReactNode } from 'react';

import type { ChatMessage } from '@/areas/messages/records';
import { isVideoNote, mediaTypeOf } from '../../../media/attachment';
import { extractSharedLocation } from '../../../media/sharedLocation';
import { BubbleFile } from './BubbleFile';
import { BubbleImage } from './BubbleImage';
import { BubblePlace } from './BubblePlace';
import { BubbleVideo, BubbleVideoNote } from './BubbleVideo';
import { BubbleVoice } from './BubbleVoice';

const drawnAs = { image: BubbleImage, video: BubbleVideo, audio: BubbleVoice, file: BubbleFile };

interface DrawnMedia {
  drawn: ReactNode;
  /** The message's words belong to the file. Those of a place are only its link. */
  hasCaption: boolean;
}

/** A message's file or place, or null for a message of words alone. */
export function mediaIn(message: ChatMessage): DrawnMedia | null {
  const type = mediaTypeOf(message);
  if (type) {
    const Media = isVideoNote(message) ? BubbleVideoNote : drawnAs[type];
    return { drawn: <Media message={message} />, hasCaption: true };
  }
  const place = extractSharedLocation(message);
  return place && { drawn: <BubblePlace message={message} url={place.url} />, hasCaption: false };
}

import {
  isMediaType,
  type MediaType,
  mediaWords,
  videoNoteWords,
} from '@/areas/messages/mediaKinds';
import type { MessageInput } from '@/areas/messages/records';
import { firstOf, firstText } from '@/base/fields';

/** A file that was picked, recorded or shared, to be sent. */
export interface MediaAsset {
  /** Where the phone has it. */
  uri: string;
  name: string;
  mimeType: string;
  /** In bytes. */
  size?: number | null;
  /** In milliseconds. */
  duration?: number | null;
  noteKind?: 'video_note';
}

/** The kind of a message's file, or null for a message without one. */
export function mediaTypeOf(message: MessageInput): MediaType | null {
  const type = firstText(message, 'type', 'message_type').toLowerCase();
  return isMediaType(type) ? type : null;
}

/** The message's file hasn't reached the server. */
export const needsUpload = (message: MessageInput): boolean =>
  mediaTypeOf(message) !== null && !message.mediaUrl;

/** A short video that is shown as a circle. */
export const isVideoNote = (message: MessageInput): boolean =>
  mediaTypeOf(message) === 'video' &&
  firstText(message, 'noteKind', 'note_kind').toLowerCase() === 'video_note';

/** What to call a message's file, and how large it is in bytes. */
export function getAttachmentDescriptor(message: MessageInput) {
  const type = mediaTypeOf(message) ?? 'file';
  const name =
    firstText(message, 'mediaName', 'media_name', 'originalName', 'original_name') ||
    mediaWords[type].name;
  return {
    type,
    name,
    mime: firstText(message, 'mediaMime', 'media_mime', 'mimeType', 'mime_type'),
    size: Number(firstOf(message, 'mediaSize', 'media_size', 'sizeBytes', 'size_bytes')) || null,
    extension: name.includes('.') ? name.slice(name.lastIndexOf('.') + 1).toUpperCase() : '',
  };
}

const kilobyte = 1024;
const megabyte = kilobyte * kilobyte;

/** "4.8 MB"; "" for an unknown size. */
export function formatAttachmentSize(bytes: number | null | undefined): string {
  if (!bytes || !Number.isFinite(bytes) || bytes < 0) return '';
  if (bytes < kilobyte) return `${Math.round(bytes)} B`;
  const [unit, name] = bytes < megabyte ? [kilobyte, 'KB'] : [megabyte, 'MB'];
  return `${(bytes / unit).toFixed(bytes < 10 * unit ? 1 : 0)} ${name}`;
}

/** "1:05", from milliseconds. */
export function formatNoteDuration(time = 0): string {
  const seconds = Math.max(0, Math.floor(time / 1000));
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}

const minSide = 120;

/** The size of a picture or video in the list, in points. */
export function fitMediaSize(width = 0, height = 0, maxWidth = 252, maxHeight = 340) {
  const isKnown = width > 0 && height > 0 && Number.isFinite(width + height);
  if (!isKnown) return { width: maxWidth, height: Math.min(maxWidth, maxHeight) };
  const scale = Math.min(maxWidth / width, maxHeight / height);
  const fit = (side: number) => Math.max(minSide, Math.round(side * scale));
  return { width: fit(width), height: fit(height) };
}

/** Stands for the words of a file without a caption. People never see it. */
export function attachmentTextOf(message: MessageInput): string {
  const type = mediaTypeOf(message);
  return type ? `${type} attachment` : '';
}

/** What people read for a message's file, or null for a message without one. */
export function mediaWordsOf(message: MessageInput) {
  const type = mediaTypeOf(message);
  return type && (isVideoNote(message) ? videoNoteWords : mediaWords[type]);
}

export type MediaType = 'image' | 'video' | 'audio' | 'file';

interface MediaWords {
  /** Of a file without a name of its own. */
  name: string;
  /** In lists of messages, quotes and previews. */
  line: string;
  /** In notices on other phones. */
  notice: string;
  /** Where it opens. */
  title: string;
}

/** What people read for a message's file that has no words with it. */
export const mediaWords: Readonly<Record<MediaType, MediaWords>> = {
  image: { name: 'Image', line: '📷 Image', notice: '📷 Image', title: 'Photo' },
  video: { name: 'Video', line: '🎬 Video', notice: '🎬 Video', title: 'Video' },
  audio: {
    ...{ name: 'Voice note', line: '🎙️ Voice note' },
    ...{ notice: '🎙️ Audio note', title: 'Audio note' },
  },
  file: { name: 'Document', line: '📎 File', notice: '📎 File', title: 'Document' },
};

/** A short video that is shown as a circle. */
export const videoNoteWords: MediaWords = {
  ...mediaWords.video,
  ...{ notice: '🎥 Video note', title: 'Video note' },
};

/** The type comes from another phone, and may be anything, such as "constructor". */
export const isMediaType = (type: string): type is MediaType => Object.hasOwn(mediaWords, type);

import {
  boolean,
  type DecoderType,
  natural,
  number,
  object,
  oneOf,
  optional,
  regex,
  string,
  uuid,
} from 'decoders';

import { pathsWith } from './api';
import { type CatalogPolicy, catalogLimits } from './catalogPolicy';
import { smallCopy } from './smallPictures';

const mediaPath = pathsWith({ service: 'media', envelope: 'none' });

/** The files of an entry are in a folder with this name. */
const entryId = regex(/^[\w-]{1,120}$/, 'Must be the id of an entry');
const mediaType = oneOf(['image', 'video']);
export type CatalogMediaType = DecoderType<typeof mediaType>;

/** What the caller may upload, and what has been uploaded already. */
export const catalogStorage = mediaPath('GET /catalog/policy', {
  reply: {
    policy: object({ configured: boolean, policyVersion: natural, tier: optional(catalogLimits) }),
    storage: object({ usedBytes: natural, allocatedBytes: natural, remainingBytes: natural }),
  },
});

/** Names a file to the server. The phone chooses the last part, and so can take back what got no answer. */
export const catalogMediaKey = (owner: string, catalogEntryId: string, mediaId: string): string =>
  `${owner}/${catalogEntryId}/${mediaId}`;

export const addCatalogMedia = mediaPath('POST /catalog/media', {
  upload: 'form',
  deadline: 60_000,
  maxBody: 250_000_000,
  request: {
    catalogEntryId: entryId,
    mediaType,
    caption: string,
    mediaId: optional(uuid),
    small: optional(smallCopy),
  },
  reply: {
    media: object({
      mediaId: string,
      storageKey: string,
      url: string,
      type: mediaType,
      caption: string,
      sizeBytes: natural,
      durationSeconds: optional(number),
    }),
  },
});

/** A file that is gone already counts as removed, and so does one that the stored entry shows, which stays. */
export const removeCatalogMedia = {
  ...mediaPath('DELETE /catalog/media', {
    request: { catalogEntryId: entryId, storageKey: string },
  }),
  fieldsIn: 'body' as const,
};

interface NewCatalogMedia {
  type: CatalogMediaType;
  mimeType: string;
  /** 0 if unknown, like the duration. */
  sizeBytes: number;
  durationSeconds: number;
}

/** Why such a file can't join an entry with `count` files of its type, or null. */
export function catalogMediaProblem(
  { type, mimeType, sizeBytes, durationSeconds }: NewCatalogMedia,
  limits: CatalogPolicy,
  { count, usedBytes }: { count: number; usedBytes: number },
): { title: string; message: string } | null {
  const isVideo = type === 'video';
  const maxCount = isVideo ? limits.maxVideosPerEntry : limits.maxPicturesPerEntry;
  const maxBytes = isVideo ? limits.maxVideoBytes : limits.maxPictureBytes;
  const mimeTypes = isVideo ? limits.allowedVideoMimeTypes : limits.allowedImageMimeTypes;
  const maxSeconds = limits.maxVideoDurationSeconds;
  const say = (title: string, message: string) => ({ title, message });

  if (count >= maxCount) {
    const unit = isVideo ? 'video(s)' : 'picture(s)';
    const allowed = `Ridaviv Ozozaz currently allows ${maxCount} ${unit} per Catalog entry.`;
    return say('Catalog Media Limit', allowed);
  }
  if (!maxBytes) {
    const missing = `Ridaviv Ozozaz has not enabled a file-size allowance for ${type}s yet.`;
    return say('Catalog Media Limit', missing);
  }
  if (sizeBytes > maxBytes) {
    const tooLarge = `This ${type} exceeds the current Ridaviv Ozozaz file-size limit.`;
    return say('Catalog Media Limit', tooLarge);
  }
  if (!mimeType.startsWith(`${type}/`) || (mimeTypes.length && !mimeTypes.includes(mimeType))) {
    const format = `${mimeType} is not currently allowed by Ridaviv Ozozaz.`;
    return say('Catalog Media Format', format);
  }
  if (isVideo && !maxSeconds) {
    const missing = 'Ridaviv Ozozaz has not enabled a maximum video duration yet.';
    return say('Catalog Video Limit', missing);
  }
  if (isVideo && durationSeconds > maxSeconds) {
    const length = `${durationSeconds.toFixed(1)}s`;
    const tooLong = `This video is ${length}; the current Ridaviv Ozozaz limit is ${maxSeconds}s.`;
    return say('Catalog Video Limit', tooLong);
  }
  if (!limits.storageBytes) {
    return say('Catalog Storage', 'Ridaviv Ozozaz has not allocated Catalog storage yet.');
  }
  if (usedBytes + sizeBytes > limits.storageBytes) {
    const full = 'This upload would exceed your current Catalog storage allowance.';
    return say('Catalog Storage', full);
  }
  return null;
}

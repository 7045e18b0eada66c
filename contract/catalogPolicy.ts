import { array, constant, type DecoderType, natural, object, optional, string } from 'decoders';

import { pathsWith } from './api';

/** What tailors and businesses may upload to their catalogues. A limit of 0 forbids it. */
const limits = {
  storageBytes: natural,
  maxPicturesPerEntry: natural,
  maxVideosPerEntry: natural,
  maxPictureBytes: natural,
  maxVideoBytes: natural,
  maxVideoDurationSeconds: natural,
  allowedImageMimeTypes: array(string),
  allowedVideoMimeTypes: array(string),
};
export const catalogLimits = object(limits);
export type CatalogPolicy = DecoderType<typeof catalogLimits>;

/** It rises with each change. */
const version = { policyVersion: natural };

const mediaPath = pathsWith({ service: 'media', envelope: 'none' });

export const catalogPolicy = mediaPath('GET /catalog/admin/policy', {
  reply: { ...version, policy: optional(catalogLimits) },
});

export const changeCatalogPolicy = mediaPath('PATCH /catalog/admin/policy', {
  // The version that was changed. Older apps don't say it.
  request: { ...limits, enabled: constant(true), policyVersion: optional(natural) },
  reply: version,
});

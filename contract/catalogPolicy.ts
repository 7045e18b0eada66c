import { mediaPath } from './api';

/** What tailors and businesses may upload to their catalogues. A limit of 0 forbids it. */
export interface CatalogPolicy {
  storageBytes: number;
  maxPicturesPerEntry: number;
  maxVideosPerEntry: number;
  maxPictureBytes: number;
  maxVideoBytes: number;
  maxVideoDurationSeconds: number;
  allowedImageMimeTypes: string[];
  allowedVideoMimeTypes: string[];
}

interface Version {
  /** Rises with each change. */
  policyVersion: number;
}

export const catalogPolicy = mediaPath<
  object,
  Partial<Version> & { policy?: Partial<CatalogPolicy & Version> }
>('GET', '/catalog/admin/policy');

export const changeCatalogPolicy = mediaPath<CatalogPolicy & { enabled: true }, Version>(
  'PATCH',
  '/catalog/admin/policy',
);

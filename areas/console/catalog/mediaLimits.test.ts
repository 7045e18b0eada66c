/*
 * Checks both directions between typed texts and a stored policy, mainly at the edges: fractions,
 * stray commas, missing fields and unreadable numbers.
 */
import { policyOf, textsOf } from './mediaLimits';

const gigabyte = 1_073_741_824;

test('limits are typed in large units, and stored in bytes', () => {
  const typed = {
    ...textsOf({}),
    storageBytes: '0.5',
    maxPictureBytes: '7.5',
    maxPicturesPerEntry: '3.9',
    allowedImageMimeTypes: ' image/png , ,image/jpeg',
  };
  // 7.5 MB is 7.5 × 1,048,576 = 7,864,320 bytes. The count of 3.9 is cut to 3, and limits left
  // empty become 0.
  expect(policyOf(typed)).toEqual({
    storageBytes: gigabyte / 2,
    maxPicturesPerEntry: 3,
    maxVideosPerEntry: 0,
    maxPictureBytes: 7_864_320,
    maxVideoBytes: 0,
    maxVideoDurationSeconds: 0,
    allowedImageMimeTypes: ['image/png', 'image/jpeg'],
    allowedVideoMimeTypes: ['video/mp4', 'video/quicktime'],
  });
  // One unreadable limit voids the whole policy.
  expect(policyOf({ ...typed, maxVideosPerEntry: '1.2.3' })).toBeNull();
});

test('a stored policy shows as short texts, and what it forbids as empty ones', () => {
  const stored = { storageBytes: 1.5 * gigabyte, maxVideosPerEntry: 0, allowedVideoMimeTypes: [] };
  // An empty list of types stays empty, while a missing one shows the initial types.
  expect(textsOf(stored)).toMatchObject({
    storageBytes: '1.5',
    maxVideosPerEntry: '',
    maxVideoBytes: '',
    allowedImageMimeTypes: 'image/jpeg,image/png,image/webp',
    allowedVideoMimeTypes: '',
  });
});

/*
 * Runs the portrait functions for a signed-in person against the test server, from an empty list
 * through two submissions to one that is refused.
 */
import { createPhone } from '@/backend/testing/phone';
import { signUpPerson } from '@/backend/testing/server';

test('a portrait waits for its review, and nobody submits one for somebody else', async () => {
  const amara = await signUpPerson('Amara Nwosu');
  const chidi = await signUpPerson('Chidi Eze');
  const { portraits, files } = await createPhone(amara, () => ({
    portraits: require('./portraits') as typeof import('./portraits'),
    files: (require('@/platform/storage/files') as typeof import('@/platform/storage/files')).files,
  }));
  // 2000 bytes lie between the limits of 1024 bytes and 5 MiB. The content isn't a real picture;
  // the phone's code looks at the length and the stated type.
  const bytes = Buffer.alloc(2000, 'portrait');
  const uri = `data:image/png;base64,${bytes.toString('base64')}`;
  await files.write(uri, bytes, 'image/png');

  expect(await portraits.getMyVerifiedProfilePortraits()).toEqual([]);
  const review = await portraits.submitVerifiedProfilePortrait(amara.id, uri, 'image/png');
  expect(review).toMatchObject({ status: 'pending' });
  expect(await portraits.getMyVerifiedProfilePortraits()).toEqual([review]);
  // Another one takes its place in the review.
  await portraits.submitVerifiedProfilePortrait(amara.id, uri, 'image/png');
  const reviews = await portraits.getMyVerifiedProfilePortraits();
  // Newest first: the second submission is pending, and the first, pending until then, is now
  // replaced.
  expect(reviews.map(({ status }) => status)).toEqual(['pending', 'replaced']);
  // Amara's phone uses Chidi's id, which becomes the folder of the file. The upload is refused, so
  // no review is asked for.
  await expect(portraits.submitVerifiedProfilePortrait(chidi.id, uri, 'image/png')).rejects.toThrow(
    'Immutable storage upload failed',
  );
});

/*
 * Seals a file of several slices with a group key and checks that only the untouched copy opens to
 * the same bytes.
 */
import { files } from '@/platform/storage/files';
import { generateGroupKey } from '.';
import { fileOpening, fileSealing } from './fileSlices';

test('a long file opens again whole, and not at all once it was changed or cut', async () => {
  const content = new Uint8Array(2_500_000).map((_, index) => index % 251);
  await files.write('film', content, 'video/mp4');
  const key = generateGroupKey();
  const open = async (from: string) =>
    files.read(await files.copyChanged(from, 'opened', 'video/mp4', await fileOpening(key)));

  await files.copyChanged('film', 'sealed', '', await fileSealing(key));
  expect(Buffer.compare(await open('sealed'), content)).toBe(0);

  const sealed = await files.read('sealed');
  // The 2,500,000 bytes make three slices, each 16 bytes longer once sealed. The cut falls exactly
  // behind the second, whose nonce says that it isn't the last one, so it can't pass for the end.
  await files.write('cut', sealed.slice(0, 2 * 1_048_592), '');
  await expect(open('cut')).rejects.toThrow();
  const changed = sealed.slice();
  changed[5] = (changed[5] ?? 0) ^ 1;
  await files.write('changed', changed, '');
  await expect(open('changed')).rejects.toThrow();
});

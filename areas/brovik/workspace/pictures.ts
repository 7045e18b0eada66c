import { smallCopyOf } from '@/contract/smallPictures';
import { removeFiles } from '@/server/storageUploads';
import { saveRecord } from './unsent';
import type { UnsentKind, Workspace } from './workspace.types';

export const pictureBucket = 'chat-media';

/** Sent like records, so that a picture also goes if the phone has no network now. */
export const unusedPictures: UnsentKind = {
  name: 'unused picture',
  refusal: 'Picture not deleted',
  save: (_workspace, { id }) => removeFiles(pictureBucket, [String(id), smallCopyOf(String(id))]),
};

/** For pictures that no form has any more. The server keeps those that a stored record shows. */
export function giveUpPictures(workspace: Workspace, paths: readonly string[]): void {
  for (const path of paths) {
    saveRecord(workspace, unusedPictures, { id: path }).catch((error) =>
      console.warn('[Brovik] picture not deleted', error),
    );
  }
}

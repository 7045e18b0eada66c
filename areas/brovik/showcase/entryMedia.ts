/*
 * Adds pictures and videos to the work in the form, and labels or removes them there. An upload
 * passes the checks on policy, permission, file and limits, and then runs as a task under one key.
 * Its result goes into the draft and into the form's list of uploads, from which unused files are
 * given up later. Labelling and removing change only the draft until the entry is saved.
 */
import {
  addCatalogMedia,
  type CatalogMediaType,
  catalogMediaKey,
  catalogMediaProblem,
} from '@/contract/catalogMedia';
import { smallSide } from '@/contract/smallPictures';
import {
  type PickedMedia,
  pickImage,
  pickVideo,
  requestLibraryPermission,
} from '@/platform/media/imageLibrary';
import { reducePicture } from '@/platform/media/reducePicture';
import { randomUuid } from '@/platform/security/random';
import { ask } from '@/server/ask';
import type { CatalogMedia } from '../records/showcase/media';
import { workspaceAlert } from '../workspace/alerts';
import { tasksOf } from '../workspace/tasks';
import type { Workspace } from '../workspace/workspace.types';
import { catalog, giveUpMedia } from './catalog';
import { changeDraft, editedWork, entryForm } from './entryForm';
import { mediaOf } from './works';

/**
 * Longer labels are cut, not refused.
 */
const maxLabel = 120;

/** One file at a time. */
export const uploadTask = 'catalog media';

/** Lets the person choose a picture or a video, and stores it. Returns it, or null. */
export async function uploadCatalogMedia(
  workspace: Workspace,
  type: CatalogMediaType,
): Promise<CatalogMedia | null> {
  // Returns null so that a check can tell the person and end the upload in one statement.
  const say = (title: string, message: string) => {
    workspaceAlert(workspace, 'info', title, message);
    return null;
  };
  const tier = catalog.of(workspace).policy?.tier;
  // A second attempt during an upload ends without a message.
  if (tasksOf(workspace).store.getState().busy.includes(uploadTask)) return null;
  if (!tier) {
    const missing = 'Ridaviv Ozozaz has not configured Catalog media limits yet.';
    return say('Catalog Media Policy', missing);
  }
  if (!(await requestLibraryPermission())) {
    const needed = 'Media library permission is required to add Catalog media.';
    return say('Media Permission', needed);
  }
  const file = await (type === 'video'
    ? pickVideo(1, tier.maxVideoDurationSeconds)
    : pickImage(0.9));
  // Nothing was chosen, which needs no message.
  if (!file) return null;

  // Read after the choice, as the form may have changed while the library was open.
  const { draft, uploaded } = entryForm.of(workspace);
  const { storage } = catalog.of(workspace);
  const isOfType = (media: CatalogMedia) => media.type === type;
  const count = draft.media.filter(isOfType).length;
  // The duration comes in milliseconds and is checked in seconds: 45000 becomes 45. A missing size
  // or duration counts as 0.
  const problem = catalogMediaProblem(
    {
      type,
      mimeType: file.mime,
      sizeBytes: file.size ?? 0,
      durationSeconds: (file.duration ?? 0) / 1000,
    },
    tier,
    { count, usedBytes: storage?.usedBytes ?? 0 },
  );
  if (problem) return say(problem.title, problem.message);
  // The server keeps removed files until the entry is saved without them.
  const held = new Set(
    [...mediaOf(editedWork(workspace) ?? { media: [] }), ...uploaded]
      .filter(isOfType)
      .map(({ storageKey }) => storageKey),
  );
  // With a limit of 3, an entry stored with three pictures, one of them now taken out, has a count
  // of 2 but still holds 3 files, so a fourth has to wait for the save.
  if (held.size >= (type === 'video' ? tier.maxVideosPerEntry : tier.maxPicturesPerEntry)) {
    const advice = 'Save this entry first: what you have removed makes room then.';
    return say('Catalog Media Limit', advice);
  }
  return store(workspace, type, file, count === 0);
}

/** For lists. Without it, they load the picture itself. */
const smallCopyOf = async (uri: string): Promise<string | undefined> =>
  (await reducePicture(uri, smallSide, 'jpeg')).address.split(',')[1];

async function store(
  workspace: Workspace,
  type: CatalogMediaType,
  file: PickedMedia,
  isFirst: boolean,
): Promise<CatalogMedia | null> {
  // Remembered from the start, because the form may belong to another work when the upload ends.
  const { entryId: catalogEntryId } = entryForm.of(workspace);
  // Pictures start as "Front" for the first and "View" for later ones.
  const caption = type === 'video' ? 'Full View' : isFirst ? 'Front' : 'View';
  // Chosen here and not taken from the answer, so that the file's key can be worked out even if no
  // answer comes.
  const mediaId = randomUuid();
  const status = `Uploading ${type} to your protected Catalog storage…`;
  // Stays null if the upload fails or the form has moved on.
  let stored: CatalogMedia | null = null;
  const onFailure = (problem: string) => {
    entryForm.change(workspace, { status: problem });
    workspaceAlert(workspace, 'error', 'Catalog Upload', problem);
    // It may have arrived all the same.
    const storageKey = catalogMediaKey(workspace.me, catalogEntryId, mediaId);
    giveUpMedia(workspace, catalogEntryId, [{ storageKey }]);
  };
  const failure = 'Catalog media upload failed';
  await tasksOf(workspace).run({ key: uploadTask, failure, onFailure }, async () => {
    entryForm.change(workspace, { uploading: type, status });
    const name = file.name || `catalog-${Date.now()}.${type === 'video' ? 'mp4' : 'jpg'}`;
    const small = type === 'image' ? await smallCopyOf(file.uri) : undefined;
    const { media } = await ask(
      addCatalogMedia,
      { catalogEntryId, mediaType: type, caption, mediaId, small },
      {
        file: { uri: file.uri, name, type: file.mime },
        failure,
      },
    );
    // The answer's duration replaces the 0 if it has one. An empty caption gives way to the one
    // that was sent.
    const added = { durationSeconds: 0, ...media, label: media.caption || caption };
    // Without this check the file would land in the draft of another work.
    if (entryForm.of(workspace).entryId !== catalogEntryId) {
      giveUpMedia(workspace, catalogEntryId, [added]);
      return;
    }
    // Starts from the draft as it is now, so labels written during the upload aren't lost.
    entryForm.change(workspace, ({ draft, uploaded }) => ({
      draft: { ...draft, media: [...draft.media, added] },
      isChanged: true,
      uploaded: [...uploaded, added],
      status: 'Media uploaded securely. Add a meaningful label.',
    }));
    stored = added;
  });
  // Also after a failure, since the file may have arrived. storageLoader has this number among its
  // inputs.
  catalog.change(workspace, ({ uploads }) => ({ uploads: uploads + 1 }));
  return stored;
}

export const setCatalogMediaLabel = (workspace: Workspace, mediaId: string, text: string): void =>
  changeDraft(workspace, {
    media: entryForm
      .of(workspace)
      .draft.media.map((media) =>
        media.mediaId === mediaId ? { ...media, label: text.slice(0, maxLabel) } : media,
      ),
  });

/** Its file goes once the entry has been saved without it. */
export const removeCatalogMediaFromEntry = (workspace: Workspace, mediaId: string): void =>
  changeDraft(workspace, {
    media: entryForm.of(workspace).draft.media.filter((media) => media.mediaId !== mediaId),
  });

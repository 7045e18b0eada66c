/*
 * Fills the request form with pictures and videos and uploads them for the tailor. A picked file
 * is kept as a draft file, gets an id and goes into the `requestForm` slice, which the functions
 * here read afresh after each wait, as the form may change meanwhile. `prepareRequestMedia`
 * uploads entries without a recent `stored` and writes the result back by id. A fabric photo is
 * uploaded right after picking, while styles wait for a later call. Replaced or removed entries go
 * through `giveUpMedia`, so that their draft files and stored pictures go as well.
 */
import { latestOnly } from '@/base/async';
import { failureOf, PlainFailure } from '@/base/failure';
import { randomLetters } from '@/base/randomLetters';
import { type PickedMedia, pickImage, pickImages, pickVideos } from '@/platform/media/imageLibrary';
import { uploadFile, uploadPicture } from '@/server/storageUploads';
import { keepDraftFile, removeDraftFiles } from '@/store/draftFiles';
import { giveUpPictures, pictureBucket } from '../workspace/pictures';
import type { Workspace } from '../workspace/workspace.types';
import { type RequestMedia, requestForm } from './requestForm';

export const maxStyles = { styleImages: 5, styleVideos: 2 } as const;

type StyleList = keyof typeof maxStyles;

/** The time with random letters behind it. */
export const newRequestId = (): string => `${Date.now()}${randomLetters()}`;

/**
 * The index keeps ids apart when several files are picked at once, as they can share a
 * millisecond: `style-image-<time>-0` and `style-image-<time>-1`. The id must be unique, because
 * it names the upload and finds the entry again.
 */
const mediaOf = async (
  picked: PickedMedia,
  type: RequestMedia['type'],
  index = 0,
): Promise<RequestMedia> => ({
  ...(await keepDraftFile(picked)),
  type,
  id: `style-${type}-${Date.now()}-${index}`,
});

/** Until then, the form isn't sent: they would arrive in the next one. */
async function reading<Result>(workspace: Workspace, read: () => Promise<Result>): Promise<Result> {
  // Adds to the count as it is now, so overlapping picks don't overwrite each other: two at once
  // go 0, 1, 2 and back to 0.
  const count = (change: number) =>
    requestForm.change(workspace, (now) => ({ reading: now.reading + change }));
  count(1);
  // Counts down after a failure as well, or the form would look busy for good.
  return read().finally(() => count(-1));
}

/** It is stored at once, as it will surely be sent. */
export async function pickFabricImage(workspace: Workspace): Promise<void> {
  const fabricPhoto = await reading(workspace, async () => {
    const picked = await pickImage(0.8);
    return picked && mediaOf(picked, 'image');
  });
  // Nothing was picked, so the earlier photo stays.
  if (!fabricPhoto) return;
  // Read only after the picking, so that it is the photo which the next line really replaces.
  const { fabricPhoto: earlier } = requestForm.of(workspace);
  requestForm.change(workspace, { fabricPhoto, preparationError: '' });
  if (earlier) giveUpMedia(workspace, [earlier]);
  dropLostLook(workspace);
  // The form shows how it went, and sending tries it again.
  await prepareRequestMedia(workspace).catch(() => {});
}

export async function pickStyles(workspace: Workspace, list: StyleList): Promise<void> {
  const isImages = list === 'styleImages';
  // With 3 pictures in the form, 2 more may be picked; a full list doesn't open the picker at all.
  const room = maxStyles[list] - requestForm.of(workspace)[list].length;
  if (room <= 0) return;
  const type = isImages ? 'image' : 'video';
  const added = await reading(workspace, async () => {
    const picked = await (isImages ? pickImages(room, 0.8) : pickVideos(room));
    return Promise.all(picked.map((each, index) => mediaOf(each, type, index)));
  });
  // Appends to the list as it is now, which may have grown while files were read. The cut keeps
  // the limit then: 4 pictures and 2 new ones give 5.
  requestForm.change(workspace, (now) => ({
    [list]: [...now[list], ...added].slice(0, maxStyles[list]),
    preparationError: '',
  }));
}

export function removeStyle(workspace: Workspace, list: StyleList, index: number): void {
  // Has to come before the change, as the entry can't be found in the form afterwards. The slice
  // gives an empty list for an index past the end.
  giveUpMedia(workspace, requestForm.of(workspace)[list].slice(index, index + 1));
  requestForm.change(workspace, (now) => ({
    [list]: now[list].filter((_, at) => at !== index),
    preparationError: '',
  }));
  dropLostLook(workspace);
}

/** A look that was tried on goes with its picture, and so do the words about it. */
function dropLostLook(workspace: Workspace): void {
  const form = requestForm.of(workspace);
  const look = form.selectedCatalogItem;
  // The look stays as long as some entry of the form still has its picture as `uri`.
  if (!look || mediaOfForm(form).some(({ uri }) => uri === look.image)) return;
  requestForm.change(workspace, { selectedCatalogItem: null, description: '' });
}

/** For what the form has no more: the tailor never gets it. */
export function giveUpMedia(workspace: Workspace, media: readonly RequestMedia[]): void {
  removeDraftFiles(media);
  giveUpPictures(
    workspace,
    media.flatMap(({ stored }) => stored?.path ?? []),
  );
}

type FormState = ReturnType<typeof requestForm.of>;

/** The styles in the order in which the tailor sees them. */
export const stylesOf = ({ styleImages, styleVideos }: FormState): RequestMedia[] => [
  ...styleImages,
  ...styleVideos,
];

export const mediaOfForm = (form: FormState): RequestMedia[] => [
  ...(form.fabricPhoto ? [form.fabricPhoto] : []),
  ...stylesOf(form),
];

/** With its dot. */
function extensionOf({ name, type }: RequestMedia): string {
  // Used when the name has no ending of one to five letters or digits: `Photo.JPEG` gives `.jpeg`,
  // a video named `clip` gives `.mp4`.
  const usual = type === 'video' ? '.mp4' : '.jpg';
  return /\.[a-z\d]{1,5}$/i.exec(name)?.[0].toLowerCase() ?? usual;
}

/** The server deletes files that no request shows after 90 days. In milliseconds. */
const keptFor = 80 * 86_400_000;

/**
 * An upload without a time counts as made in 1970, so it is stored again.
 */
const isStored = ({ stored }: RequestMedia): boolean =>
  stored !== undefined && Date.now() - (stored.at ?? 0) < keptFor;

/** Each run counts alone: the newest one stores whatever is still missing. */
const beginRun = latestOnly();

/** Stores the form's pictures and videos for the tailor. Rejects if one of them fails. */
export async function prepareRequestMedia(workspace: Workspace): Promise<void> {
  const isLatest = beginRun();
  const waiting = mediaOfForm(requestForm.of(workspace)).filter((media) => !isStored(media));
  if (!waiting.length) {
    requestForm.change(workspace, { preparing: false, progress: 100, preparationError: '' });
    return;
  }
  // Later runs reuse the folder until the form is emptied.
  const mediaBatch =
    requestForm.of(workspace).mediaBatch || `req-media-${Date.now()}-${randomLetters()}`;
  requestForm.change(workspace, {
    mediaBatch,
    preparing: true,
    progress: 0,
    preparationError: '',
  });
  // Whole files plus the share of the current one: half of the first of two files is 0.5 / 2, so
  // 25 percent.
  const showProgress = (done: number) => {
    const progress = Math.round((done / waiting.length) * 100);
    if (isLatest()) requestForm.change(workspace, { progress });
  };
  try {
    for (const [index, media] of waiting.entries()) {
      // An entry may have been removed or replaced while earlier files were uploading.
      const isWanted = mediaOfForm(requestForm.of(workspace)).some(({ id }) => id === media.id);
      if (!isWanted) continue;
      const path = `brovik-request-prepared/${mediaBatch}/${media.id}${extensionOf(media)}`;
      const upload = media.type === 'image' ? uploadPicture : uploadFile;
      const url = await upload(pictureBucket, path, media.uri, media.mime, {
        onProgress: (share) => showProgress(index + share),
      });
      // Recorded even if a newer run has begun, since the upload is done. Only then does an
      // overtaken run stop, leaving progress and outcome to the newer one.
      markStored(workspace, media.id, { path, url, at: Date.now() });
      if (!isLatest()) return;
      showProgress(index + 1);
    }
    requestForm.change(workspace, { preparing: false, progress: 100 });
  } catch (error) {
    // An overtaken run ends without an error, so an old failure can't cover the state of the newer
    // run.
    if (!isLatest()) return;
    console.warn('[Brovik] request media not stored', error);
    const { message } = failureOf(error, 'Media upload failed');
    requestForm.change(workspace, { preparing: false, preparationError: message });
    throw new PlainFailure(message);
  }
}

/**
 * Looks for the id in the form as it is now; if the entry has gone meanwhile, nothing is marked.
 */
function markStored(workspace: Workspace, id: string, stored: RequestMedia['stored']): void {
  const mark = (media: RequestMedia) => (media.id === id ? { ...media, stored } : media);
  requestForm.change(workspace, ({ fabricPhoto, styleImages, styleVideos }) => ({
    fabricPhoto: fabricPhoto && mark(fabricPhoto),
    styleImages: styleImages.map(mark),
    styleVideos: styleVideos.map(mark),
  }));
}

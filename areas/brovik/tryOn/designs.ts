/*
 * Keeps looks from the studio as designs and passes them on to tailors. A save turns the studio's
 * state into a `BrovikTamselDesign` and hands it to `saveRecord` with `designChanges`, whose
 * `save` uploads the pictures before it writes the record. `designsLoader` fetches the stored
 * designs and combines them with the unsent ones. `sendDesignToTailor` instead puts copies of the
 * pictures into the request form and opens the tab where a tailor is chosen.
 */
import { tellBriefly } from '@/base/alerts/briefNotice';
import { fromBase64 } from '@/base/bytes/base64';
import { sha256Hex } from '@/base/bytes/digest';
import { failureOf } from '@/base/failure';
import { randomUuid } from '@/platform/security/random';
import { files } from '@/platform/storage/files';
import { uploadFile } from '@/server/storageUploads';
import { findTailor } from '../clients/handshakes/findTailor';
import {
  type BrovikTamselDesign,
  listBrovikTamselDesigns,
  upsertBrovikTamselDesign,
} from '../records/work/designs';
import { editRequest, type RequestMedia, requestForm } from '../requests/requestForm';
import { giveUpMedia, maxStyles, mediaOfForm } from '../requests/requestMedia';
import { lookFolder } from '../storedKeys';
import { workspaceAlert } from '../workspace/alerts';
import { frame, openTab } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { listIn, slice } from '../workspace/slices';
import { answersTo, saveRecord, showRecord, withUnsent } from '../workspace/unsent';
import type { UnsentKind, Workspace } from '../workspace/workspace.types';
import { lookPictures, previewOf, studio } from './studio';

/**
 * The order counts. When several fields hold the same picture, the first one names its file, and
 * the finished look leads the style pictures of a request.
 */
const pictureFields = ['generatedImage', 'designImage', 'fabricImage', 'bodyImage'] as const;
type PictureField = (typeof pictureFields)[number];

/** The looks that somebody has kept, newest first. */
export const designs = slice(
  'tryOnDesigns',
  () => ({ myDesigns: [] as BrovikTamselDesign[], selected: '' }),
  ['myDesigns'],
);

/** The studio has no tab of its own. */
export function openStudio(workspace: Workspace): void {
  designs.change(workspace, { selected: '' });
  frame.change(workspace, { workspaceMode: 'individual', activeTab: 'tamsel2m' });
}

const isOnPhone = (picture: string | null) => picture?.startsWith('data:') ?? false;

/** Phones upload files only. Browsers take any address. */
async function fileOf(picture: string): Promise<string> {
  // Callers can tell by the result whether a file was made: here they get the same string back.
  // Otherwise the new file is theirs, to remove or to hand on.
  if (!files.canDownload) return picture;
  const place = lookFolder.addressOf(randomUuid());
  if (!isOnPhone(picture)) {
    await files.download(picture, place);
    return place;
  }
  // Without a comma there is no data part, and the file becomes empty instead of the call failing.
  const [, base64 = ''] = picture.split(',');
  return files.write(place, fromBase64(base64), 'image/jpeg');
}

async function store(picture: string, path: string): Promise<string> {
  const file = await fileOf(picture);
  try {
    return await uploadFile('brovik-looks', path, file, 'image/jpeg');
  } finally {
    // Also after a failed upload, as the next try makes its own file. If `fileOf` returned the
    // address itself, there is nothing to remove.
    if (file !== picture) files.remove(file);
  }
}

/** The design with its pictures on the server, where other phones find them. */
async function withStoredPictures(
  me: string,
  design: BrovikTamselDesign,
): Promise<BrovikTamselDesign> {
  // `mediaBatch` is set once, when the design is made, so a repeated save uploads to the same
  // paths instead of a new folder.
  const folder = `${me}/${design.mediaBatch}`;
  // A copy, because the design passed in may still be on show and must keep its own pictures if an
  // upload fails.
  const stored = { ...design };
  /** A look without a picture of its own shows one of the others. */
  const addresses = new Map<string, string>();
  // One after the other, so that `addresses` knows a picture before its next field comes. If
  // `generatedImage` and `designImage` are equal, one upload to `generatedImage.jpg` serves both.
  for (const field of pictureFields) {
    const picture = design[field];
    if (!picture || !isOnPhone(picture)) continue;
    const address = addresses.get(picture) ?? (await store(picture, `${folder}/${field}.jpg`));
    addresses.set(picture, address);
    stored[field] = address;
  }
  return stored;
}

export const designChanges: UnsentKind<BrovikTamselDesign> = {
  name: 'design',
  refusal: 'Design not saved',
  nameOf: ({ title }) => title,
  list: listIn(designs, 'myDesigns'),
  // The pictures go first: if an upload fails, no record is written that points to a missing file.
  // The returned design carries the server's addresses.
  async save({ me }, record) {
    const design = await withStoredPictures(me, record as BrovikTamselDesign);
    await upsertBrovikTamselDesign(design.id, design);
    return design;
  },
};

export const designsLoader = loader({
  what: 'designs',
  inputs: () => [],
  load: ({ me }) => listBrovikTamselDesigns(me),
  changes: answersTo(designChanges),
  take(workspace, loaded) {
    // An empty answer changes nothing, so designs already in the list stay.
    if (!loaded.length) return;
    const myDesigns = withUnsent(workspace, designChanges, loaded);
    designs.change(workspace, { myDesigns });
  },
  failure: 'Your looks could not be loaded.',
});

const untitled = 'TAMSEL2M Design';

/** Keeps the look, also without a network. */
export async function saveTryOnDesign(workspace: Workspace): Promise<void> {
  const look = studio.of(workspace);
  const pictures = lookPictures.of(workspace);
  const picture = previewOf(look, pictures);
  if (!picture) return studio.change(workspace, { status: 'Generate or stage a design first' });
  const now = Date.now();
  const prompt = look.prompt.trim();
  // The furthest step reached decides: a rendered picture, else an analysis, else only the
  // pictures put together.
  const [status, engine] = look.generatedImage
    ? ['rendered', 'openai_render']
    : look.analysisText
      ? ['analysed', 'openai_analysis']
      : ['saved', 'openai_pending'];
  // Holds the rendered picture, not the preview. A look saved before and after rendering thus
  // gives two designs, while `me` keeps equal looks of two people apart.
  const content = [workspace.me, prompt, ...Object.values(pictures), look.generatedImage];
  // The same look, saved once more, is the same design.
  const id = `TAMSEL-${sha256Hex(JSON.stringify(content)).slice(0, 20)}`;
  const saved = 'Saved to My Designs';
  // Already kept: it is only selected, with no second upload and no new `createdAt`.
  if (designs.of(workspace).myDesigns.some((one) => one.id === id)) {
    designs.change(workspace, { selected: id });
    tellBriefly(saved);
    return studio.change(workspace, { status: saved });
  }
  const design: BrovikTamselDesign = {
    id,
    ownerUid: workspace.me,
    title: prompt || untitled,
    prompt,
    bodyImage: pictures.body,
    fabricImage: pictures.fabric,
    designImage: pictures.design,
    generatedImage: picture,
    analysisText: look.analysisText,
    analysisJson: look.analysisJson,
    renderInstruction: look.renderInstruction,
    status,
    engine,
    mediaBatch: randomUuid(),
    createdAt: now,
    updatedAt: now,
  };
  // Selection and notices come before `keep`, which may wait for uploads. If the save fails,
  // `keep` reports that by an alert.
  designs.change(workspace, { selected: design.id });
  studio.change(workspace, { status: saved });
  tellBriefly(saved);
  await keep(workspace, design);
}

/** A look that was paid for, and whose picture came when another one was in the studio. */
export async function keepLateLook(
  workspace: Workspace,
  lookId: string,
  generatedImage: string,
): Promise<void> {
  const now = Date.now();
  // The id comes from the look, so keeping the same look again gives the same id. Prompt and
  // references stay empty, since the studio may hold those of another look by now.
  await keep(workspace, {
    id: `TAMSEL-${lookId}`,
    ownerUid: workspace.me,
    title: untitled,
    prompt: '',
    ...{ bodyImage: null, fabricImage: null, designImage: null, generatedImage },
    ...{ analysisText: '', analysisJson: null, renderInstruction: '' },
    ...{ status: 'rendered', engine: 'openai_render' },
    mediaBatch: randomUuid(),
    ...{ createdAt: now, updatedAt: now },
  });
  const message = 'A look that you had waited for is ready. You find it in My Designs.';
  workspaceAlert(workspace, 'info', 'Look Ready', message);
}

/**
 * A failed save isn't thrown on to the callers: the design is shown from this phone and an alert
 * says why.
 */
async function keep(workspace: Workspace, design: BrovikTamselDesign): Promise<void> {
  try {
    await saveRecord(workspace, designChanges, design);
  } catch (error) {
    // The picture was paid for.
    showRecord(workspace, designChanges, design);
    const { message } = failureOf(error, 'It is only on this phone.');
    workspaceAlert(workspace, 'error', designChanges.refusal, message);
  }
}

/** How the ids of a design's pictures begin in a request. */
const mediaPrefix = 'TAMSEL-';

/** Puts the design into the request form, with its pictures, and lets the person choose a tailor. */
export async function sendDesignToTailor(
  workspace: Workspace,
  design: BrovikTamselDesign,
): Promise<void> {
  // Part of the media ids, so that sending the same design again later gives its pictures new
  // ones.
  const now = Date.now();
  const pictures = new Map<string, RequestMedia>();
  const sent: Partial<Record<PictureField, string>> = {};
  // Equal pictures share one `RequestMedia` and one file, while `sent` still gets an address for
  // each filled field. All files are read before the form is touched, so a failure here leaves the
  // form as it was.
  for (const field of pictureFields) {
    const picture = design[field];
    if (!picture) continue;
    const media = pictures.get(picture) ?? {
      id: `${design.id}-${field}-${now}`,
      type: 'image',
      uri: await fileOf(picture),
      ...(picture.endsWith('.png')
        ? { name: `${field}.png`, mime: 'image/png' }
        : { name: `${field}.jpg`, mime: 'image/jpeg' }),
    };
    pictures.set(picture, media);
    sent[field] = media.uri;
  }
  // Empty pictures are never put into the map, so a design without fabric finds nothing under "".
  // If the preview is the fabric picture itself, both are the same object, and it goes in as
  // fabric only, not as a style.
  const fabricPhoto = pictures.get(design.fabricImage ?? '');
  const styles = [...pictures.values()].filter((media) => media !== fabricPhoto);
  // Taken before the edit, to compare with the form afterwards.
  const before = requestForm.of(workspace);
  // Drops the pictures of a design sent earlier and keeps the others. The new ones are put in
  // front, so the limit cuts the others first.
  const others = before.styleImages.filter(({ id }) => !id.startsWith(mediaPrefix));
  const { title, analysisText } = design;
  editRequest(workspace, {
    selectedCatalogItem: {
      id: design.id,
      title: title || untitled,
      description: 'Generated from TAMSEL2M: body + fabric + design references',
      image: sent.generatedImage ?? null,
      fabricImage: sent.fabricImage ?? null,
      designImage: sent.designImage ?? null,
      bodyImage: sent.bodyImage ?? null,
      tamsel2m: true,
    },
    description: [
      `TAMSEL2M design request: ${title || 'Generated design'}`,
      ...(analysisText ? ['', 'TRYON Analysis:', analysisText] : []),
    ].join('\n'),
    ...(fabricPhoto && { fabricPhoto }),
    styleImages: [...styles, ...others].slice(0, maxStyles.styleImages),
  });
  // Whatever the edit pushed out is given up. `includes` compares objects, not ids, so a picture
  // counts as kept only if the form still holds the same object.
  const kept = mediaOfForm(requestForm.of(workspace));
  giveUpMedia(
    workspace,
    mediaOfForm(before).filter((media) => !kept.includes(media)),
  );
  findTailor.change(workspace, {
    findTailorSection: 'following',
    findTailorStatus: 'Your look is in the request form. Choose the tailor who gets it.',
  });
  openTab(workspace, 'findTailor');
}

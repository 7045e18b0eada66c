import { failureOf } from '@/base/failure';
import { analyzeLook, renderLook, tamselKey } from '@/contract/tryOn';
import { pickImage, requestLibraryPermission } from '@/platform/media/imageLibrary';
import { reducePicture } from '@/platform/media/reducePicture';
import { randomUuid } from '@/platform/security/random';
import { ask } from '@/server/ask';
import { slice } from '../workspace/slices';
import type { Workspace, WorkspaceJob } from '../workspace/workspace.types';
import { chargeLook, credits, forgetLook, giveUpLook } from './credits';
import { TRYON_ENGINES } from './engines';

export type TryOnSlot = 'body' | 'fabric' | 'design';

const noResult = {
  generatedImage: null as string | null,
  analysisText: '',
  analysisJson: null as unknown,
  renderInstruction: '',
  hasFailed: false,
};

const emptyLook = {
  ...noResult,
  prompt: '',
  /** What has happened last, for the person. */
  status: '',
};

type LookPictures = Record<TryOnSlot, string | null>;

const noPictures: LookPictures = { body: null, fabric: null, design: null };

/**
 * What a look is made of, as `data:` addresses of small copies. The phone keeps them while the person is
 * in the wallet.
 */
export const lookPictures = slice('tryOnPictures', () => noPictures, ['body', 'fabric', 'design']);

/** The look that somebody puts together. */
export const studio = slice(
  'tryOnStudio',
  () => ({
    ...emptyLook,
    engine: tamselKey,
    /** The id of the look that is being made now. */
    running: '',
  }),
  // Also a finished look that nobody has saved yet.
  ['prompt', 'generatedImage', 'analysisText', 'analysisJson', 'renderInstruction'],
);

const say = (workspace: Workspace, status: string): void => studio.change(workspace, { status });

/** What the preview shows: without a picture of the look, one of those that it is made of. */
export const previewOf = (
  { generatedImage, hasFailed }: typeof noResult,
  { body, fabric, design }: LookPictures,
): string | null => generatedImage ?? (hasFailed ? body : null) ?? design ?? fabric;

/** Enough to see a weave, and small enough for a slow network. In pixels. */
const maxSide = 1024;

export const imageToDataUrl = async (uri: string): Promise<string> =>
  (await reducePicture(uri, maxSide, 'jpeg')).address;

export async function pickTamselImage(workspace: Workspace, slot: TryOnSlot): Promise<void> {
  try {
    if (!(await requestLibraryPermission())) return say(workspace, 'Media permission denied');
    const picked = await pickImage(0.85);
    if (!picked) return;
    const address = await imageToDataUrl(picked.uri);
    lookPictures.change(workspace, { [slot]: address });
    say(workspace, '');
  } catch (error) {
    console.warn('[BrovikManagerNative] pickTamselImage failed', error);
    say(workspace, 'Image selection failed');
  }
}

export function chooseEngine(workspace: Workspace, engine: string): void {
  const { label = '', active } = TRYON_ENGINES.find(({ key }) => key === engine) ?? {};
  const soon = `${label} is coming soon. TAMSEL2M is currently active.`;
  studio.change(workspace, { engine, status: active ? '' : soon });
}

const isReady = 'TRYON render ready. You can save it to My Designs.';

/** Makes one look of what was put together. A second call waits for nothing: it does nothing. */
export async function analyzeTamselDesign(workspace: Workspace): Promise<void> {
  const { running, prompt } = studio.of(workspace);
  const { body, fabric, design } = lookPictures.of(workspace);
  if (running) return;
  if (!body && !fabric && !design) {
    return say(workspace, 'Add body, fabric, or design image first');
  }
  const id = randomUuid();
  const status = 'Preparing TRYON images...';
  studio.change(workspace, { ...noResult, running: id, status });
  const isPaid = await chargeLook(workspace, id, prompt.trim());
  const look = {
    ownerUid: workspace.me,
    mode: tamselKey,
    instruction: prompt.trim(),
    bodyImage: body,
    fabricImage: fabric,
    designImage: design,
    lookId: id,
  };
  try {
    say(workspace, 'Analysing TRYON references...');
    const analysis = await ask(analyzeLook, look, { failure: 'TRYON analysis failed' });
    studio.change(workspace, { ...analysis, status: 'Generating TRYON visual render...' });
    const failure = 'TRYON render failed';
    const { imageUrl } = await ask(renderLook, { ...look, ...analysis }, { failure });
    forgetLook(workspace, id);
    studio.change(workspace, { generatedImage: imageUrl || null, status: isReady });
  } catch (error) {
    console.warn('[BrovikManagerNative] analyzeTamselDesign failed', error);
    const { message } = failureOf(error, 'TRYON render failed');
    studio.change(workspace, { hasFailed: true, status: `TRYON failed: ${message}` });
    credits.change(workspace, { charge: isPaid ? 'Your TRYON credit comes back.' : '' });
    await endLook(workspace, id, message);
  } finally {
    studio.change(workspace, { running: '' });
  }
}

/** Shows the picture if the look was finished after all, and no other has taken its place. */
async function endLook(workspace: Workspace, id: string, reason: string): Promise<void> {
  const generatedImage = await giveUpLook(workspace, id, reason);
  if (generatedImage && !studio.of(workspace).generatedImage) {
    studio.change(workspace, { generatedImage, hasFailed: false, status: isReady });
  }
}

/** Ends the looks that were cut off by a lost network or by closing the app. */
export const lostLooks: WorkspaceJob = {
  inputs: () => [],
  start(workspace, isCurrent) {
    async function endAll() {
      for (const id of credits.of(workspace).openLooks) {
        // The picture would make room for that of the running one.
        if (!isCurrent() || studio.of(workspace).running) return;
        await endLook(workspace, id, 'The phone has got no answer.');
      }
    }
    void endAll();
    return workspace.onRefresh(endAll);
  },
};

export function resetTryOnLook(workspace: Workspace): void {
  lookPictures.change(workspace, noPictures);
  studio.change(workspace, emptyLook);
  credits.change(workspace, { charge: '' });
}

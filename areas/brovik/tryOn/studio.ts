import { tamselKey } from '@/contract/tryOn';
import { pickImage, requestLibraryPermission } from '@/platform/media/imageLibrary';
import { reducePicture } from '@/platform/media/reducePicture';
import { slice } from '../workspace/slices';
import type { Workspace } from '../workspace/workspace.types';
import { credits } from './credits';
import { TRYON_ENGINES } from './engines';

export type TryOnSlot = 'body' | 'fabric' | 'design';

export const noResult = {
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

export const say = (workspace: Workspace, status: string): void =>
  studio.change(workspace, { status });

/** What the preview shows: without a picture of the look, one of those that it is made of. */
export const previewOf = (
  { generatedImage, hasFailed }: typeof noResult,
  { body, fabric, design }: LookPictures,
): string | null => generatedImage ?? (hasFailed ? body : null) ?? design ?? fabric;

/** Enough to see a weave, and small enough for a slow network. In pixels. */
const maxSide = 1024;

const imageToDataUrl = async (uri: string): Promise<string> =>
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

export function resetTryOnLook(workspace: Workspace): void {
  lookPictures.change(workspace, noPictures);
  studio.change(workspace, emptyLook);
  credits.change(workspace, { charge: '' });
}

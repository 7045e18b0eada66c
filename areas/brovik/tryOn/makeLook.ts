import { failureOf } from '@/base/failure';
import { analyzeLook, renderLook, tamselKey } from '@/contract/tryOn';
import { randomUuid } from '@/platform/security/random';
import { ask } from '@/server/ask';
import type { Workspace, WorkspaceJob } from '../workspace/workspace.types';
import { chargeLook, credits, forgetLook, giveUpLook } from './credits';
import { keepLateLook } from './designs';
import { lookPictures, noResult, say, studio } from './studio';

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
    // eslint-disable-next-line no-restricted-syntax -- A look counts as running until a lost one has been given up.
    studio.change(workspace, { running: '' });
  }
}

/** Shows the picture if the look was finished after all, or keeps it if another has taken its place. */
async function endLook(workspace: Workspace, id: string, reason: string): Promise<void> {
  const generatedImage = await giveUpLook(workspace, id, reason);
  if (!generatedImage) return;
  const { generatedImage: shown } = studio.of(workspace);
  if (shown === generatedImage) return;
  if (shown) return keepLateLook(workspace, id, generatedImage);
  studio.change(workspace, { generatedImage, hasFailed: false, status: isReady });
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

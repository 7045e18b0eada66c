/*
 * Moves a capture through its steps: film, pick a clear image, submit, and then close, retry or
 * discard. Steps that take time go through `work`, which gives each run its own abort signal and
 * turns failures into the review phase. The finished evidence lies in the store, so a failed or
 * paused upload can go on without filming again. Asking whether to leave aborts the running work
 * first, and "Keep" resumes it once that work has ended.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { isInForeground } from '@/platform/app/appState';
import { faceChallenge } from '@/platform/faceCapture/challenge';
import type { RecordedVideo } from '@/platform/media/VideoCamera.types';
import { files } from '@/platform/storage/files';
import { closeCapture, forgetEvidence, type LiveCapture, openNewCamera } from './capture';
import { recordPoses } from './recordPoses';

/** One thing at a time. Failures are shown with the option to try again. */
function work(
  capture: LiveCapture,
  failure: string,
  run: (signal: AbortSignal) => Promise<void>,
): Promise<boolean> {
  const { store, tasks } = capture;
  return tasks.run(
    {
      failure,
      onFailure(error) {
        // After an abort the phase stays as it was, as the person is being asked or has left.
        if (!capture.running.signal.aborted) store.setState({ phase: 'review', error });
      },
    },
    () => {
      // An aborted controller stays aborted, so a run after a pause needs a new one.
      capture.running = new AbortController();
      return run(capture.running.signal);
    },
  );
}

export async function startCapture(capture: LiveCapture): Promise<void> {
  const { recorder, store } = capture;
  if (!recorder || !isInForeground()) return;
  await work(capture, 'Live capture failed. Please retry.', async (signal) => {
    store.setState({ phase: 'recording', error: '' });
    const video = await recordPoses(capture, recorder);
    // Stored before the upload starts, so that `submit` finds it if the upload fails.
    store.setState({ evidence: await withClearFrame(capture, video) });
    await submitEvidence(capture, signal);
  });
}

/** Adds an image to compare with the document. Deletes the video if that fails. */
async function withClearFrame(capture: LiveCapture, video: RecordedVideo) {
  try {
    if (!faceChallenge) {
      throw new Error('Live face comparison is unavailable. Update Orvanta before submitting.');
    }
    const progress = 'Selecting a clear face image from the live recording…';
    capture.store.setState({ phase: 'uploading', progress });
    const uri = await faceChallenge.extractComparisonFrame(video.uri);
    if (!uri) throw new Error('Could not extract a clear comparison image.');
    // Closing can't stop the extraction. If it happened meanwhile, `forgetEvidence` ran before
    // these files were in the store, so they have to be deleted here.
    if (!capture.isClosed) return { video, frame: { uri, mimeType: 'image/jpeg' } };
    files.remove(uri);
    throw new Error('The capture was left.');
  } catch (error) {
    files.remove(video.uri);
    throw error;
  }
}

async function submitEvidence(capture: LiveCapture, signal: AbortSignal): Promise<void> {
  const { store } = capture;
  const { evidence } = store.getState();
  // The signal is already aborted if the question came up during the extraction. The evidence then
  // stays in the store for "Keep".
  if (!evidence || signal.aborted) return;
  await capture.onCapture(evidence, (progress) => store.setState({ progress }), signal);
  // A capture that was left during the upload has already called `onClose`.
  if (!capture.isClosed) leave(capture);
}

/** Submits the existing recording again. */
export async function submit(capture: LiveCapture): Promise<void> {
  if (!capture.store.getState().evidence) {
    capture.store.setState({
      error: 'A complete live recording and comparison frame are required. Retake the recording.',
    });
    return;
  }
  await work(capture, 'Submission failed. Retry without recording again.', async (signal) => {
    const progress = 'Resuming private evidence submission…';
    capture.store.setState({ phase: 'uploading', error: '', progress });
    await submitEvidence(capture, signal);
  });
}

export function retake(capture: LiveCapture): void {
  // Otherwise the files would be deleted while they are being uploaded.
  if (capture.tasks.store.getState().busy.length) return;
  capture.onRetake();
  forgetEvidence(capture);
  openNewCamera(capture);
}

/** Asks first if there is a recording to lose. Nothing is filmed or uploaded meanwhile. */
export function askToLeave(capture: LiveCapture): void {
  const { phase, evidence } = capture.store.getState();
  const isWorking = phase === 'recording' || phase === 'uploading';
  if (!evidence && !isWorking) {
    leave(capture);
    return;
  }
  // A capture in review has no running work, so there is nothing to abort, and "Keep" just leaves
  // it as it is.
  if (isWorking) capture.running.abort();
  brovikAlertAlert('Discard this recording?', 'It has not been submitted yet.', [
    { text: 'Keep', style: 'cancel', onPress: () => isWorking && void goOn(capture) },
    { text: 'Discard', style: 'destructive', onPress: () => discard(capture) },
  ]);
}

/** Uploads the rest, or films once more: half a recording is of no use. */
async function goOn(capture: LiveCapture): Promise<void> {
  // The aborted task still has to clean up, and a new one must not meet it.
  await untilIdle(capture);
  if (capture.isClosed) return;
  if (capture.store.getState().evidence) return void submit(capture);
  // Subscribed before the new view opens, so its readiness can't be missed. Opening it sets
  // `isCameraReady` to false, which is ignored here.
  const stop = capture.store.subscribe(({ isCameraReady }) => {
    if (!isCameraReady) return;
    // Must come before the start: that changes the store too while the camera is still ready, and
    // would call this listener again.
    stop();
    void startCapture(capture);
  });
  openNewCamera(capture);
}

const untilIdle = ({ tasks }: LiveCapture): Promise<void> =>
  new Promise((resolve) => {
    const isIdle = () => !tasks.store.getState().busy.length;
    // Without this check an idle capture would wait for a change that may never come.
    if (isIdle()) return resolve();
    const stop = tasks.store.subscribe(() => {
      if (!isIdle()) return;
      stop();
      resolve();
    });
  });

function discard(capture: LiveCapture): void {
  // What was on its way when the person was asked may have been submitted.
  if (capture.isClosed) return;
  capture.onRetake();
  leave(capture);
}

/** Works at any time, also while recording or uploading. */
export function leave(capture: LiveCapture): void {
  // Marks the capture as closed before anyone is told, so an upload that still finishes doesn't
  // close it a second time.
  closeCapture(capture);
  capture.onClose();
}

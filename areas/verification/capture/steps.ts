import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { isInForeground } from '@/platform/app/appState';
import { faceChallenge } from '@/platform/faceCapture/challenge';
import type { RecordedVideo } from '@/platform/media/VideoCamera.types';
import { files } from '@/platform/storage/files';
import { closeCapture, forgetEvidence, type LiveCapture, openNewCamera } from './capture';
import { recordPoses } from './recordPoses';

/** One thing at a time. Failures are shown with the option to try again. */
function work(
  { store, tasks, left }: LiveCapture,
  failure: string,
  run: () => Promise<void>,
): Promise<boolean> {
  const onFailure = (error: string) => {
    if (!left.signal.aborted) store.setState({ phase: 'review', error });
  };
  return tasks.run({ failure, onFailure }, run);
}

export async function startCapture(capture: LiveCapture): Promise<void> {
  const { recorder, store } = capture;
  if (!recorder || !isInForeground()) return;
  await work(capture, 'Live capture failed. Please retry.', async () => {
    store.setState({ phase: 'recording', error: '' });
    const video = await recordPoses(capture, recorder);
    store.setState({ evidence: await withClearFrame(capture, video) });
    await submitEvidence(capture);
  });
}

/** Adds an image to compare with the document. Deletes the video if that fails. */
async function withClearFrame({ store, left }: LiveCapture, video: RecordedVideo) {
  try {
    if (!faceChallenge) {
      throw new Error('Live face comparison is unavailable. Update Orvanta before submitting.');
    }
    const progress = 'Selecting a clear face image from the live recording…';
    store.setState({ phase: 'uploading', progress });
    const uri = await faceChallenge.extractComparisonFrame(video.uri);
    if (!uri) throw new Error('Could not extract a clear comparison image.');
    if (!left.signal.aborted) return { video, frame: { uri, mimeType: 'image/jpeg' } };
    files.remove(uri);
    throw new Error('The capture was left.');
  } catch (error) {
    files.remove(video.uri);
    throw error;
  }
}

async function submitEvidence(capture: LiveCapture): Promise<void> {
  const { store, left } = capture;
  const { evidence } = store.getState();
  if (!evidence) return;
  await capture.onCapture(evidence, (progress) => store.setState({ progress }), left.signal);
  if (!left.signal.aborted) leave(capture);
}

/** Submits the existing recording again. */
export async function submit(capture: LiveCapture): Promise<void> {
  if (!capture.store.getState().evidence) {
    capture.store.setState({
      error: 'A complete live recording and comparison frame are required. Retake the recording.',
    });
    return;
  }
  await work(capture, 'Submission failed. Retry without recording again.', async () => {
    const progress = 'Resuming private evidence submission…';
    capture.store.setState({ phase: 'uploading', error: '', progress });
    await submitEvidence(capture);
  });
}

export function retake(capture: LiveCapture): void {
  if (capture.tasks.store.getState().busy.length) return;
  capture.onRetake();
  forgetEvidence(capture);
  openNewCamera(capture);
}

/** Asks first if there is a recording to lose. */
export function askToLeave(capture: LiveCapture): void {
  const { phase, evidence } = capture.store.getState();
  if (!evidence && phase !== 'recording' && phase !== 'uploading') {
    leave(capture);
    return;
  }
  brovikAlertAlert('Discard this recording?', 'It has not been submitted yet.', [
    { text: 'Keep', style: 'cancel' },
    { text: 'Discard', style: 'destructive', onPress: () => leave(capture) },
  ]);
}

/** Works at any time, also while recording or uploading. */
export function leave(capture: LiveCapture): void {
  closeCapture(capture);
  capture.onClose();
}

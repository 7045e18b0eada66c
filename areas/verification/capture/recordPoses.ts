/*
 * Films the face while a voice and the screen lead through the poses, and lets a video through
 * only if it is whole and of a plausible size. The guide runs its own clock beside the recorder. A
 * timer ends the recording normally, while leaving the foreground, a call or an abort ends it as
 * interrupted. Either way the recorder is stopped, its promise settles, and the checks at the end
 * decide.
 */
import { onAppPhaseChange } from '@/platform/app/appState';
import { faceChallenge } from '@/platform/faceCapture/challenge';
import type { RecordedVideo, VideoRecorder } from '@/platform/media/VideoCamera.types';
import { files } from '@/platform/storage/files';
import { useAppStore } from '@/store/appStore';
import type { LiveCapture } from './capture';

/** In the order of the recording. */
export const poses = [
  { label: 'Face the camera', words: 'Look straight at the camera.' },
  { label: 'Turn left', words: 'Now turn your head slightly to your left.' },
  { label: 'Turn right', words: 'Now turn your head slightly to your right.' },
  { label: 'Look up', words: 'Now look up slightly.' },
  { label: 'Look down', words: 'Now look down slightly.' },
] as const;

const secondsPerPose = 3;
export const recordingSeconds = poses.length * secondsPerPose;

/** In milliseconds. Shorter recordings miss a pose. */
const shortestRecording = 12_500;

/** A safeguard if the recording isn't stopped. */
const cameraLimits = { maxDuration: 18, maxFileSize: 25_000_000 };

/**
 * Both bounds are inclusive. The upper one lies above the camera's own size limit, so a file
 * slightly past that limit still counts.
 */
const smallestVideo = 4_096;
const largestVideo = 26_000_000;

export const silence = (): void => void faceChallenge?.stopSpeaking?.().catch(() => {});

/** Announces the poses by voice and on the screen. Returns a function that stops it. */
function guide({ store }: LiveCapture): () => void {
  // Cutting off the voice may make a pending announcement report failure. This keeps that from
  // showing as a missing voice.
  let isOver = false;

  async function announce(pose: number) {
    store.setState({ pose });
    const words = poses[pose]?.words ?? '';
    const isSpoken = await faceChallenge?.speak?.(words).catch(() => false);
    // The recording continues, as the poses are also shown.
    if (!isSpoken && !isOver) store.setState({ isVoiceMissing: true });
  }

  silence();
  store.setState({ seconds: 0, isVoiceMissing: false });
  void announce(0);
  const clock = setInterval(() => {
    const seconds = store.getState().seconds + 1;
    store.setState({ seconds });
    // At 3 seconds pose 1 follows, at 12 seconds pose 4. At 15 the clock has to end first, as 15 /
    // 3 would ask for a pose 5 that doesn't exist.
    if (seconds === recordingSeconds) clearInterval(clock);
    else if (seconds % secondsPerPose === 0) void announce(seconds / secondsPerPose);
  }, 1000);
  return () => {
    isOver = true;
    clearInterval(clock);
    silence();
  };
}

/** Records all poses. If the video can't be used, it is deleted and this throws. */
export async function recordPoses(
  capture: LiveCapture,
  recorder: VideoRecorder,
): Promise<RecordedVideo> {
  // Kept in a constant because each new task replaces `capture.running`, and the listener must be
  // removed from the signal it was added to.
  const { signal } = capture.running;
  const startedAt = Date.now();
  let wasInterrupted = false;
  const endGuide = guide(capture);
  const interrupt = () => {
    wasInterrupted = true;
    endGuide();
    // Doesn't throw here: stopping lets `record` settle, and the flag then makes the result count
    // as interrupted.
    recorder.stop();
  };
  const stopTimer = setTimeout(() => recorder.stop(), recordingSeconds * 1000);
  const endWatch = onAppPhaseChange((phase) => {
    if (phase !== 'active') interrupt();
  });
  const endCallWatch = useAppStore.subscribe(({ callBusy }) => {
    if (callBusy) interrupt();
  });
  signal.addEventListener('abort', interrupt);
  // The cleanup also runs if the recorder fails, so no timer or listener outlives the recording.
  const video = await recorder.record(cameraLimits).finally(() => {
    endGuide();
    clearTimeout(stopTimer);
    endWatch();
    endCallWatch();
    signal.removeEventListener('abort', interrupt);
  });

  if (!video) throw new Error(interrupted);
  // The time catches a camera that stops by itself, which sets no flag: after 7 seconds, 7,000 is
  // below 12,500.
  const isWhole = !wasInterrupted && Date.now() - startedAt >= shortestRecording;
  const hasGoodSize = video.sizeBytes >= smallestVideo && video.sizeBytes <= largestVideo;
  if (isWhole && hasGoodSize) return video;
  files.remove(video.uri);
  throw new Error(
    isWhole ? 'The live recording is incomplete or too large. Please try again.' : interrupted,
  );
}

const interrupted = 'The live recording was interrupted. Please try again.';

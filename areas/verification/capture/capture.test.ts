/*
 * Plays a live face capture from ready camera to submission, with a fake camera and a clock moved
 * by hand. `open` builds a capture whose first camera view is ready. The tests then start it, let
 * time go by with `pass`, and compare the store's state, the callbacks and the remaining files.
 * The fake camera and the checks share the same two file addresses, so a file that the steps
 * forget to delete shows up.
 */
import { setBrovikAlertPresenter } from '@/base/alerts/alertBus';
import { setAppPhase } from '@/platform/app/appState.memory';
import { faceChallenge } from '@/platform/faceCapture/challenge.memory';
import type { RecordedVideo } from '@/platform/media/VideoCamera.types';
import { files } from '@/platform/storage/files';
import { cameraFailed, cameraReady, createCapture, type LiveCapture, showCapture } from './capture';
import { askToLeave, leave, retake, startCapture, submit } from './steps';

const videoAddress = 'file:///cache/live.mp4';
const frameAddress = `${videoAddress}.jpg`;
/**
 * True if even one of the two is left, so a test that expects false proves that both were removed.
 */
const areFilesLeft = () => [videoAddress, frameAddress].some(files.isReadable);

/** A camera that films until it is stopped, or taken away. */
function fakeCamera(sizeBytes = 5_000_000) {
  // Does nothing until `record` puts its resolver here. A promise settles once, so a later `stop`
  // can't change the outcome of a recording that has ended.
  let end: (video: RecordedVideo | null) => void = () => {};
  return {
    record: () =>
      new Promise<RecordedVideo | null>((resolve) => {
        end = resolve;
      }),
    async stop() {
      // The file has to exist before the recording ends, or the checks that it gets deleted would
      // prove nothing.
      await files.write(videoAddress, new Uint8Array(1), 'video/mp4');
      end({ uri: videoAddress, mimeType: 'video/mp4', sizeBytes });
    },
    takeAway: () => end(null),
  };
}

const onCapture = jest.fn<Promise<void>, Parameters<LiveCapture['onCapture']>>();
const onClose = jest.fn();
const onRetake = jest.fn();

function open(camera = fakeCamera()) {
  const capture = createCapture({ onCapture, onClose, onRetake });
  const end = showCapture(capture);
  // The number 0 matches the `cameraNumber` of a new capture; with another number the recorder
  // would be ignored.
  cameraReady(capture, 0, camera);
  return { capture, camera, end, now: capture.store.getState };
}

/**
 * The async variant also lets promises settle between timers. That is why `pass(0)` is enough to
 * wait for work that needs no more time.
 */
const pass = (seconds: number) => jest.advanceTimersByTimeAsync(seconds * 1000);

beforeEach(async () => {
  jest.useFakeTimers();
  // Also drops implementations such as the upload that never ends, so they can't reach the next
  // test. A reset `onCapture` returns undefined, which counts as a successful submission.
  jest.resetAllMocks();
  faceChallenge.spoken = [];
  await files.write(frameAddress, new Uint8Array(1), 'image/jpeg');
});

afterEach(() => {
  // The phase outlives a test, and `startCapture` does nothing while the app is in the background.
  setAppPhase('active');
  jest.useRealTimers();
});

test('five poses are spoken in 15 seconds, and the video goes up with a clear image', async () => {
  const { capture, now } = open();
  void startCapture(capture);
  // A second tap while the first start is at work must add nothing: the five announcements and the
  // single submission below check that.
  void startCapture(capture);
  await pass(2.9);
  expect(now()).toMatchObject({ phase: 'recording', pose: 0, seconds: 2 });
  // Now 12.1 seconds have passed: the clock has ticked 12 times, and 12 / 3 gives pose 4, the last
  // one.
  await pass(9.2);
  expect(now()).toMatchObject({ pose: 4, seconds: 12, isVoiceMissing: false });
  expect(onCapture).not.toHaveBeenCalled();
  await pass(3);
  expect(faceChallenge.spoken).toHaveLength(5);
  expect(onCapture).toHaveBeenCalledTimes(1);
  expect(onCapture.mock.calls[0]?.[0]).toMatchObject({
    video: { uri: videoAddress },
    frame: { uri: frameAddress },
  });
  expect(onClose).toHaveBeenCalledTimes(1);
  expect(areFilesLeft()).toBe(false);
});

const interrupted = 'The live recording was interrupted. Please try again.';

test.each([
  ['the app goes to the background', () => setAppPhase('background'), interrupted],
  [
    'the camera is taken away',
    (camera: ReturnType<typeof fakeCamera>) => camera.takeAway(),
    interrupted,
  ],
  [
    'the camera stops by itself',
    (camera: ReturnType<typeof fakeCamera>) => camera.stop(),
    interrupted,
  ],
])('a recording is no evidence when %s', async (_case, happen, error) => {
  const { capture, camera, now } = open();
  void startCapture(capture);
  await pass(7);
  await happen(camera);
  await pass(0);
  expect(now()).toMatchObject({ phase: 'review', error });
  // At 7 seconds, poses 0, 1 and 2 were announced, at 0, 3 and 6 seconds. More time must not add a
  // fourth.
  await pass(20);
  expect(faceChallenge.spoken).toHaveLength(3);
  expect(files.isReadable(videoAddress)).toBe(false);
  await submit(capture);
  expect(now().error).toContain('A complete live recording and comparison frame are required.');
  expect(onCapture).not.toHaveBeenCalled();
  retake(capture);
  expect(now()).toMatchObject({ phase: 'preparing', cameraNumber: 1, error: '' });
});

// One byte outside either end of the accepted range, which goes from 4,096 to 26,000,000
// inclusive.
test.each([4_095, 26_000_001])('a video of %d bytes is refused', async (sizeBytes) => {
  const { capture, now } = open(fakeCamera(sizeBytes));
  void startCapture(capture);
  await pass(15);
  expect(now().error).toBe('The live recording is incomplete or too large. Please try again.');
});

test('it can be left at any time, and nothing goes on or stays behind', async () => {
  const recording = open();
  void startCapture(recording.capture);
  await pass(5);
  leave(recording.capture);
  await pass(20);
  expect(onClose).toHaveBeenCalledTimes(1);
  // The frame isn't checked here: the recording ended before an image was taken from it, so the
  // file written in `beforeEach` still lies there.
  expect(files.isReadable(videoAddress)).toBe(false);
  expect(onCapture).not.toHaveBeenCalled();

  // An upload that never ends keeps the capture in its uploading phase until it is left.
  onCapture.mockImplementation(() => new Promise(() => {}));
  const uploading = open();
  void startCapture(uploading.capture);
  await pass(15);
  expect(uploading.now().phase).toBe('uploading');
  leave(uploading.capture);
  expect(onCapture.mock.calls[0]?.[2].aborted).toBe(true);
  expect(areFilesLeft()).toBe(false);
});

test('filming and upload pause while somebody is asked whether to discard the recording', async () => {
  // Holds one entry for each open question, with the action of every button under its text.
  // Answering takes the entry out, so an empty list at the end means that no further question
  // came.
  const answers: Record<string, (() => void) | undefined>[] = [];
  const end = setBrovikAlertPresenter(({ buttons }) =>
    answers.push(Object.fromEntries(buttons.map(({ text = '', onPress }) => [text, onPress]))),
  );
  const answer = (text: string) => answers.pop()?.[text]?.();
  const { capture, now } = open();
  void startCapture(capture);
  await pass(5);
  askToLeave(capture);
  await pass(20);
  expect(onCapture).not.toHaveBeenCalled();
  expect(files.isReadable(videoAddress)).toBe(false);

  answer('Keep');
  await pass(0);
  // It begins anew with the new camera, and this time the upload is cut off.
  onCapture.mockImplementationOnce(
    (_evidence, _report, signal) =>
      new Promise((_resolve, reject) => {
        // Fails on abort, as a cancelled request does. This error must not appear, as the person
        // is being asked at that moment.
        signal.addEventListener('abort', () => reject(new Error('The upload was cancelled.')));
      }),
  );
  // Nobody calls `startCapture` this time: after "Keep", the capture waits for camera view 1 and
  // films as soon as that is ready.
  cameraReady(capture, 1, fakeCamera());
  await pass(15);
  expect(now().phase).toBe('uploading');
  askToLeave(capture);
  await pass(20);
  expect([onClose, onCapture].map(({ mock }) => mock.calls.length)).toEqual([0, 1]);
  onCapture.mockRejectedValueOnce(new Error('The server is busy.'));
  answer('Keep');
  await pass(0);
  expect(now()).toMatchObject({ phase: 'review', error: 'The server is busy.' });
  // The very same object, so the finished recording was sent again instead of a new one.
  expect(onCapture.mock.calls[1]?.[0]).toBe(onCapture.mock.calls[0]?.[0]);

  askToLeave(capture);
  answer('Discard');
  expect([onRetake, onClose].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
  expect(areFilesLeft()).toBe(false);
  // Nothing is lost here, so nobody is asked.
  askToLeave(open().capture);
  // The first close came from "Discard", the second from this capture, which had neither a
  // recording nor running work.
  expect([onClose.mock.calls.length, answers]).toEqual([2, []]);
  end();
});

test('what could not be submitted is submitted again without another recording', async () => {
  onCapture.mockRejectedValueOnce(new Error('The server is busy.'));
  const { capture, now } = open();
  void startCapture(capture);
  await pass(15);
  expect(now()).toMatchObject({ phase: 'review', error: 'The server is busy.' });
  await submit(capture);
  const [first, second] = onCapture.mock.calls;
  expect(second?.[0]).toBe(first?.[0]);
  expect(areFilesLeft()).toBe(false);
});

test('a camera that cannot film in the best quality is asked for less', () => {
  const { capture, now } = open();
  cameraFailed(capture, 0, 'No such mode');
  // Carries the number of the view that was just replaced, so it must not cost another quality
  // level.
  cameraFailed(capture, 0, 'The old view complains again');
  expect(now()).toMatchObject({ level: 1, cameraNumber: 1, isCameraReady: false, error: '' });
  cameraFailed(capture, 1, 'No such mode');
  // Level 2 is the last one, so there is nothing lower to try and the error is shown.
  cameraFailed(capture, 2, 'The camera is broken');
  expect(now()).toMatchObject({ level: 2, error: 'The camera is broken' });
});

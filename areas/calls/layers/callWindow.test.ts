import { pictureInPicture } from '@/platform/calls/pictureInPicture';
import { openPhones } from '../engine/testing/phones';
import { minimiseCall, restoreCall } from './callWindow';

test('a video stays on the screen unless the small window opens, and an audio call makes room', async () => {
  const { clock, ann, bob } = openPhones();
  const { engine, alerts } = ann;
  const isMinimised = () => engine.store.getState().isMinimised;
  const connect = async (isVideo: boolean) => {
    await ann.call('bob', isVideo);
    await bob.answer();
    await clock.pass(0);
    expect(ann.state()).toBe('connected');
  };

  await connect(true);
  await minimiseCall(engine);
  expect([alerts, isMinimised()]).toEqual([[], false]);
  jest.spyOn(pictureInPicture, 'open').mockResolvedValue(false);
  await minimiseCall(engine);
  expect([alerts.length, isMinimised()]).toEqual([1, false]);
  engine.store.setState({ isMinimised: true });
  restoreCall(engine);
  expect(isMinimised()).toBe(false);
  await ann.end();
  await clock.pass(3000);

  await connect(false);
  await minimiseCall(engine);
  restoreCall(engine);
  expect([alerts.length, isMinimised()]).toEqual([1, true]);
});

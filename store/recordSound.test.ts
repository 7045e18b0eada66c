import { voiceRecorder } from '@/platform/sound/voiceRecorder';
import { useAppStore } from './appStore';
import { recordSound } from './recordSound';

test('a call ends a recording, whose sound stays, and none begins during it', async () => {
  jest.useFakeTimers();
  const recorded = { uri: 'data:audio/webm,words', mimeType: 'audio/webm' };
  const stop = jest.fn(async () => recorded);
  jest.spyOn(voiceRecorder, 'start').mockResolvedValue({ decibels: () => -30, stop });
  const recording = await recordSound();
  jest.advanceTimersByTime(2000);
  useAppStore.getState().setCallBusy(true);
  expect(stop).toHaveBeenCalledTimes(1);
  await expect(recordSound()).rejects.toThrow('You can record again after your call.');
  jest.advanceTimersByTime(60_000);
  useAppStore.getState().setCallBusy(false);
  expect(recording.hasEnded()).toBe(true);
  expect([await recording.stop(), recording.length()]).toEqual([recorded, 2000]);
  expect(stop).toHaveBeenCalledTimes(1);
});

/*
 * Checks the lists of sounds, the stored preferences and the playback, with `startSound` mocked so
 * that nothing is heard. The cached preferences and the current sound live in the modules and
 * carry over from test to test, so the order of the tests matters.
 */
import { existsSync } from 'node:fs';

import { startSound } from '@/platform/sound/sounds';
import { keyValue } from '@/platform/storage/keyValue';
import { useAppStore } from '@/store/appStore';
import { CHAT_SOUND_PREFS_KEY } from '../storedKeys';
import {
  CHAT_RECEIVE_SOUNDS,
  CHAT_SEND_SOUNDS,
  DEFAULT_CHAT_SOUND_PREFERENCES,
  getChatSoundPreferences,
  saveChatSoundPreferences,
} from './soundPreferences';
import { playInChatReceiveSound, playSentMessageSound, previewChatSound } from './sounds';

jest.mock('@/platform/sound/sounds', () => ({ startSound: jest.fn() }));

const start = jest.mocked(startSound);
const stop = jest.fn();

beforeEach(() => {
  jest.clearAllMocks();
  // Set before each test, since `clearAllMocks` forgets the calls but keeps an implementation.
  start.mockResolvedValue({ stop });
});

const lastPlayed = () => start.mock.lastCall?.[0];

test('each sound of the lists has its file', () => {
  const sounds = [...CHAT_SEND_SOUNDS, ...CHAT_RECEIVE_SOUNDS];
  // Twenty labels in two kinds make 40. The paths are relative, so the tests must run from the
  // project's folder.
  expect(sounds.filter(({ source }) => existsSync(source))).toHaveLength(40);
  expect(CHAT_RECEIVE_SOUNDS[19]).toMatchObject({ id: 'receive-20', label: 'Chime' });
});

test('only a clear no switches a sound off, and only known sounds are chosen', async () => {
  // The text 'false' isn't the boolean, so sending stays on. 'receive-03' is no sound for sending,
  // which gives 'send-01', but it is kept for receiving.
  const stored = { sentEnabled: 'false', sentSoundId: 'receive-03', receivedSoundId: 'receive-03' };
  await keyValue.set(CHAT_SOUND_PREFS_KEY.name, JSON.stringify(stored));
  const read = { ...DEFAULT_CHAT_SOUND_PREFERENCES, receivedSoundId: 'receive-03' };
  expect(await getChatSoundPreferences()).toEqual(read);

  const patches = [{ receivedEnabled: false }, { sentSoundId: 'send-07' }];
  // Both saves are under way at once; each merges its patch into the newest cached preferences, so
  // neither is lost.
  await Promise.all(patches.map(saveChatSoundPreferences));
  const saved = { ...read, receivedEnabled: false, sentSoundId: 'send-07' };
  expect(await getChatSoundPreferences(true)).toEqual(saved);

  await playInChatReceiveSound();
  expect(start).not.toHaveBeenCalled();
  await playSentMessageSound();
  expect(lastPlayed()).toBe('assets/chat-sounds/send-07.wav');

  jest.spyOn(console, 'warn').mockImplementation();
  // This is broken JSON. The cache hides it until the storage is read again, and then the defaults
  // apply.
  await keyValue.set(CHAT_SOUND_PREFS_KEY.name, '{');
  expect(await getChatSoundPreferences()).toEqual(saved);
  expect(await getChatSoundPreferences(true)).toEqual(DEFAULT_CHAT_SOUND_PREFERENCES);
});

test('a sound ends the one before it, unless that has ended by itself', async () => {
  await previewChatSound('receive', 'unknown');
  expect(lastPlayed()).toBe('assets/chat-sounds/receive-01.wav');
  // The preview above has already stopped the sound left by the test before; that call must not
  // count.
  stop.mockClear();
  await previewChatSound('send', 'send-02');
  expect(stop).toHaveBeenCalledTimes(1);

  // Calls the third argument of `startSound`, the report that the sound has ended. Nothing is
  // current afterwards, so the next preview has nothing to stop and the count stays 1.
  start.mock.lastCall?.[2]();
  await previewChatSound('send', 'send-03');
  expect(stop).toHaveBeenCalledTimes(1);
});

test('calls stay undisturbed, and a phone that can not play is no failure', async () => {
  useAppStore.getState().setCallBusy(true);
  await playSentMessageSound();
  expect(start).not.toHaveBeenCalled();
  useAppStore.getState().setCallBusy(false);

  const warn = jest.spyOn(console, 'warn').mockImplementation(() => {});
  start.mockRejectedValue(new Error('silent'));
  await playSentMessageSound();
  expect(warn).toHaveBeenCalledWith('[ChatSounds] playback failed', expect.any(Error));
});

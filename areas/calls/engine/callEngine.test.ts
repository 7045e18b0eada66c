/*
 * Runs whole calls between simulated phones, from ringing to the return to idle, and disturbs them
 * on the way. The phones share an exchange, which stands for the server, and rooms in memory, so a
 * test can compare what each side shows with who is really in the room. Time moves only by
 * `clock.pass`, which makes limits and pauses exact. Several tests replace a method of one phone's
 * engine to delay it, make it fail or watch it.
 */
import { loseConnection, peopleIn } from '@/platform/calls/mediaRoom.memory';
import { answerIncomingCall } from './answerCall';
import { pause } from './call';
import { dismissEndedCall } from './closeCall';
import {
  requestVideoUpgrade,
  respondToVideoUpgrade,
  setAudioOutput,
  switchCamera,
  toggleMute,
  toggleSpeaker,
} from './controls';
import { keepCallAudioAlive } from './keepAudioAlive';
import { openPhones, type Phones } from './testing/phones';

/**
 * Most tests start from here. The call is answered and both sides are connected, without any
 * talking time on the clock.
 */
async function connect({ clock, ann, bob }: Phones, isVideo = false) {
  await ann.call('bob', isVideo);
  await bob.answer();
  await clock.pass(0);
  expect([ann.state(), bob.state()]).toEqual(['connected', 'connected']);
}

/**
 * Takes the call's id as the name of its room. Tests keep the result, because the engine may soon
 * hold another call.
 */
const roomOf = ({ ann }: Phones) => ann.engine.call?.id ?? '';

beforeAll(() => {
  jest.spyOn(console, 'warn').mockImplementation();
});

test('a call rings, is answered, and is over on both phones when one hangs up', async () => {
  const phones = openPhones();
  const { clock, exchange, ann, bob } = phones;
  expect(await ann.call('bob', true)).toBe(true);
  expect([ann.state(), ann.sounds.ringback]).toEqual(['calling', true]);
  const room = roomOf(phones);
  await clock.pass(0);
  // The caller sees himself and waits, but can't be heard yet.
  expect(peopleIn(room)).toMatchObject([{ identity: 'ann', microphone: null, camera: {} }]);

  expect(await bob.answer()).toBe(true);
  await clock.pass(0);
  expect([ann.state(), bob.state(), ann.sounds.ringback]).toEqual([
    'connected',
    'connected',
    false,
  ]);
  // The caller's microphone, absent while it rang, is on only now that somebody has answered.
  expect(peopleIn(room)).toMatchObject([{ microphone: 'on' }, { microphone: 'on', camera: {} }]);

  await clock.pass(75_000);
  expect(await bob.end()).toBe(true);
  await clock.pass(0);
  expect([ann.state(), bob.state(), peopleIn(room)]).toEqual(['ended', 'ended', []]);
  // The ended call stays on the screen for a moment, and two seconds are enough for both phones to
  // become idle.
  await clock.pass(2000);
  expect([ann.state(), bob.state()]).toEqual(['idle', 'idle']);
  expect(exchange.endings()).toEqual([['ended', 'completed']]);
  for (const { recent } of [ann, bob]) {
    expect(recent).toHaveLength(1);
    // Both phones count from connecting to hanging up, so the two seconds of the closing screen
    // are not part of the 75.
    expect(Number(recent[0]?.endedAt) - Number(recent[0]?.connectedAt)).toBe(75_000);
  }
});

test('a camera has time to start once its phone is in the room, however long joining took', async () => {
  const joiningTime = 9000;
  // The camera is ready 14 or 16 seconds after the room was opened, which is 5 or 7 seconds after
  // joining. The limit, counted from joining, lies between these two.
  for (const [startingTime, isOn] of [
    [5000, true],
    [7000, false],
  ] as const) {
    const phones = openPhones();
    const { clock, ann, bob } = phones;
    const { openRoom } = ann.engine;
    ann.engine.openRoom = (listener) => {
      const room = openRoom(listener);
      // Starts with the opening of the room, so a `setCamera` that comes later waits only for the
      // rest.
      const starting = pause(ann.engine, joiningTime + startingTime);
      return {
        ...room,
        join: (token) => pause(ann.engine, joiningTime).then(() => room.join(token)),
        setCamera: (wanted) => starting.then(() => room.setCamera(wanted)),
      };
    };
    await ann.call('bob', true);
    await clock.pass(joiningTime);
    await bob.answer();
    // Goes one second past the moment when the camera is ready, so that a camera that comes too
    // late is also seen to stay off.
    await clock.pass(startingTime + 1000);
    expect(ann.engine.store.getState()).toMatchObject({
      callState: 'connected',
      isCamOff: !isOn,
      participantNotice: isOn
        ? null
        : { text: 'Camera could not start promptly. The call is continuing with audio.' },
    });
  }
});

test('whoever hangs up may call again in the same moment', async () => {
  const phones = openPhones();
  const { clock, exchange, ann, bob } = phones;
  await connect(phones);
  const firstRoom = roomOf(phones);
  const hangingUp = ann.end();
  // Ann's hanging up is under way but not awaited, so the next call begins while the first is
  // still being closed.
  await clock.pass(1);
  await ann.call('bob');
  await hangingUp;
  await clock.pass(3000);
  // The old room must be left even though the engine has a new call. The old call's closing must
  // not set the state back either, which `show` prevents by comparing the calls.
  expect(peopleIn(firstRoom)).toEqual([]);
  expect(ann.state()).toBe('calling');
  await bob.answer();
  await clock.pass(0);
  expect([ann.state(), bob.state()]).toEqual(['connected', 'connected']);
  expect(exchange.endings()).toEqual([
    ['ended', 'completed'],
    ['connected', ''],
  ]);
});

test.each([
  ['the caller gives up', ({ ann }: Phones) => ann.end(), ['cancelled', 'cancelled'], ''],
  [
    'nobody answers',
    ({ clock }: Phones) => clock.pass(45_250),
    ['missed', 'no_answer'],
    'No answer',
  ],
])('a call that never connects ends when %s', async (_, happen, ending, words) => {
  const phones = openPhones();
  await phones.ann.call('bob');
  await happen(phones);
  await phones.clock.pass(0);
  // Whoever gives up needs no explanation, so the words are empty. They are read before the three
  // seconds pass, after which the phone is idle.
  expect(phones.ann.words()).toBe(words);
  expect(phones.exchange.endings()).toEqual([ending]);
  await phones.clock.pass(3000);
  expect([phones.ann.state(), phones.ann.sounds.ringback]).toEqual(['idle', false]);
});

test('a caller who hangs up before the server knows of the call leaves none behind', async () => {
  const { clock, exchange, ann } = openPhones();
  const calling = ann.call('bob');
  await ann.end();
  expect(await calling).toBe(false);
  await clock.pass(200);
  // The server was not told of this call, so there is no record that would need an ending.
  expect([ann.state(), exchange.endings()]).toEqual(['idle', []]);

  const server = ann.engine.server;
  const { createCall } = server;
  // Ann hangs up just before the request goes out. The server then creates a call that its caller
  // has already left, and it has to be cancelled afterwards.
  server.createCall = async (newCall) => {
    await null;
    void ann.end();
    return createCall(newCall);
  };
  expect(await ann.call('bob')).toBe(false);
  // Leaves room for the second attempt in `settle`, which comes after 150 ms.
  await clock.pass(200);
  expect(exchange.endings()).toEqual([['cancelled', 'cancelled']]);
});

test('a call goes on if only the answer to it was lost', async () => {
  const { clock, ann, bob } = openPhones();
  const { createCall } = ann.engine.server;
  // The call is created and only then the request fails. Bob's phone rings, so Ann's must go on
  // instead of reporting a failure.
  ann.engine.server.createCall = async (newCall) => {
    await createCall(newCall);
    throw new Error('Network request failed');
  };
  expect(await ann.call('bob')).toBe(true);
  await bob.answer();
  await clock.pass(0);
  expect([ann.state(), bob.state()]).toEqual(['connected', 'connected']);
});

test('of two who call each other at once, one call rings and the other phone stops calling', async () => {
  const { clock, exchange, ann, bob } = openPhones();
  expect(await Promise.all([ann.call('bob'), bob.call('ann')])).toEqual([true, false]);
  expect(bob.ringing).toMatchObject([{ callerOvUserId: 'ann' }]);
  expect([bob.state(), bob.sounds.ringback]).toEqual(['idle', false]);
  await bob.answer();
  await clock.pass(0);
  expect([ann.state(), bob.state()]).toEqual(['connected', 'connected']);
  // Bob's attempt left no record of its own. The one call is Ann's, which Bob answers.
  expect(exchange.endings()).toHaveLength(1);
});

test('a waiting call takes the place of the current one only when it can be had', async () => {
  const phones = openPhones();
  const { clock, exchange, ann, bob, openPhone } = phones;
  await connect(phones);
  const eve = openPhone('eve');
  await eve.call('bob');
  // Read while Eve's call still rings. Once she hangs up, this copy is out of date, as a phone's
  // may be.
  const gone = exchange.ringingFor('bob');
  await eve.end();
  await expect(
    answerIncomingCall(bob.engine, { incoming: gone, withCamera: true }),
  ).rejects.toThrow('The incoming call is no longer available.');
  // `replaceCall` asks the server about the waiting call before it ends the current one, so a call
  // that is gone costs Bob nothing.
  expect([ann.state(), bob.state()]).toEqual(['connected', 'connected']);

  await clock.pass(3000);
  await eve.call('bob');
  // A second press on the button doesn't count.
  expect(await Promise.all([bob.answer(), bob.answer()])).toEqual([true, false]);
  await clock.pass(0);
  expect([ann.state(), bob.state(), eve.state()]).toEqual(['ended', 'connected', 'connected']);
  const words = 'This person has answered another call. Your call has ended.';
  // Only Ann is told why her call ended, since Bob has chosen it himself.
  expect([ann.alerts, ann.words(), bob.alerts]).toEqual([[words], words, []]);
  expect(exchange.endings()[0]).toEqual(['ended', 'answered_another_call']);
  await clock.pass(3000);
  expect(ann.state()).toBe('idle');
});

test('a phone that loses the network comes back into the call', async () => {
  const phones = openPhones();
  const { clock, ann, bob } = phones;
  await connect(phones, true);
  const room = roomOf(phones);
  loseConnection(room, 'bob');
  expect(bob.engine.store.getState().networkStatus).toBe('reconnecting');
  expect(peopleIn(room)).toHaveLength(1);
  expect([ann.state(), bob.state()]).toEqual(['connected', 'connected']);

  const { getRoomToken } = bob.engine.server;
  // Without a token nobody gets back into the room. For five seconds the attempts to return fail,
  // and the phone has to keep trying until one works.
  bob.engine.server.getRoomToken = () => Promise.reject(new Error('No network.'));
  await clock.pass(5000);
  bob.engine.server.getRoomToken = getRoomToken;
  await clock.pass(2000);
  expect(bob.engine.store.getState().networkStatus).toBe('stable');
  expect(peopleIn(room)).toMatchObject([
    { microphone: 'on', camera: {} },
    { identity: 'bob', microphone: 'on', camera: {} },
  ]);
  await ann.end();
  await clock.pass(0);
  expect([peopleIn(room), bob.state()]).toEqual([[], 'ended']);
});

test('somebody who is muted stays so when the app or the network comes back', async () => {
  const phones = openPhones();
  const { clock, bob } = phones;
  await connect(phones);
  await toggleMute(bob.engine);
  const room = bob.engine.call?.room;
  // Watched only from here on, so the muting itself is not among the calls counted below.
  const switched = jest.spyOn(room!, 'setMicrophone');
  await keepCallAudioAlive(bob.engine);
  loseConnection(roomOf(phones), 'bob');
  await keepCallAudioAlive(bob.engine);
  await clock.pass(5000);
  // Not one `true` among them: it would let the others hear somebody who believes to be muted.
  expect(switched.mock.calls).toEqual([[false], [false]]);
  expect(peopleIn(roomOf(phones))).toMatchObject([{}, { identity: 'bob', microphone: 'muted' }]);

  await toggleMute(bob.engine);
  await keepCallAudioAlive(bob.engine);
  expect(switched.mock.calls.slice(2)).toEqual([[true], [true]]);
});

test('the sound keeps its route when the call connects, and when another one is not there', async () => {
  const phones = openPhones();
  const { engine } = phones.ann;
  const openedIn: string[] = [];
  // Notes the state of the call at each opening of the audio, and grants the route that was asked
  // for.
  jest.spyOn(engine.device, 'openAudio').mockImplementation(async (wanted) => {
    openedIn.push(engine.store.getState().callState);
    return wanted;
  });
  await connect(phones);
  expect(openedIn.at(-1)).toBe('connected');
  const route = () => engine.store.getState().audioRoute;
  // No headset is connected, so the route stays the earpiece that `beginCall` chose for an audio
  // call.
  expect(await setAudioOutput(engine, 'bluetooth')).toBe(false);
  expect([route(), engine.store.getState().participantNotice?.text]).toEqual([
    'earpiece',
    'Connect a Bluetooth headset or earpiece first.',
  ]);
  expect(await toggleSpeaker(engine)).toBe(true);
  expect(route()).toBe('speaker');
});

test('the end of a call counts once, however often the server tells it', async () => {
  const phones = openPhones();
  const { clock, exchange, ann, bob } = phones;
  await connect(phones);
  await ann.end();
  exchange.repeatAll();
  await clock.pass(1500);
  // After 1.5 seconds Bob's screen still shows the ended call, so the next one arrives on top of
  // it.
  expect(bob.state()).toBe('ended');
  // Somebody else calls while the last one still shows, and is not disturbed by it.
  await ann.call('bob');
  exchange.repeatAll();
  await bob.answer();
  await clock.pass(5000);
  expect([ann.state(), bob.state()]).toEqual(['connected', 'connected']);
  // Just the first call is there, once on each phone. The second is still going on and is added
  // when it ends.
  expect([ann.recent, bob.recent].map((calls) => calls.length)).toEqual([1, 1]);
});

test('closing the screen of an ended call early leaves the next call alone', async () => {
  const phones = openPhones();
  const { clock, ann, bob } = phones;
  await connect(phones);
  await ann.end();
  await clock.pass(200);
  expect(bob.state()).toBe('ended');
  dismissEndedCall(bob.engine);
  expect(bob.state()).toBe('idle');
  await bob.call('ann');
  // Bob's phone is calling again, so there is no ended call to close and this must do nothing.
  dismissEndedCall(bob.engine);
  // Long enough for the first call's closing screen to have run out, which must not make the new
  // call idle.
  await clock.pass(3000);
  expect(bob.state()).toBe('calling');
});

test('without the microphone a call rings on, and can be answered once that is allowed', async () => {
  const { clock, ann, bob } = openPhones();
  await ann.call('bob');
  const { device } = bob.engine;
  const { requestPermissions } = device;
  device.requestPermissions = async () => false;
  // The refusal is an `AnswerProblem`, so `acceptCall` closes the call on this phone without
  // ending it on the server. Ann therefore goes on calling.
  await expect(bob.answer()).rejects.toMatchObject({ title: 'Permission denied' });
  device.requestPermissions = requestPermissions;
  expect([ann.state(), bob.state()]).toEqual(['calling', 'idle']);
  await bob.answer();
  await clock.pass(0);
  expect([ann.state(), bob.state()]).toEqual(['connected', 'connected']);
});

test('a call that another phone of the person has answered goes on there', async () => {
  const { clock, exchange, ann, bob, openPhone } = openPhones();
  const bobsOther = openPhone('bob');
  await ann.call('bob');
  // Taken before Bob answers, so that his other phone tries with a record that still says the call
  // rings.
  const incoming = exchange.ringingFor('bob');
  await bob.answer();
  await expect(
    answerIncomingCall(bobsOther.engine, { incoming, withCamera: true }),
  ).rejects.toThrow('Call is no longer available to answer');
  // An end sent late by the refused phone would show within this time and cut off the talk.
  await clock.pass(5000);
  expect([ann.state(), bob.state(), bobsOther.state()]).toEqual(['connected', 'connected', 'idle']);
});

test('an audio call becomes a video call, with one camera or two', async () => {
  const phones = openPhones();
  const { ann, bob } = phones;
  await connect(phones);
  const pictures = () => peopleIn(roomOf(phones)).map(({ camera }) => camera !== null);
  await requestVideoUpgrade(ann.engine);
  expect(bob.engine.store.getState()).toMatchObject({ isVideoOffered: true, isVideoCall: false });
  // Bob accepts to see Ann's picture without sending his own, so his camera stays off while the
  // call counts as answered with video.
  await respondToVideoUpgrade(bob.engine, 'view');
  expect(pictures()).toEqual([true, false]);
  expect(bob.engine.store.getState()).toMatchObject({ isVideoOffered: false, isCamOff: true });
  expect(ann.engine.store.getState().participantNotice?.text).toContain('is viewing your video');

  // Only a camera that is on can be switched.
  await Promise.all([switchCamera(ann.engine), switchCamera(bob.engine)]);
  const facing = [ann, bob].map(({ engine }) => engine.store.getState().cameraFacing);
  expect(facing).toEqual(['back', 'front']);
});

test('a call on a person’s second phone leaves the talk on the first alone', async () => {
  const { clock, exchange, ann, bob, openPhone } = openPhones();
  await ann.call('bob');
  await bob.answer();
  await clock.pass(1000);
  const second = openPhone('ann');
  second.engine.server.getPresence = async () => ({ status: 'online' }) as never;
  await expect(second.call('eve')).rejects.toThrow('Call already in progress');
  // The refused attempt must not end the call that Ann's first phone is in: its record is still
  // connected and has no reason for an end.
  expect([ann.state(), exchange.endings()]).toEqual(['connected', [['connected', '']]]);
});

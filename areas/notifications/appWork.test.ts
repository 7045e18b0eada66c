/*
 * Runs items of the app's push work against in-memory platform modules and checks where taps,
 * links, shares and pushes lead. `startApp` starts the named items for a signed-in person and
 * returns `change`, which restates the app's condition and so stops or restarts them. Tests then
 * feed in events, wait with `settled`, and read the opened routes, the notices, the requests or
 * the store. `afterEach` ends the items, but the list of followed taps lives in its module and
 * outlasts a test.
 */
import { type AppNow, runWork } from '@/areas/account/work/workItem';
import type { ListedConversation } from '@/areas/conversations/records';
import { conversationListKey } from '@/areas/conversations/storedKeys';
import type { CallRecord } from '@/contract/calls';
import { chatOnScreen } from '@/navigation/chatOnScreen';
import { inbox } from '@/navigation/inbox';
import { coverPages } from '@/navigation/pageInSight';
import { setAppPhase } from '@/platform/app/appState.memory';
import { launchIntents } from '@/platform/links/launchIntents';
import { links } from '@/platform/links/links';
import { openLink } from '@/platform/links/links.memory';
import { noticeBoard, tapNotice } from '@/platform/notifications/noticeBoard';
import { notifications } from '@/platform/notifications/notifications';
import { push } from '@/platform/notifications/push';
import { pushService } from '@/platform/notifications/push.memory';
import { useAppStore } from '@/store/appStore';
import { createPushWork } from './appWork';

/**
 * The name has to start with `mock`: Jest hoists the factory below and lets it refer only to outer
 * variables named so.
 */
const mockOpened: unknown[] = [];
jest.mock('expo-router', () => ({ router: { push: (href: unknown) => mockOpened.push(href) } }));

const now = {
  ...{ admitted: true, accountOpenable: true, navigationReady: true },
  ...{ userId: 'ada', token: 'session' },
};
/**
 * A real timer, which gives started promises time to finish, as the handlers are not awaited by
 * whoever calls them.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 5));

/** Requests to the server, as "path token". */
let posted: string[];
/**
 * Tests replace this to fail a request or to hold it open.
 */
let answer: () => Promise<Response>;

beforeEach(() => {
  for (const kind of ['info', 'warn'] as const) jest.spyOn(console, kind).mockImplementation();
  // Emptied in place, because the mocked router keeps pushing to this same array.
  mockOpened.length = 0;
  posted = [];
  answer = async () => new Response('{"ok":true}');
  globalThis.fetch = async (url, options) => {
    const { token = '' } = JSON.parse(String(options?.body ?? '{}'));
    posted.push(`${new URL(String(url)).pathname} ${token}`);
    return answer();
  };
  useAppStore.getState().setUser({ uid: 'ada', ovUserId: 'ada', apiSessionToken: 'session' });
  noticeBoard.setState({ notices: [] });
});

let endApp = async () => {};

afterEach(async () => {
  await endApp();
  jest.restoreAllMocks();
});

/** Runs only these items of the app's work. */
async function startApp(...names: (keyof ReturnType<typeof createPushWork>)[]) {
  // Creating the work already registers the background handler, so `deliverInBackground` works
  // whichever items are named. The promise given here resolves at once, so taps need not wait for
  // a last page.
  const all = createPushWork(async () => {});
  const work = runWork(names.map((name) => all[name]));
  const change = async (patch: Partial<AppNow>) => {
    // The patch is laid over `now`, not over the previous change: `change({})` therefore restores
    // everything.
    work.update({ ...now, ...patch } as AppNow);
    await settled();
  };
  // Both are needed: the link items end without `admitted`, while `taps` looks at
  // `accountOpenable` and goes on without a network.
  endApp = () => change({ admitted: false, accountOpenable: false });
  await change({});
  return change;
}

test('what opened the app is followed once, whenever the network comes and goes', async () => {
  jest.spyOn(links, 'readOpening').mockResolvedValue('orvantastaging://incoming-call?callId=c1');
  jest.spyOn(push, 'readOpening').mockResolvedValue({ type: 'contact_request' });
  const change = await startApp('chatActionLinks', 'incomingCallLinks', 'taps');
  const opened = ['/(tabs)/calls', { pathname: '/(tabs)/contacts', params: { tab: 'incoming' } }];
  expect(mockOpened).toEqual(opened);
  // The link items are stopped here, so the next link finds no listener. Their restart doesn't
  // follow the opening link again either, as `openedBy` remembers that it is done.
  await change({ admitted: false });
  openLink('orvantastaging://incoming-call?callId=c2');
  await change({});
  expect(mockOpened).toEqual(opened);
  openLink('orvantastaging://incoming-call?callId=c2');
  await settled();
  expect(mockOpened).toEqual([...opened, '/(tabs)/calls']);
});

test('a tap leads to its place however late, but only once, and only the person it is for', async () => {
  const change = await startApp('taps');
  const notice = { id: 'n', channelId: 'c', title: '', body: '' };
  const tap = async (shownAt: number, toUid = 'ada') => {
    // Stops `taps`, so that the tap is missed. The next change makes the account openable again,
    // still without a network, and the restarted item fetches the missed tap. `splice` returns the
    // opened routes and empties the list for the next call.
    await change({ accountOpenable: false });
    tapNotice({ ...notice, data: { type: 'missed_call', toUid }, shownAt });
    await change({ admitted: false });
    return mockOpened.splice(0);
  };
  expect(await tap(1)).toEqual(['/(tabs)/calls']);
  // Android reports the last tap again when the app starts anew.
  expect(await tap(1)).toEqual([]);
  // The push is for another person, so nothing opens for 'ada'. The next tap, with a new
  // `shownAt`, is followed although the notice has the same id.
  expect(await tap(2, 'eve')).toEqual([]);
  expect(await tap(3)).toEqual(['/(tabs)/calls']);
});

test('a notice that Android has shown leads to its place once, whoever reports the tap', async () => {
  await startApp('taps');
  // Both listeners report each tap. They share its `pushId`, so the second report is dropped,
  // while the next id counts as a new tap.
  for (const pushId of ['p1', 'p2']) {
    const data = { type: 'contact_request', pushId };
    const notice = { id: pushId, channelId: 'c', title: 'Ann', body: 'Hi', data, shownAt: 1 };
    pushService.open(data);
    tapNotice(notice);
    await settled();
    expect(mockOpened.splice(0)).toHaveLength(1);
  }
});

test('what opened the app is not followed again after other taps, when Android brings the app back', async () => {
  const first = { type: 'contact_request', pushId: 'first' };
  jest.spyOn(push, 'readOpening').mockResolvedValue(first);
  await startApp('taps');
  pushService.open({ ...first, pushId: 'second' });
  await settled();
  expect(mockOpened.splice(0)).toHaveLength(2);
  await endApp();
  // This creates the work anew, so `openedBy` would follow the opening push again. Only the list
  // of followed taps, now 'second' and 'first', stops it.
  await startApp('taps');
  expect(mockOpened).toEqual([]);
});

test('what another app shares comes before the notification that opened this one', async () => {
  // The first has only a subject, which doesn't count as a share, so the notification leads to the
  // services. The second has a text and wins, although the notification data is still returned.
  const shares = [{ subject: 'only' }, { text: ' Look ', uris: null }];
  launchIntents!.getShareIntent = async () => shares.shift();
  launchIntents!.consumeLaunchIntentData = async () => ({ notificationType: 'cofra' });
  await startApp('launchIntents');
  expect(mockOpened.splice(0)).toEqual(['/(tabs)/services']);
  setAppPhase('active');
  await settled();
  expect(mockOpened).toEqual(['/(tabs)/messages']);
  const shared = inbox.take('pendingSharedChatPayload');
  // The text keeps its spaces, and missing files become an empty list.
  expect(shared).toMatchObject({ text: ' Look ', uris: [], uri: '' });
});

test('a token that changes while another is registered is registered right after it', async () => {
  jest.spyOn(push, 'getToken').mockResolvedValue('first');
  let release = () => {};
  answer = () =>
    new Promise((resolve) => {
      // Each request puts its own function here, so `release` ends the latest one.
      release = () => resolve(new Response('{"error":"No"}', { status: 503 }));
    });
  await startApp('pushTokenRegistration');
  pushService.changeToken('second');
  setAppPhase('active');
  await settled();
  // The new token and the return to the app start no second request while the first is open.
  expect(posted).toEqual(['/api/push/device/fcm-token first']);
  release();
  await settled();
  // The second token follows even though the first request failed with 503.
  expect(posted[1]).toBe('/api/push/device/fcm-token second');
  release();
  // Nothing is awaited after the last `release`, so this warning comes from the first request.
  expect(console.warn).toHaveBeenCalledWith('FCM token registration failed:', new Error('No'));
});

test('a person who refused notifications for good is not asked again', async () => {
  const refused = { isGranted: false, canAsk: false };
  jest.spyOn(notifications, 'readPermission').mockResolvedValue(refused);
  const ask = jest.spyOn(notifications, 'askPermission').mockResolvedValue(refused);
  await startApp('pushTokenRegistration');
  expect([ask.mock.calls.length, posted]).toEqual([0, []]);
  // Now asking is allowed, but coming back to the app twice still asks only once. Without
  // permission no token is posted.
  jest.spyOn(notifications, 'readPermission').mockResolvedValue({ ...refused, canAsk: true });
  setAppPhase('active');
  await settled();
  setAppPhase('active');
  await settled();
  expect([ask.mock.calls.length, posted]).toEqual([1, []]);
});

// Each row has a push and the title and body expected for it; an empty list means no notice. The
// encrypted preview can't be read here and gives the general text. The message for 'g1' stays
// silent because that chat is on screen.
test.each<[object, string[]]>([
  [{ type: 'call_missed', isVideo: 'true' }, ['Missed video call', 'Missed call from Unknown']],
  [{ type: 'missed_call', fromName: 'Bob' }, ['Missed audio call', 'Missed call from Bob']],
  [{ type: 'order', title: 'Aso', body: 'Ready' }, ['Aso', 'Ready']],
  [{ type: 'chat_message', senderName: 'Bob', text: 'Hi' }, ['Bob', 'Hi']],
  [{ type: 'chat_message', encryptedPreview: 'OV2.a.b' }, ['Orvanta', 'New message']],
  [{ type: 'chat_message', conversationId: 'g1', text: 'Hi' }, []],
  [{ type: 'call_ended' }, []],
])('%j in front shows %j', async (data, notice) => {
  chatOnScreen.__ORVANTA_ACTIVE_CHAT__ = 'g1';
  await startApp('foregroundPushes');
  await pushService.deliver(data as Record<string, unknown>);
  await settled();
  // Two texts for each notice, so a second notice would also fail the comparison.
  const shown = noticeBoard.getState().notices.flatMap(({ title, body }) => [title, body]);
  expect(shown).toEqual(notice);
});

test('a message of the open chat shows while a call covers it', async () => {
  chatOnScreen.__ORVANTA_ACTIVE_CHAT__ = 'g1';
  await startApp('foregroundPushes');
  // With the page covered, `isOnScreen` is false although 'g1' is still the active chat.
  coverPages(true);
  await pushService.deliver({ type: 'chat_message', conversationId: 'g1', text: 'Hi' });
  coverPages(false);
  await settled();
  expect(noticeBoard.getState().notices).toHaveLength(1);
});

test('a message to a group says so, in front and away', async () => {
  const choir = { id: 'choir', type: 'group', groupName: 'Choir' } as ListedConversation;
  // The push has only the group's id, so its name must come from this stored list.
  await conversationListKey.of('ada').set([choir]);
  await startApp('foregroundPushes');
  for (const deliver of ['deliver', 'deliverInBackground'] as const) {
    // The message id differs in each round, so the notice of the first can't pass for that of the
    // second.
    const push = { type: 'chat_message', senderName: 'Bob', groupId: 'choir', messageId: deliver };
    await pushService[deliver](push);
    await settled();
    expect(noticeBoard.getState().notices[0]).toMatchObject({
      id: `chat:${deliver}`,
      title: 'Bob',
      subtitle: 'Choir',
    });
  }
});

test('a call that was missed while the app was away is told once', async () => {
  await startApp('foregroundPushes');
  const missed = { type: 'call_missed', callId: 'c1', callerName: 'Bob', toUid: 'ada' };
  await pushService.deliverInBackground(missed);
  // The same call again, now in front: its id must keep it from being told twice.
  await pushService.deliver(missed);
  await settled();
  expect(noticeBoard.getState().notices.map(({ body }) => body)).toEqual(['Missed call from Bob']);
});

test('a call that was answered on another phone rings no more, and was not missed', async () => {
  await startApp('foregroundPushes');
  const call = { type: 'call_ended', callId: 'c1', toUid: 'ada' };
  for (const deliver of ['deliver', 'deliverInBackground'] as const) {
    // Set in each round, as the one before has cleared it. The end of 'c2' must leave 'c1'
    // ringing.
    useAppStore.getState().setIncomingCall({ callId: 'c1' } as CallRecord);
    await pushService[deliver]({ ...call, callId: 'c2' });
    await settled();
    expect(useAppStore.getState().incomingCall).not.toBeNull();
    await pushService[deliver](call);
    await settled();
    expect(useAppStore.getState().incomingCall).toBeNull();
  }
  expect(noticeBoard.getState().notices).toEqual([]);
});

test('nobody sees what is for the person who used the phone before', async () => {
  await startApp('foregroundPushes');
  const late = { type: 'chat_message', senderName: 'Bob', receiverUid: 'eve' };
  await pushService.deliver(late);
  await pushService.deliverInBackground(late);
  useAppStore.getState().setUser(null);
  // Nobody is signed in now, so even a push that names no receiver shows nothing.
  await pushService.deliverInBackground({ ...late, receiverUid: '' });
  expect(noticeBoard.getState().notices).toEqual([]);
});

/*
 * Follows notifications and links from their payload to the screen they open. The router is
 * replaced by a list of the pages pushed, while the inbox and the store are the real ones, so a
 * test can check both the page and what was left for it. That shared state is reset before each
 * test.
 */
import { handleIncomingCallLink } from '@/areas/calls/callLink';
import * as alertBus from '@/base/alerts/alertBus';
import { type Inbox, inbox, keptInbox } from '@/navigation/inbox';
import { callService } from '@/platform/calls/callService';
import { useAppStore } from '@/store/appStore';
import { handleNotificationNavigation } from './openNotification';
import { handleChatActionLink } from './quickActions/chatLink';

/**
 * Jest moves the mock below above the imports, and its factory may only use outer variables whose
 * names begin with "mock". The list is read when push is called, by which time it exists.
 */
const mockOpened: unknown[] = [];
jest.mock('expo-router', () => ({ router: { push: (href: unknown) => mockOpened.push(href) } }));

beforeEach(() => {
  // Emptied in place, because the mocked router keeps adding to this same array.
  mockOpened.length = 0;
  inbox.clear();
  useAppStore.getState().setUser({ uid: 'me', ovUserId: 'me', apiSessionToken: 'token' });
  useAppStore.getState().setOnlineSessionState('me', 'token', false, true);
});

const services = '/(tabs)/services';

// Each row holds a push, the page it opens and, where needed, the inbox entries it leaves. The
// "constructor" row checks that an inherited object property isn't taken for a target.
test.each<[object, unknown, Partial<Inbox>?]>([
  [{ type: 'WALLET' }, services, { pendingOpenCofra: true }],
  [
    { notificationType: 'contact_request' },
    { pathname: '/(tabs)/contacts', params: { tab: 'incoming' } },
  ],
  [{ type: 'missed_call' }, '/(tabs)/calls'],
  [{ type: 'other' }, '/(tabs)'],
  [{ type: 'constructor' }, '/(tabs)'],
  [
    { type: 'other', metadata: { action: 'open_kelbo_business_registration' } },
    '/(tabs)/services?search=Kelbo',
  ],
  [
    { type: 'group_invite', invitation_id: 'i1' },
    { pathname: '/group-invitation', params: { invitationId: 'i1' } },
  ],
  [
    { type: 'staff_invite', inAppMessageId: 'm1' },
    { pathname: '/in-app', params: { messageId: 'm1', invitationId: '' } },
  ],
  [
    { type: 'message', chatId: '', group_id: 'g1', fromUid: 'bob', client_message_id: 'm1' },
    '/(tabs)/messages',
    { pendingMessageConvId: 'g1', pendingMessageContactUid: 'bob', pendingMessageId: 'm1' },
  ],
])('%j leads to its screen', (push, href, left = {}) => {
  handleNotificationNavigation(push);
  // Comparing the whole list also proves that nothing else was opened.
  expect(mockOpened).toEqual([href]);
  for (const [name, value] of Object.entries(left)) {
    // The name stands on both sides so that a failure shows which entry was wrong.
    expect([name, inbox.take(name as keyof Inbox)]).toEqual([name, value]);
  }
});

test('without a network, a notification leads to what the phone has, or says why not', () => {
  // Must come before the navigation, which starts the timer that is run below.
  jest.useFakeTimers();
  const says = jest.spyOn(alertBus, 'brovikAlertAlert').mockImplementation();
  useAppStore.getState().setOnlineSessionState('me', 'token', false, false);
  handleNotificationNavigation({ type: 'chat_message', conversationId: 'g1' });
  handleNotificationNavigation({ type: 'staff_invite', inAppMessageId: 'm1' });
  // Only the tab has opened; the staff invitation waits as pendingPage.
  expect(mockOpened).toEqual(['/(tabs)/messages']);
  // An app that was just opened confirms its session first.
  expect(inbox.look('pendingPage')).toMatchObject({ pathname: '/in-app' });
  // Runs the timer whatever its delay: the waiting page is withdrawn and one alert explains why.
  jest.runAllTimers();
  // It doesn't open much later, over something else.
  expect([inbox.look('pendingPage'), says.mock.calls.length]).toEqual([null, 1]);
  jest.useRealTimers();
});

test('the tailoring workspace finds the place that a notification is about', async () => {
  const place = () => keptInbox.look('BROVIK_PENDING_NOTIFICATION_TARGET');
  handleNotificationNavigation({ type: 'brovik_market_fulfilment', status: 'Delivered' });
  expect(await place()).toBe('business_market');
  handleNotificationNavigation({ type: 'brovik_job_terms_proposed', requestId: 'r1' });
  expect(await place()).toBe('individual_client_order');
  expect(await keptInbox.look('BROVIK_PENDING_NOTIFICATION_REQUEST_ID')).toBe('r1');
  // Both open the same tab, so only the kept entries tell the two places apart.
  expect(mockOpened).toEqual([services, services]);
});

const callLink = (query: string) =>
  handleIncomingCallLink(`orvantastaging://incoming-call?${query}`);
const pendingCall = () => [inbox.look('pendingCallId'), inbox.look('pendingCallAction')];

test('a call is only answered by who chose so on the ringing screen, and no other one with it', async () => {
  // Without a callId nothing is announced and no page opens.
  await callLink('action=answer');
  expect([pendingCall(), mockOpened]).toEqual([[null, null], []]);
  await callLink('callId=c%201&action=answer');
  expect([pendingCall(), mockOpened]).toEqual([['c 1', null], ['/(tabs)/calls']]);

  // From here on the phone reports an answer for c2 only, so the link for c1 must lose its
  // "answer".
  callService!.peekPendingCallAction = async () => ({ callId: 'c2', action: 'answer' });
  await callLink('callId=c1&action=answer');
  expect(pendingCall()).toEqual(['c1', null]);
  await callLink('action=answer&callId=c2');
  expect(pendingCall()).toEqual(['c2', 'answer']);
  // c2's answer is still in the inbox at this point and must not pass to c3.
  handleNotificationNavigation({ type: 'incoming_call', callId: 'c3' });
  expect(pendingCall()).toEqual(['c3', null]);
});

test('a reply in a link waits for the chat that it names', async () => {
  const chatLink = (query: string) =>
    handleChatActionLink(`orvantastaging://chat-action?action=chat_reply&${query}`);
  // The first link names no chat and the second has another scheme, so neither may open anything.
  await chatLink('reply=Hi');
  await handleChatActionLink('orvanta://chat-action?action=chat_reply&conversationId=g1');
  expect(mockOpened).toEqual([]);
  // The encoded ampersand belongs to the reply and must not end the parameter.
  await chatLink('conversationId=g1&senderUid=bob&reply=Yes%20%26%20thanks');
  expect(inbox.look('pendingChatReply')).toEqual({ conversationId: 'g1', text: 'Yes & thanks' });
  expect(inbox.look('pendingMessageConvId')).toBe('g1');
  expect(mockOpened).toEqual(['/(tabs)/messages']);
});

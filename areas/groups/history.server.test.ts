/*
 * Plays the handover of group history against the backend, with one phone for each person:
 * request, decision, offer, claim, upload and acknowledgement. Before each test Ann founds a group
 * with Bob and Eve and writes one message, and only then does Dan join, so that he has a gap to
 * ask about. The phones and the group's id are shared variables, filled anew each time.
 */
import {
  foundGroup,
  invite,
  join,
  openPhone,
  type Phone,
  refusal,
} from '@/backend/testing/groupPhones';
import { runDevAction } from '@/backend/testing/server';

let ann: Phone;
let bob: Phone;
let dan: Phone;
let group: string;

/** A group with a message from before Dan joined. */
beforeEach(async () => {
  const eve = await openPhone('Eve');
  [ann, bob, dan] = await Promise.all([openPhone('Ann'), openPhone('Bob'), openPhone('Dan')]);
  group = await foundGroup(ann, bob, eve);
  // This has to come before Dan joins: it is the earlier conversation that he asks for in the
  // tests.
  await ann.groups.sendGroupMessage({
    conversationId: group,
    clientMessageId: 'first',
    encryptedText: 'OV2.a.b',
  });
  await invite(ann, dan, group);
  await join(dan, group);
});

const stateOf = ({ groups }: Phone) => groups.getGroupMembershipState(group);

/**
 * Ann names no range, so both ends reach the server as null. The first request in the list is
 * taken; the last test calls this after earlier requests, and there the new one has to come first,
 * because a decided one would be refused.
 */
async function approveRequest(): Promise<void> {
  await dan.groups.requestPastGroupConversation(group);
  const [request] = await ann.groups.listGroupHistoryRequests(group);
  await ann.groups.decideGroupHistoryRequest(request?.request_id ?? '', true);
}

test('approved history goes from phone to phone, and nothing of it stays here', async () => {
  expect(await stateOf(dan)).toMatchObject({ has_history_gap: true, can_request_history: true });
  // Ann founded the group, so nothing was written before her time and her request is refused.
  await expect(ann.groups.requestPastGroupConversation(group)).rejects.toMatchObject(
    refusal('There is no earlier conversation'),
  );
  await approveRequest();
  const state = await stateOf(dan);
  // Although Ann named no ends, the approved range stops at the moment Dan joined. The array must
  // also match in length, so a second range would fail the test.
  expect(state).toMatchObject({
    latest_history_request: { status: 'approved' },
    can_request_history: false,
    approved_history_ranges: [{ to: state?.joined_at }],
  });

  // Bob joined after Ann, but before the first message: his phone may have everything, too.
  expect(await bob.groups.listHistoryTransfersForSource(group)).toHaveLength(1);
  const [offer] = await ann.groups.listHistoryTransfersForSource(group);
  expect(offer).toMatchObject({ status: 'pending_source', recipient_display_name: 'Dan' });
  const session = offer?.session_id ?? '';
  const upload = ({ groups }: Phone, envelopes: ReturnType<Phone['seal']>) =>
    groups.uploadHistoryTransfer({
      sessionId: session,
      payloadCiphertext: 'OV2.sealed.history',
      recipientEnvelopes: envelopes,
      messageCount: 1,
    });
  // Bob is refused twice: here, when he uploads without a claim, and below, when he tries to claim
  // the session that Ann has claimed by then.
  const notYours = refusal('This history transfer is not yours to provide.');
  await expect(upload(bob, [])).rejects.toMatchObject(notYours);

  // A claim names the device key of the phone that will supply the history, so the phone has to be
  // registered first.
  const anns = await ann.register();
  const { recipient_device_keys } = await ann.groups.claimHistoryTransfer(session, anns.id);
  const bobs = await bob.register();
  await expect(bob.groups.claimHistoryTransfer(session, bobs.id)).rejects.toMatchObject(notYours);
  // Ann's claim was answered before this line, and yet it must list the id returned here. The test
  // therefore relies on register giving back the key that Dan's phone already had.
  const dans = await dan.register();
  expect(recipient_device_keys).toEqual([
    { device_key_id: dans.id, public_encryption_key: dan.device.publicKey },
  ]);
  // The new group key only gives the envelopes something to seal. The payload is the fixed text in
  // upload, which has to reach Dan unchanged.
  await upload(ann, ann.seal(ann.crypto.generateGroupKey(), [dans]));
  expect(await bob.groups.getMyHistoryTransfers(group)).toEqual([]);
  expect(await dan.groups.getMyHistoryTransfers(group)).toMatchObject([
    {
      status: 'ready',
      source_display_name: 'Ann',
      payload_ciphertext: 'OV2.sealed.history',
      recipient_envelopes: [{ recipient_device_key_id: dans.id }],
      range_to_at: state?.joined_at,
    },
  ]);
  // The transfer isn't in Bob's list. His call must not fail, and it must not keep Dan's from
  // going through after it.
  await bob.groups.acknowledgeHistoryTransfer(session);
  await dan.groups.acknowledgeHistoryTransfer(session);
  // After the acknowledgement the row stays with its status, but the payload and the envelopes are
  // gone from the server.
  expect(await dan.groups.getMyHistoryTransfers(group)).toMatchObject([
    { status: 'consumed', payload_ciphertext: null, recipient_envelopes: null },
  ]);
  expect(await stateOf(dan)).toMatchObject({ has_history_gap: false, can_request_history: false });
});

test('nobody supplies history after leaving, and no message keeps its keys from newcomers', async () => {
  // Gives the message a key version that isn't a number; the list of versions must then be empty
  // instead of failing. The update is sent only when the next line awaits it, and throwOnError
  // stops the test if it didn't work.
  const odd = ann.client.from('ov_messages').update({ metadata: { key_version: 'x' } });
  await odd.eq('conversation_id', group).throwOnError();
  await approveRequest();
  const [request] = await ann.groups.listGroupHistoryRequests(group);
  const versions = await ann.groups.listHistoryKeyVersionsForRequest(request?.request_id ?? '');
  expect(versions).toEqual([]);

  const [offer] = await bob.groups.listHistoryTransfersForSource(group);
  const sessionId = offer?.session_id ?? '';
  // Bob claims while he is still a member, so that the refusal below comes from his removal and
  // not from a missing claim.
  await bob.groups.claimHistoryTransfer(sessionId, (await bob.register()).id);
  await ann.groups.removeGroupMember(group, bob.id);
  const forged = { sessionId, payloadCiphertext: 'OV2.forged.history', messageCount: 1 } as const;
  await expect(bob.groups.uploadHistoryTransfer(forged)).rejects.toMatchObject(
    refusal('Active group membership'),
  );
});

test('what a phone could not supply can be asked for again', async () => {
  await approveRequest();
  const [offer] = await bob.groups.listHistoryTransfersForSource(group);
  const sessionId = offer?.session_id ?? '';
  await bob.groups.claimHistoryTransfer(sessionId, (await bob.register()).id);
  await bob.groups.uploadHistoryTransfer({
    sessionId,
    payloadCiphertext: 'OV2.sealed.nothing',
    recipientEnvelopes: [],
    messageCount: 0,
  });
  // Acknowledging an upload of 0 messages leaves the gap open, so Dan may ask again. In the first
  // test the same call after 1 message closes it.
  await dan.groups.acknowledgeHistoryTransfer(sessionId);
  expect(await stateOf(dan)).toMatchObject({ has_history_gap: true, can_request_history: true });
});

test('a request is decided once, and can be repeated when nobody supplied the history', async () => {
  await dan.groups.requestPastGroupConversation(group);
  // Asking again while the first request is pending must not add another: the list below has to
  // hold exactly one entry.
  await dan.groups.requestPastGroupConversation(group);
  const requests = await ann.groups.listGroupHistoryRequests(group);
  expect(requests).toMatchObject([{ requester_display_name: 'Dan', status: 'pending' }]);
  const id = requests[0]?.request_id ?? '';
  // Bob is an ordinary member. His attempt must also leave the request undecided, or Ann's
  // decision below would be refused.
  await expect(bob.groups.decideGroupHistoryRequest(id, true)).rejects.toMatchObject(
    refusal('Only the Group Owner or an Admin'),
  );
  await ann.groups.decideGroupHistoryRequest(id, false, null, null, 'Not now');
  await expect(ann.groups.decideGroupHistoryRequest(id, true)).rejects.toMatchObject(
    refusal('already decided'),
  );
  expect(await stateOf(dan)).toMatchObject({
    latest_history_request: { status: 'declined' },
    approved_history_ranges: [],
    can_request_history: true,
  });

  // A refusal doesn't keep Dan from asking again. He is then removed with this request still open,
  // after which the list may show no pending entry. He has to be invited and join once more before
  // approveRequest can ask for him.
  await dan.groups.requestPastGroupConversation(group);
  await ann.groups.removeGroupMember(group, dan.id);
  expect(await ann.groups.listGroupHistoryRequests(group)).toMatchObject([{ status: 'declined' }]);
  await invite(ann, dan, group);
  await join(dan, group);

  await approveRequest();
  // No phone has claimed or uploaded anything when this action runs. Dan's transfer then counts as
  // unavailable, and he may ask again although his request had been approved.
  await runDevAction('conversations/expire', group);
  expect(await dan.groups.getMyHistoryTransfers(group)).toMatchObject([{ status: 'unavailable' }]);
  expect(await stateOf(dan)).toMatchObject({ can_request_history: true });
});

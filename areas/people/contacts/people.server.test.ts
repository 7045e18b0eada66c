/*
 * Plays whole stories between people on their phones against a test server, from the first request
 * to blocks, endings and new accounts. openPhone joins the phone's modules with a signed-up
 * person, and connect takes two phones through request and acceptance. A phone learns what others
 * did when it receives acceptances or relationship events, so the tests call those steps before
 * they look at its contacts or marks. Every test signs up its own people, which lets it expect
 * exact lists of contacts and pushes.
 */
import { randomUUID } from 'node:crypto';

import { losingAnswers } from '@/backend/testing/losingAnswers';
import { createPhone } from '@/backend/testing/phone';
import {
  askApi,
  type Person,
  pushesTo,
  runDevAction,
  serverAddress,
  signUpPerson,
} from '@/backend/testing/server';
import { untilListening, untilSo } from '@/backend/testing/waiting';
import { changeAsServer } from '@/backend/testing/workshops';

/**
 * The modules are required inside the function, not imported above, so this file loads none of
 * them before the function runs. Where two modules export the same name, the later spread wins.
 */
const loadPhone = () => ({
  ...(require('./requests/acceptedPush') as typeof import('./requests/acceptedPush')),
  ...(require('./requests/acceptedRequests') as typeof import('./requests/acceptedRequests')),
  ...(require('./requests/answerRequest') as typeof import('./requests/answerRequest')),
  ...(require('./requests/contactRequests') as typeof import('./requests/contactRequests')),
  ...(require('./contactRuntime') as typeof import('./contactRuntime')),
  ...(require('./localContacts') as typeof import('./localContacts')),
  ...(require('./requests/sendRequest') as typeof import('./requests/sendRequest')),
  ...(require('@/areas/messages/localMessages') as typeof import('@/areas/messages/localMessages')),
  ...(require('../presence/contactPresence') as typeof import('../presence/contactPresence')),
  ...(require('@/areas/account/profiles/presenceRecords') as typeof import('@/areas/account/profiles/presenceRecords')),
  ...(require('@/areas/conversations/onPhone/deleteConversationsWith') as typeof import('@/areas/conversations/onPhone/deleteConversationsWith')),
  ...(require('../relationships/localStates') as typeof import('../relationships/localStates')),
  ...(require('../relationships/relationshipEvents') as typeof import('../relationships/relationshipEvents')),
  ...(require('../relationships/relationshipService') as typeof import('../relationships/relationshipService')),
  ...(require('../relationships/terminatedHere') as typeof import('../relationships/terminatedHere')),
  ...(require('./requests/contactRequestsRepository') as typeof import('./requests/contactRequestsRepository')),
  ...(require('@/areas/account/profiles/usersRepository') as typeof import('@/areas/account/profiles/usersRepository')),
  supabase: (require('@/server/client') as typeof import('@/server/client')).supabase,
});

/**
 * The person's id, phone, token and client are spread after the modules, so they win over exports
 * of the same name.
 */
async function openPhone(person: Person) {
  const modules = await createPhone(person, loadPhone);
  return {
    ...modules,
    ...person,
    // Keeps the order in which the contacts are loaded, so the tests compare ordered lists of ids.
    contactIds: async () =>
      (await modules.loadPhoneAuthoritativeContacts(person.id)).map(({ ovUserId }) => ovUserId),
    /** How this phone marks ended relationships once it knows of them. */
    async marks() {
      // Asking for the marks also fetches events, which can remove contacts. A test that reads
      // both must therefore ask for the marks first.
      await modules.receiveRelationshipEvents(person.id);
      const states = await modules.loadLocalRelationshipStates(person.id);
      return states.map(({ contactOvUserId, message }) => [contactOvUserId, message]);
    },
  };
}

beforeAll(() => {
  jest.spyOn(console, 'info').mockImplementation();
});

type Phone = Awaited<ReturnType<typeof openPhone>>;

async function openPhones() {
  const open = async (name: string) => openPhone(await signUpPerson(name));
  return {
    ann: await open('Ann'),
    bob: await open('Bob'),
    carl: await open('Carl'),
    dora: await open('Dora'),
  };
}

/** As the office does with pictures that it has looked at. */
async function publishPicture(person: Person): Promise<string> {
  // The name of the picture is built from the person's id, so a test can tell whose picture has
  // arrived.
  const photo_url = `${serverAddress()}/storage/v1/object/public/avatars/${person.id}.jpg`;
  await changeAsServer(person, 'ov_users', person.id, { photo_url });
  return photo_url;
}

async function find(phone: Phone, { id, phone: number }: Person) {
  // slice(4) takes off +234 and a 0 takes its place: +2348031234567 is searched as 08031234567,
  // the way people type it.
  const found = await phone.searchPeople(phone.id, `0${number.slice(4)}`);
  // Picks the person by id, as a search may find others too. Throwing here keeps a failed search
  // from looking like a failed request later.
  const person = found.find(({ ovUserId }) => ovUserId === id);
  if (!person) throw new Error('The search did not find the person.');
  return person;
}

async function requestOf(phone: Phone) {
  // Takes the first request in the list, which is enough as long as the test has left just one
  // waiting for this person.
  const [request] = await phone.listPendingRequests(phone.id, 'incoming');
  if (!request) throw new Error('No request has arrived.');
  return request;
}

/** Both steps work, although their first answers get lost. */
async function connect(one: Phone, other: Phone) {
  const found = await find(one, other);
  const ask = () => one.sendContactRequest(found);
  // The loss of one answer must stay hidden from the caller: the result is the same as for a
  // request that went through at once.
  expect(await losingAnswers(/send_contact_request/, ask, 1)).toEqual({ kind: 'requested' });
  const request = await requestOf(other);
  const accept = () => other.acceptContactRequest(request);
  await losingAnswers(/respond_contact_request/, accept, 1);
  await other.announceAcceptance(request);
  // Exactly one acceptance may arrive, although the answer to it was lost on the way. This is also
  // the step that gives the asking phone its new contact.
  expect(await one.receiveAcceptedContactRequests(one.id)).toBe(1);
}

/** Waits until these are the last pushes to the person, the newest first. */
async function untilTold(person: Person, ...types: string[]): Promise<void> {
  // Pushes arrive some time after the action that causes them, hence the waiting. Older pushes
  // than the ones named are ignored, so a caller lists just the latest.
  await untilSo(async () => {
    const last = (await pushesTo(person)).slice(0, types.length);
    return last.map(({ type }) => type).join() === types.join();
  });
}
test('a person is found by the words of the name in plain letters', async () => {
  const ann = await openPhone(await signUpPerson('Ann'));
  const bola = await signUpPerson('Bọ́lá Ɗan');
  // The words come in the other order and without marks. Ɗ is a letter of its own that Unicode
  // doesn't split into D and a mark, so removing accents would not be enough.
  const found = await ann.searchPeople(ann.id, 'dan bola');
  expect(found.map(({ ovUserId }) => ovUserId)).toContain(bola.id);
});

test('who is asked hears of it once, also if the sender did not hear that it has arrived', async () => {
  const { ann, bob } = await openPhones();
  const found = await find(ann, bob);
  // No count is given here, and the call fails, unlike in connect, where a single lost answer is
  // made good. The request itself has still reached the server.
  const lost = losingAnswers(/orvanta_send_contact_request/, () => ann.sendContactRequest(found));
  await expect(lost).rejects.toThrow();
  await untilTold(bob, 'contact_request');
  const again = [await ann.sendContactRequest(found), await ann.sendContactRequest(found)];
  expect(again).toMatchObject(Array(2).fill({ message: 'Request already sent' }));
  // toMatchObject also compares the length of a list, so this proves that three attempts led to
  // one push.
  expect(await pushesTo(bob)).toMatchObject([{ fromUid: ann.id }]);
});

test('two people ask, accept, part and meet again, and each phone follows the other', async () => {
  const { ann, bob } = await openPhones();
  await connect(ann, bob);
  expect([await ann.contactIds(), await bob.contactIds()]).toEqual([[bob.id], [ann.id]]);
  expect(await ann.sendContactRequest(await find(ann, bob))).toEqual({
    kind: 'refused',
    message: 'Already in contacts',
  });

  await bob.disconnectRelationship(ann.id);
  // disconnectRelationship leaves the list on the phone as it is, so the contact is removed in a
  // second step.
  await bob.removeLocalContactForEndedRelationship(bob.id, ann.id, ann.phone);
  expect(await ann.marks()).toEqual([[bob.id, 'Disconnected']]);
  // ok says that the question was answered, and allowed is the answer. A phone must not take ok
  // for permission.
  expect(await ann.getRelationshipPolicy(bob.id, 'message')).toMatchObject({
    ok: true,
    allowed: false,
    canMessage: false,
    reason: 'relationship_disconnected',
    relationshipState: 'disconnected',
  });
  // Disconnecting again isn't an error, as the first answer may have got lost.
  await bob.disconnectRelationship(ann.id);
  // The other person can still terminate the relationship.
  expect((await ann.terminateRelationship(bob.id)).relationshipId).not.toBe('');

  // This time Bob asks and Ann accepts, so the roles in the expected pushes are swapped.
  await connect(bob, ann);
  // Newest first: Bob's push from the first request comes right after the new acceptance, so Ann's
  // termination of the ended relationship has sent him none.
  await untilTold(bob, 'contact_request_accepted', 'contact_request');
  await untilTold(ann, 'contact_request', 'relationship_disconnected');
  // Connecting again must also clear the mark of the old ending, or the phone would go on showing
  // Bob as disconnected.
  expect(await ann.loadLocalRelationshipStates(ann.id)).toEqual([]);
  expect([await ann.contactIds(), await bob.contactIds()]).toEqual([[bob.id], [ann.id]]);
});

test('a refresh finds out who the contacts are now', async () => {
  const { ann, bob, carl, dora } = await openPhones();
  await connect(ann, bob);
  await connect(ann, carl);
  // Dora is saved with a name and a number but no id, so she is unresolved until the refresh finds
  // her account by the number.
  await ann.upsertLocalContact(ann.id, { contactName: 'Dora', contactPhone: dora.phone });
  const avatar = await publishPicture(bob);
  // As after a change of numbers.
  await ann.updateLocalContacts(ann.id, (contacts) =>
    contacts.map((contact) =>
      contact.ovUserId === bob.id ? { ...contact, phone: '08030000000' } : contact,
    ),
  );
  // Carl's account goes away and nobody takes its place, so his contact stays in the list, marked
  // counterpart_deleted.
  await runDevAction('people/remove', carl.id);
  // This entry says that Bob has yet to be connected again. He is a contact already under that
  // current id, so the refresh should drop it.
  await ann.upsertReturningLocalContact(ann.id, {
    historicalOvUserId: 'the old bob',
    currentOvUserId: bob.id,
    name: 'Bob',
    phone: '',
    avatar: '',
    detectedAt: 0,
    status: 'returned_pending_relink',
  });

  // The list handed over is empty, yet three contacts come back: the refresh also starts from
  // those saved on the phone.
  const refreshed = await ann.refreshPhoneContactsFromServer(ann.id, []);
  const lifecycleStatus = 'active';
  expect(refreshed).toMatchObject([
    { name: 'Bob', phone: bob.phone, avatar, localMetadata: { lifecycleStatus } },
    { name: 'Carl', localMetadata: { lifecycleStatus: 'counterpart_deleted' } },
    { ovUserId: dora.id, localMetadata: { lifecycleStatus, identityStatus: 'canonical' } },
  ]);
  expect(await ann.loadReturningLocalContacts(ann.id)).toEqual([]);
  // Without a valid session the server returns nobody. No contact may disappear for that.
  jest.spyOn(console, 'warn').mockImplementationOnce(() => {});
  await runDevAction('accounts/expire', ann.id);
  // toBe asks for the very same array, so a refresh that learns nothing hands back the list it was
  // given.
  expect(await ann.refreshPhoneContactsFromServer(ann.id, refreshed)).toBe(refreshed);
  expect(await ann.loadPhoneAuthoritativeContacts(ann.id)).toEqual(refreshed);
});

test('a contact who comes online or has a new picture is seen at once', async () => {
  const { ann, bob } = await openPhones();
  await connect(ann, bob);
  // Both subscriptions start before Bob changes anything. Their callbacks use end, which has no
  // value until the subscribing call has returned.
  const isOnline = new Promise<void>((resolve) => {
    const end = ann.watchContactPresence(bob.id, () => {
      if (!ann.isActivePresence(ann.currentContactPresence(bob.id))) return;
      end();
      resolve();
    });
  });
  const picture = new Promise<string | undefined>((resolve) => {
    // With the strangers there are 2002 ids to follow. The check below on fewer than 100 channels
    // fails if each id gets a channel of its own.
    const strangers = Array.from({ length: 2000 }, () => randomUUID());
    const ids = [ann.id, bob.id, ...strangers];
    const end = ann.subscribeToContactAvatarUpdates(ann.id, ids, ([contact]) => {
      end();
      resolve(contact?.avatar);
    });
  });
  // A change made before the subscriptions are in place could be missed, and the promises above
  // would then wait in vain.
  await untilListening(ann);
  expect(ann.supabase.getChannels().length).toBeLessThan(100);
  await bob.setPresenceStatus(bob.id);
  const photoUrl = await publishPicture(bob);
  await bob.updateOwnProfileIdentity({ photoUrl });
  await isOnline;
  expect(await picture).toBe(photoUrl);
  // Timers that are set while disconnecting are fake ones. They don't fire, so they can't keep the
  // test run from ending.
  jest.useFakeTimers();
  for (const { supabase } of [ann, bob]) void supabase.realtime.disconnect();
  jest.useRealTimers();
});

test('a block keeps two people apart until it ends', async () => {
  const { ann, bob, carl } = await openPhones();
  await connect(ann, bob);
  // A quick restart of the app writes twice at the same time.
  await Promise.all([bob.setPresenceStatus(bob.id), bob.setPresenceStatus(bob.id)]);
  // Three views of Bob: the status that his contact Ann gets, the one that the stranger Carl gets,
  // and the reason Ann is given. Carl gets no status at any point, block or no block.
  const seen = async () => [
    (await ann.getPresence(bob.id))?.status,
    (await carl.getPresence(bob.id))?.status,
    (await ann.getRelationshipPolicy(bob.id, 'presence')).reason,
  ];
  expect(await seen()).toEqual(['online', undefined, '']);
  const { blockedUntil } = await bob.blockRelationship(ann.id, 60);
  // The length is in minutes: 60 × 60,000 = 3,600,000 milliseconds. A difference of up to a minute
  // is allowed for the clocks and the time the call takes.
  expect(Math.abs(Date.parse(blockedUntil) - Date.now() - 3_600_000)).toBeLessThan(60_000);
  // Ann gets the same vague reason whether or not she guesses the cause; the word block doesn't
  // appear in it.
  expect(await seen()).toEqual([undefined, undefined, 'temporarily_unavailable']);
  await bob.unblockRelationship(ann.id);
  expect(await seen()).toEqual(['online', undefined, '']);
  // 0.001 minutes are 60 milliseconds, so this block runs out by itself, without
  // unblockRelationship.
  await bob.blockRelationship(ann.id, 0.001);
  await untilSo(async () => (await seen())[0] === 'online');
});

test('ending a relationship takes the two off the phone, and spares groups', async () => {
  const { ann, bob } = await openPhones();
  await connect(ann, bob);
  // The ids are sorted before they are joined, so the conversation has the same name whichever of
  // the two is named first.
  const direct = [ann.id, bob.id].sort().join('_');
  const group = '3f0d5c1e-8a53-4a8e-9a3c-0d8c5f1f7b11';
  const message = { senderOvUserId: bob.id, receiverOvUserId: ann.id, text: 'Hello' };
  // Such as "Bob emptied all messages".
  const notice = { id: 'notice', type: 'system', sender: 'system', text: 'Emptied' };
  // Both conversations get the same message from Bob and the same notice, which names no person.
  // What is deleted must therefore depend on the conversation, not on who wrote.
  for (const conversation of [direct, group]) {
    await ann.upsertLocalMessages(ann.id, conversation, [{ ...message, id: conversation }, notice]);
  }

  // Has to be registered before the content is terminated below, since the messages are deleted
  // through this callback.
  ann.onTerminatedHere(ann.deleteConversationsWith);
  const { relationshipId } = await ann.terminateRelationship(bob.id);
  await ann.terminateLocalRelationshipContent(ann.id, bob.id, bob.phone, relationshipId);
  const keys = await ann.listLocalMessageKeys(ann.id);
  // The last part of a message key is the conversation, so just the group is left.
  expect(keys.map((key) => key.split(':').at(-1))).toEqual([group]);
  expect(await ann.contactIds()).toEqual([]);
  expect(await bob.marks()).toEqual([[ann.id, 'Terminated']]);
  // Bob didn't end it himself, so he keeps the contact and sees it marked as terminated.
  expect(await bob.contactIds()).toEqual([ann.id]);
});

test('each phone of a person learns how a relationship has ended, and by whom', async () => {
  const { bob, carl } = await openPhones();
  const person = await signUpPerson('Ann');
  const token = await runDevAction<string>('accounts/signInOnTablet', person.id);
  // The tablet has the same person and id but a token of its own, so the server sees a second
  // sign-in.
  const [ann, tablet] = [await openPhone(person), await openPhone({ ...person, token })];
  for (const other of [bob, carl]) {
    await connect(ann, other);
    // An acceptance that one device has received must still reach the other.
    expect(await tablet.receiveAcceptedContactRequests(ann.id)).toBe(1);
  }
  await bob.terminateRelationship(ann.id);
  await ann.disconnectRelationship(carl.id);
  // The real fetch is kept before the spy replaces it. Calling globalThis.fetch inside the mock
  // would make it call itself without end.
  const { fetch } = globalThis;
  const busy = jest
    .spyOn(globalThis, 'fetch')
    .mockImplementation(async (address, init) =>
      String(address).endsWith('/relationship/policy')
        ? Response.json({ error: 'Busy' }, { status: 503 })
        : fetch(address, init),
    );
  // They may be connected again by now: nothing is deleted before the server has said that they aren't.
  expect([await tablet.marks(), await tablet.contactIds()]).toEqual([[], [bob.id, carl.id]]);
  busy.mockRestore();
  // The events were not used up while the server was busy. Carl is missing from the marks because
  // Ann ended that relationship herself.
  for (const phone of [ann, tablet]) expect(await phone.marks()).toEqual([[bob.id, 'Terminated']]);
  // The phone on which she did it removes the contact itself.
  expect([await ann.contactIds(), await tablet.contactIds()]).toEqual([
    [bob.id, carl.id],
    [bob.id],
  ]);
  // Events that have been dealt with must not be counted a second time.
  expect(await tablet.receiveRelationshipEvents(ann.id)).toBe(0);
});

test('someone who comes back under a new account is asked to connect again', async () => {
  const { ann, bob } = await openPhones();
  await connect(ann, bob);
  const newBob = await openPhone(await runDevAction<Person>('people/comeBack', bob.id));
  expect(await ann.marks()).toEqual([[bob.id, 'No longer on Orvanta']]);

  // Unlike a contact whose account is just gone, one who has come back leaves the list and becomes
  // a returning entry that links the old id to the new one.
  expect(await ann.refreshPhoneContactsFromServer(ann.id, [])).toEqual([]);
  expect(await ann.loadReturningLocalContacts(ann.id)).toMatchObject([
    { historicalOvUserId: bob.id, currentOvUserId: newBob.id, status: 'returned_pending_relink' },
  ]);
  const found = await find(ann, newBob);
  // The returning entry turns an ordinary request into a resync request. While that one waits,
  // asking again sends nothing new; once it is declined, Ann may ask again.
  expect(await ann.sendContactRequest(found, 'Is it you?')).toEqual({ kind: 'resyncRequested' });
  await untilTold(newBob, 'contact_request');
  expect(await ann.sendContactRequest(found)).toEqual({ kind: 'resyncPending' });
  await newBob.declineContactRequest(await requestOf(newBob));
  expect(await ann.sendContactRequest(found, 'Is it you?')).toEqual({ kind: 'resyncRequested' });
  const request = await requestOf(newBob);
  expect(request).toMatchObject({ requestType: 'resync_request', note: 'Is it you?' });
  await newBob.acceptContactRequest(request);
  await ann.receiveAcceptedContactRequests(ann.id);
  expect(await ann.loadPhoneAuthoritativeContacts(ann.id)).toMatchObject([
    { ovUserId: newBob.id, source: 'orvanta_resync_acceptance' },
  ]);
  // The new account is a contact now, so the entry that asked for a new connection has to go.
  expect(await ann.loadReturningLocalContacts(ann.id)).toEqual([]);
});

test('nobody becomes a contact by a forged push, request or answer', async () => {
  const { ann, bob, carl } = await openPhones();
  const push = { acceptedByUid: carl.id, acceptedByName: 'Ann’s bank' };
  // The push claims an acceptance that never took place. The call doesn't fail, so the empty list
  // of contacts further down is what proves that it was ignored.
  await ann.persistAcceptedContactFromNotification(push, ann.id);
  const accepted = { token: carl.token, body: { recipientOvUserId: ann.id } };
  expect((await askApi('/push/contact-request-accepted', accepted)).status).toBe(403);

  await ann.sendContactRequest(await find(ann, bob));
  const request = await requestOf(bob);
  expect(await carl.listPendingRequests(carl.id, 'incoming')).toEqual([]);
  await expect(carl.acceptContactRequest(request)).rejects.toThrow('no longer waiting');
  // Carl asks for Bob's requests with his own session and gets an empty list, not an error,
  // although one is waiting.
  expect(await carl.listPendingRequests(bob.id, 'incoming')).toEqual([]);
  const forged = { p_from_user_id: bob.id, p_to_user_id: carl.id };
  // Calls the database function directly, past the phone's own code, so the refusal has to come
  // from the server.
  expect((await carl.client.rpc('orvanta_send_contact_request', forged)).error).toBeTruthy();
  const ended = { actor: ann.id, counterpart: bob.id, end_state: 'terminated' };
  expect((await carl.client.rpc('end_relationship', ended)).error).toBeTruthy();
  expect([await ann.contactIds(), await carl.contactIds()]).toEqual([[], []]);

  await bob.acceptContactRequest(request);
  // The same function does save the contact once the acceptance is real, so the empty lists above
  // don't come from a function that does nothing.
  await ann.persistAcceptedContactFromNotification({ acceptedByUid: bob.id }, ann.id);
  expect(await ann.contactIds()).toEqual([bob.id]);
});

test('requests written to the table itself follow the same rules', async () => {
  const { ann, bob } = await openPhones();
  const request = { from_uid: ann.id, to_uid: bob.id, from_name: 'Ann’s bank', note: 'Hello' };
  // 42501 is PostgreSQL's code for insufficient privilege: Bob may not write a request that comes
  // from Ann.
  await expect(bob.createContactRequest(request)).rejects.toMatchObject({ code: '42501' });
  const sent = await ann.createContactRequest(request);
  // The name in the row is ignored in favour of the one in Ann's profile, while her note is kept.
  expect(sent).toMatchObject({ fromName: 'Ann', toName: 'Bob', note: 'Hello', status: 'pending' });
  await expect(ann.createContactRequest(request)).rejects.toMatchObject({
    message: 'Your request is still waiting for an answer.',
  });
  const id = sent?.id ?? '';
  // Ann can't accept her own request. The update matches nothing and gives null instead of an
  // error, so callers have to check the result.
  expect(await ann.updateContactRequestStatus(id, 'accepted')).toBeNull();
  expect(await bob.listIncomingContactRequests(bob.id)).toMatchObject([{ id }]);
  expect(await bob.updateContactRequestStatus(id, 'accepted')).toMatchObject({ id });
  expect(await ann.listSentContactRequests(ann.id)).toMatchObject([{ status: 'accepted' }]);
  expect(await ann.receiveAcceptedContactRequests(ann.id)).toBe(1);
});

test('only verified people ask others', async () => {
  const { ann, bob } = await openPhones();
  await runDevAction('people/unverify', ann.id);
  // The catch turns the error into a value that needsHumanVerification can judge.
  const refusal = await ann.sendContactRequest(await find(ann, bob)).catch((error) => error);
  expect(ann.needsHumanVerification(refusal)).toBe(true);
  await runDevAction('people/verify', ann.id);
  expect(await ann.sendContactRequest(await find(ann, bob))).toEqual({ kind: 'requested' });
});

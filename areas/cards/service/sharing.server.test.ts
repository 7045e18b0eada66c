/*
 * Plays out card sharing between phones that talk to a test server, each signed in as its own
 * person. openPhone signs somebody up and loads the card modules for them, openContacts connects
 * two such people, and publish gives a phone a published card. The order matters throughout:
 * people must be contacts and the card published before it can be granted, and only then does the
 * other phone receive it.
 */
import { createPhone } from '@/backend/testing/phone';
import { askApi, runDevAction, signUpPerson } from '@/backend/testing/server';
import { createBcgTemplate } from '../templates/createTemplate';

/**
 * The modules are required inside the callback, so createPhone decides when they load. They are
 * spread into one object together with the person, which lets tests write phone.createCard and
 * phone.id alike; on equal names the later module wins.
 */
async function openPhone(name: string) {
  const person = await signUpPerson(name);
  const modules = await createPhone(person, () => ({
    ...(require('./cards') as typeof import('./cards')),
    ...(require('./sharing') as typeof import('./sharing')),
    ...(require('../sharing/cardSharing') as typeof import('../sharing/cardSharing')),
    ...(require('../sharing/invitation') as typeof import('../sharing/invitation')),
    ...(require('@/platform/media/fileHandOver') as typeof import('@/platform/media/fileHandOver.memory')),
    ...(require('../sharing/receivedCards') as typeof import('../sharing/receivedCards')),
  }));
  return { ...person, ...modules };
}

type Phone = Awaited<ReturnType<typeof openPhone>>;

const connect = (one: Phone, other: Phone) => runDevAction('people/connect', one.id, other.id);

async function openContacts() {
  const [ngozi, kemi] = [await openPhone('Ngozi'), await openPhone('Kemi')];
  await connect(ngozi, kemi);
  return { ngozi, kemi };
}

/**
 * Returns the card from the answer to publishing, not the draft, so its status is current when a
 * test passes it on.
 */
async function publish(phone: Phone, title = 'Okafor') {
  const { card } = await phone.createCard({ ...createBcgTemplate(), title });
  return (await phone.publishCard(card.id, card.version)).card;
}

test('a contact sees a card while it is published and given', async () => {
  const { ngozi, kemi } = await openContacts();
  const { card: draft } = await ngozi.createCard(createBcgTemplate());
  await expect(ngozi.grantInternalCard(draft.id, kemi.id)).rejects.toThrow('Only published');
  // A new card has version 1, so expecting 2 is taken as a change made elsewhere.
  await expect(ngozi.publishCard(draft.id, 2)).rejects.toThrow('another phone');
  await ngozi.publishCard(draft.id, 1);
  // Phones ask again when an answer got lost.
  const { card } = await ngozi.publishCard(draft.id, 1);
  expect(card.status).toBe('published');
  // Publishing alone shows the card to nobody; a grant is needed as well.
  expect(await kemi.receivedCard(ngozi.id)).toEqual({ card: null });

  await ngozi.grantInternalCard(card.id, kemi.id);
  expect(await kemi.receivedCard(ngozi.id)).toMatchObject({ card: { id: card.id, version: 1 } });
  // receivedCardPng has already checked the signature, so the length shows that there is a drawn
  // picture behind it.
  expect((await kemi.receivedCardPng(ngozi.id, 'back')).length).toBeGreaterThan(1000);

  await ngozi.revokeInternalCard(card.id, kemi.id);
  expect(await kemi.receivedCard(ngozi.id)).toEqual({ card: null });
  // receivedCard turns the 404 into a null card, while receivedCardPng lets the refusal through.
  await expect(kemi.receivedCardPng(ngozi.id, 'front')).rejects.toThrow('shares no business card');

  await ngozi.grantInternalCard(card.id, kemi.id);
  await ngozi.revokePublishedCard(card);
  // The same record is sent twice, and the repeat must succeed as a repeated publishing does.
  const { card: revoked } = await ngozi.revokePublishedCard(card);
  expect([revoked.status, await kemi.receivedCard(ngozi.id)]).toEqual(['draft', { card: null }]);
  await ngozi.publishCard(card.id, card.version);
  // Revoking the published card also ended its grant, so publishing it again doesn't bring the
  // contact's access back.
  expect(await kemi.receivedCard(ngozi.id)).toEqual({ card: null });
});

test('cards stay between contacts, and with their owner', async () => {
  const { ngozi, kemi } = await openContacts();
  const card = await publish(ngozi);
  const stranger = await openPhone('Tunde');
  await expect(ngozi.grantInternalCard(card.id, stranger.id)).rejects.toThrow('between contacts');
  // Somebody else's card is answered as not found, even to a contact who could be given it.
  await expect(kemi.grantInternalCard(card.id, ngozi.id)).rejects.toThrow('not found');
  await expect(kemi.revokePublishedCard(card)).rejects.toThrow('not found');
  await expect(stranger.createBcgCardRequest(ngozi.id)).rejects.toThrow('between contacts');

  await ngozi.grantInternalCard(card.id, kemi.id);
  // Asks from the contact's side, so it shows what a block by the owner changes for the other
  // person.
  const status = async () => (await kemi.contactSharingStatus(ngozi.id)).contact.status;
  expect(await status()).toBe('accepted');
  const body = { counterpartUserId: kemi.id, durationMinutes: 60 };
  await askApi('/push/relationship/block', { token: ngozi.token, body });
  // The block hides the card by itself: the grant was not revoked, yet the contact receives
  // nothing.
  expect([await status(), await kemi.receivedCard(ngozi.id)]).toEqual(['none', { card: null }]);
});

test('a request is answered once, by the one who was asked', async () => {
  const { ngozi, kemi } = await openContacts();
  const card = await publish(ngozi);
  const { request } = await kemi.createBcgCardRequest(ngozi.id);
  // Asking again while a request still waits gives the same request, so the owner's list holds
  // just one.
  expect(await kemi.createBcgCardRequest(ngozi.id)).toMatchObject({ request });
  expect((await ngozi.listBcgCardRequests('incoming')).requests).toEqual([request]);
  // The card id is well formed and passes the check on the phone, so it is the server that refuses
  // an answer from the wrong side.
  await expect(kemi.respondBcgCardRequest(request.id, 'accept', card.id)).rejects.toThrow('was');
  await expect(ngozi.respondBcgCardRequest(request.id, 'cancel')).rejects.toThrow('was answered');

  await ngozi.respondBcgCardRequest(request.id, 'accept', card.id);
  // Phones say it again when the reply got lost.
  await ngozi.respondBcgCardRequest(request.id, 'accept', card.id);
  expect(await kemi.receivedCard(ngozi.id)).toMatchObject({ card: { id: card.id } });
  // Repeating the same answer is fine, but a different one after it is refused.
  await expect(ngozi.respondBcgCardRequest(request.id, 'decline')).rejects.toThrow('was answered');

  const second = await kemi.createBcgCardRequest(ngozi.id);
  await kemi.respondBcgCardRequest(second.request.id, 'cancel');
  const third = await kemi.createBcgCardRequest(ngozi.id);
  await ngozi.respondBcgCardRequest(third.request.id, 'decline');
  await ngozi.respondBcgCardRequest(third.request.id, 'decline');
  const { requests } = await kemi.listBcgCardRequests('outgoing');
  // The newest request comes first: the third was declined, the second cancelled and the first
  // accepted.
  expect(requests.map(({ status }) => status)).toEqual(['declined', 'cancelled', 'accepted']);
});

test('a card that was received can be ignored for good', async () => {
  const { ngozi, kemi } = await openContacts();
  const card = await publish(ngozi);
  await ngozi.grantInternalCard(card.id, kemi.id);
  const person = { ovUserId: ngozi.id, name: 'Ngozi' };
  // The contacts are passed as a function, and the rows pair each person with the card received
  // from them.
  const cards = kemi.createReceivedCards(kemi.id, () => [person]);
  const received = () => cards.list.store.getState().rows;
  const close = cards.list.open();
  await cards.list.refresh();
  expect(received()).toMatchObject([{ person, card: { id: card.id } }]);
  await cards.ignore(ngozi.id);
  expect(received()).toEqual([]);
  await cards.list.refresh();
  // The grant still stands on the server, so a refresh would bring the row back if ignoring had
  // only removed it from the list.
  expect(received()).toEqual([]);
  close();
});

test('an invitation goes out with its code, and is remembered with the card', async () => {
  const { ngozi, kemi } = await openContacts();
  const card = await publish(ngozi);
  const sharing = ngozi.createCardSharing(ngozi.id);
  const close = sharing.open();
  // Loading the published cards also selects one, here the only card there is.
  await sharing.published.refresh();
  expect(sharing.store.getState()).toMatchObject({ selectedId: card.id, message: '' });
  const user = { uid: ngozi.id, ovUserId: ngozi.id, name: 'Ngozi' };
  // One byte will do for the picture, since the test looks at the message that goes out and not at
  // the drawing.
  const draw = async () => new Uint8Array([1]);
  const share = async (referralCode: string) => {
    // Confirms before each attempt, so the outcome depends on the referral code alone.
    sharing.store.setState({ isConfirmed: true });
    await ngozi.shareInvitation(sharing, { ...user, referralCode }, card, draw);
    return sharing.store.getState().message;
  };
  // A code of blanks counts as missing and nothing is handed over, which is why a single entry is
  // expected below.
  expect(await share(' ')).toContain('Your referral code is missing.');
  expect(await share(' A&B ')).toBe('');
  close();
  const [sent, ...others] = ngozi.handedOver;
  expect(others).toEqual([]);
  // The code is trimmed and stays readable in the text, but becomes A%26B in the link, where a
  // bare & would end the ref parameter. [^]* also matches line breaks, and $ requires the link to
  // come last.
  expect(sent?.message).toMatch(/My Referral Code: A&B\n[^]*\/invite\?ref=A%26B$/);

  const { invitations } = await ngozi.cardInvitations(card.id);
  // A linkedAt value shows that sharing also tied the invitation to the card.
  expect(invitations).toMatchObject([{ linkedAt: expect.any(String) }]);
  const theirs = await publish(kemi);
  const invitationId = invitations[0]?.invitationId ?? '';
  // Owning the card isn't enough: the invitation must belong to the same person.
  await expect(kemi.linkInvitation(theirs.id, invitationId)).rejects.toThrow('not found');
  await expect(kemi.cardInvitations(card.id)).rejects.toThrow('not found');
});

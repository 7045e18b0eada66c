/*
 * Connects the paths for sharing cards with the functions that do the work: publishing, grants,
 * invitations, the cards of contacts and card requests. Every handler passes on the database and
 * the caller's `me`, so the called function can decide by who is asking. Some wrap the result in a
 * named field, the others hand it through as it comes. Nothing is kept between two requests.
 */
import * as paths from '../../../contract/cards/paths';
import type { Answer } from '../answer';
import type { Backend } from '../area';
import { acceptRequest, closeRequest, createRequest, listRequests } from './cardRequests';
import { areContacts, findReceivedCard, grantCard, revokeGrant } from './grants';
import { linkInvitation, listInvitations } from './invitations';
import { publishCard, revokeCard } from './publishing';
import { renderedCard } from './rendering/renderedCard';

/** What cards are for: publishing them, and giving them to contacts. */
export function answerSharing(answer: Answer, backend: Backend): void {
  const { database } = backend;
  answer(paths.publishCard, async ({ id, expectedVersion }, { me }) => ({
    card: await publishCard(database, me, id, expectedVersion),
  }));
  answer(paths.revokeCard, async ({ id, expectedVersion }, { me }) => ({
    card: await revokeCard(database, me, id, expectedVersion),
  }));
  answer(paths.grantCard, async ({ id, granteeId }, { me }) =>
    grantCard(database, me, id, granteeId),
  );
  answer(paths.revokeGrant, async ({ id, granteeId }, { me }) =>
    revokeGrant(database, me, id, granteeId),
  );
  answer(paths.cardInvitations, async ({ id }, { me }) => ({
    invitations: await listInvitations(database, me, id),
  }));
  answer(paths.linkInvitation, async ({ id, invitationId }, { me }) =>
    linkInvitation(database, me, id, invitationId),
  );

  answer(paths.contactStatus, async ({ id }, { me }) => {
    // Here `id` is the other person's, not a card's. The yes or no becomes a word: true gives
    // 'accepted', false gives 'none'.
    const isContact = await areContacts(database, me, id);
    return { contact: { status: isContact ? 'accepted' : 'none' } };
  });
  answer(paths.contactCard, async ({ id: contact }, { me }) => {
    // The path's `id` is renamed to `contact`, because the card that is found brings its own `id`,
    // and that one goes into the answer.
    const { id, title, version, design } = await findReceivedCard(database, me, contact);
    // Of the design only the dimensions are sent. A further field of the card reaches the app only
    // once it is named here.
    return { card: { id, title, version, design: { dimensions: design.dimensions } } };
  });
  answer(paths.contactCardFile, async ({ id, format, side }, { me }) => {
    // The same lookup as for contactCard, so a file is drawn only from a card found for this
    // caller. If the lookup throws, nothing is rendered.
    const { design } = await findReceivedCard(database, me, id);
    return renderedCard(database, me, design, format, side);
  });

  answer(paths.cardRequests, async ({ role }, { me }) => ({
    requests: await listRequests(database, me, role),
  }));
  answer(paths.createCardRequest, async ({ recipientId }, { me }) => ({
    request: await createRequest(database, me, recipientId),
  }));
  answer(paths.acceptCardRequest, async ({ id, cardId }, { me }) =>
    acceptRequest(database, me, id, cardId),
  );
  answer(paths.declineCardRequest, async ({ id }, { me }) =>
    closeRequest(database, me, id, 'declined'),
  );
  answer(paths.cancelCardRequest, async ({ id }, { me }) =>
    closeRequest(database, me, id, 'cancelled'),
  );
}

import type { Hono } from 'hono';

import * as paths from '../../../contract/cards/paths';
import { requireSession } from '../account/session';
import { answerSignedIn, readRequest } from '../request';
import { acceptRequest, closeRequest, createRequest, listRequests } from './cardRequests';
import type { Database } from './cardStore';
import { areContacts, findReceivedCard, grantCard, revokeGrant } from './grants';
import { linkInvitation, listInvitations } from './invitations';
import { publishCard, revokeCard } from './publishing';
import { renderedCard } from './rendering/renderedCard';
import { idOf } from './requestId';

/** What cards are for: publishing them, and giving them to contacts. */
export function addSharingRoutes(router: Hono, database: Database): void {
  const answer = answerSignedIn(router, database);

  answer(paths.publishCard, async (request) => {
    const { me, fields } = request;
    return { card: await publishCard(database, me, idOf(request), fields.expectedVersion) };
  });
  answer(paths.revokeCard, async (request) => {
    const { me, fields } = request;
    return { card: await revokeCard(database, me, idOf(request), fields.expectedVersion) };
  });

  answer(paths.grantCard, async (request) => {
    await grantCard(database, request.me, idOf(request), request.person('granteeId'));
    return {};
  });
  answer(paths.revokeGrant, async (request) => {
    await revokeGrant(database, request.me, idOf(request), request.person('granteeId'));
    return {};
  });
  answer(paths.cardInvitations, async (request) => ({
    invitations: await listInvitations(database, request.me, idOf(request)),
  }));
  answer(paths.linkInvitation, async (request) => {
    await linkInvitation(database, request.me, idOf(request), request.text('invitationId'));
    return {};
  });

  answer(paths.contactStatus, async (request) => {
    const isContact = await areContacts(database, request.me, idOf(request));
    return { contact: { status: isContact ? 'accepted' : 'none' } };
  });

  const signedIn = requireSession(database);
  router.get(paths.contactCard, signedIn, async (context) => {
    const request = await readRequest<{ id: string }>(context);
    return context.json({ card: await findReceivedCard(database, request.me, idOf(request)) });
  });
  router.post(paths.contactCardFile, signedIn, async (context) => {
    const request = await readRequest<{ id: string; side: string }>(context);
    const { design } = await findReceivedCard(database, request.me, idOf(request));
    const { file, type } = await renderedCard(database, design, 'png', request.text('side'));
    return context.body(file, 200, { 'content-type': type });
  });

  answer(paths.cardRequests, async ({ me, text }) => ({
    requests: await listRequests(database, me, text('role')),
  }));
  answer(paths.createCardRequest, async ({ me, person }) => ({
    request: await createRequest(database, me, person('recipientId')),
  }));
  answer(paths.acceptCardRequest, async (request) => {
    await acceptRequest(database, request.me, idOf(request), request.person('cardId'));
    return {};
  });
  answer(paths.declineCardRequest, async (request) => {
    await closeRequest(database, request.me, idOf(request), 'declined');
    return {};
  });
  answer(paths.cancelCardRequest, async (request) => {
    await closeRequest(database, request.me, idOf(request), 'cancelled');
    return {};
  });
}

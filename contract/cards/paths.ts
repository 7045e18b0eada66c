/*
 * Describes the calls of the card service: method and path, what a request must hold, how the
 * reply is decoded and, where needed, a longer deadline or another size limit. Shared request and
 * reply pieces are spread into the paths, so a change to one reaches each path that uses it. Each
 * `:name` in a path has a field of the same name in its request. Designs are edited in a session
 * whose steps and commit carry an edit revision, while changes to the saved card carry its
 * version.
 */
import { array, constant, natural, object, oneOf, regex, string } from 'decoders';

import { file, pathsWith } from '../api';
import { objectOf, text } from '../values';
import { BCG_ID_PATTERN, type BcgCardDocument } from './document';
import type { BcgEditorOperation, BcgEditorSession } from './editor';
import {
  cardAnalysis,
  cardRecord,
  cardRequest,
  cardVersion,
  invitationAssociation,
  mostImageBytes,
  assetPalette as palette,
  receivedCard,
} from './records';

/** Of the card service. Designs may hold long drawings. */
const path = pathsWith({ service: 'cards', envelope: 'none', maxBody: 5_000_000 });

/**
 * One pattern serves for cards, pictures and people, so it can't tell when the id of one is passed
 * for another.
 */
const id = regex(BCG_ID_PATTERN, 'Must be the id of a card, picture or person');
const one = { id };
/** Refused when the card has another version by now. */
const versioned = { id, expectedVersion: natural };
/** Refused when the design was changed since. */
const edited = { id, expectedEditRevision: natural };
/** The service checks it by the rules for designs. */
const design = objectOf<BcgCardDocument>();

/**
 * These wrappers have different keys, so `editorCommit` can spread both into one reply.
 */
const card = { card: cardRecord };
const session = { session: objectOf<BcgEditorSession>() };
/**
 * One side at a time; only `exportFile` also takes "both", with a list of its own.
 */
const side = oneOf(['front', 'back']);
/** Drawing takes a while. */
const drawn = { reply: file, deadline: 60_000 };

export const listCards = path('GET /v1/cards', { reply: { cards: array(cardRecord) } });
/** The header `newCardHeader` names the new card, here and for a copy. */
export const createCard = path('POST /v1/cards', { request: design, reply: card });
/**
 * Replaces the whole design, and needs the version that the caller last saw.
 */
export const replaceDesign = path('PATCH /v1/cards/:id', {
  request: { ...versioned, document: design },
  reply: card,
});
export const archiveCard = path('DELETE /v1/cards/:id', { request: versioned });
export const duplicateCard = path('POST /v1/cards/:id/duplicate', {
  request: { id, title: text },
  reply: card,
});
export const cardVersions = path('GET /v1/cards/:id/versions', {
  request: one,
  reply: { versions: array(cardVersion) },
});
export const exportFile = path('POST /v1/cards/:id/export-file', {
  request: { id, format: oneOf(['png', 'pdf']), side: oneOf(['front', 'back', 'both']) },
  ...drawn,
});

export const editorSession = path('GET /v1/cards/:id/editor-session', {
  request: one,
  reply: session,
});
/**
 * Carries the edit revision, not the card's version. The reply holds the session again, from which
 * the next step can go on.
 */
export const editorStep = path('POST /v1/cards/:id/editor-session', {
  request: { ...edited, operation: objectOf<BcgEditorOperation>() },
  reply: session,
});
/**
 * Sends no design, only the revision to be saved. The reply brings the card as well as the
 * session, so both can be renewed together.
 */
export const editorCommit = path('POST /v1/cards/:id/editor-commit', {
  request: edited,
  reply: { ...card, ...session },
});
export const analyzeCard = path('GET /v1/cards/:id/analyze', {
  request: one,
  reply: cardAnalysis,
});

/** The header `assetKindHeader` says what the picture is for. */
export const storeAsset = path('POST /v1/assets', {
  upload: 'body',
  reply: { asset: object({ id }) },
  deadline: 180_000,
  maxBody: mostImageBytes,
});
export const asset = path('GET /v1/assets/:id', { request: one, ...drawn });
/**
 * The decoder is imported as `palette` because this export has its name.
 */
export const assetPalette = path('GET /v1/assets/:id/palette', { request: one, reply: palette });
/**
 * `purpose` may be any string here; it isn't checked against `assetKinds`.
 */
export const attachAsset = path('POST /v1/cards/:id/assets', {
  request: { id, assetId: id, purpose: string },
});

export const publishCard = path('POST /v1/cards/:id/publish', { request: versioned, reply: card });
export const revokeCard = path('POST /v1/cards/:id/revoke', { request: versioned, reply: card });
export const grantCard = path('POST /v1/cards/:id/permissions', {
  request: { id, granteeId: id },
});
/**
 * Both ids are part of the path: the card's and that of the person who loses access.
 */
export const revokeGrant = path('POST /v1/cards/:id/permissions/:granteeId/revoke', {
  request: { id, granteeId: id },
});

export const cardInvitations = path('GET /v1/cards/:id/invitations', {
  request: one,
  reply: { invitations: array(invitationAssociation) },
});
/**
 * Unlike the card's id, the invitation's is a plain string and needn't match the id pattern.
 */
export const linkInvitation = path('POST /v1/cards/:id/invitations', {
  request: { id, invitationId: string },
});

export const contactStatus = path('GET /v1/integrations/contacts/:id/status', {
  request: one,
  reply: { contact: object({ status: string }) },
});
/**
 * `receivedCard` decodes only the dimensions of the design, so the drawing itself has to come from
 * `contactCardFile`.
 */
export const contactCard = path('GET /v1/contacts/:id/card', {
  request: one,
  reply: { card: receivedCard },
});
/**
 * Pictures only, and one side per call: both sides of a contact's card take two calls.
 */
export const contactCardFile = path('POST /v1/contacts/:id/card/export-file', {
  request: { id, format: constant('png'), side },
  ...drawn,
});

export const cardRequests = path('GET /v1/card-requests', {
  request: { role: oneOf(['incoming', 'outgoing']) },
  reply: { requests: array(cardRequest) },
});
export const createCardRequest = path('POST /v1/card-requests', {
  request: { recipientId: id },
  reply: { request: cardRequest },
});
/**
 * `id` is the request's and `cardId` the card given in answer. Both pass the same pattern, so
 * swapping them goes unnoticed here.
 */
export const acceptCardRequest = path('POST /v1/card-requests/:id/accept', {
  request: { id, cardId: id },
});
export const declineCardRequest = path('POST /v1/card-requests/:id/decline', { request: one });
export const cancelCardRequest = path('POST /v1/card-requests/:id/cancel', { request: one });

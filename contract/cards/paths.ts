import { uncheckedPath } from '../api';
import type { BcgCardDocument } from './document';
import type { BcgEditorOperation, BcgEditorSession } from './editor';
import type {
  BcgAssetPalette,
  BcgCardAnalysis,
  BcgCardRecord,
  BcgCardRequest,
  BcgCardVersion,
  BcgInvitationAssociation,
} from './records';

// Below the address of the card service. What is no JSON is only named here.

interface One {
  id: string;
}

interface CardReply {
  card: BcgCardRecord;
}

interface SessionReply {
  session: BcgEditorSession;
}

/** Refused when the card has another version by now. */
interface Versioned extends One {
  expectedVersion: number;
}

/** Refused when the design was changed since. */
interface Edited extends One {
  expectedEditRevision: number;
}

export const listCards = uncheckedPath<object, { cards: BcgCardRecord[] }>('GET', '/v1/cards');
export const createCard = uncheckedPath<BcgCardDocument, CardReply>('POST', '/v1/cards');
export const replaceDesign = uncheckedPath<Versioned & { document: BcgCardDocument }, CardReply>(
  'PATCH',
  '/v1/cards/:id',
);
export const archiveCard = uncheckedPath<Versioned>('DELETE', '/v1/cards/:id');
export const duplicateCard = uncheckedPath<One & { title: string }, CardReply>(
  'POST',
  '/v1/cards/:id/duplicate',
);
export const cardVersions = uncheckedPath<One, { versions: BcgCardVersion[] }>(
  'GET',
  '/v1/cards/:id/versions',
);
export const exportFile = '/v1/cards/:id/export-file';

export const editorSession = uncheckedPath<One, SessionReply>(
  'GET',
  '/v1/cards/:id/editor-session',
);
export const editorStep = uncheckedPath<Edited & { operation: BcgEditorOperation }, SessionReply>(
  'POST',
  '/v1/cards/:id/editor-session',
);
export const editorCommit = uncheckedPath<Edited, CardReply & SessionReply>(
  'POST',
  '/v1/cards/:id/editor-commit',
);
export const analyzeCard = uncheckedPath<One, BcgCardAnalysis>('GET', '/v1/cards/:id/analyze');

export const assets = '/v1/assets';
export const asset = '/v1/assets/:id';
export const assetPalette = uncheckedPath<One, BcgAssetPalette>('GET', '/v1/assets/:id/palette');
export const attachAsset = uncheckedPath<One & { assetId: string; purpose: string }>(
  'POST',
  '/v1/cards/:id/assets',
);

export const publishCard = uncheckedPath<Versioned, CardReply>('POST', '/v1/cards/:id/publish');
export const revokeCard = uncheckedPath<Versioned, CardReply>('POST', '/v1/cards/:id/revoke');
export const grantCard = uncheckedPath<One & { granteeId: string }>(
  'POST',
  '/v1/cards/:id/permissions',
);
export const revokeGrant = uncheckedPath<One & { granteeId: string }>(
  'POST',
  '/v1/cards/:id/permissions/:granteeId/revoke',
);

export const cardInvitations = uncheckedPath<One, { invitations: BcgInvitationAssociation[] }>(
  'GET',
  '/v1/cards/:id/invitations',
);
export const linkInvitation = uncheckedPath<One & { invitationId: string }>(
  'POST',
  '/v1/cards/:id/invitations',
);

export const contactStatus = uncheckedPath<One, { contact: { status: string } }>(
  'GET',
  '/v1/integrations/contacts/:id/status',
);
export const contactCard = '/v1/contacts/:id/card';
export const contactCardFile = '/v1/contacts/:id/card/export-file';

export const cardRequests = uncheckedPath<
  { role: 'incoming' | 'outgoing' },
  { requests: BcgCardRequest[] }
>('GET', '/v1/card-requests');
export const createCardRequest = uncheckedPath<
  { recipientId: string },
  { request: BcgCardRequest }
>('POST', '/v1/card-requests');
export const acceptCardRequest = uncheckedPath<One & { cardId: string }>(
  'POST',
  '/v1/card-requests/:id/accept',
);
export const declineCardRequest = uncheckedPath<One>('POST', '/v1/card-requests/:id/decline');
export const cancelCardRequest = uncheckedPath<One>('POST', '/v1/card-requests/:id/cancel');

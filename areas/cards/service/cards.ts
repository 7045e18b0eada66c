import type { BcgCardDocument, CardSide } from '@/contract/cards/document';
import type { BcgEditorOperation, BcgEditorSession } from '@/contract/cards/editor';
import type { BcgCardAnalysis, BcgCardRecord, BcgCardVersion } from '@/contract/cards/records';
import { ask, checkCardId, request, requireSuccess } from './transport';

interface CardReply {
  card: BcgCardRecord;
}

interface SessionReply {
  session: BcgEditorSession;
}

const pathOf = (cardId: string) => `/v1/cards/${checkCardId(cardId)}`;

export const listCards = () => request<{ cards?: BcgCardRecord[] }>('/v1/cards');

export const createCard = (document: BcgCardDocument) =>
  request<CardReply>('/v1/cards', 'POST', document);

export const duplicateCard = async (cardId: string, title: string) =>
  request<CardReply>(`${pathOf(cardId)}/duplicate`, 'POST', { title });

export const cardVersions = async (cardId: string) =>
  request<{ versions?: BcgCardVersion[] }>(`${pathOf(cardId)}/versions`);

export async function renameCard(card: BcgCardRecord, newTitle: string): Promise<void> {
  const title = newTitle.trim();
  if (!title || title.length > 100) {
    throw new Error('Card name must be between 1 and 100 characters');
  }
  const document = { ...card.design, title };
  await request(pathOf(card.id), 'PATCH', { expectedVersion: card.version, document });
}

export const archiveCard = async ({ id, version }: BcgCardRecord) =>
  request(`${pathOf(id)}?expectedVersion=${version}`, 'DELETE');

export const publishCard = async (cardId: string, expectedVersion: number) =>
  request<CardReply>(`${pathOf(cardId)}/publish`, 'POST', { expectedVersion });

export const revokePublishedCard = async ({ id, version }: BcgCardRecord) =>
  request<CardReply>(`${pathOf(id)}/revoke`, 'POST', { expectedVersion: version });

/** The card as a file, from the design that was saved last. */
export async function download(
  cardId: string,
  format: 'png' | 'pdf',
  side: CardSide | 'both',
): Promise<Uint8Array> {
  const wish = { method: 'POST', body: { format, side } };
  const response = await requireSuccess(await ask(`${pathOf(cardId)}/export-file`, wish));
  return new Uint8Array(await response.arrayBuffer());
}

export const editor = async (cardId: string) =>
  request<SessionReply>(`${pathOf(cardId)}/editor-session`);

/** Does one step of editing on the design that the phone has seen last. */
export const step = async (
  cardId: string,
  expectedEditRevision: number,
  operation: BcgEditorOperation,
) =>
  request<SessionReply>(`${pathOf(cardId)}/editor-session`, 'POST', {
    expectedEditRevision,
    operation,
  });

/** Makes what was edited a new version of the card. */
export const save = async (cardId: string, expectedEditRevision: number) =>
  request<CardReply & SessionReply>(`${pathOf(cardId)}/editor-commit`, 'POST', {
    expectedEditRevision,
  });

export const analyze = async (cardId: string) =>
  request<Partial<BcgCardAnalysis>>(`${pathOf(cardId)}/analyze`);

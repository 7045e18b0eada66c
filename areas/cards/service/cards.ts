/*
 * Turns what a person does with their own cards into requests through askCards, whose promises go
 * back to the caller. Calls that change a stored card send the version the caller last saw as
 * expectedVersion, so callers should keep the record from the latest answer. Editing counts apart
 * from that: editor opens a session by card id, then step and save send expectedEditRevision
 * instead.
 */
import type { BcgCardDocument, CardSide } from '@/contract/cards/document';
import type { BcgEditorOperation } from '@/contract/cards/editor';
import * as paths from '@/contract/cards/paths';
import { type BcgCardRecord, newCardHeader } from '@/contract/cards/records';
import { askCards } from './transport';

export const listCards = () => askCards(paths.listCards);

/**
 * Carries the id in a header, so createCard can send the design itself as the whole body.
 */
const named = (newId = '') => ({ headers: { [newCardHeader]: newId } });

export const createCard = (document: BcgCardDocument, newId?: string) =>
  askCards(paths.createCard, document, named(newId));

export const duplicateCard = (id: string, title: string, newId?: string) =>
  askCards(paths.duplicateCard, { id, title }, named(newId));

export const cardVersions = (id: string) => askCards(paths.cardVersions, { id });

export async function renameCard(card: BcgCardRecord, newTitle: string): Promise<void> {
  // Trimming comes before measuring, so a title of blanks counts as empty and blanks around 100
  // characters do no harm.
  const title = newTitle.trim();
  if (!title || title.length > 100) {
    throw new Error('Card name must be between 1 and 100 characters');
  }
  const { id, version: expectedVersion, design } = card;
  // The request replaces the whole design, so the other fields come from the record passed in. The
  // title is spread last to win over design.title.
  await askCards(paths.replaceDesign, { id, expectedVersion, document: { ...design, title } });
}

export const archiveCard = ({ id, version }: BcgCardRecord) =>
  askCards(paths.archiveCard, { id, expectedVersion: version });

export const publishCard = (id: string, expectedVersion: number) =>
  askCards(paths.publishCard, { id, expectedVersion });

export const revokePublishedCard = ({ id, version }: BcgCardRecord) =>
  askCards(paths.revokeCard, { id, expectedVersion: version });

/** The card as a file, from the design that was saved last. */
export const download = async (id: string, format: 'png' | 'pdf', side: CardSide | 'both') =>
  (await askCards(paths.exportFile, { id, format, side })).bytes;

export const editor = (id: string) => askCards(paths.editorSession, { id });

/** Does one step of editing on the design that the phone has seen last. */
export const step = (id: string, expectedEditRevision: number, operation: BcgEditorOperation) =>
  askCards(paths.editorStep, { id, expectedEditRevision, operation });

/** Makes what was edited a new version of the card. */
export const save = (id: string, expectedEditRevision: number) =>
  askCards(paths.editorCommit, { id, expectedEditRevision });

export const analyze = (id: string) => askCards(paths.analyzeCard, { id });

/*
 * Connects the paths of the card service with the functions that do the work. Each handler takes
 * the person from the request's context and passes it on as the owner. Where a function knows only
 * the card's id, such as listVersions or readSession, the handler calls findCard or a writing
 * function with the owner first. Some answers use the saved design and others the one being
 * edited, so the choice between findCard and editedDesign matters.
 */
import * as paths from '../../../contract/cards/paths';
import { assetKindHeader, newCardHeader } from '../../../contract/cards/records';
import { readAll } from '../../hosted/uploads';
import type { Answer } from '../answer';
import type { Backend } from '../area';
import { analyzeCard } from './analysis/analyzeCard';
import { attachAsset, findAsset, storeAsset } from './assets';
import { archiveCard, createCard, findCard, listCards, listVersions } from './cardStore';
import { cutTitle } from './editing/applyOperation';
import { drawn } from './rendering/drawn';
import { renderedCard } from './rendering/renderedCard';
import { commit, editedDesign, readSession, replaceDesign, step } from './sessionStore';

/** The card service: making and editing cards. */
export function answerCards(answer: Answer, { database }: Backend): void {
  answer(paths.listCards, async (_request, { me }) => ({ cards: await listCards(database, me) }));
  answer(paths.createCard, async (design, { me, header }) => ({
    card: await createCard(database, me, design, header(newCardHeader)),
  }));
  answer(paths.replaceDesign, async ({ id, expectedVersion, document }, { me }) => ({
    card: await replaceDesign(database, me, id, expectedVersion, document),
  }));
  answer(paths.archiveCard, async ({ id, expectedVersion }, { me }) =>
    archiveCard(database, me, id, expectedVersion),
  );
  // The copy starts from the design as it is being edited, unsaved steps included. A title that
  // cutTitle leaves empty falls back to the original's.
  answer(paths.duplicateCard, async ({ id, title }, { me, header }) => {
    const design = await editedDesign(database, me, id);
    const copy = { ...design, title: cutTitle(title) || design.title };
    return { card: await createCard(database, me, copy, header(newCardHeader)) };
  });
  answer(paths.cardVersions, async ({ id }, { me }) => {
    await findCard(database, me, id);
    return { versions: await listVersions(database, id) };
  });
  // Exports show the saved design, so steps that aren't committed don't appear in the file.
  answer(paths.exportFile, async ({ id, format, side }, { me }) => {
    const { design } = await findCard(database, me, id);
    return renderedCard(database, me, design, format, side);
  });

  answer(paths.editorSession, async ({ id }, { me }) => {
    await findCard(database, me, id);
    return { session: await readSession(database, id) };
  });
  answer(paths.editorStep, async ({ id, expectedEditRevision, operation }, { me }) => ({
    session: await step(database, me, id, expectedEditRevision, { ...operation }),
  }));
  // The session is read after the commit, so that its dirty flag is measured against the new
  // design.
  answer(paths.editorCommit, async ({ id, expectedEditRevision }, { me }) => {
    const card = await commit(database, me, id, expectedEditRevision);
    return { card, session: await readSession(database, id) };
  });
  // The analysis looks at the edited design, before it is saved.
  answer(paths.analyzeCard, async ({ id }, { me }) =>
    analyzeCard(await editedDesign(database, me, id)),
  );

  answer(paths.storeAsset, async (_request, { me, file, header }) => {
    const kind = header(assetKindHeader) || 'logo';
    const bytes = await readAll(file.content);
    return { asset: { id: await storeAsset(database, me, file.type, kind, bytes) } };
  });
  answer(paths.asset, async ({ id }, { me }) => {
    const { bytes, contentType } = await findAsset(database, me, id);
    return { bytes, type: contentType };
  });
  // It waits in the same queue as the person's exports, one drawing at a time.
  answer(paths.assetPalette, async ({ id }, { me }) =>
    drawn(me, 'palette', await findAsset(database, me, id)),
  );
  answer(paths.attachAsset, async ({ id, assetId, purpose }, { me }) => {
    await findCard(database, me, id);
    await attachAsset(database, me, id, assetId, purpose);
  });
}

/*
 * Keeps the editing of a card apart from the card itself: a list of whole designs, a cursor on the
 * present one and a clipboard. A step loads this state, works out the next in memory and writes it
 * back if the revision hasn't moved meanwhile. Committing copies the design at the cursor into the
 * card and its versions; replacing puts a given design into the history first and then commits it.
 * The card's version and the edit revision are separate counters.
 */
import { checkCardDocument } from '../../../contract/cards/checkDocument';
import type { BcgCardDocument, BcgCardElement } from '../../../contract/cards/document';
import type { BcgEditorSession } from '../../../contract/cards/editor';
import type { BcgCardRecord } from '../../../contract/cards/records';
import type { Fields } from '../../../contract/fields';
import { Refusal } from '../area';
import {
  checked,
  type Database,
  findCard,
  outdated,
  requireOwnAssets,
  unknownCard,
} from './cardStore';
import { applyOperation, cutTitle } from './editing/applyOperation';

interface StoredSession {
  editRevision: number;
  history: BcgCardDocument[];
  /**
   * The place of the present design in the history; what lies behind it can be redone.
   */
  cursor: number;
  clipboard: BcgCardElement[];
}

/** Steps that can be undone, and the design before them. */
const longestHistory = 50;

const documentOf = ({ history, cursor }: StoredSession) => history[cursor] as BcgCardDocument;

async function readStored(database: Database, cardId: string): Promise<StoredSession> {
  const [stored] = await database.query<StoredSession>(
    `select edit_revision as "editRevision", history, cursor, clipboard
     from bcg_editor_sessions where card_id = $1`,
    [cardId],
  );
  if (!stored) throw unknownCard();
  return stored;
}

/** The design as its owner edits it, saved or not. */
export async function editedDesign(database: Database, owner: string, cardId: string) {
  await findCard(database, owner, cardId);
  return documentOf(await readStored(database, cardId));
}

/**
 * It doesn't ask whose card it is, so callers must have checked the owner before.
 */
export async function readSession(database: Database, cardId: string): Promise<BcgEditorSession> {
  const { history, clipboard, ...stored } = await readStored(database, cardId);
  const [state] = await database.query<{ dirty: boolean }>(
    `select history -> cursor is distinct from design as dirty
     from bcg_editor_sessions join bcg_cards on id = card_id where card_id = $1`,
    [cardId],
  );
  // The empty objects keep length and places: three designs with the cursor at 1 give {}, {
  // document }, {}.
  return {
    ...stored,
    dirty: state?.dirty ?? false,
    // Phones only show the present one, and ask again when they go back.
    history: history.map((document, place) => (place === stored.cursor ? { document } : {})),
    ...(clipboard.length && { clipboard }),
  };
}

/** Does one step of editing. Whoever didn't see the newest design is refused. */
export async function step(
  database: Database,
  owner: string,
  cardId: string,
  expectedRevision: unknown,
  operation: Fields,
): Promise<BcgEditorSession> {
  await findCard(database, owner, cardId);
  const stored = await readStored(database, cardId);
  // This refuses early. The same condition in the update below catches a step that was written
  // after the read.
  if (stored.editRevision !== expectedRevision) throw outdated();
  const next = after(stored, operation);
  // The design that results is checked, so an undo or redo goes through this as well.
  await requireOwnAssets(database, owner, documentOf(next));
  const written = await database.query(
    `update bcg_editor_sessions
     set edit_revision = $3, history = $4, cursor = $5, clipboard = $6
     where card_id = $1 and edit_revision = $2 returning card_id`,
    [
      cardId,
      expectedRevision,
      next.editRevision,
      JSON.stringify(next.history),
      next.cursor,
      JSON.stringify(next.clipboard),
    ],
  );
  if (!written.length) throw outdated();
  return readSession(database, cardId);
}

function after(stored: StoredSession, operation: Fields): StoredSession {
  const { action } = operation;
  const editRevision = stored.editRevision + 1;
  if (action === 'undo' || action === 'redo') {
    const cursor = stored.cursor + (action === 'undo' ? -1 : 1);
    // Before the first and after the last design there is no entry, which ends undo and redo.
    if (!stored.history[cursor]) {
      throw new Refusal(422, 'refused', `There is nothing to ${action}.`);
    }
    return { ...stored, editRevision, cursor };
  }
  const { document, clipboard } = checked(() =>
    applyOperation(documentOf(stored), stored.clipboard, operation),
  );
  // Copying changes no design, so the history, the cursor and the revision stay as they are.
  if (action === 'copy') return { ...stored, clipboard };
  // A new step drops what could be redone: with four designs and the cursor at 1, two stay, the
  // new one follows and the cursor becomes 2. Beyond the limit the oldest falls out.
  const history = [...stored.history.slice(0, stored.cursor + 1), document].slice(-longestHistory);
  return { editRevision, history, cursor: history.length - 1, clipboard };
}

/** Makes the edited design a version of the card. */
export async function commit(
  database: Database,
  owner: string,
  cardId: string,
  expectedRevision: unknown,
): Promise<BcgCardRecord> {
  await findCard(database, owner, cardId);
  // One statement raises the version and records it, so neither happens without the other. With an
  // outdated revision the update finds no row, and nothing is inserted.
  const saved = await database.query(
    `with card as (
       update bcg_cards set version = version + 1, design = history -> cursor
       from bcg_editor_sessions where card_id = id and id = $1 and edit_revision = $2
       returning id, version, design
     )
     insert into bcg_card_versions (card_id, version, design) select id, version, design from card
     returning card_id`,
    [cardId, expectedRevision],
  );
  if (!saved.length) throw outdated();
  return findCard(database, owner, cardId);
}

/** Writes a whole design over the card, and into its history of editing. */
export async function replaceDesign(
  database: Database,
  owner: string,
  cardId: string,
  expectedVersion: unknown,
  given: unknown,
): Promise<BcgCardRecord> {
  if ((await findCard(database, owner, cardId)).version !== expectedVersion) throw outdated();
  const design = checked(() => checkCardDocument(given));
  design.title = cutTitle(design.title);
  await requireOwnAssets(database, owner, design);
  const stored = await readStored(database, cardId);
  const history = [...stored.history.slice(0, stored.cursor + 1), design].slice(-longestHistory);
  const written = await database.query(
    `update bcg_editor_sessions set edit_revision = edit_revision + 1, history = $3, cursor = $4
     where card_id = $1 and edit_revision = $2 returning card_id`,
    [cardId, stored.editRevision, JSON.stringify(history), history.length - 1],
  );
  // Otherwise the step that another phone has just taken would become the card.
  if (!written.length) throw outdated();
  // This is the revision just written, for example 8 after 7. A step that gets in between makes it
  // 9, and the commit is refused.
  return commit(database, owner, cardId, stored.editRevision + 1);
}

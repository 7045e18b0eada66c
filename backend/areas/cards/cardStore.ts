import { randomUUID } from 'node:crypto';

import { CardFault, checkCardDocument } from '../../../contract/cards/checkDocument';
import { BCG_ID_PATTERN, type BcgCardDocument } from '../../../contract/cards/document';
import type { BcgCardRecord, BcgCardVersion } from '../../../contract/cards/records';
import { isoTime } from '../account/session';
import { type Backend, Refusal } from '../area';
import { cutTitle } from './editing/applyOperation';

export type Database = Backend['database'];

/** What an answer tells of a card. */
export const cardRecord = `id, design ->> 'title' as title, status, version, design`;

/** Somebody else's card is as unknown as one that never was. */
export const unknownCard = () => new Refusal(404, 'no_card', 'This business card was not found.');

export const outdated = () =>
  new Refusal(
    409,
    'outdated',
    'This card was changed on another phone. Look at the newest design and try again.',
  );

/** Turns the complaint about a design into an answer that can be shown. */
export function checked<Result>(check: () => Result): Result {
  try {
    return check();
  } catch (error) {
    if (error instanceof CardFault) throw new Refusal(422, 'invalid_card', error.message);
    throw error;
  }
}

export const listCards = (database: Database, owner: string) =>
  database.query<BcgCardRecord>(
    `select ${cardRecord} from bcg_cards
     where owner_id = $1 and archived_at is null order by created_at desc`,
    [owner],
  );

export async function findCard(database: Database, owner: string, id: string) {
  const [card] = await database.query<BcgCardRecord>(
    `select ${cardRecord} from bcg_cards where id = $1 and owner_id = $2 and archived_at is null`,
    [id, owner],
  );
  if (!card) throw unknownCard();
  return card;
}

/**
 * Stores a new draft with its first version and the session that it is edited in. Returns the one that is there
 * if the phone has sent it before.
 */
export async function createCard(
  database: Database,
  owner: string,
  given: unknown,
  idOfPhone: string,
): Promise<BcgCardRecord> {
  const id = BCG_ID_PATTERN.test(idOfPhone) ? idOfPhone : randomUUID();
  const design = checked(() => checkCardDocument(given));
  design.title = cutTitle(design.title);
  await requireOwnAssets(database, owner, design);
  const [card] = await database.query<BcgCardRecord>(
    `with card as (
       insert into bcg_cards (id, owner_id, design) values ($1, $2, $3)
       on conflict (id) do nothing returning *
     ), version as (
       insert into bcg_card_versions (card_id, version, design) select id, version, design from card
     ), session as (
       insert into bcg_editor_sessions (card_id, history)
       select id, jsonb_build_array(design) from card
     )
     select ${cardRecord} from card`,
    [id, owner, design],
  );
  return card ?? findCard(database, owner, id);
}

/** Takes the card out of the library. A second request for it changes nothing. */
export async function archiveCard(
  database: Database,
  owner: string,
  id: string,
  expectedVersion: number,
): Promise<void> {
  const archived = await database.query(
    `update bcg_cards set archived_at = coalesce(archived_at, now())
     where id = $1 and owner_id = $2 and version = $3 returning id`,
    [id, owner, expectedVersion],
  );
  if (archived.length) return;
  await findCard(database, owner, id);
  throw outdated();
}

export const listVersions = (database: Database, cardId: string) =>
  database.query<BcgCardVersion>(
    `select version, design ->> 'title' as title, ${isoTime('saved_at')} as "savedAt"
     from bcg_card_versions where card_id = $1 order by version desc`,
    [cardId],
  );

const assetIdsOf = ({ faces }: BcgCardDocument): string[] =>
  [...faces.front.elements, ...faces.back.elements].flatMap((element) =>
    element.kind === 'image' ? element.assetId : [],
  );

/** A design may only show pictures that its owner has uploaded. */
export async function requireOwnAssets(
  database: Database,
  owner: string,
  design: BcgCardDocument,
): Promise<void> {
  const ids = [...new Set(assetIdsOf(design))];
  if (!ids.length) return;
  const found = await database.query(
    'select from bcg_assets where owner_id = $1 and id = any ($2)',
    [owner, ids],
  );
  if (found.length < ids.length) {
    throw new Refusal(404, 'no_asset', 'This picture was not found. Upload it again.');
  }
}

/** The pictures of a design, ready to stand inside a drawing. */
export async function imageUrisOf(database: Database, design: BcgCardDocument) {
  const rows = await database.query<{ id: string; uri: string }>(
    `select id, 'data:' || content_type || ';base64,'
       || translate(encode(bytes, 'base64'), E'\\n', '') as uri
     from bcg_assets where id = any ($1)`,
    [assetIdsOf(design)],
  );
  return Object.fromEntries(rows.map(({ id, uri }) => [id, uri]));
}

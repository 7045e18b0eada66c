/*
 * Pictures are kept in bcg_assets under their owner, and reading one needs the owner's id as well
 * as its own. An upload passes its checks before anything is inserted. Attaching goes through
 * findAsset first, so an id that the owner does not have ends in a 404 before a link to the card
 * is written.
 */
import {
  assetKinds,
  type ImageType,
  imageTypes,
  mostImageBytes,
} from '../../../contract/cards/records';
import { Refusal } from '../area';
import type { Database } from './cardStore';

/** How files of each type begin; a WebP file names itself after its length. */
const signatures: Record<ImageType, (bytes: Buffer) => boolean> = {
  'image/png': (bytes) => bytes.subarray(0, 8).toString('latin1') === '\x89PNG\r\n\x1a\n',
  'image/jpeg': (bytes) => bytes.subarray(0, 3).toString('latin1') === '\xff\xd8\xff',
  'image/webp': (bytes) => /^RIFF.{4}WEBP/s.test(bytes.subarray(0, 12).toString('latin1')),
};

const refuse = (message: string) => new Refusal(422, 'invalid_image', message);

export async function storeAsset(
  database: Database,
  owner: string,
  contentType: string,
  kind: string,
  bytes: Buffer,
): Promise<string> {
  // The match is exact, so "IMAGE/PNG" is refused. It also narrows the text to an ImageType, which
  // the lookup in signatures needs further down.
  const type = imageTypes.find((name) => name === contentType);
  if (!type) throw refuse('Only PNG, JPEG and WebP are supported');
  if (bytes.length > mostImageBytes) throw refuse('Image must be below 10 MiB');
  // A file shorter than its signature, even an empty one, does not match and is refused.
  if (!signatures[type](bytes))
    throw refuse('This file is not a picture of the type that it says.');
  if (!assetKinds.some((name) => name === kind))
    throw refuse('This use of a picture is not known.');
  const [asset] = await database.query<{ id: string }>(
    `insert into bcg_assets (owner_id, kind, content_type, bytes) values ($1, $2, $3, $4)
     returning id`,
    [owner, kind, type, bytes],
  );
  return asset?.id ?? '';
}

export interface Asset {
  contentType: string;
  bytes: Uint8Array;
}

export async function findAsset(database: Database, owner: string, id: string): Promise<Asset> {
  const [asset] = await database.query<Asset>(
    `select content_type as "contentType", bytes from bcg_assets where id = $1 and owner_id = $2`,
    [id, owner],
  );
  if (!asset) throw new Refusal(404, 'no_asset', 'This picture was not found. Upload it again.');
  return asset;
}

export async function attachAsset(
  database: Database,
  owner: string,
  cardId: string,
  assetId: string,
  purpose: string,
): Promise<void> {
  await findAsset(database, owner, assetId);
  // A picture is linked to a card once. Attaching it again with another purpose replaces the
  // purpose instead of failing on the key.
  await database.query(
    `insert into bcg_card_assets (card_id, asset_id, purpose) values ($1, $2, $3)
     on conflict (card_id, asset_id) do update set purpose = excluded.purpose`,
    [cardId, assetId, purpose],
  );
}

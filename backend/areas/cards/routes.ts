import { type Context, Hono } from 'hono';
import { compress } from 'hono/compress';

import { BCG_ID_PATTERN, type CardSide, cardSides } from '../../../contract/cards/document';
import { assetKindHeader } from '../../../contract/cards/records';
import { fieldsOf } from '../../../contract/fields';
import { requireSession, type SignedIn } from '../account/session';
import { type Backend, Refusal } from '../area';
import { analyzeCard } from './analysis/analyzeCard';
import { findAsset, paletteOf, storeAsset } from './assets';
import {
  archiveCard,
  createCard,
  findCard,
  imageUrisOf,
  listCards,
  listVersions,
} from './cardStore';
import { cutTitle } from './editing/applyOperation';
import { renderPdf, renderPng } from './rendering/render';
import { commit, readSession, replaceDesign, step } from './sessionStore';

type Request = Context<SignedIn>;

const bodyOf = async (context: Request) => fieldsOf(await context.req.json().catch(() => null));
const me = (context: Request) => context.get('session').userId;

/** The id in the path. What can't be one is unknown. */
function idOf(context: Request): string {
  const id = context.req.param('id') ?? '';
  if (!BCG_ID_PATTERN.test(id)) throw new Refusal(404, 'not_found', 'This was not found.');
  return id;
}

/** The card service, as the app asks for it below its own address. */
export function cardRoutes({ database }: Backend): Hono<SignedIn> {
  const router = new Hono<SignedIn>();
  router.use(requireSession(database));
  // A session holds dozens of designs that are almost alike.
  router.use(compress());
  const ownCard = (context: Request) => findCard(database, me(context), idOf(context));

  router.get('/cards', async (context) =>
    context.json({ cards: await listCards(database, me(context)) }),
  );
  router.post('/cards', async (context) =>
    context.json({ card: await createCard(database, me(context), await bodyOf(context)) }),
  );
  router.patch('/cards/:id', async (context) => {
    const { expectedVersion, document } = await bodyOf(context);
    const id = idOf(context);
    const card = await replaceDesign(database, me(context), id, expectedVersion, document);
    return context.json({ card });
  });
  router.delete('/cards/:id', async (context) => {
    const expectedVersion = Number(context.req.query('expectedVersion'));
    await archiveCard(database, me(context), idOf(context), expectedVersion);
    return context.json({});
  });
  router.post('/cards/:id/duplicate', async (context) => {
    const { design, title } = await ownCard(context);
    const wanted = cutTitle(String((await bodyOf(context)).title ?? ''));
    const copy = { ...design, title: wanted || title };
    return context.json({ card: await createCard(database, me(context), copy) });
  });
  router.get('/cards/:id/versions', async (context) => {
    const { id } = await ownCard(context);
    return context.json({ versions: await listVersions(database, id) });
  });

  router.get('/cards/:id/editor-session', async (context) => {
    const { id } = await ownCard(context);
    return context.json({ session: await readSession(database, id) });
  });
  router.post('/cards/:id/editor-session', async (context) => {
    const { expectedEditRevision, operation } = await bodyOf(context);
    const fields = fieldsOf(operation);
    const owner = me(context);
    const session = await step(database, owner, idOf(context), expectedEditRevision, fields);
    return context.json({ session });
  });
  router.post('/cards/:id/editor-commit', async (context) => {
    const { expectedEditRevision } = await bodyOf(context);
    const card = await commit(database, me(context), idOf(context), expectedEditRevision);
    return context.json({ card, session: await readSession(database, card.id) });
  });
  router.get('/cards/:id/analyze', async (context) =>
    context.json(analyzeCard((await ownCard(context)).design)),
  );

  router.post('/cards/:id/export-file', async (context) => {
    const { design } = await ownCard(context);
    const { format, side } = await bodyOf(context);
    const sides = cardSides.filter((name) => name === side || side === 'both');
    const [first] = sides;
    if (!first) throw new Refusal(422, 'no_side', 'Choose a side of the card.');
    const images = await imageUrisOf(database, design);
    const isPdf = format === 'pdf';
    const file = isPdf
      ? await renderPdf(design, sides, images)
      : await renderPng(design, first as CardSide, images);
    const type = isPdf ? 'application/pdf' : 'image/png';
    return context.body(new Uint8Array(file), 200, { 'content-type': type });
  });

  router.post('/assets', async (context) => {
    const bytes = Buffer.from(await context.req.arrayBuffer());
    const type = context.req.header('content-type') ?? '';
    const kind = context.req.header(assetKindHeader) ?? 'logo';
    const id = await storeAsset(database, me(context), type, kind, bytes);
    return context.json({ asset: { id } });
  });
  router.get('/assets/:id', async (context) => {
    const { bytes, contentType } = await findAsset(database, me(context), idOf(context));
    return context.body(new Uint8Array(bytes), 200, { 'content-type': contentType });
  });
  router.get('/assets/:id/palette', async (context) =>
    context.json(paletteOf(await findAsset(database, me(context), idOf(context)))),
  );
  router.post('/cards/:id/assets', async (context) => {
    const { id } = await ownCard(context);
    const { assetId, purpose } = await bodyOf(context);
    await findAsset(database, me(context), String(assetId));
    await database.query(
      `insert into bcg_card_assets (card_id, asset_id, purpose) values ($1, $2, $3)
       on conflict (card_id, asset_id) do update set purpose = excluded.purpose`,
      [id, assetId, String(purpose ?? '')],
    );
    return context.json({});
  });
  return router;
}

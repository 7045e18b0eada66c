import { type Context, Hono } from 'hono';
import { compress } from 'hono/compress';

import * as paths from '../../../contract/cards/paths';
import { assetKindHeader } from '../../../contract/cards/records';
import { fieldsOf } from '../../../contract/fields';
import { requireSession, type SignedIn } from '../account/session';
import type { Backend } from '../area';
import { answerSignedIn, readRequest } from '../request';
import { analyzeCard } from './analysis/analyzeCard';
import { attachAsset, findAsset, paletteOf, storeAsset } from './assets';
import { archiveCard, createCard, findCard, listCards, listVersions } from './cardStore';
import { cutTitle } from './editing/applyOperation';
import { renderedCard } from './rendering/renderedCard';
import { idOf } from './requestId';
import { commit, readSession, replaceDesign, step } from './sessionStore';
import { addSharingRoutes } from './sharingRoutes';

/** The card service, as the app asks for it below its own address. */
export function cardRoutes({ database }: Backend): Hono {
  const router = new Hono();
  // A session holds dozens of designs that are almost alike.
  router.use(compress());
  const answer = answerSignedIn(router, database);

  answer(paths.listCards, async ({ me }) => ({ cards: await listCards(database, me) }));
  answer(paths.createCard, async ({ me, fields }) => ({
    card: await createCard(database, me, fields),
  }));
  answer(paths.replaceDesign, async (request) => {
    const { expectedVersion, document } = request.fields;
    const id = idOf(request);
    return { card: await replaceDesign(database, request.me, id, expectedVersion, document) };
  });
  answer(paths.archiveCard, async (request) => {
    const expectedVersion = Number(request.fields.expectedVersion);
    await archiveCard(database, request.me, idOf(request), expectedVersion);
    return {};
  });
  answer(paths.duplicateCard, async (request) => {
    const { design, title } = await findCard(database, request.me, idOf(request));
    const copy = { ...design, title: cutTitle(request.text('title')) || title };
    return { card: await createCard(database, request.me, copy) };
  });
  answer(paths.cardVersions, async (request) => {
    const { id } = await findCard(database, request.me, idOf(request));
    return { versions: await listVersions(database, id) };
  });

  answer(paths.editorSession, async (request) => {
    const { id } = await findCard(database, request.me, idOf(request));
    return { session: await readSession(database, id) };
  });
  answer(paths.editorStep, async (request) => {
    const { expectedEditRevision, operation } = request.fields;
    const fields = fieldsOf(operation);
    const id = idOf(request);
    return { session: await step(database, request.me, id, expectedEditRevision, fields) };
  });
  answer(paths.editorCommit, async (request) => {
    const { expectedEditRevision } = request.fields;
    const card = await commit(database, request.me, idOf(request), expectedEditRevision);
    return { card, session: await readSession(database, card.id) };
  });
  answer(paths.analyzeCard, async (request) =>
    analyzeCard((await findCard(database, request.me, idOf(request))).design),
  );

  answer(paths.assetPalette, async (request) =>
    paletteOf(await findAsset(database, request.me, idOf(request))),
  );
  answer(paths.attachAsset, async (request) => {
    const { id } = await findCard(database, request.me, idOf(request));
    await attachAsset(database, request.me, id, request.text('assetId'), request.text('purpose'));
    return {};
  });

  const signedIn = requireSession(database);
  router.post(paths.assets, signedIn, async (context) => {
    const bytes = Buffer.from(await context.req.arrayBuffer());
    const type = context.req.header('content-type') ?? '';
    const kind = context.req.header(assetKindHeader) ?? 'logo';
    const id = await storeAsset(database, context.get('session').userId, type, kind, bytes);
    return context.json({ asset: { id } });
  });
  router.get(paths.asset, signedIn, async (context) => {
    const request = await readRequest<{ id: string }>(context);
    const { bytes, contentType } = await findAsset(database, request.me, idOf(request));
    return context.body(new Uint8Array(bytes), 200, { 'content-type': contentType });
  });
  router.post(paths.exportFile, signedIn, (context) => exportFile(database, context));
  addSharingRoutes(router, database);
  return router;
}

async function exportFile(database: Backend['database'], context: Context<SignedIn>) {
  const request = await readRequest<{ id: string; format: string; side: string }>(context);
  const { design } = await findCard(database, request.me, idOf(request));
  const [format, side] = [request.text('format'), request.text('side')];
  const { file, type } = await renderedCard(database, design, format, side);
  return context.body(file, 200, { 'content-type': type });
}

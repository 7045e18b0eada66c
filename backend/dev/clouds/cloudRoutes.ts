/*
 * Answers the requests that the app would send to Google Drive and OneDrive, each in that cloud's
 * own form. Both sets of routes find the person's folder from the access token and leave listing,
 * reading and uploading to the same `CloudFiles`. An upload takes two steps: the first names the
 * file and returns an address, and the pieces are then put to that address until the file is
 * whole.
 */
import { type Context, Hono } from 'hono';

import { Refusal } from '../../areas/area';
import type { Files } from '../../hosted/storage/files';
import type { Vault } from '../../hosted/vault';
import { type CloudName, emailOf, issueToken, readToken } from './accounts';
import { CloudFiles, type CloudFolder } from './cloudFiles';
import { signInRoutes } from './signIn';

/** Takes the place of Google Drive and OneDrive, in what the app asks of them. */
export function cloudRoutes(vault: Vault, storage: Files): Hono {
  // One instance for all requests, because it remembers the uploads between their pieces.
  const files = new CloudFiles(storage);
  const router = new Hono();
  // Turns refusals from any of the routes below into JSON with the error's code and message. Other
  // errors are thrown on.
  router.onError((error, context) => {
    if (!(error instanceof Refusal)) throw error;
    const { code, message, status } = error;
    return context.json({ error: { code, message } }, status);
  });
  router.route('/google/oauth', signInRoutes(vault, 'google'));
  router.route('/google', googleRoutes(vault, files));
  router.route('/microsoft/oauth', signInRoutes(vault, 'microsoft'));
  router.route('/microsoft', microsoftRoutes(vault, files));
  return router;
}

/**
 * The folder follows from the token and not from anything else in the request. A token of the
 * other cloud is refused with a 401.
 */
function folderOf(vault: Vault, cloud: CloudName, context: Context): CloudFolder {
  const [, token = ''] = /^Bearer (.+)$/.exec(context.req.header('authorization') ?? '') ?? [];
  return { cloud, email: emailOf(vault, cloud, token) };
}

/**
 * The app calls these addresses as they are, so they have to be complete. They hold only while the
 * routes are mounted under `/clouds`.
 */
const addressOf = (context: Context, path: string) =>
  `${new URL(context.req.url).origin}/clouds/${path}`;

function googleRoutes(vault: Vault, files: CloudFiles): Hono {
  const router = new Hono();
  const folder = (context: Context) => folderOf(vault, 'google', context);

  router.get('/userinfo', (context) => {
    const { email } = folder(context);
    return context.json({ sub: email, email, name: email.split('@')[0] });
  });

  // The title is the id, which stays the same when the content is replaced.
  router.get('/drive/files', async (context) => {
    // Drive writes sizes as strings, so the number is converted; OneDrive's answer below keeps it
    // a number.
    const found = await files.list(folder(context));
    return context.json({
      files: found.map(({ title, metadata, updated_at }) => ({
        id: title,
        size: String(metadata.size),
        modifiedTime: updated_at,
      })),
    });
  });
  router.get('/drive/files/:id', async (context) =>
    context.body(await files.read(folder(context), context.req.param('id'))),
  );

  // Serves new files and replacements alike. The answer has no body: its `location` header tells
  // where the pieces go.
  const startUpload = (context: Context, title: string) => {
    const upload = files.startUpload(folder(context), title);
    return context.body(null, 200, { location: addressOf(context, `google/uploads/${upload}`) });
  };
  router.post('/upload/files', async (context) =>
    startUpload(context, (await context.req.json<{ name: string }>()).name),
  );
  // The id is the title, so the upload ends under the same name and replaces that file.
  router.patch('/upload/files/:id', (context) => startUpload(context, context.req.param('id')));
  router.put('/uploads/:id', async (context) => {
    // The piece names neither folder nor title, as the upload has kept both since its start.
    const whole = await files.takePiece(context);
    // In Google's uploads, 308 asks for the next piece.
    if (!whole) return new Response(null, { status: 308 });
    return context.json({ id: whole.title, modifiedTime: whole.updated_at });
  });
  return router;
}

/** The path of a file in the app's folder, as OneDrive writes it: `approot:/Backup.json`. */
const inAppFolder = '/graph/me/drive/special/:path{approot:.+}';

function microsoftRoutes(vault: Vault, files: CloudFiles): Hono {
  const router = new Hono();
  const folder = (context: Context) => folderOf(vault, 'microsoft', context);
  // `approot:/Backup.json:/createUploadSession` splits at its colons into `approot`,
  // `/Backup.json` and `/createUploadSession`. The second part without its slash is the title,
  // `Backup.json`.
  const titleOf = (context: Context) => context.req.param('path')?.split(':')[1]?.slice(1) ?? '';

  router.get('/graph/me', (context) => {
    const { email } = folder(context);
    const displayName = email.split('@')[0];
    return context.json({ id: email, displayName, mail: null, userPrincipalName: email });
  });

  router.get(inAppFolder, async (context) => {
    const owner = folder(context);
    // Comes before the link, so a missing file gets a 404 and no link is issued for it.
    const { title, metadata, updated_at } = await files.find(owner, titleOf(context));
    // Valid for one minute. Its use is `download`, so it isn't accepted as an access token.
    const link = { ...owner, use: 'download', validUntil: Date.now() + 60_000 } as const;
    // The title is encoded because a space, a slash or a question mark in it would break the path.
    const address = `microsoft/downloads/${issueToken(vault, link)}/${encodeURIComponent(title)}`;
    return context.json({
      id: title,
      size: metadata.size,
      lastModifiedDateTime: updated_at,
      '@microsoft.graph.downloadUrl': addressOf(context, address),
    });
  });
  // Whoever has the link may read the file.
  router.get('/downloads/:link/:title', async (context) => {
    const { link, title } = context.req.param();
    // The link itself tells the folder, so this request needs no authorization header.
    const owner = readToken(vault, link, 'microsoft', 'download');
    return context.body(await files.read(owner, title));
  });

  router.post(inAppFolder, (context) => {
    // The pattern matches any path below `approot`, so the ending has to be checked here.
    if (!context.req.path.endsWith(':/createUploadSession')) {
      throw new Refusal(400, 'invalidRequest', 'Files are uploaded in sessions.');
    }
    const upload = files.startUpload(folder(context), titleOf(context));
    return context.json({ uploadUrl: addressOf(context, `microsoft/uploads/${upload}`) });
  });
  router.put('/uploads/:id', async (context) => {
    const whole = await files.takePiece(context);
    // OneDrive's uploads answer 202 while pieces are missing and 201 for the whole file, where
    // Google's use 308 and 200.
    if (!whole) return context.json({}, 202);
    return context.json({ id: whole.title, lastModifiedDateTime: whole.updated_at }, 201);
  });
  return router;
}

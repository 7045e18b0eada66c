/*
 * Serves one page and a JSON interface to a set of panels: each has rows, and may have a file
 * reader and named actions. Every request first passes `requireThisMachine`; then `panelOf` picks
 * the panel by the id in the path, and the panel's own function works on the shared `backend`.
 * Refusals are thrown, as the router has no error handler of its own.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { Hono, type MiddlewareHandler } from 'hono';

import { fieldsOf } from '../../contract/fields';
import { type Backend, type DevPanel, Refusal } from '../areas/area';
import { cloudPanel } from './clouds/cloudPanel';
import { mailPanel } from './mailPanel';
import { isOnThisMachine } from './thisMachine';

/**
 * Read once, when the module loads, so a changed page shows only after a restart.
 */
const page = readFileSync(join(__dirname, 'devPage.html'), 'utf8');

/** The pushes that were sent. */
const pushPanel: DevPanel = {
  id: 'pushes',
  title: 'Push messages',
  hint: 'What the server sent to phones, the newest first.',
  rows: async ({ pushes }) =>
    pushes.list().map(({ id, sentAt, tokens, data, isUrgent, expiresAt }) => ({
      key: id,
      title: data.type ?? 'Without a type',
      details: [
        sentAt.toISOString(),
        `to ${tokens.length} phones`,
        ...(isUrgent ? ['urgent'] : []),
        ...(expiresAt ? [`until ${expiresAt.toISOString()}`] : []),
        JSON.stringify(data),
      ].join(' · '),
    })),
};

/**
 * This page can do everything, so websites in the same browser must not reach it: from their own
 * origin, by pointing their name to this machine (DNS rebinding), or in a frame.
 */
const requireThisMachine: MiddlewareHandler = async (context, next) => {
  // Without an Origin header the URL is checked twice. The origin `null`, as a sandboxed frame
  // sends it, is no URL and is refused.
  const askers = [context.req.url, context.req.header('origin') ?? context.req.url];
  if (!askers.every(isOnThisMachine)) {
    throw new Refusal(403, 'other_website', 'This page serves only the machine on which it runs.');
  }
  await next();
  context.header('content-security-policy', "frame-ancestors 'none'");
};

/** The database refuses with sentences, too. */
function refusalOf(error: unknown): unknown {
  const { code, message } = fieldsOf(error);
  return code === 'PT409' ? new Refusal(409, 'not_now', String(message)) : error;
}

/** The development page: simulates the outside world, and shows what the server sent there. */
export function devRoutes(areaPanels: DevPanel[], backend: Backend): Hono {
  // Of two panels with the same id the later one wins, so the three named here replace an area's.
  const panels = new Map(
    [...areaPanels, mailPanel, cloudPanel, pushPanel].map((panel) => [panel.id, panel]),
  );
  const panelOf = (id: string) => {
    const panel = panels.get(id);
    if (!panel) throw new Refusal(404, 'no_such_panel', 'There is no such panel.');
    return panel;
  };

  const router = new Hono();
  router.use(requireThisMachine);
  router.get('/', (context) => context.html(page));
  // The fixed paths must come before `/:panel`, or `panels` would be looked up as a panel's id and
  // answered with 404.
  router.get('/panels', (context) =>
    context.json([...panels.values()].map(({ id, title, hint }) => ({ id, title, hint }))),
  );
  router.get('/push-stream', (context) =>
    backend.pushes.stream(context, context.req.query('token') ?? ''),
  );
  router.get('/:panel', async (context) =>
    context.json(await panelOf(context.req.param('panel')).rows(backend)),
  );
  router.get('/:panel/file', async (context) => {
    const { readFile } = panelOf(context.req.param('panel'));
    // A panel without `readFile` and a key without a file both end in the 404. An empty buffer is
    // truthy, so an empty file is still sent.
    const content = await readFile?.(backend, context.req.query('key') ?? '');
    if (!content) throw new Refusal(404, 'no_such_file', 'There is no such file.');
    return context.body(new Uint8Array(content), 200, {
      'content-type': 'application/octet-stream',
    });
  });
  router.post('/:panel/:action', async (context) => {
    const { actions = {} } = panelOf(context.req.param('panel'));
    // Only own properties count: a plain lookup of `constructor` would find an inherited function
    // and call it.
    const action = Object.hasOwn(actions, context.req.param('action'))
      ? actions[context.req.param('action')]
      : undefined;
    if (!action) throw new Refusal(404, 'no_such_action', 'There is no such action.');
    const { key = '', text = '' } = await context.req.json<{ key?: string; text?: string }>();
    const { origin } = new URL(context.req.url);
    try {
      // An action without a result gives `null`, as JSON would drop an undefined field.
      const result = await action(backend, key, text, origin);
      return context.json({ ok: true, result: result ?? null });
    } catch (error) {
      throw refusalOf(error);
    }
  });
  return router;
}

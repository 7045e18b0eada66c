/*
 * Builds the Hono app that answers the server's plain HTTP requests. A request first passes the
 * handling of origins and the body limits, then reaches the hosted endpoints, the routes that the
 * areas add, the development tools or, last, the web app. Hono tries handlers in the order in
 * which they were added, so limits have to stay above the routes they protect and catch-alls below
 * them. What handlers throw ends in `answerError`, which turns it into JSON.
 */
import { join } from 'node:path';
import { type Context, Hono } from 'hono';
import { cors } from 'hono/cors';

import { fieldsOf } from '../contract/fields';
import { addressOf, answersOn } from './areas/answer';
import { type Area, type Backend, Refusal } from './areas/area';
import { cloudRoutes } from './dev/clouds/cloudRoutes';
import { devRoutes } from './dev/devRoutes';
import { paymentRoutes } from './dev/payments/paymentRoutes';
import type { Caller } from './hosted/database';
import { describeFailure, isUnreadable } from './hosted/failures';
import { functionRoutes } from './hosted/functions';
import { parseJson } from './hosted/json';
import { answerRest } from './hosted/rest/handler';
import { storageRoutes } from './hosted/storage/routes';
import { invitePage } from './invitePage';
import { atMost, bodyLimits, outsideLimits, usualBody } from './limits';
import type { MediaServer } from './media/mediaServer';
import { serveWebApp } from './webApp';

interface Parts {
  areas: Area[];
  backend: Backend;
  media: MediaServer;
}

const webAppDirectory = process.env.ORVANTA_WEB_DIRECTORY ?? join(__dirname, '../dist/web');

export function createRoutes({ areas, backend, media }: Parts): Hono {
  const { database, catalog, realtime } = backend;
  const app = new Hono();
  // With Expo's dev server, the app has another origin. Phones have none.
  const allowOrigin = cors({
    origin: (origin) => origin,
    exposeHeaders: ['content-range', 'date', 'etag', 'location', 'upload-offset'],
  });
  app.use((context, next) => (context.req.header('origin') ? allowOrigin(context, next) : next()));
  app.onError(answerError);
  for (const [paths, maxSize] of Object.entries(outsideLimits)) app.use(paths, atMost(maxSize));
  const ofStrangers = atMost(usualBody);
  // The limit depends on who asks: a request with a real session may send up to `maxSize`, another
  // one only `usualBody`. The session is looked up before anything here reads the body.
  for (const [paths, maxSize] of Object.entries(bodyLimits)) {
    const ofPeople = atMost(maxSize);
    app.use(paths, async (context, next) => {
      const isKnown = await database.isReal(callerOf(context));
      return (isKnown ? ofPeople : ofStrangers)(context, next);
    });
  }

  app.all('/rest/v1/:path{.+}', (context) =>
    answerRest(database, catalog, callerOf(context), context.req.raw, context.req.param('path')),
  );
  app.route('/storage/v1', storageRoutes(backend.files, callerOf));
  app.post('/realtime/v1/api/broadcast', async (context) => {
    const { messages } = fieldsOf(parseJson(await context.req.text()));
    // `messages` may be one message or a list: `[m].flat()` and `[[a, b]].flat()` both give a flat
    // list. They go out one after another, so if the second is refused, the first has already been
    // sent.
    for (const message of [messages].flat().map(fieldsOf)) {
      const { topic, event, payload } = message;
      const broadcast = { event: String(event), payload };
      await realtime.broadcastAs(callerOf(context), `realtime:${topic}`, broadcast);
    }
    return context.body(null, 202);
  });

  const answer = answersOn(app, database);
  for (const area of areas) area.answerPaths?.(answer, backend);

  app.route(
    '/functions/v1',
    functionRoutes((router) => {
      for (const area of areas) area.addFunctions?.(router, backend);
    }),
  );
  const api = new Hono();
  api.use(atMost(usualBody));
  for (const area of areas) area.addRoutes?.(api, backend);
  app.route('/api', api);
  // Has to follow the areas' routes, as it takes whatever they left. Without it, a GET for an
  // unknown endpoint would reach the web app's `*` below.
  app.all('/api/*', () => {
    throw new Refusal(404, 'no_such_endpoint', 'There is no such endpoint.');
  });

  app.route(
    '/dev',
    devRoutes(
      areas.flatMap((area) => area.panels ?? []),
      backend,
    ),
  );

  app.route('/clouds', cloudRoutes(backend.vault, backend.files));
  // Payment reports go through the app's own route without a network, so they meet the same limits
  // and error handling as a report from outside. `env` is passed on because the Node adapter keeps
  // the incoming message there.
  app.route(
    '/payments',
    paymentRoutes(backend, (report, { env }) =>
      app.request('/api/wallet/reports', { method: 'POST', body: JSON.stringify(report) }, env),
    ),
  );

  // The media client asks here why it couldn't connect.
  app.get('/rtc/validate', async (context) => {
    const isValid = await media.grantOf(context.req.query('access_token') ?? null);
    return isValid ? context.text('success') : context.text('The token is not valid.', 401);
  });
  // Keeps other GET requests under `/rtc/` from falling through to the web app.
  app.get('/rtc/*', (context) => context.notFound());

  app.get('/invite', invitePage);
  app.get('*', ...serveWebApp(webAppDirectory));
  return app;
}

function callerOf(context: Context): Caller {
  // The role is the same for everybody. What tells callers apart are the headers, with the session
  // in them, and the address.
  return { role: 'anon', headers: context.req.header(), address: addressOf(context) };
}

function answerError(error: Error, context: Context): Response {
  if (error instanceof Refusal) {
    const { status, code, message, details } = error;
    return context.json({ ok: false, code, error: message, ...details }, status);
  }
  if (isUnreadable(error)) {
    const message = 'The request could not be read.';
    return context.json({ ok: false, code: 'bad_request', error: message }, 400);
  }
  // The details of an unexpected failure only go to the log; the reply stays general.
  console.error(`${context.req.method} ${context.req.path} failed: ${describeFailure(error)}`);
  return context.json({ ok: false, code: 'internal', error: 'Something went wrong.' }, 500);
}

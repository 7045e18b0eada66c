/*
 * Starts the parts of the backend and joins them on one HTTP server. The database opens first,
 * because realtime, the catalog, pushes and files are built on it; the routes come last and get
 * the finished backend. Plain requests go to the Hono app, while upgrades to WebSockets are split
 * by path between realtime and calls. Stopping ends the sockets and the server before the database
 * that they use.
 */
import { randomBytes } from 'node:crypto';
import { once } from 'node:events';
import type { IncomingMessage, Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex } from 'node:stream';
import { createAdaptorServer } from '@hono/node-server';

import type { Area, Backend } from './areas/area';
import type { DataDirectory } from './dataDirectory';
import { MailService } from './dev/mailService';
import { Database } from './hosted/database';
import { Realtime } from './hosted/realtime/realtime';
import { Catalog } from './hosted/rest/catalog';
import { readSchema } from './hosted/schema/schema';
import { Files } from './hosted/storage/files';
import { Vault } from './hosted/vault';
import { MediaServer } from './media/mediaServer';
import { issueRoomToken } from './media/roomToken';
import { productSql } from './productSql';
import { PushService } from './pushes/pushService';
import { createRoutes } from './routes';

interface ServerOptions {
  areas: Area[];
  /** 0 for any free port. */
  port: number;
  data: DataDirectory;
  sql?: typeof productSql;
}

export interface LocalServer extends Backend {
  address: string;
  stop: () => Promise<void>;
}

/** Starts the whole server on one port. */
export async function startServer({
  areas,
  port,
  data,
  sql = productSql,
}: ServerOptions): Promise<LocalServer> {
  const database = await Database.open(data.database, readSchema(sql));
  const realtime = new Realtime(database);
  await realtime.start();

  // Issuing and checking room tokens share this secret. It is new at each start, so tokens from
  // before a restart no longer fit.
  const roomTokenSecret = randomBytes(32).toString('hex');
  const media = new MediaServer(roomTokenSecret, async ({ identity, room }) => {
    // A `select` without columns still returns one empty row if the condition holds, so the number
    // of rows is the answer.
    const sql = 'select where is_in_room($1, $2)';
    return (await database.query(sql, [identity, room])).length > 0;
  });
  const backend: Backend = {
    database,
    catalog: await Catalog.load(database),
    realtime,
    pushes: new PushService(database),
    mail: new MailService(),
    files: new Files(database, data.files),
    vault: new Vault(data.secretKey),
    issueRoomToken: (grant) => issueRoomToken(roomTokenSecret, grant),
    peopleInRooms: () => media.people(),
    transcribe: (room, words) => media.transcribe(room, words),
  };
  const app = createRoutes({ areas, backend, media });

  const server = createAdaptorServer({ fetch: app.fetch }) as Server;
  // Long, so that a busy server doesn't close a connection just as a client uses it again.
  server.keepAliveTimeout = 120_000;
  // Many pictures and films take longer than Node's five minutes on a slow line.
  server.requestTimeout = 3_600_000;
  // Node hands upgrades to this event instead of the request handler, so they pass none of Hono's
  // middleware, such as the body limits.
  server.on('upgrade', (request, socket, head) => {
    acceptSocket({ realtime, media }, request, socket, head);
  });
  // The port is only bound once `listening` fires. With port 0, `server.address()` can't tell the
  // chosen one before that.
  server.listen(port, '127.0.0.1');
  await once(server, 'listening');

  return {
    ...backend,
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    async stop() {
      media.stop();
      await realtime.stop();
      await close(server);
      await database.close();
      await data.release();
    },
  };
}

function acceptSocket(
  { realtime, media }: { realtime: Realtime; media: MediaServer },
  request: IncomingMessage,
  socket: Duplex,
  head: Buffer,
): void {
  // Without a listener, a client that disconnects early would end the process.
  socket.on('error', () => {});
  // The URL includes the query: `/rtc?access_token=a` has to become `/rtc` to match below.
  const path = request.url?.split('?')[0];
  if (path === '/realtime/v1/websocket') realtime.accept(request, socket, head);
  else if (path === '/rtc') void media.accept(request, socket, head);
  else socket.end('HTTP/1.1 404 Not Found\r\n\r\n');
}

async function close(server: Server): Promise<void> {
  // Listens before closing, so that the event can't be missed. `close` alone waits for requests
  // that are still running, so their connections are ended too. That doesn't reach upgraded
  // sockets, which is why realtime and media have to stop earlier.
  const closed = once(server, 'close');
  server.close();
  server.closeAllConnections();
  await closed;
}

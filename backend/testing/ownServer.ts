import { fork } from 'node:child_process';
import type { Socket } from 'node:net';
import { join } from 'node:path';

interface Addresses {
  address: string;
  database: string;
}

/** Starts a server with temporary data in its own process, which ends with the calling one. */
export async function startOwnServer(settings: Record<string, string> = {}) {
  const server = fork(join(__dirname, 'serverProcess.ts'), {
    execArgv: ['--import', 'tsx'],
    stdio: ['ignore', 'ignore', 'pipe', 'ipc'],
    env: { ...process.env, ...settings },
  });
  const addresses = await new Promise<Addresses>((resolve, reject) => {
    server.once('message', (message) => resolve(message as Addresses));
    server.once('exit', () => reject(new Error('The server has not started.')));
  });
  // Piped, since Jest waits for all processes that have inherited its own output.
  server.stderr?.pipe(process.stderr);
  for (const part of [server, server.channel, server.stderr as Socket | null]) part?.unref();
  return {
    ...addresses,
    stop() {
      // What it was still doing fails when its data is deleted, which is no news.
      server.stderr?.unpipe();
      server.disconnect();
    },
  };
}

import { fork } from 'node:child_process';
import type { Socket } from 'node:net';
import { join } from 'node:path';

/**
 * A server for its caller alone, in a process of its own and with data that nobody keeps. It ends when
 * the caller does.
 */
export async function startOwnServer(settings: Record<string, string> = {}) {
  const server = fork(join(__dirname, 'serverProcess.ts'), {
    execArgv: ['--import', 'tsx'],
    stdio: ['ignore', 'ignore', 'pipe', 'ipc'],
    env: { ...process.env, ...settings },
  });
  const address = await new Promise<string>((resolve, reject) => {
    server.once('message', (message) => resolve(String(message)));
    server.once('exit', () => reject(new Error('The server has not started.')));
  });
  // Its words come by way of the caller: whoever listens to that one doesn't wait for the server.
  server.stderr?.pipe(process.stderr);
  for (const part of [server, server.channel, server.stderr as Socket | null]) part?.unref();
  return { address, stop: () => server.disconnect() };
}

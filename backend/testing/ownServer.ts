import { fork } from 'node:child_process';
import type { Socket } from 'node:net';
import { join } from 'node:path';

/** Starts a server with temporary data in its own process, which ends with the calling one. */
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
  // Piped, since Jest waits for all processes that have inherited its own output.
  server.stderr?.pipe(process.stderr);
  for (const part of [server, server.channel, server.stderr as Socket | null]) part?.unref();
  return { address, stop: () => server.disconnect() };
}

import { fork } from 'node:child_process';
import { join } from 'node:path';

/** Runs the server in its own process, so that its work isn't measured with the phones'. */
export async function startServer(webDirectory?: string) {
  const server = fork(join(__dirname, 'serverProcess.ts'), {
    execArgv: ['--import', 'tsx'],
    env: { ...process.env, ...(webDirectory && { ORVANTA_WEB_DIRECTORY: webDirectory }) },
  });
  const address = await new Promise<string>((resolve) =>
    server.once('message', (message) => resolve(String(message))),
  );
  return { address, stop: () => server.kill() };
}

import { fork } from 'node:child_process';
import { join } from 'node:path';

/** The services in a process of their own, so that the phones' time is not theirs. */
export async function startServices(webDirectory?: string) {
  const services = fork(join(__dirname, 'servicesProcess.ts'), {
    execArgv: ['--import', 'tsx'],
    env: { ...process.env, ...(webDirectory && { ORVANTA_WEB_DIRECTORY: webDirectory }) },
  });
  const address = await new Promise<string>((resolve) =>
    services.once('message', (message) => resolve(String(message))),
  );
  return { address, stop: () => services.kill() };
}

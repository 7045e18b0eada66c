import { type ChildProcess, fork } from 'node:child_process';
import { join } from 'node:path';

import { Refusal } from '../../area';
import type { Order } from './drawer';

/** In milliseconds, with the start of the process. */
const deadline = 15_000;

const all = new Set<ChildProcess>();
const idle: ChildProcess[] = [];

// One that is busy wouldn't notice that the server has ended.
process.once('exit', () => all.forEach((drawer) => drawer.kill('SIGKILL')));

function startDrawer(): ChildProcess {
  const drawer = fork(join(__dirname, 'drawer.ts'), {
    serialization: 'advanced',
    stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
  });
  all.add(drawer);
  drawer.on('error', () => {});
  drawer.once('exit', () => {
    all.delete(drawer);
    if (idle.includes(drawer)) idle.splice(idle.indexOf(drawer), 1);
  });
  drawer.unref();
  drawer.channel?.unref();
  return drawer;
}

/**
 * Draws in a process of its own, which is ended when it takes too long: nothing stops the renderer
 * inside a thread.
 */
export async function draw(order: Order): Promise<unknown> {
  const drawer = idle.pop() ?? startDrawer();
  const timer = setTimeout(() => drawer.kill('SIGKILL'), deadline);
  const reply = await new Promise<{ result?: unknown; failure?: string } | null>((resolve) => {
    const onExit = () => resolve(null);
    drawer.once('exit', onExit);
    drawer.once('message', (message) => {
      drawer.off('exit', onExit);
      resolve(message as object);
    });
    drawer.send(order, () => {});
  });
  clearTimeout(timer);
  if (!reply)
    throw new Refusal(422, 'too_complex', 'This takes too long to draw. Make it simpler.');
  idle.push(drawer);
  if (reply.failure !== undefined) throw new Error(reply.failure);
  return reply.result;
}

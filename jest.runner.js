const run = require('jest-circus/runner');

// Skips freeing a worker's memory, which takes longer than Jest waits for it to end.
if (process.send) process.once('exit', () => process.kill(process.pid, 'SIGKILL'));

/** Runs a test file and then stops its timers, such as the heartbeats of open connections. */
module.exports = async (globalConfig, config, environment, ...rest) => {
  const timers = [];
  let isOver = false;
  const remember = {
    apply: (start, self, given) => {
      const timer = Reflect.apply(start, self, given);
      // Open connections notice that their server has stopped, and would look for it for ever.
      if (isOver) clearTimeout(timer);
      else timers.push(timer);
      return timer;
    },
  };
  const { global } = environment;
  global.setTimeout = new Proxy(global.setTimeout, remember);
  global.setInterval = new Proxy(global.setInterval, remember);
  try {
    return await run(globalConfig, config, environment, ...rest);
  } finally {
    isOver = true;
    timers.forEach(clearTimeout);
  }
};

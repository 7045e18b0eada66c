const run = require('jest-circus/runner');

// Workers that tidy up their memory take longer to end than Jest waits for them.
process.once('exit', () => process.exit());

/** Runs a test file, and ends with it what its phones would do for ever, such as their heartbeats. */
module.exports = async (globalConfig, config, environment, ...rest) => {
  const timers = [];
  const remember = {
    apply: (start, self, given) => {
      const timer = Reflect.apply(start, self, given);
      timers.push(timer);
      return timer;
    },
  };
  const { global } = environment;
  global.setTimeout = new Proxy(global.setTimeout, remember);
  global.setInterval = new Proxy(global.setInterval, remember);
  try {
    return await run(globalConfig, config, environment, ...rest);
  } finally {
    timers.forEach(clearTimeout);
  }
};

import { TestEnvironment } from 'jest-environment-node';

import { startOwnServer } from './ownServer';

/** Gives each test file a new server, as some change the settings that everybody shares. */
export default class ServerEnvironment extends TestEnvironment {
  private stop?: () => void;

  async setup(): Promise<void> {
    await super.setup();
    const { address, database, stop } = await startOwnServer();
    this.stop = stop;
    Object.assign(this.global.process.env, {
      TEST_SERVER_ADDRESS: address,
      TEST_SERVER_DATABASE: database,
    });
  }

  async teardown(): Promise<void> {
    this.stop?.();
    await super.teardown();
  }
}

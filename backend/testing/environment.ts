import { TestEnvironment } from 'jest-environment-node';

import { startOwnServer } from './ownServer';

let server: ReturnType<typeof startOwnServer> | undefined;

/** Starts one server for each Jest worker, shared by all test files that it runs. */
export default class ServerEnvironment extends TestEnvironment {
  async setup(): Promise<void> {
    await super.setup();
    server ??= startOwnServer();
    const { address, database } = await server;
    Object.assign(this.global.process.env, {
      TEST_SERVER_ADDRESS: address,
      TEST_SERVER_DATABASE: database,
    });
  }
}

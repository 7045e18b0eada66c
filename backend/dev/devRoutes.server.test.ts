/*
 * Checks that the development page tells requests apart by their `Origin` and `Host` headers:
 * foreign ones get a 403, while another port of localhost is let in.
 */
import { once } from 'node:events';
import { get, type IncomingMessage } from 'node:http';

import { serverAddress } from '../testing/server';

test.each([
  ['another website', { origin: 'https://elsewhere.example' }, 403],
  ['a page without an address', { origin: 'null' }, 403],
  ['a website that gave its name to this machine', { host: 'elsewhere.example' }, 403],
  ["Expo's dev server", { origin: 'http://localhost:8081' }, 200],
])('the development page answers %s as it should', async (_asker, headers, status) => {
  // `fetch` doesn't allow setting the Host header.
  const request = get(`${serverAddress()}/dev/accounts`, { headers });
  const [response] = (await once(request, 'response')) as [IncomingMessage];
  // Discards the body, which would otherwise hold the connection open.
  response.resume();
  expect(response.statusCode).toBe(status);
});

/*
 * Checks over the API that usage needs a sign-in, and that a usage session can be changed only by
 * its owner and only while it is open.
 */
import { askApi, type Person, signUpPerson } from '../../testing/server';

const post = ({ token }: Person, path: string, body: object) => askApi(path, { token, body });

test('people tell of their own use only', async () => {
  const [ann, eve] = await Promise.all([signUpPerson('Ann'), signUpPerson('Eve')]);
  expect((await askApi('/usage/open', { body: {} })).status).toBe(401);
  const { reply } = await post(ann, '/usage/open', { connectionType: 'wifi' });
  const { id: usageSessionId } = reply.usageSession as { id: string };
  const visit = { usageSessionId, area: 'Calls', reason: 'background' };
  const statusOf = async (person: Person, step: string) =>
    (await post(person, `/usage/${step}`, visit)).status;
  expect(await statusOf(eve, 'close')).toBe(404);
  // The order matters: closing must come last, as the heartbeat after it is expected to find no
  // open session.
  for (const step of ['heartbeat', 'area', 'close']) expect(await statusOf(ann, step)).toBe(200);
  expect(await statusOf(ann, 'heartbeat')).toBe(404);
});

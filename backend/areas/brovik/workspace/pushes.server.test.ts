import { type TailoringPush, tailoringPushes } from '../../../../contract/tailoringPushes';
import { askApi, sentPushes } from '../../../testing/server';
import { type Client, openBusiness, openClient } from '../../../testing/workshops';

const registerPhone = ({ id, token }: Client) =>
  askApi('/push/device/fcm-token', {
    token,
    body: { deviceId: `phone-${id}`, token: `push-${id}` },
  });

async function pushesTo({ id }: Client): Promise<Record<string, string>[]> {
  const pushes = await sentPushes();
  return pushes.map(({ data }) => data).filter((data) => data.recipientOvUserId === id);
}

async function ticketFor(sender: Client, recipient: Client): Promise<string | undefined> {
  const { data } = await sender.client.rpc('orvanta_get_fcm_token', { p_user_id: recipient.id });
  return data.token;
}

async function push(sender: Client, name: TailoringPush, id: string, recipient: Client, more = {}) {
  const body = { token: await ticketFor(sender, recipient), [tailoringPushes[name]]: id, ...more };
  return (await askApi(`/push/${name}`, { token: sender.token, body })).status;
}

test('a push says what is stored, to somebody whom it concerns', async () => {
  const [folake, ada, eve] = [
    await openBusiness('Folake Couture'),
    await openClient('Ada Obi'),
    await openClient('Eve'),
  ];
  for (const phone of [folake, ada, eve]) await registerPhone(phone);
  expect(await ticketFor(ada, folake)).toBeUndefined();
  const id = `REQ-${ada.id}`;
  await ada.upsertBrovikJobRequest(id, {
    fromUid: ada.id,
    toUid: folake.id,
    garmentType: 'Agbada',
  });
  const ticket = await ticketFor(ada, folake);
  expect(ticket).not.toMatch(`push-${folake.id}`);

  const names = { clientName: 'The bank', garmentType: 'refund' };
  expect(await push(ada, 'brovik-job-request', id, folake, names)).toBe(200);
  expect(await pushesTo(folake)).toMatchObject([
    { type: 'brovik_job_request', requestId: id, body: 'Ada Obi asks for: Agbada.' },
  ]);
  // There are no terms yet, and Eve has no part in this.
  expect(await push(folake, 'brovik-job-terms-proposed', id, ada)).toBe(409);
  expect(await push(folake, 'brovik-job-request', id, ada)).toBe(404);
  expect(await push(eve, 'brovik-job-request', id, folake)).toBe(400);
  const stolen = { token: ticket, requestId: id };
  const answer = await askApi('/push/brovik-job-request', { token: eve.token, body: stolen });
  expect(answer.status).toBe(403);
});

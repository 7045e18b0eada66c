/*
 * Checks that a ticket for a push exists only between people who share a record, and that it works
 * for its owner a single time. The ticket is fetched through the database and spent through the
 * API.
 */
import { askApi } from '../../../testing/server';
import { type Client, openBusiness, openClient } from '../../../testing/workshops';

async function ticketFor(sender: Client, recipient: Client): Promise<string | undefined> {
  const { data } = await sender.client.rpc('orvanta_get_fcm_token', { p_user_id: recipient.id });
  return data.token;
}

test('a phone may ask for a push to those with whom it shares a record, once', async () => {
  const [folake, ada, eve] = [
    await openBusiness('Folake Couture'),
    await openClient('Ada Obi'),
    await openClient('Eve'),
  ];
  const device = { deviceId: `phone-${folake.id}`, token: `push-${folake.id}` };
  await askApi('/push/device/fcm-token', { token: folake.token, body: device });
  // Folake's phone is registered by now, so the absent ticket is due to the lack of a shared
  // record.
  expect(await ticketFor(ada, folake)).toBeUndefined();
  const id = `REQ-${ada.id}`;
  await ada.upsertBrovikJobRequest(id, { senderUid: ada.id, receiverUid: folake.id });
  const ticket = await ticketFor(ada, folake);
  // What the sender receives must not contain the device's real push token.
  expect(ticket).not.toMatch(device.token);

  const push = async ({ token }: Client) => {
    const body = { token: ticket, requestId: id };
    const { status, reply } = await askApi('/push/brovik-job-request', { token, body });
    return reply.sent ?? status;
  };
  // The pushes run from left to right. Eve's attempt comes first and must not use up the ticket,
  // so Ada's still reaches one phone; her second finds it spent.
  expect([await push(eve), await push(ada), await push(ada)]).toEqual([403, 1, 403]);
});

/*
 * Runs enrolment and renewal from phones made for the test through real requests, then asks the
 * server who owns a token and what its session status is. openEnrolledPhone signs a person up and
 * links the session to a key; dev actions or SQL then move the session along, and renewIamDevice
 * is judged by what it returns or throws. watchRenewals replaces the global fetch to record
 * requests or lose answers, which is why the real fetch is put back after each test.
 */
import { crossing } from '@/backend/testing/crossing';
import { createPhone } from '@/backend/testing/phone';
import { askApi, createHostedClient, runDevAction, signUpPerson } from '@/backend/testing/server';
import type { IamStatus } from './startupSession';

const realFetch = globalThis.fetch;

afterEach(() => {
  globalThis.fetch = realFetch;
});

/** Records the phones' renewal requests, and can drop the answers. */
function watchRenewals(isAnswerLost: () => boolean = () => false) {
  const sent: Record<string, unknown>[] = [];
  globalThis.fetch = async (url, options) => {
    const response = await realFetch(url, options);
    // Enrolment and status requests pass unrecorded, so the list counts renewals only.
    if (!String(url).endsWith('/iam/renew')) return response;
    sent.push(JSON.parse(String(options?.body)));
    // The real response was awaited before this, so only the answer is lost: the server has dealt
    // with the request, while the phone sees a failed connection.
    if (isAnswerLost()) throw new TypeError('The connection was lost.');
    return response;
  };
  return sent;
}

const ownerOf = async (token = '') =>
  (await createHostedClient().rpc('orvanta_session_user_id', { p_session_token: token })).data;

const statusOf = async (token: string) =>
  (await askApi('/auth/iam/status', { token })).reply as unknown as IamStatus;

async function openEnrolledPhone() {
  const person = await signUpPerson('Ann');
  const phone = await createPhone(
    person,
    () => require('./iamDevice') as typeof import('./iamDevice'),
  );
  await phone.enrollIamDevice(person.id, person.token, await statusOf(person.token));
  return { ...person, ...phone };
}

test('a session that nears its end is renewed, again and again', async () => {
  const { id, token, renewIamDevice } = await openEnrolledPhone();
  expect(await statusOf(token)).toMatchObject({ renewalDue: false, renewalEnabled: true });
  await runDevAction('accounts/nearExpiry', id);
  expect(await statusOf(token)).toMatchObject({ renewalDue: true });

  const sent = watchRenewals();
  const first = await renewIamDevice(id, token, 'due');
  expect(await ownerOf(first?.ast)).toBe(id);
  expect(await statusOf(first?.ast ?? '')).toMatchObject({ renewalDue: false });
  // The account didn't store it in time, so it is returned again without a request.
  expect(await renewIamDevice(id, token, 'resume')).toEqual(first);
  // The "resume" call passed the old token again. Its hash matches the saved handoff, so the
  // stored result came back and the count stays at one.
  expect(sent).toHaveLength(1);

  await runDevAction('accounts/nearExpiry', id, '0');
  // The first renewal's token is now the current session, so the handoff no longer matches and a
  // second request goes out.
  const second = await renewIamDevice(id, first?.ast ?? '', 'expired');
  expect(await ownerOf(second?.ast)).toBe(id);
  expect(await ownerOf(first?.ast)).toBeNull();
});

test('a session after a sign-out is renewed as well', async () => {
  const { id, renewIamDevice, enrollIamDevice } = await openEnrolledPhone();
  const token = await runDevAction<string>('accounts/signInAgain', id);
  // The new token's hash isn't in the saved credential, so this enrols again and replaces it.
  // Without this step the renewal below would return null.
  await enrollIamDevice(id, token, await statusOf(token));
  await runDevAction('accounts/nearExpiry', id);
  const renewed = await renewIamDevice(id, token, 'due');
  expect(await ownerOf(renewed?.ast)).toBe(id);
});

test('a renewal whose answer was lost is finished by the same request', async () => {
  const { id, token, renewIamDevice } = await openEnrolledPhone();
  let isAnswerLost = true;
  const sent = watchRenewals(() => isAnswerLost);
  // Nothing is pending yet and "resume" may not start a renewal, so no request is sent.
  expect(await renewIamDevice(id, token, 'resume')).toBeNull();
  await expect(renewIamDevice(id, token, 'due')).rejects.toThrow();
  isAnswerLost = false;
  const renewed = await renewIamDevice(id, token, 'resume');
  expect(await ownerOf(renewed?.ast)).toBe(id);
  // Two requests were sent, by "due" and by the second "resume". They share the request id because
  // it was saved before the first one left.
  expect(sent.map(({ requestId }) => requestId)).toEqual([sent[0]?.requestId, sent[0]?.requestId]);
});

test('a renewal doesn’t outlive a session that ends at the same moment', async () => {
  const { id, token, renewIamDevice } = await openEnrolledPhone();
  // The person signs in on another phone.
  const sql = `with person as (select id from ov_users where id = $1 for no key update)
    update ov_sessions set ended_at = now() where user_id in (select id from person)`;
  const renewal = await crossing({ sql, values: [id] }, () => renewIamDevice(id, token, 'due'));
  expect(renewal.status).toBe('rejected');
});

test('only one renewal runs at a time', async () => {
  const { id, token, renewIamDevice } = await openEnrolledPhone();
  const sent = watchRenewals();
  // The first call sets the running renewal before the others look. The second has the same owner
  // and token and shares its result; the third has another token and gets null.
  const [first, same, other] = await Promise.all([
    renewIamDevice(id, token, 'due'),
    renewIamDevice(id, token, 'due'),
    renewIamDevice(id, 'f'.repeat(64), 'due'),
  ]);
  expect(first).not.toBeNull();
  expect(same).toEqual(first);
  expect(other).toBeNull();
  expect(sent).toHaveLength(1);
});

test('nobody renews with a request that was recorded, or with another key', async () => {
  const ann = await openEnrolledPhone();
  const eve = await openEnrolledPhone();
  const sent = watchRenewals();
  await ann.renewIamDevice(ann.id, ann.token, 'due');
  await eve.renewIamDevice(eve.id, eve.token, 'due');
  const [recorded, foreign] = sent;
  // The signature covers the credential, the renewal token's hash and the nonce. So a repeated
  // request, a changed nonce and Eve's signature on Ann's credential must each be refused.
  const attempts = [
    recorded,
    { ...recorded, nonce: 'a'.repeat(64) },
    { ...foreign, credentialId: recorded?.credentialId, renewalToken: recorded?.renewalToken },
  ];
  for (const body of attempts) {
    expect(await askApi('/auth/iam/renew', { body })).toMatchObject({
      status: 403,
      reply: { ok: false, code: 'RENEWAL_REFUSED' },
    });
  }
});

test('a session stays with the key that it was bound to', async () => {
  const { id, token } = await openEnrolledPhone();
  const thief = await openEnrolledPhone();
  const status = await statusOf(token);
  await expect(thief.enrollIamDevice(id, token, status)).rejects.toThrow(
    'Device renewal requires secure recovery.',
  );
});

test.each(['revoke', 'end', 'expire'])('no key helps after "%s"', async (action) => {
  const { id, token, renewIamDevice } = await openEnrolledPhone();
  await runDevAction(`accounts/${action}`, id);
  // "expired" may start a renewal, so the request does reach the server, and its refusal becomes
  // this message. With "resume" the phone would return null without asking.
  await expect(renewIamDevice(id, token, 'expired')).rejects.toThrow(
    'Device renewal requires secure recovery.',
  );
});

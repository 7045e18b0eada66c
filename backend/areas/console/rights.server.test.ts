/*
 * Checks against a running server which staff roles may read, change and add what, through the
 * database client and through the HTTP API. Setup signs up one person for each role and one
 * without any, and fills the tables with samples. Most tests then let all of them try the same
 * thing and compare the roles that succeeded with the expected list. The tests share these people
 * and rows, so what one test changes stays changed for the next.
 */
import type { PolicyTexts } from '../../../areas/console/catalog/mediaLimits';
import {
  ADMIN_ROLES,
  type AdminRole,
  deskDeciders,
  deskReaders,
} from '../../../contract/staffRoles';
import { type Person, runDevAction, serverAddress, signUpPerson } from '../../testing/server';
import { openStaffPhone } from '../../testing/staffPhone';

const everyRole = ADMIN_ROLES.map(({ id }) => id);
/** Somebody who isn't on the staff. */
let customer: Person;

/**
 * Filled with 'nobody' first and then in the order of everyRole. A Map keeps that order, so the
 * lists from rolesThat can be compared without sorting, and expected lists must follow the order
 * of ADMIN_ROLES.
 */
const people = new Map<AdminRole | 'nobody', Person>();
/**
 * The cast holds only once beforeAll has run, so call this inside tests and not while the tables
 * of cases are built.
 */
const personAs = (role: AdminRole) => people.get(role) as Person;

beforeAll(async () => {
  people.set('nobody', await signUpPerson('Eve'));
  for (const role of everyRole) {
    const member = await signUpPerson(role);
    await runDevAction('staff/setRoles', member.id, role);
    people.set(role, member);
  }
  await runDevAction('console/fill', 'Governance');
  customer = await signUpPerson('Ada');
  // The governance samples add no withdrawals or verifications, yet the tests below read both. The
  // deposit of 5000 comes first, to cover the withdrawal of 1000.
  await runDevAction('wallet/deposit', customer.id, '5000');
  await runDevAction('wallet/withdraw', customer.id, '1000');
  await runDevAction('wallet/checkAccount', customer.id, 'Ada');
});

/** The roles that get a row back: the others are refused, or find nothing. */
async function rolesThat(ask: (person: Person) => PromiseLike<{ data: unknown[] | null }>) {
  // Everybody asks at once, but Promise.all keeps the order of the map. An error leaves `data`
  // null and a filtered result has length 0, so both count as a no.
  const answers = await Promise.all(
    [...people].map(async ([role, person]) => ((await ask(person)).data?.length ? role : '')),
  );
  return answers.filter(Boolean);
}

test.each<[table: string, readers: AdminRole[], writers: AdminRole[], status: string]>([
  ['commander_approval_workflows', everyRole, [...deskDeciders.workflows], 'rejected'],
  ['commander_cases', everyRole, [...deskDeciders.cases], 'closed'],
  ['commander_investigations', everyRole, [...deskDeciders.cases], 'resolved'],
  ['governance_notifications', everyRole, [...deskDeciders.notices], 'archived'],
  ['commander_export_requests', everyRole, [...deskDeciders.exports], 'completed'],
  ['commander_audit_logs', [...deskReaders.auditLog], [], ''],
  // Their decisions are tested with the wallet. Nothing else may be written here.
  ['cofra_payout_requests', [...deskReaders.withdrawals], [], ''],
  ['wallet_verification_profiles', [...deskReaders.verifications], [], ''],
])('%s opens only to the roles that need it', async (table, readers, writers, status) => {
  const read = ({ client }: Person) => client.from(table).select().limit(1);
  // The chief's row supplies the id that everybody then tries to change, and the earlier values
  // that the forged update below must leave alone.
  const sample = await read(personAs('super_admin'));
  const { id, ...before } = sample.data?.[0] ?? {};
  expect(await rolesThat(read)).toEqual(readers);
  // Tables without a final status still get an attempted change, of updated_at, and no role may
  // get a row back from it.
  const change = status ? { status } : { updated_at: new Date().toISOString() };
  const write = ({ client }: Person) => client.from(table).update(change).eq('id', id).select();
  expect(await rolesThat(write)).toEqual(writers);

  const [writer] = writers;
  if (!status || !writer) return;
  // The rest isn't theirs to say.
  const forged = { [`${status}ByUid`]: 'chief', [`${status}At`]: '2001', createdAt: '2001' };
  // For 'closed' the forged keys are closedByUid and closedAt. The row that comes back must
  // instead show the writer's own id and the present time, with createdAt and metadata as they
  // were.
  const { client, id: uid } = personAs(writer);
  const row = client.from(table).update({ ...forged, status, metadata: { a: 1 } });
  const { data } = await row.eq('id', id).select().single();
  expect(data).toMatchObject({ createdAt: before.createdAt, metadata: before.metadata, status });
  // Staff were signed up under the name of their role, so the expected name is the role itself.
  expect(data).toMatchObject({ [`${status}ByUid`]: uid, [`${status}ByName`]: writer });
  expect(Date.now() - Date.parse(data?.[`${status}At`])).toBeLessThan(60_000);
  // A final status stays: reopening must give an error, even for somebody who may set it. Deleting
  // is expected to touch no row.
  expect((await client.from(table).update({ status: 'open' }).eq('id', id)).error).not.toBeNull();
  expect((await client.from(table).delete().eq('id', id).select()).data).toEqual([]);
});

test.each<[table: string, roles: AdminRole[]]>([
  ['commander_export_requests', [...deskDeciders.exports]],
  ['wallet_policies', [...deskDeciders.retention]],
  ['commander_cases', []],
  ['admin_login_requests', []],
])('who adds to %s', async (table, roles) => {
  // The person's id serves as the row's id, so attempts made at the same time don't collide. For
  // login requests each one even names themselves as staffUid, and still nobody may add a row.
  const add = ({ id, client }: Person) =>
    client.from(table).insert({ id, ...(table === 'admin_login_requests' && { staffUid: id }) });
  expect(await rolesThat((person) => add(person).select())).toEqual(roles);
});

/** The usual limits. */
const policy = {
  enabled: true,
  storageBytes: 1073741824,
  maxPicturesPerEntry: 8,
  maxVideosPerEntry: 2,
  maxPictureBytes: 10485760,
  maxVideoBytes: 104857600,
  maxVideoDurationSeconds: 60,
  allowedImageMimeTypes: ['image/jpeg', 'image/png', 'image/webp'],
  allowedVideoMimeTypes: ['video/mp4', 'video/quicktime', 'video/webm'],
};

const send = async ({ token }: Person, request: string, body?: object): Promise<number> => {
  const [method, path] = request.split(' ');
  const headers = { authorization: `Bearer ${token}` };
  // Without a body, JSON.stringify gives undefined, so a GET is sent without one, as fetch
  // demands.
  const sent = { method, headers, body: JSON.stringify(body) };
  return (await fetch(`${serverAddress()}/api${path}`, sent)).status;
};

test.each<[request: string, roles: readonly AdminRole[]]>([
  ['GET /command-center/users/:id/devices', deskReaders.people],
  ['GET /command-center/users/:id/sessions', deskReaders.people],
  ['GET /command-center/users/:id/usage', deskReaders.people],
  ['GET /command-center/users/:id/diagnostics', deskReaders.people],
  // Whoever may revoke devices learns that there is none with this id.
  ['POST /command-center/users/:id/devices/1/revoke', deskDeciders.devices],
  ['POST /command-center/users/:auditor/devices/1/revoke', deskDeciders.staffDevices],
  ['GET /media/catalog/admin/policy', deskDeciders.catalogs],
  ['PATCH /media/catalog/admin/policy', deskDeciders.catalogs],
])('%s answers only %j', async (request, roles) => {
  // These limits carry no policyVersion, so the server doesn't compare versions and each chief's
  // save goes through.
  const body = request.startsWith('PATCH') ? policy : undefined;
  const path = request.replace(':id', customer.id).replace(':auditor', personAs('auditor').id);
  const answered = await rolesThat(async (person) => {
    // Puts a status into the shape that rolesThat reads: 403 becomes an empty list and anything
    // else a list of one. A 404 therefore counts as being let in, which the cases for revoking
    // rely on.
    const status = await send(person, path, body);
    return { data: status === 403 ? [] : [status] };
  });
  expect(answered).toEqual(roles);
});

test('a catalogue limit has to be a number', async () => {
  const change = { ...policy, storageBytes: null };
  const request = 'PATCH /media/catalog/admin/policy';
  expect(await send(personAs('super_admin'), request, change)).toBe(400);
});

test('an older form takes back no limits that another chief has set', async () => {
  // Each call opens a phone with an editor of its own and loads the policy into it, like two
  // chiefs who have the same page open.
  const openForm = async () => {
    const phone = await openStaffPhone('super_admin', () => ({
      ...(require('@/areas/console/catalog/catalogPolicy') as typeof import('@/areas/console/catalog/catalogPolicy')),
    }));
    await phone.loadCcCatalogMediaPolicy(phone.page);
    const editor = phone.policyEditor(phone.page);
    const save = async (texts: Partial<PolicyTexts>) => {
      editor.setState((now) => ({ texts: { ...now.texts, ...texts } }));
      await phone.saveCcCatalogMediaPolicy(phone.page);
      return phone.messages.at(-1);
    };
    return { save, texts: () => editor.getState().texts };
  };
  // Both forms load before either saves, so they start from the same version.
  const [ada, bola] = [await openForm(), await openForm()];
  expect(await ada.save({ storageBytes: '2' })).toMatch('saved');
  // Bola's form still holds the version from before Ada's save, so it is refused. Afterwards it
  // shows Ada's 2 beside Bola's own 9, and the next save goes through on the fresh version.
  expect(await bola.save({ maxPicturesPerEntry: '9' })).toMatch('Somebody else');
  expect(bola.texts()).toMatchObject({ storageBytes: '2', maxPicturesPerEntry: '9' });
  expect(await bola.save({ storageBytes: '1' })).toMatch('saved');
});

test('staff record only what they did themselves, for good', async () => {
  const [member, colleague] = [personAs('support_admin'), personAs('service_admin')];
  // A falsy actorUid falls back to the id of whoever asks, so everybody signs for themselves;
  // given an id, everybody tries to sign as that one member. The row's id is made of person,
  // action and actor, which keeps the rounds below from colliding.
  const record =
    (actorUid: string, action = 'admin_login_approved') =>
    ({ client, id }: Person) =>
      client
        .from('admin_audit_logs')
        .insert({
          id: `${id} ${action} as ${actorUid}`,
          actorUid: actorUid || id,
          action,
          targetType: 'admin_login_request',
          targetId: '1',
          summary: '',
          createdAt: '2001-01-01T00:00:00Z',
        })
        .select();
  expect(await rolesThat(record(''))).toEqual(everyRole);
  expect(await rolesThat(record(member.id))).toEqual(['support_admin']);
  // Nobody records what their role can't do.
  const financial = await rolesThat(record('', 'payout_approved'));
  expect(financial).toEqual(['super_admin', 'finance_admin']);
  const entries = () => member.client.from('admin_audit_logs');
  const change = await entries().update({ summary: 'Nothing' }).neq('id', '');
  // 42501 is PostgreSQL's code for insufficient privilege: the update is refused outright, whereas
  // the delete below just finds no rows.
  expect(change.error?.code).toBe('42501');
  expect((await entries().delete().neq('id', '').select()).data).toEqual([]);
  // Everybody has recorded something by now, but the colleague sees only their own entry. Its date
  // is from this year although 2001 was sent.
  const seen = await colleague.client.from('admin_audit_logs').select('actorUid, createdAt');
  expect(seen.data).toEqual([
    { actorUid: colleague.id, createdAt: expect.stringMatching(`^${new Date().getFullYear()}-`) },
  ]);
});

/*
 * Tests the workspace from the stored choice of a business to the lists on the desk, with only the
 * network replaced. `answers` decides what the fake server replies and `asked` records what was
 * requested. The tests change `answers` between calls to play a permission that is withdrawn, a
 * capacity that is refused or news that arrives. Companies must be loaded before a desk in Clients
 * & Relations can load anything, so most of those tests begin with `loadCompanies`.
 */
import { keyValue } from '@/platform/storage/keyValue';
import { useAppStore } from '@/store/appStore';
import { navigateWorkspace, openDesk, openDestination, select, visitState } from './desk';
import { openKelbo } from './kelbo';
import { openPreferences } from './preferences';
import { openWorkspace } from './workspace';

const company = { id: 'shop', name: 'Adunni Stitches', actions: ['enquiry.respond'] };
/**
 * The company as the server lists it. Its id has to equal that of `company`, since that is how the
 * workspace finds its permissions.
 */
const listed = { ...company, access: 'owner' };
const enquiry = {
  id: 'e1',
  subject: 'Gowns',
  message: '',
  status: 'sent',
  to_business_id: 'shop',
  sender_name: 'Chi',
  assignee_name: '',
  business_name: 'Adunni Stitches',
};

/** What the server says to each action or path. An error's text refuses the capacity. */
let answers: Record<string, unknown>;
let asked: string[];

// The answers are built anew each time, so a refusal set in one test can't reach the next.
beforeEach(() => {
  jest.spyOn(console, 'warn').mockImplementation();
  useAppStore.getState().setUser({ uid: 'ann', ovUserId: 'ann', apiSessionToken: 'token' });
  asked = [];
  answers = {
    '/acting-capacity': { professional: false, businesses: [], companyContexts: [listed] },
    '/businesses': { businesses: [], count: 0, next: null },
  };
  globalThis.fetch = async (url, options) => {
    const { action } = JSON.parse(String(options?.body ?? '{}'));
    // Actions are told apart by the name in the body, plain requests by the path after '/v1'.
    const name = action ?? String(url).split('/v1')[1];
    asked.push(name);
    // What has no answer of its own gets an empty list, so a test only names the replies it cares
    // about.
    const answer = name in answers ? answers[name] : [];
    return typeof answer === 'string'
      ? Response.json({ error: answer, code: 'acting-capacity-forbidden' }, { status: 403 })
      : Response.json({ ok: true, data: answer });
  };
});

/**
 * Enters as a representative of the company. `open` isn't called, so the permissions stay unknown
 * until a test loads them itself.
 */
function enter(entry: string) {
  const kelbo = openKelbo('ann');
  kelbo.store.setState({ choice: 'Representative', business: company });
  const workspace = openWorkspace(kelbo, entry);
  const identity = () => workspace.identityIn(workspace.store.getState());
  return { kelbo, workspace, identity };
}

test('a company shows nothing until its permissions are known, and nothing without any', async () => {
  const { workspace, identity } = enter('cr-home');
  expect(identity()).toMatchObject({ notice: 'Checking company permissions…', isBlocked: true });
  // While the identity is blocked the desk must not send a single request, not even one that the
  // server would refuse.
  await openDesk(workspace, identity()).load();
  expect(asked).toEqual([]);

  await workspace.loadCompanies();
  expect(identity()).toMatchObject({ notice: '', isBlocked: false, label: 'Adunni Stitches' });
  // The company is gone from the reply, so the lookup by id finds nothing and the notice changes
  // from none to lost access.
  answers['/acting-capacity'] = { professional: false, businesses: [], companyContexts: [] };
  await workspace.loadCompanies();
  expect(identity().notice).toMatch('You no longer have access to this company.');
  // Who comes from the other area acts with the permissions chosen on the landing.
  expect(enter('home').identity()).toMatchObject({ notice: '', isBlocked: false });
});

test('a refused capacity takes away everything that was shown under it', async () => {
  const { workspace, identity } = enter('cr-home');
  await workspace.loadCompanies();
  const desk = openDesk(workspace, identity());
  answers['enquiry.inbox'] = [enquiry];
  await desk.load();
  expect(desk.store.getState().received).toEqual([enquiry]);

  // A draft belongs to the desk's visit. After the refusal the same call has to return a fresh
  // state, not the half-written text.
  const draft = visitState(() => ({ text: '' }));
  draft(desk).setState({ text: 'half a quotation' });
  select(desk, { kind: 'enquiry-thread', data: enquiry, perspective: 'received' });
  // The reload that follows the refusal is refused too, which is where the text in `refusal` comes
  // from.
  answers['enquiry.inbox'] = 'You may no longer act for this business.';
  const { KelboCapacityDenied } = jest.requireActual('../service/kelboService');
  const isDone = await desk.run(async () => {
    throw new KelboCapacityDenied('');
  }, 'Done.');
  // A refused task resolves to false instead of rejecting, so callers can keep a form open without
  // catching anything.
  expect(isDone).toBe(false);
  expect(desk.store.getState()).toMatchObject({
    received: [],
    selection: null,
    // The lists are refused as well, so no panel may try again by itself.
    refusal: 'You may no longer act for this business.',
    failures: ['Incoming Enquiries'],
    notice: 'The service could not complete the request.',
  });
  expect(draft(desk).getState().text).toBe('');
});

test('another page shows what has arrived meanwhile, and without a connection what was there', async () => {
  const { workspace, identity } = enter('cr-home');
  await workspace.loadCompanies();
  const desk = openDesk(workspace, identity());
  await desk.load();
  desk.tell('Saved.');
  answers['enquiry.inbox'] = [enquiry];
  // Following is quiet: the list is renewed, but the notice of the last action stays.
  await desk.follow();
  expect(desk.store.getState()).toMatchObject({ received: [enquiry], notice: 'Saved.' });
  const online = globalThis.fetch;
  // A lost connection is no refusal. What was shown remains, and no section is marked as failed.
  globalThis.fetch = () => Promise.reject(new TypeError('Failed to fetch'));
  await desk.follow();
  expect(desk.store.getState()).toMatchObject({ received: [enquiry], failures: [] });
  globalThis.fetch = online;
  answers['enquiry.inbox'] = 'You may no longer act for this business.';
  await desk.follow();
  expect(desk.store.getState()).toMatchObject({
    received: [],
    refusal: 'You may no longer act for this business.',
  });
  // A capacity that is granted again clears the refusal with the next successful read.
  answers['enquiry.inbox'] = [enquiry];
  await desk.follow();
  expect(desk.store.getState()).toMatchObject({ received: [enquiry], refusal: '' });
});

test('nothing leads away from a registration that cannot be saved', async () => {
  const { kelbo, workspace, identity } = enter('home');
  const desk = openDesk(workspace, identity());
  // The guard resolves to false when leaving isn't possible. Null means that there is nothing to
  // ask.
  kelbo.registrationLeave.leave = async () => false;
  expect(await openDestination(desk, 'Discover')).toBe(false);
  expect(workspace.store.getState().route.destination).toBe('Home');
  kelbo.registrationLeave.leave = null;
  expect(await navigateWorkspace(desk, { area: 'bn', destination: 'Discover' })).toBe(true);
  expect(workspace.store.getState().route.destination).toBe('Discover');
});

const stored = () => keyValue.get('kelbo:workspace:v1:ann');

test('stored preferences are used as far as they are valid, and outlive a failed read', async () => {
  const dashboardVisibility = { directory: false };
  const before = JSON.stringify({ theme: 'Pink', compact: 'yes', dashboardVisibility });
  await keyValue.set('kelbo:workspace:v1:ann', before);
  // Only the first read fails. Defaults must not be written over the stored text then, or a
  // passing fault would erase the person's choices.
  jest.spyOn(keyValue, 'get').mockRejectedValueOnce(new Error('Not now'));
  await openPreferences('ann').isRead;
  expect(await stored()).toBe(before);

  // The second opening reads properly. 'Pink' and 'yes' give way to the defaults, the valid
  // `directory: false` survives, and the repaired whole is written back.
  const preferences = openPreferences('ann');
  await preferences.isRead;
  const valid = {
    theme: 'Executive Teal',
    compact: false,
    layoutMode: 'cards',
    dashboardVisibility: { businesses: true, directory: false, opportunities: true },
  };
  expect(preferences.store.getState()).toEqual(valid);
  expect(JSON.parse((await stored()) ?? '')).toEqual(valid);
});

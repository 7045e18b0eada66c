/*
 * Runs the location steps against a fake server and a fake position, and checks the store and the
 * requests that result. `fetch` is replaced, so the real request functions run, and every request
 * gets the same reply, built from the shared `progress`. A test plays the server's side by
 * changing `progress`, or by registering an accident for the last part of a path. `beforeEach`
 * rebuilds all of this, so changes made by one test don't reach the next.
 */
import type {
  HumanVerificationCase,
  HumanVerificationProgress,
} from '@/contract/verification/records';
import { position } from '@/platform/location/position.memory';
import { reloadAppStore, useAppStore } from '@/store/appStore';
import { collectGps, resetGps } from './gps';
import { createLocations, type Locations, loadLocations } from './locations';
import { chooseWorkplace } from './saving';
import { submit } from './submission';

const opened: HumanVerificationCase = {
  id: 'case-1',
  case_number: 'HV-1',
  status: 'more_information_required',
};

/**
 * A case that was sent back for its residence only. `waiting` names what still needs a new proof,
 * although the old proof is marked as complete.
 */
const complete: HumanVerificationProgress = {
  case: opened,
  locked: false,
  correction: { reason: 'Where?', sections: ['residence'], waiting: ['residence'] },
  claims: { nationality_code: 'NG' },
  acceptedConsents: [],
  nin: { masked: '1', status: '' },
  document: { document_type: 'national_identity_card', issuing_country_code: 'NG' },
  face: { method: 'guided_live_capture' },
  locations: [
    {
      location_type: 'residence',
      gps_complete: true,
      normalized_city: 'Ikeja',
      normalized_country_code: 'NG',
    },
    { location_type: 'workplace', gps_complete: false, workplace_type: 'not_employed' },
  ],
};

let progress: HumanVerificationProgress;
/** What the server was asked, by the ends of its paths. */
let asked: string[];
/** What happens to a request that ends like this, in place of an answer. */
let accidents: Record<string, () => void>;

/**
 * The missing accuracy and the time of 0 are deliberate: they exercise the fallback of 999 and the
 * conversion of the time.
 */
const reading = { latitude: 6.6, longitude: 3.35, accuracy: null, time: 0, isMocked: false };

beforeEach(async () => {
  await reloadAppStore();
  useAppStore.getState().setUser({ uid: 'amara', ovUserId: 'amara', apiSessionToken: 'token' });
  // A shallow copy. Tests may replace its top-level fields, but changing a nested object in place
  // would alter `complete` for later tests.
  progress = { ...complete };
  asked = [];
  accidents = {};
  position.read = async () => reading;
  globalThis.fetch = async (url) => {
    const end = String(url).split('/').at(-1) ?? '';
    asked.push(end);
    // Runs before the reply is built, so a change it makes to `progress` is already in this same
    // reply. If it throws, the request fails as a lost connection would.
    accidents[end]?.();
    const challenge = { id: 'challenge-1', nonce: 'nonce' };
    // One body serves every path, as each caller picks out only the fields it needs.
    return new Response(JSON.stringify({ ok: true, case: opened, progress, challenge }));
  };
});

async function open(): Promise<Locations> {
  const locations = createLocations();
  await loadLocations(locations);
  return locations;
}

async function prove(locations: Locations) {
  // Without this answer `collectGps` would return at once and the test would prove nothing.
  locations.store.setState({ readiness: 'yes' });
  await collectGps(locations, 'residence');
}

const confirm = ({ store }: Locations) => store.setState({ isConfirmed: true });

test('a look for the position that was given up changes nothing and sends nothing', async () => {
  const locations = await open();
  // Stands in until `position.read` is called, which puts the real `resolve` here.
  let answer: (found: typeof reading) => void = () => {};
  position.read = () =>
    new Promise((resolve) => {
      answer = resolve;
    });
  const run = prove(locations);
  // Waits until the run has its challenge and looks for the position, so that the reset hits it in
  // the middle of a reading.
  while (locations.store.getState().stage !== 'capturing') await Promise.resolve();
  resetGps(locations);
  // The position arrives after the reset. The run must notice that it is no longer current and end
  // without adding a sample.
  answer(reading);
  await run;
  expect(locations.store.getState()).toMatchObject({ stage: 'idle', samples: [] });
  expect(asked).not.toContain('location-evidence');
});

const problemOf = ({ tasks }: Locations) => tasks.store.getState().problems[''];

test('a residence that was sent back is submitted once the server has a new proof', async () => {
  const first = await open();
  confirm(first);
  await submit(first);
  expect(problemOf(first)).toContain('collect fresh GPS evidence');
  // Only the arrival of the evidence takes the residence off the waiting list, as the server would
  // do it.
  accidents['location-evidence'] = () => {
    progress.correction = { reason: 'Where?', sections: ['residence'], waiting: [] };
  };
  await prove(first);
  // Arrays are matched with their length, so this also checks that exactly three samples were
  // taken. The empty objects accept any content.
  expect(first.store.getState()).toMatchObject({
    stage: 'complete',
    isConfirmed: false,
    samples: [{ accuracy: 999, capturedAt: '1970-01-01T00:00:00.000Z' }, {}, {}],
    summaries: { residence: 'Ikeja · GPS submitted for review' },
  });

  // Also after a break.
  const second = await open();
  // This store is new, so the proof it relies on can only have come from the server's progress.
  confirm(second);
  await submit(second);
  expect([second.store.getState().phase, problemOf(second)]).toEqual(['submitted', '']);
});

test('whoever has no workplace says so before they have named a residence', async () => {
  // With no saved places, the residence stays empty and the workplace type falls back to
  // `fixed_office`, so the test sets the type itself.
  progress.locations = [];
  const locations = await open();
  let sent: unknown;
  const answer = globalThis.fetch;
  globalThis.fetch = async (url, options) => {
    // Keeps the body of the PUT request and still passes the call on, so the reply is the usual
    // one.
    if (options?.method === 'PUT') sent = JSON.parse(String(options.body));
    return answer(url, options);
  };
  locations.store.setState({ workplaceType: 'not_employed' });
  await chooseWorkplace(locations);
  expect([problemOf(locations), sent]).toEqual(['', expect.objectContaining({ countryCode: '' })]);
});

test('a submission whose answer was lost counts when the server has the case', async () => {
  // Otherwise the reopened residence would stop the submission before its request is made.
  progress.correction = null;
  const locations = await open();
  accidents.submit = () => {
    throw new TypeError('Failed to fetch');
  };
  confirm(locations);
  await submit(locations);
  expect([locations.store.getState().phase, problemOf(locations)]).toEqual([
    'overview',
    'No internet connection. Check your connection and try again.',
  ]);
  // The case is locked only when the request arrives, so the check before submitting still finds
  // it open and the one after the error finds it locked.
  accidents.submit = () => {
    progress.locked = true;
    throw new TypeError('Failed to fetch');
  };
  // No second confirmation is needed, as a failed submission leaves `isConfirmed` as it was.
  await submit(locations);
  expect(locations.store.getState().phase).toBe('submitted');
});

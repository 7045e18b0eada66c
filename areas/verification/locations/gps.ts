/*
 * Collects GPS evidence for one place and sends it to the server, with `stage` in the shared store
 * showing how far it has come. A run asks for permission, fetches a challenge, reads the samples
 * one after another and submits them together with that challenge. Each run holds an `isCurrent`
 * check from `beginRun`, and asks it after waiting, so that a run that was reset can't write to
 * the store. `proceed` leaves a completed run and returns to the overview.
 */
import { failureOf } from '@/base/failure';
import { type LocationType, samplesNeeded } from '@/contract/verification/records';
import { position } from '@/platform/location/position';
import {
  createHumanVerificationLocationChallenge,
  submitHumanVerificationLocationEvidence,
} from '../requests/evidence';
import { isEditable, type Locations, openPhase, readSaved, summarizePlace } from './locations';

/** In metres. Sent if the device doesn't know the accuracy. */
const unknownAccuracy = 999;

/**
 * `??` replaces only a missing accuracy, so a reported 0 is kept. An accuracy of null and a time
 * of 0 become 999 and 1970-01-01T00:00:00.000Z.
 */
async function readSample() {
  const { latitude, longitude, accuracy, time, isMocked } = await position.read();
  return {
    latitude,
    longitude,
    accuracy: accuracy ?? unknownAccuracy,
    // The time of the reading, not of the request.
    capturedAt: new Date(time).toISOString(),
    mocked: isMocked,
  };
}

/** Proves to the server that the phone is at the place. Stops silently if a newer run has started. */
export async function collectGps(locations: Locations, kind: LocationType): Promise<void> {
  const { store, tasks } = locations;
  const { progress, readiness, stage } = store.getState();
  // A run can start only from rest or after an error, so a second tap during a run does nothing.
  const canStart = readiness === 'yes' && (stage === 'idle' || stage === 'error');
  if (!progress || !canStart || !isEditable(store.getState(), kind)) return;
  const { id } = progress.case;
  // Called only after the guards, since it cancels the run before: a refused call must not stop a
  // collection that is under way.
  const isCurrent = locations.beginRun();
  store.setState({ stage: 'permission', samples: [] });
  tasks.clear();
  try {
    const isAllowed = await position.requestPermission();
    if (!isCurrent()) return;
    if (!isAllowed) {
      throw new Error(
        'Location permission was not granted. Enable precise location permission and try again.',
      );
    }
    store.setState({ stage: 'challenge' });
    const { challenge } = await createHumanVerificationLocationChallenge(id, kind);
    if (!isCurrent()) return;
    store.setState({ stage: 'capturing' });
    while (store.getState().samples.length < samplesNeeded) {
      const sample = await readSample();
      // Must come before the sample is added, or a late reading from a cancelled run would land
      // among the samples of the next one.
      if (!isCurrent()) return;
      store.setState(({ samples }) => ({ samples: [...samples, sample] }));
    }
    store.setState({ stage: 'submitting' });
    await submitHumanVerificationLocationEvidence(id, {
      challengeId: challenge.id,
      nonce: challenge.nonce,
      deviceIntegrityStatus: 'unknown',
      samples: store.getState().samples,
    });
    // A failed read is swallowed by `readSaved`, so evidence that the server has accepted still
    // ends in `complete`.
    await readSaved(locations);
    if (!isCurrent()) return;
    store.setState({ stage: 'complete', isConfirmed: false });
    summarizePlace(locations, kind, store.getState()[kind].city, 'GPS submitted for review');
  } catch (error) {
    // Errors of a cancelled run are dropped, as the screen no longer belongs to it.
    if (!isCurrent()) return;
    const fallback = 'Unable to collect GPS evidence. Please try again.';
    store.setState({ stage: 'error' });
    tasks.tell(failureOf(error, fallback).message);
  }
}

/** Also cancels a running collection. */
export function resetGps({ store, tasks, beginRun }: Locations): void {
  // Called only for its effect: it makes the `isCurrent` of a running collection false.
  beginRun();
  store.setState({ stage: 'idle', samples: [], readiness: null });
  tasks.clear();
}

export function proceed(locations: Locations): void {
  if (locations.store.getState().stage !== 'complete') return;
  // This also clears `readiness`, so the next place needs its own answer before a run can start.
  resetGps(locations);
  openPhase(locations, 'overview');
}

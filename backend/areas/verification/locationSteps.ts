/*
 * Records where a person lives or works, and the proof of having been there. `saveLocation` stores
 * the typed place, `createChallenge` hangs an id and a nonce on it that expire after ten minutes,
 * and `saveLocationEvidence` takes samples in exchange for these two. The order matters: a
 * challenge needs a saved place, and samples need a challenge. The functions change the given case
 * in memory, so keeping the result is up to the caller.
 */
import { randomBytes, randomUUID } from 'node:crypto';

import {
  type HumanVerificationLocationClaim,
  type HumanVerificationLocationEvidence,
  type HumanVerificationPlace,
  hasNoWorkplace,
  type LocationChallenge,
  type LocationType,
} from '../../../contract/verification/records';
import { noteCorrected, type PersonalCase } from './cases';
import { requireConsent, requireOpen } from './identitySteps';
import { refuse } from './refuse';

/** In milliseconds. Long enough for a GPS fix, too short to travel. */
const challengeLifetime = 10 * 60_000;

function requireRight(personal: PersonalCase, type: LocationType): void {
  requireConsent(personal, 'location_evidence');
  requireOpen(personal, type);
}

const placeOf = ({ evidence }: PersonalCase, type: LocationType) =>
  evidence.places.find((place) => place.type === type);

/**
 * Has two uses: it's the address of those without a workplace, and its keys are the fields that
 * `isSamePlace` compares. A field added here is compared, too.
 */
const nowhere = { address: '', countryCode: '', region: '', city: '', postalCode: '' };

/**
 * Ignores case, so "LAGOS" equals "lagos", and typing the same address in other capitals doesn't
 * cost the person their samples.
 */
const isSamePlace = (one: HumanVerificationPlace, other: HumanVerificationPlace) =>
  (Object.keys(nowhere) as (keyof HumanVerificationPlace)[]).every(
    (field) => one[field].toLowerCase() === other[field].toLowerCase(),
  );

/**
 * Blanks street, region and postal code on both sides, so that only city and country can differ.
 */
const isSameTown = (one: HumanVerificationPlace, other: HumanVerificationPlace) =>
  isSamePlace(
    { ...nowhere, city: one.city, countryCode: one.countryCode },
    { ...nowhere, city: other.city, countryCode: other.countryCode },
  );

export function saveLocation(
  personal: PersonalCase,
  { type, ...claim }: HumanVerificationLocationClaim & { type: LocationType },
): void {
  requireRight(personal, type);
  const { evidence } = personal;
  const before = placeOf(personal, type);
  const others = evidence.places.filter((other) => other !== before);
  // Dropped for a residence, even if the request names one.
  const workplaceType = type === 'workplace' ? claim.workplaceType : undefined;
  if (type === 'workplace' && !workplaceType) throw refuse('Choose how you work.');
  // Without a workplace there is nothing to prove, so the section counts as corrected at once.
  // Otherwise that waits for `saveLocationEvidence`.
  if (hasNoWorkplace(workplaceType)) {
    evidence.places = [...others, { type, workplaceType, ...nowhere }];
    noteCorrected(personal, type);
    return;
  }
  const { city, region, countryCode, address = '', postalCode = '' } = claim;
  if (!city || !countryCode)
    throw refuse('Enter at least your city and a two-letter country code.');
  const place = { address, countryCode, region, city, postalCode };
  // The app can't show the saved street, so an empty field means that it hasn't changed.
  if (before && isSameTown(before, place)) place.address ||= before.address;
  // Another place needs a new proof.
  const samples = before && isSamePlace(before, place) ? before.samples : undefined;
  // The old challenge isn't carried over: after saving, even the same place needs a new one before
  // samples can be sent.
  evidence.places = [...others, { type, workplaceType, ...place, samples }];
}

export function createChallenge(
  personal: PersonalCase,
  { type }: { type: LocationType },
): LocationChallenge {
  requireRight(personal, type);
  const place = placeOf(personal, type);
  if (!place || hasNoWorkplace(place.workplaceType)) throw refuse('Save the location first.');
  const challenge = { id: randomUUID(), nonce: randomBytes(32).toString('hex') };
  // A place holds one challenge, so starting again invalidates the one before.
  place.challenge = { ...challenge, expiresAt: Date.now() + challengeLifetime };
  return challenge;
}

export function saveLocationEvidence(
  personal: PersonalCase,
  { challengeId, nonce, samples }: HumanVerificationLocationEvidence,
): void {
  const place = personal.evidence.places.find(
    ({ challenge }) => challenge?.id === challengeId && challenge.nonce === nonce,
  );
  // A wrong id, a wrong nonce and a late answer get the same words.
  if (!place?.challenge || place.challenge.expiresAt < Date.now()) {
    throw refuse('This location check has expired. Start it again.');
  }
  // Comes after the search because the request doesn't name the type: it follows from the
  // challenge.
  requireRight(personal, place.type);
  place.samples = samples;
  // A challenge works once. Sending the same samples again is refused as expired.
  place.challenge = undefined;
  noteCorrected(personal, place.type);
}

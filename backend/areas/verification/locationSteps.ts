import { randomBytes, randomUUID } from 'node:crypto';

import {
  type HumanVerificationLocationClaim,
  type HumanVerificationLocationEvidence,
  type HumanVerificationPlace,
  hasNoWorkplace,
  type LocationChallenge,
  type LocationSample,
  type LocationType,
  samplesNeeded,
  workplaceTypes,
} from '../../../contract/verification/records';
import { fieldsOf } from '../fields';
import type { ApiRequest } from '../request';
import type { PersonalCase } from './cases';
import { requireConsent, requireOpen } from './identitySteps';
import { countryCode, numberWithin, oneOf, refuse, shortText } from './reading';

/** In milliseconds. Long enough for a GPS fix, too short to travel. */
const challengeLifetime = 10 * 60_000;

function requireRight(personal: PersonalCase, type: LocationType): void {
  requireConsent(personal, 'location_evidence');
  requireOpen(personal, type);
}

const placeOf = ({ evidence }: PersonalCase, type: LocationType) =>
  evidence.places.find((place) => place.type === type);

type Claim = ApiRequest<HumanVerificationLocationClaim & { type: LocationType }>;

function readPlace(request: Claim): HumanVerificationPlace {
  const place = {
    address: shortText(request, 'address'),
    countryCode: countryCode(request, 'countryCode'),
    region: shortText(request, 'region'),
    city: shortText(request, 'city'),
    postalCode: shortText(request, 'postalCode'),
  };
  if (!place.city) throw refuse('Enter at least your city and a two-letter country code.');
  return place;
}

const nowhere = { address: '', countryCode: '', region: '', city: '', postalCode: '' };

const isSamePlace = (one: HumanVerificationPlace, other: HumanVerificationPlace) =>
  (Object.keys(nowhere) as (keyof HumanVerificationPlace)[]).every(
    (field) => one[field].toLowerCase() === other[field].toLowerCase(),
  );

const locationTypes = ['residence', 'workplace'] as const;

/** The location type in the request's path. */
function requestedType({ fields }: ApiRequest<{ type: LocationType }>): LocationType {
  return oneOf(locationTypes, fields.type, 'There is no such location.');
}

export function saveLocation(personal: PersonalCase, request: Claim): void {
  const type = requestedType(request);
  requireRight(personal, type);
  const { evidence } = personal;
  const before = placeOf(personal, type);
  const others = evidence.places.filter((other) => other !== before);
  const workplaceType =
    type === 'workplace'
      ? oneOf(workplaceTypes, request.fields.workplaceType, 'Choose how you work.')
      : undefined;
  if (hasNoWorkplace(workplaceType)) {
    evidence.places = [...others, { type, workplaceType, ...nowhere }];
    return;
  }
  const place = readPlace(request);
  // The app can't show the saved street, so an empty field means that it hasn't changed.
  place.address ||= before?.address ?? '';
  // Another place needs a new proof.
  const samples = before && isSamePlace(before, place) ? before.samples : undefined;
  evidence.places = [...others, { type, workplaceType, ...place, samples }];
}

export function createChallenge(
  personal: PersonalCase,
  request: ApiRequest<{ type: LocationType }>,
): LocationChallenge {
  const type = requestedType(request);
  requireRight(personal, type);
  const place = placeOf(personal, type);
  if (!place || hasNoWorkplace(place.workplaceType)) throw refuse('Save the location first.');
  const challenge = { id: randomUUID(), nonce: randomBytes(32).toString('hex') };
  place.challenge = { ...challenge, expiresAt: Date.now() + challengeLifetime };
  return challenge;
}

function readSample(value: unknown): LocationSample {
  const { latitude, longitude, accuracy, capturedAt, mocked } = fieldsOf(value);
  const time = Date.parse(String(capturedAt));
  if (Number.isNaN(time)) throw refuse('The location could not be read. Try again.');
  return {
    latitude: numberWithin(latitude, -90, 90),
    longitude: numberWithin(longitude, -180, 180),
    accuracy: numberWithin(accuracy, 0, Number.MAX_VALUE),
    capturedAt: new Date(time).toISOString(),
    mocked: mocked === true,
  };
}

export function saveLocationEvidence(
  personal: PersonalCase,
  { fields }: ApiRequest<HumanVerificationLocationEvidence>,
): void {
  const place = personal.evidence.places.find(({ challenge }) => {
    return challenge?.id === fields.challengeId && challenge?.nonce === fields.nonce;
  });
  if (!place?.challenge || place.challenge.expiresAt < Date.now()) {
    throw refuse('This location check has expired. Start it again.');
  }
  requireRight(personal, place.type);
  const samples = [fields.samples].flat().map(readSample);
  if (samples.length !== samplesNeeded) throw refuse('Three location samples are needed.');
  place.samples = samples;
  place.challenge = undefined;
}

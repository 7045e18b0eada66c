/*
 * Saves where a person lives and works, and opens the page that follows. Each save sends the
 * claim, rereads the progress, updates the summary line and only then changes the phase, so if the
 * claim fails the person stays on the page with their input. A residence or a workplace leads on
 * to its GPS page, while having no workplace leads straight to the overview.
 */
import { inWords } from '@/base/inWords';
import { countryWithCode } from '@/contract/countries';
import { type HumanVerificationPlace, hasNoWorkplace } from '@/contract/verification/records';
import { saveHumanVerificationLocationClaim } from '../requests/evidence';
import { type Locations, openPhase, readSaved, summarizePlace } from './locations';

/**
 * Address, region and postal code may stay empty. `NG` with `Ikeja` passes, but `ng`, an empty
 * code or a city of spaces doesn't.
 */
const isPlace = ({ countryCode, city }: HumanVerificationPlace): boolean =>
  /^[A-Z]{2}$/.test(countryCode) && city.trim() !== '';

export async function saveResidence(locations: Locations): Promise<void> {
  const { progress, residence } = locations.store.getState();
  if (!progress || !isPlace(residence)) {
    locations.tasks.tell('Enter at least your city and country.');
    return;
  }
  const { id } = progress.case;
  await locations.tasks.run({ failure: 'Unable to save residence.' }, async () => {
    await saveHumanVerificationLocationClaim(id, 'residence', residence);
    await readSaved(locations);
    // Uses the place read before the request, so the summary names what was sent even if the
    // fields have changed since.
    summarizePlace(locations, 'residence', residence.city, countryWithCode(residence.countryCode));
    openPhase(locations, 'residenceGps');
  });
}

export async function chooseWorkplace(locations: Locations): Promise<void> {
  const { workplaceType, residence } = locations.store.getState();
  if (hasNoWorkplace(workplaceType)) return saveNoOffice(locations);
  // This replaces whatever was entered as the workplace. It only fills in the form: nothing is
  // sent until `saveWorkplace`.
  if (workplaceType === 'home_office') locations.store.setState({ workplace: residence });
  openPhase(locations, 'workplace');
}

async function saveNoOffice(locations: Locations): Promise<void> {
  const { progress, workplaceType } = locations.store.getState();
  if (!progress) return;
  await locations.tasks.run({ failure: 'Unable to save workplace declaration.' }, async () => {
    // Place fields are sent empty rather than taken from the store, which may still hold an
    // earlier workplace. This path doesn't use `isPlace`, which would refuse the empty country.
    const claim = { workplaceType, countryCode: '', region: '', city: '' };
    await saveHumanVerificationLocationClaim(progress.case.id, 'workplace', claim);
    await readSaved(locations);
    summarizePlace(locations, 'workplace', inWords(workplaceType));
    openPhase(locations, 'overview');
  });
}

export async function saveWorkplace(locations: Locations): Promise<void> {
  const { progress, workplace, workplaceType } = locations.store.getState();
  if (!progress || !isPlace(workplace)) {
    locations.tasks.tell('Enter at least the workplace city and country.');
    return;
  }
  await locations.tasks.run({ failure: 'Unable to save workplace.' }, async () => {
    // The type chosen on the page before travels with the place, as `chooseWorkplace` hasn't sent
    // it.
    const claim = { ...workplace, workplaceType };
    await saveHumanVerificationLocationClaim(progress.case.id, 'workplace', claim);
    await readSaved(locations);
    summarizePlace(locations, 'workplace', inWords(workplaceType), workplace.city);
    openPhase(locations, 'workplaceGps');
  });
}

import { createStore, type StoreApi } from 'zustand/vanilla';

import { latestOnly } from '@/base/async';
import { inWords } from '@/base/inWords';
import { countryWithCode } from '@/contract/countries';
import type {
  CaseSection,
  HumanVerificationPlace,
  HumanVerificationProgress,
  LocationSample,
  LocationType,
  SavedLocation,
  WorkplaceType,
} from '@/contract/verification/records';
import { locationOf } from '@/contract/verification/rules';
import { createTasks, type Tasks } from '@/store/tasks';
import { getHumanVerificationProgress, loadOwnProgress } from '../requests/cases';

export type LocationsPhase =
  | 'residence'
  | 'residenceGps'
  | 'workplaceType'
  | 'workplace'
  | 'workplaceGps'
  | 'overview'
  | 'review'
  | 'submitted';

export type GpsStage =
  'idle' | 'permission' | 'challenge' | 'capturing' | 'submitting' | 'complete' | 'error';

interface LocationsState {
  phase: LocationsPhase;
  /** Null without a case, undefined until that is known. */
  progress: HumanVerificationProgress | null | undefined;
  residence: HumanVerificationPlace;
  workplace: HumanVerificationPlace;
  workplaceType: WorkplaceType;
  /** One line for each part of the case. */
  summaries: { document: string; face: string; residence: string; workplace: string };
  /** The checkbox before submitting. Cleared by every change. */
  isConfirmed: boolean;
  /** The person's answer to whether they are at the place now. */
  readiness: 'yes' | 'later' | null;
  stage: GpsStage;
  samples: LocationSample[];
}

export interface Locations {
  store: StoreApi<LocationsState>;
  tasks: Tasks;
  /** Starts a GPS run and cancels the one before. */
  beginRun: ReturnType<typeof latestOnly>;
}

const nowhere: HumanVerificationPlace = {
  address: '',
  countryCode: '',
  region: '',
  city: '',
  postalCode: '',
};

export const createLocations = (): Locations => ({
  store: createStore<LocationsState>(() => ({
    phase: 'residence',
    progress: undefined,
    residence: nowhere,
    workplace: nowhere,
    workplaceType: 'fixed_office',
    summaries: {
      document: 'Government evidence saved',
      face: 'Identity photograph saved',
      residence: 'Not yet confirmed',
      workplace: 'Not yet confirmed',
    },
    isConfirmed: false,
    readiness: null,
    stage: 'idle',
    samples: [],
  })),
  tasks: createTasks(),
  beginRun: latestOnly(),
});

const joined = (...parts: (string | undefined)[]) => parts.filter(Boolean).join(' · ');

/** The server never returns the street. */
const placeOf = (saved: SavedLocation | undefined): HumanVerificationPlace => ({
  address: '',
  countryCode: saved?.normalized_country_code ?? '',
  region: saved?.normalized_region ?? '',
  city: saved?.normalized_city ?? '',
  postalCode: saved?.normalized_postal_code ?? '',
});

function summarize(progress: HumanVerificationProgress): LocationsState['summaries'] {
  const { document, face } = progress;
  const residence = locationOf(progress, 'residence');
  const workplace = locationOf(progress, 'workplace');
  return {
    document: document
      ? joined(inWords(document.document_type), countryWithCode(document.issuing_country_code))
      : 'Government evidence missing',
    face: face ? 'Identity photograph saved' : 'Face evidence missing',
    residence: residence
      ? joined(
          residence.normalized_city || 'Residence',
          countryWithCode(residence.normalized_country_code ?? ''),
        )
      : 'Not yet confirmed',
    workplace: workplace
      ? joined(inWords(workplace.workplace_type || 'workplace'), workplace.normalized_city)
      : 'Not yet confirmed',
  };
}

/** The key of the task that loads the case. */
export const loading = 'load';

/**
 * Returns false if the case is closed to changes. The screen then stays in its loading state until it
 * is replaced.
 */
export async function loadLocations({ store, tasks }: Locations): Promise<boolean> {
  let isOpen = true;
  await tasks.run({ key: loading, failure: 'Unable to load verification case.' }, async () => {
    const progress = await loadOwnProgress();
    isOpen = !progress?.locked;
    if (!progress) store.setState({ progress });
    if (!progress || !isOpen) return;
    const workplace = locationOf(progress, 'workplace');
    store.setState({
      phase: 'overview',
      progress,
      summaries: summarize(progress),
      residence: placeOf(locationOf(progress, 'residence')),
      workplace: placeOf(workplace),
      workplaceType: workplace?.workplace_type || 'fixed_office',
    });
  });
  return isOpen;
}

export const isEditable = ({ progress }: LocationsState, section: CaseSection): boolean =>
  !progress?.correction || progress.correction.sections.includes(section);

/** Also clears the confirmation, as the person may change something. */
export function openPhase({ store, tasks }: Locations, phase: LocationsPhase): void {
  store.setState({ phase, isConfirmed: false });
  tasks.clear();
}

/** Reads what the server has of the case after a step. Without an answer, the screen shows it later. */
export async function readSaved({ store }: Locations): Promise<void> {
  const id = store.getState().progress?.case.id;
  const reply = id && (await getHumanVerificationProgress(id).catch(() => null));
  if (reply) store.setState({ progress: reply.progress });
}

export const summarizePlace = (
  { store }: Locations,
  type: LocationType,
  ...parts: string[]
): void =>
  store.setState(({ summaries }) => ({ summaries: { ...summaries, [type]: joined(...parts) } }));

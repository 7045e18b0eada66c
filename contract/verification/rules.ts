import {
  type CaseSection,
  type HumanVerificationProgress,
  hasNoWorkplace,
  type LocationType,
} from './records';

type Document = HumanVerificationProgress['document'];

/** The only document that Nigerian applicants can use. */
export const isNigerianCard = (document: Document): boolean =>
  document?.document_type === 'national_identity_card' && document.issuing_country_code === 'NG';

/** The applicant's country code, or "" if it isn't known yet. */
export function applicantCountry({ claims, document }: HumanVerificationProgress): string {
  const nationality = claims?.nationality_code ?? '';
  return nationality === 'NG' ? 'NG' : document?.issuing_country_code || nationality;
}

export interface OpenParts {
  claims: boolean;
  nin: boolean;
  document: boolean;
  face: boolean;
  residence: boolean;
  workplace: boolean;
}

/**
 * What the person may change. During a correction, these are the reopened sections. Nigerian applicants
 * may always add a missing identity card or number.
 */
export function openParts(progress: HumanVerificationProgress): OpenParts {
  const { locked, correction, document, nin } = progress;
  const isOpen = (section: CaseSection) =>
    !locked && (!correction || correction.sections.includes(section));
  const isNigerian = !locked && applicantCountry(progress) === 'NG';
  const documentOpen = isOpen('identity_document') || (isNigerian && !isNigerianCard(document));
  return {
    claims: isOpen('personal_information'),
    document: documentOpen,
    nin: documentOpen || (isNigerian && !nin),
    face: isOpen('face_capture'),
    residence: isOpen('residence'),
    workplace: isOpen('workplace'),
  };
}

export const locationOf = ({ locations }: HumanVerificationProgress, type: LocationType) =>
  locations.find((location) => location.location_type === type);

/** Whether the office waits for a section that it has sent back. */
export const isAskedAgain = (
  { locked, correction }: HumanVerificationProgress,
  section: CaseSection,
): boolean => !locked && correction?.waiting.includes(section) === true;

/** The parts of `missingEvidence`, and how many of them are there and not asked for again. */
export const evidenceParts = 6;

export function countEvidence(progress: HumanVerificationProgress): number {
  // The nationality decides what else is needed.
  if (!progress.claims) return 0;
  // The others are already missing.
  const reviewed = (['personal_information', 'identity_document', 'workplace'] as const).filter(
    (section) => isAskedAgain(progress, section),
  );
  return Math.max(0, evidenceParts - missingEvidence(progress).length - reviewed.length);
}

/**
 * What must be added before the case can be submitted, in readable words. A face and a residence that were
 * sent back need a new proof; the rest may be right as it is.
 */
export function missingEvidence(progress: HumanVerificationProgress): string[] {
  const { claims, document, nin, face } = progress;
  const isNigerian = claims?.nationality_code === 'NG';
  const residence = locationOf(progress, 'residence');
  const workplace = locationOf(progress, 'workplace');
  const parts: [string, unknown][] = [
    ['identity details', claims],
    ['National Identification Number', nin || !isNigerian],
    ['identity document', isNigerian ? isNigerianCard(document) : document],
    [
      'live face capture',
      face?.method === 'guided_live_capture' && !isAskedAgain(progress, 'face_capture'),
    ],
    [
      residence ? 'residence GPS' : 'residence',
      residence?.gps_complete && !isAskedAgain(progress, 'residence'),
    ],
    [
      workplace ? 'workplace GPS' : 'workplace',
      workplace?.gps_complete || hasNoWorkplace(workplace?.workplace_type),
    ],
  ];
  return parts.filter(([, isThere]) => !isThere).map(([name]) => name);
}

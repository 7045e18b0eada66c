/*
 * Keeps one verification case for each person, with all evidence sealed in a single encrypted
 * record beside the readable status. A case is opened empty, read with findCase and altered
 * through changeCase, which unseals the evidence, lets a step edit it in memory and seals it
 * again. The remaining functions turn a case into what its owner may see, leaving out uploads,
 * location samples and the full NIN. New evidence fields belong in the sealed record and reach the
 * person only if progressOf names them.
 */
import {
  type CaseSection,
  type CaseStatus,
  type ConsentType,
  type EvidenceType,
  type HumanVerificationCase,
  type HumanVerificationCorrection,
  type HumanVerificationPlace,
  type HumanVerificationProgress,
  type LocationChallenge,
  type LocationSample,
  type LocationType,
  openStatuses,
  type SavedClaims,
  type SavedNin,
  type WorkplaceType,
} from '../../../contract/verification/records';
import { serviceRole } from '../../hosted/database';
import { type Backend, Refusal } from '../area';

export interface Upload {
  id: string;
  evidenceType: EvidenceType;
  mimeType: string;
  sizeBytes: number;
  sha256: string;
  isStored: boolean;
  /** Each upload can only be registered once. */
  isUsed: boolean;
}

export interface Place extends HumanVerificationPlace {
  type: LocationType;
  workplaceType?: WorkplaceType;
  challenge?: LocationChallenge & { expiresAt: number };
  /** The proof that the person was there. */
  samples?: LocationSample[];
}

/** Everything that the person has entered and uploaded. Stored encrypted. */
export interface Evidence {
  consents: { type: ConsentType; noticeHash: string; acceptedAt: string }[];
  claims?: SavedClaims;
  nin?: string;
  document?: { type: string; country: string; uploadIds: string[] };
  face?: { method: string; uploadIds: string[] };
  places: Place[];
  uploads: Upload[];
  /**
   * The list of waiting sections may be missing in the stored form, unlike in the contract's type.
   */
  correction?: Omit<HumanVerificationCorrection, 'waiting'> & { waiting?: CaseSection[] };
}

export interface PersonalCase {
  id: string;
  caseNumber: string;
  status: CaseStatus;
  pop: HumanVerificationCase['pop'];
  evidence: Evidence;
}

/**
 * The case as the database returns it, with the evidence still sealed.
 */
interface CaseRow extends Omit<PersonalCase, 'evidence'> {
  evidence: Uint8Array;
}

/**
 * The aliases must match the fields of CaseRow. Without an end date pop is null; with one it says
 * active until that moment and expired from then on, so no job has to update a status.
 */
const columns = `id, case_number as "caseNumber", status, evidence,
  case when access_ends_at is not null then jsonb_build_object(
    'status', case when access_ends_at > now() then 'active' else 'expired' end,
    'active', access_ends_at > now(),
    'expires_at', access_ends_at,
    'approved_at', access_granted_at
  ) end as pop`;

/**
 * Shared by all new cases, which is fine as long as it is only sealed and never edited.
 */
const emptyEvidence: Evidence = { consents: [], places: [], uploads: [] };

/**
 * May be called repeatedly: if the person already has a case, the insert does nothing and their
 * evidence stays.
 */
export async function openCase({ database, vault }: Backend, userId: string): Promise<void> {
  await database.query(
    `insert into ov_verification_cases (user_id, evidence) values ($1, $2)
     on conflict (user_id) do nothing`,
    [userId, vault.sealRecord(emptyEvidence)],
  );
}

/** People can only reach their own case. */
export async function findCase(
  { database, vault }: Backend,
  userId: string,
): Promise<PersonalCase | null> {
  const sql = `select ${columns} from ov_verification_cases where user_id = $1`;
  const [row] = await database.query<CaseRow>(sql, [userId]);
  return row ? { ...row, evidence: vault.openRecord(row.evidence) } : null;
}

/** The office needn't ask for this again. */
export function noteCorrected({ evidence: { correction } }: PersonalCase, done: CaseSection): void {
  // With nin and face pages waiting, finishing one section leaves the other in the list. A section
  // that isn't waiting changes nothing, and neither does a case without a correction.
  if (correction) correction.waiting = correction.waiting?.filter((section) => section !== done);
}

/** Changes a case in a transaction. If the step throws, nothing is changed. */
export function changeCase<Result>(
  { database, vault }: Backend,
  userId: string,
  step: (personal: PersonalCase) => Result,
): Promise<Result> {
  // Uses the service role, so the user id in both statements is what confines the change to one
  // person.
  return database.as(serviceRole, async (transaction) => {
    // The row stays locked until the transaction ends. Two changes at once therefore run one after
    // the other, and the second starts from the evidence that the first has saved.
    const sql = `select ${columns} from ov_verification_cases where user_id = $1 for update`;
    const [row] = (await transaction.query<CaseRow>(sql, [userId])).rows;
    if (!row) throw noCase();
    const personal: PersonalCase = { ...row, evidence: vault.openRecord(row.evidence) };
    // The step has to do its work synchronously. Its result isn't awaited here, so edits made
    // after an await inside it would come too late to be sealed.
    const result = step(personal);
    // Only status and evidence are written back; a step's edits to other fields are lost.
    await transaction.query(
      'update ov_verification_cases set status = $2, evidence = $3 where user_id = $1',
      [userId, personal.status, vault.sealRecord(personal.evidence)],
    );
    return result;
  });
}

export const noCase = () =>
  new Refusal(404, 'no_case', 'There is no Human Verification case of yours with this number.');

/**
 * A case can be edited only in the statuses that the contract lists as open, so a status added
 * there later counts as locked until it is listed.
 */
export const isLocked = ({ status }: PersonalCase): boolean => !openStatuses.includes(status);

export const describeCase = ({
  id,
  caseNumber,
  status,
  pop,
}: PersonalCase): HumanVerificationCase => ({ id, case_number: caseNumber, status, pop });

/** What the person may see of their case. */
export function progressOf(personal: PersonalCase): HumanVerificationProgress {
  // Optional parts are spread in only when present, so their keys are absent rather than null. The
  // NIN passes through describeNin, which shows seven dots and the last four digits: one ending in
  // 8901 appears as •••••••8901. A place counts as complete for GPS once samples exist, though the
  // samples themselves are not returned.
  const { consents, claims, nin, document, face, places, correction } = personal.evidence;
  return {
    case: describeCase(personal),
    locked: isLocked(personal),
    correction: correction ? { waiting: [], ...correction } : null,
    claims: claims ?? null,
    acceptedConsents: consents.map(({ type }) => type),
    ...(nin && { nin: describeNin(personal, nin) }),
    ...(document && {
      document: { document_type: document.type, issuing_country_code: document.country },
    }),
    ...(face && { face: { method: face.method } }),
    locations: places.map((place) => ({
      location_type: place.type,
      gps_complete: place.samples !== undefined,
      normalized_city: place.city,
      normalized_region: place.region,
      normalized_country_code: place.countryCode,
      normalized_postal_code: place.postalCode,
      workplace_type: place.workplaceType,
    })),
  };
}

/** The full number is never sent back. */
export const describeNin = ({ status }: PersonalCase, nin: string): SavedNin => ({
  masked: `•••••••${nin.slice(-4)}`,
  status: status.startsWith('verified') ? 'verified' : 'not verified',
});

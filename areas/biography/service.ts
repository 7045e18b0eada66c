/*
 * Holds the requests of the biography area, each a thin function that names a path and shapes the
 * body. All of them go through mirelFetch, which asks for the session token first and gives
 * refusals without words a message with their status. Replies come back as the contract types
 * them, and checking their content is left to the callers. Several functions fill in defaults or
 * fixed consent flags, so what is sent can be more than what was passed.
 */
import type { ApiPath, ReplyOf } from '@/contract/api';
import * as paths from '@/contract/biography/paths';
import type {
  Audience,
  Decision,
  MirelJourneyCheckpoint,
  MirelPresentationChoices,
  NewClaim,
  Visibility,
  WritingStyle,
} from '@/contract/biography/records';
import { ask } from '@/server/ask';
import { ServerRefusal } from '@/server/requestErrors';
import { requireOrvantaSessionToken } from '@/server/sessionToken';

/** Also where nothing is sent. */
const headers = { 'Content-Type': 'application/json' };

/** Without words of the server. The status is added: the questionnaire explains it. */
const failure = 'Mirel request failed';

/**
 * The path carries the types of both request and reply, so a body that doesn't fit its path fails
 * to compile.
 */
async function mirelFetch<Request extends object, Reply>(
  path: ApiPath<Request, Reply>,
  request: Request,
): Promise<Reply> {
  // Stands before the try, so what it throws reaches the caller as it is and no request is made.
  requireOrvantaSessionToken();
  try {
    return await ask(path, request, { failure, headers });
  } catch (error) {
    // A message equal to the fallback shows that the server gave no words of its own. Other
    // refusals, and errors that aren't refusals, such as a lost connection, pass through
    // unchanged.
    if (!(error instanceof ServerRefusal) || error.message !== failure) throw error;
    // A wordless 503 becomes "Mirel request failed (503)". Code and status are handed on, so
    // callers can still tell refusals apart.
    throw new ServerRefusal(`${failure} (${error.status})`, error.code, error.status);
  }
}

export const loadMirelJourney = () => mirelFetch(paths.readJourney, {});

export const checkpointMirelJourney = (checkpoint: MirelJourneyCheckpoint) =>
  mirelFetch(paths.saveJourney, checkpoint);

export const createMirelClaim = (claim: NewClaim & { id?: string; replaces?: string[] }) =>
  mirelFetch(paths.createClaim, claim);

export type MirelProfileReply = ReplyOf<typeof paths.readProfile>;

export const loadMirelProfile = (id: string) => mirelFetch(paths.readProfile, { id });

/**
 * Leaving out the last argument sends sensitive as false, not as "unchanged".
 */
export const updateMirelClaimPrivacy = (id: string, visibility: Visibility, sensitive = false) =>
  mirelFetch(paths.changePrivacy, { id, visibility, sensitive });

export const createMirelAttestationInvitation = (
  id: string,
  verifierUserId: string,
  relationshipContext = 'professional_associate',
) => mirelFetch(paths.inviteToAttest, { id, verifierUserId, relationshipContext });

export const loadOpenAttestations = () => mirelFetch(paths.openAttestations, {});

export type MirelAttestationInvitation = ReplyOf<typeof paths.readAttestation>;

export const loadMirelAttestation = (id: string) => mirelFetch(paths.readAttestation, { id });

export const respondMirelAttestation = (id: string, decision: Decision) =>
  mirelFetch(paths.answerAttestation, { id, decision });

/**
 * With consent false, this takes permission back for the listed claims: toggle sends a single id
 * that way. With consent true, build sends the whole selection.
 */
export const updateMireliBiographySelection = (
  selectedClaimIds: string[],
  consentForBiography: boolean,
  disclosureAudience: Audience = 'orvanta_users',
) =>
  mirelFetch(paths.changeSelection, { selectedClaimIds, consentForBiography, disclosureAudience });

/**
 * Consent is always sent as true, so call this only after the owner has given it. The build step
 * first records the permission for the same ids and audience, then asks for the draft. The last
 * argument names the draft to be replaced and stays undefined for a first one.
 */
export const previewMireliBiography = (
  selectedClaimIds: string[],
  style: WritingStyle = 'general',
  disclosureAudience: Audience = 'orvanta_users',
  regenerateFromStoryId?: string,
) =>
  mirelFetch(paths.draftBiography, {
    selectedClaimIds,
    style,
    disclosureAudience,
    consentForBiography: true,
    regenerateFromStoryId,
  });

export const loadMireliBiographySelection = () => mirelFetch(paths.readSelection, {});
export const revokeAllMireliBiographyPermissions = () => mirelFetch(paths.revokePermissions, {});
export const loadMireliEligibleClaims = () => mirelFetch(paths.eligibleClaims, {});
export const loadMirelStoryVersions = () => mirelFetch(paths.currentStories, {});

/**
 * Approval names a stored draft and sends no text, so edits have to be saved as a draft before
 * they can be approved.
 */
export const approveMirelStory = (storyDraftId: string) =>
  mirelFetch(paths.approveStory, { storyDraftId, approveExactText: true });

export const revokeApprovedMirelStory = () => mirelFetch(paths.revokeStory, {});

export const editMirelStoryDraft = (storyDraftId: string, shortText: string, fullText: string) =>
  mirelFetch(paths.editStory, { storyDraftId, shortText, fullText });

export const loadMirelStoryHistory = () => mirelFetch(paths.storyHistory, {});

/**
 * The index counts paragraphs from 0, as paragraphsOf splits the full text. A different split on
 * screen would rewrite the wrong section.
 */
export const rewriteMirelStorySection = (storyDraftId: string, sectionIndex: number) =>
  mirelFetch(paths.rewriteSection, { storyDraftId, sectionIndex });

export const loadMirelPresentationChoices = () => mirelFetch(paths.readChoices, {});

export const saveMirelPresentationChoices = (
  storyDraftId: string,
  choices: MirelPresentationChoices,
) => mirelFetch(paths.saveChoices, { storyDraftId, choices });

export const loadMireliConreqBiography = (id: string) =>
  mirelFetch(paths.requesterBiography, { id });

export const loadMireliAcceptedContactBiography = (id: string) =>
  mirelFetch(paths.acceptedContactBiography, { id });

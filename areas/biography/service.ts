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
import { requireOrvantaSessionToken } from '@/server/headers';
import { ServerRefusal } from '@/server/requestErrors';

/** Without words of the server. The status is added: the questionnaire explains it. */
const failure = 'Mirel request failed';

async function askMirel<Request extends object, Reply>(
  path: ApiPath<Request, Reply>,
  request: Request,
): Promise<Reply> {
  requireOrvantaSessionToken();
  try {
    return await ask(path, request, { failure });
  } catch (error) {
    if (!(error instanceof ServerRefusal) || error.message !== failure) throw error;
    throw new ServerRefusal(`${failure} (${error.status})`, error.code, error.status);
  }
}

export const loadMirelJourney = () => askMirel(paths.readJourney, {});

export const checkpointMirelJourney = (checkpoint: MirelJourneyCheckpoint) =>
  askMirel(paths.saveJourney, checkpoint);

export const createMirelClaim = (claim: NewClaim) => askMirel(paths.createClaim, claim);

export type MirelProfileReply = ReplyOf<typeof paths.readProfile>;

export const loadMirelProfile = (id: string) => askMirel(paths.readProfile, { id });

export const updateMirelClaimPrivacy = (id: string, visibility: Visibility, sensitive = false) =>
  askMirel(paths.changePrivacy, { id, visibility, sensitive });

export const createMirelAttestationInvitation = (
  id: string,
  verifierUserId: string,
  relationshipContext = 'professional_associate',
) => askMirel(paths.inviteToAttest, { id, verifierUserId, relationshipContext });

export type MirelAttestationInvitation = ReplyOf<typeof paths.readAttestation>;

export const loadMirelAttestation = (id: string) => askMirel(paths.readAttestation, { id });

export const respondMirelAttestation = (id: string, decision: Decision) =>
  askMirel(paths.answerAttestation, { id, decision });

export const updateMireliBiographySelection = (
  selectedClaimIds: string[],
  consentForBiography: boolean,
  disclosureAudience: Audience = 'orvanta_users',
) => askMirel(paths.changeSelection, { selectedClaimIds, consentForBiography, disclosureAudience });

export const previewMireliBiography = (
  selectedClaimIds: string[],
  style: WritingStyle = 'general',
  disclosureAudience: Audience = 'orvanta_users',
  regenerateFromStoryId?: string,
) =>
  askMirel(paths.draftBiography, {
    selectedClaimIds,
    style,
    disclosureAudience,
    consentForBiography: true,
    regenerateFromStoryId,
  });

export const loadMireliBiographySelection = () => askMirel(paths.readSelection, {});
export const revokeAllMireliBiographyPermissions = () => askMirel(paths.revokePermissions, {});
export const loadMireliEligibleClaims = () => askMirel(paths.eligibleClaims, {});
export const loadMirelStoryVersions = () => askMirel(paths.currentStories, {});

export const approveMirelStory = (storyDraftId: string) =>
  askMirel(paths.approveStory, { storyDraftId, approveExactText: true });

export const revokeApprovedMirelStory = () => askMirel(paths.revokeStory, {});

export const editMirelStoryDraft = (storyDraftId: string, shortText: string, fullText: string) =>
  askMirel(paths.editStory, { storyDraftId, shortText, fullText });

export const loadMirelStoryHistory = () => askMirel(paths.storyHistory, {});

export const rewriteMirelStorySection = (storyDraftId: string, sectionIndex: number) =>
  askMirel(paths.rewriteSection, { storyDraftId, sectionIndex });

export const loadMirelPresentationChoices = () => askMirel(paths.readChoices, {});

export const saveMirelPresentationChoices = (
  storyDraftId: string,
  choices: MirelPresentationChoices,
) => askMirel(paths.saveChoices, { storyDraftId, choices });

export const loadMireliConreqBiography = (id: string) => askMirel(paths.requesterBiography, { id });

export const loadMireliAcceptedContactBiography = (id: string) =>
  askMirel(paths.acceptedContactBiography, { id });

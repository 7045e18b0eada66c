import {
  array,
  boolean,
  constant,
  natural,
  nullish,
  object,
  oneOf,
  optional,
  string,
  uuid,
} from 'decoders';

import { pathsWith } from '../api';
import { flag, objectOf, text } from '../values';
import {
  audience,
  biographyDraft,
  contactBiography,
  decisions,
  list,
  type MirelJourneyCheckpoint,
  mirelClaim,
  newClaim,
  presentationChoices,
  presentationInput,
  savedJourney,
  storyVersion,
  visibilities,
  writingStyles,
} from './records';

const path = pathsWith({ envelope: 'none' });

const one = { id: string };
const claims = { claims: list(mirelClaim) };

export const readJourney = path('GET /push/mirel/journey', {
  reply: { journey: nullish(savedJourney), ...claims },
});
export const saveJourney = path('PUT /push/mirel/journey', {
  request: objectOf<MirelJourneyCheckpoint>(),
  /** What another phone has saved since. Then nothing was stored: the phone joins the two first. */
  reply: { newer: nullish(savedJourney) },
  // Each step remembers all answers before it.
  maxBody: 8_000_000,
  deadline: 30_000,
});

export const createClaim = path('POST /push/mirel/claims', {
  request: {
    ...newClaim,
    /** Made by the phone, so that it knows the claim also if the reply gets lost. */
    id: optional(uuid),
    /** The claims that were made of the answer before it was corrected. */
    replaces: optional(array(uuid)),
  },
  reply: { claim: mirelClaim },
});
export const changePrivacy = path('PATCH /push/mirel/claims/:id/privacy', {
  request: { ...one, visibility: oneOf(visibilities), sensitive: boolean },
});

export const readProfile = path('GET /push/mirel/profile/:id', {
  request: one,
  reply: {
    /** None until the person has begun a biography. */
    profile: nullish(object({ display_name: text, owner_name: text, professional_headline: text })),
    ...claims,
    owner: flag,
    biographyPresentation: nullish(presentationInput),
    timeline: list(
      object({ id: text, start_date: text, end_date: text, title: text, organization: text }),
    ),
  },
});

export const inviteToAttest = path('POST /push/mirel/claims/:id/attestation-invitations', {
  request: { ...one, verifierUserId: string, relationshipContext: string },
});
/** What others have asked the person to confirm, until it is answered. */
export const openAttestations = path('GET /push/mirel/attestations', {
  reply: {
    invitations: list(object({ id: string, owner_id: text, owner_name: text, statement: text })),
  },
});
export const readAttestation = path('GET /push/mirel/attestations/:id', {
  request: one,
  reply: {
    owner: nullish(object({ display_name: text })),
    /** The progress is a text such as "1 of 3". */
    claim: nullish(object({ statement: text, attestation_progress: text })),
    invitation: nullish(object({ relationship_context: text })),
  },
});
export const answerAttestation = path('POST /push/mirel/attestations/:id/respond', {
  request: { ...one, decision: oneOf(decisions) },
});

export const eligibleClaims = path('GET /push/mirel/biography/eligible-claims', { reply: claims });
export const readSelection = path('GET /push/mirel/biography/selection', {
  reply: { selectedClaimIds: list(string) },
});
/** Permits the use of the claims, or takes the permission for them back. */
export const changeSelection = path('POST /push/mirel/biography/selection', {
  request: {
    selectedClaimIds: array(string),
    consentForBiography: boolean,
    disclosureAudience: audience,
  },
});
export const revokePermissions = path('POST /push/mirel/biography/revoke-all');
export const draftBiography = path('POST /push/mirel/biography/draft', {
  request: {
    selectedClaimIds: array(string),
    style: oneOf(writingStyles),
    disclosureAudience: audience,
    consentForBiography: constant(true),
    regenerateFromStoryId: optional(string),
  },
  reply: { draft: nullish(biographyDraft), storyDraftId: text },
});

export const currentStories = path('GET /push/mirel/story/current', {
  reply: { stories: list(storyVersion) },
});
export const storyHistory = path('GET /push/mirel/story/history', {
  reply: { history: list(storyVersion) },
});
const version = { storyDraftId: string };
const newVersion = { storyDraftId: text, publicationAllowed: nullish(boolean) };
export const editStory = path('POST /push/mirel/story/edit', {
  request: { ...version, shortText: string, fullText: string },
  reply: { ...newVersion, requiresSourceUpdate: flag },
});
export const rewriteSection = path('POST /push/mirel/story/section-rewrite', {
  request: { ...version, sectionIndex: natural },
  reply: {
    ...newVersion,
    sourceLinked: nullish(boolean),
    externalAiUsed: nullish(boolean),
    shortText: text,
    fullText: text,
  },
});
export const approveStory = path('POST /push/mirel/story/approve', {
  request: { ...version, approveExactText: constant(true) },
});
export const revokeStory = path('POST /push/mirel/story/revoke');

export const readChoices = path('GET /push/mirel/presentation/choices', {
  reply: { storyDraftId: text, choices: nullish(presentationChoices) },
});
export const saveChoices = path('PUT /push/mirel/presentation/choices', {
  request: { ...version, choices: presentationChoices },
});

/** Of somebody who asks to become a contact, by the request's id. */
export const requesterBiography = path('GET /push/mirel/conreq/:id/biography', {
  request: one,
  reply: contactBiography,
});
export const acceptedContactBiography = path('GET /push/mirel/contacts/:id/biography', {
  request: one,
  reply: contactBiography,
});

import {
  array,
  boolean,
  type Decoder,
  type DecoderType,
  nullish,
  number,
  object,
  oneOf,
  string,
} from 'decoders';

import type { Fields } from '../fields';
import { flag, objectOf, text } from '../values';

/** Who may read an approved biography. */
export const audiences = ['orvanta_users', 'contacts', 'public'] as const;
export type Audience = (typeof audiences)[number];

export const writingStyles = [
  'general',
  'technical',
  'executive',
  'entrepreneurial',
  'academic',
] as const;
export type WritingStyle = (typeof writingStyles)[number];

/** Who may see a claim. */
export const visibilities = ['public', 'orvanta_users', 'contacts', 'private'] as const;
export type Visibility = (typeof visibilities)[number];

/** So many confirmations make a claim attested. */
export const soughtConfirmations = 3;

/** Empty where it is missing. */
export const list = <Value>(row: Decoder<Value>): Decoder<Value[]> => nullish(array(row), []);
const details: Decoder<Fields> = nullish(objectOf<Fields>(), {});

/** Something that people say of their working lives. */
export const mirelClaim = object({
  id: text,
  category: text,
  claim_type: text,
  /** One sentence. */
  statement: text,
  structured_data: details,
  /** "orvanta_verified" or "source_verified"; anything else isn't verified. */
  verification_status: text,
  attestation_status: text,
  attestation_count: nullish(number, 0),
  claim_state: text,
  dispute_status: text,
  visibility: text,
  /** Unknown where it is missing, which isn't the same as false. */
  sensitive: nullish(boolean),
  temporal_status: text,
  claim_origin: text,
  requires_community_attestation: nullish(boolean, true),
  /** Dates such as "2019-01-01", or "". */
  start_date: text,
  end_date: text,
  withdrawn_at: text,
});
export type MirelClaim = DecoderType<typeof mirelClaim>;

/** A claim as the questionnaire makes it. */
export const newClaim = {
  category: string,
  claimType: string,
  statement: string,
  structuredData: objectOf<Fields>(),
};
export interface NewClaim {
  category: string;
  claimType: string;
  statement: string;
  structuredData: Fields;
}

/** An answered or skipped question, with the facts as they were before it. */
export interface JourneyStep {
  node: string;
  chapter: string;
  answer: string;
  factsBefore?: Facts;
  /** The claim that was made from it. */
  claimId?: string;
  /** When, in milliseconds. */
  answeredAt?: number;
}

/** The latest answers, by the names that the questionnaire gives them. */
export type Facts = Readonly<Record<string, string>>;

/** Where somebody is in the questionnaire. */
export interface MirelJourney {
  currentNodeKey: string;
  currentChapter: string;
  currentThread: string;
  currentPrompt?: string | null;
  answerPending: boolean;
  branchHistory: readonly JourneyStep[];
  establishedFacts: Facts;
  biographyState: Fields;
  resumePointer?: string;
  /** "completed" or "skipped", by chapter. */
  chapterStates: Readonly<Record<string, string>>;
  /** The saved versions from which this one comes, and its own as the last one. */
  revisions?: readonly string[];
}

export type CheckpointReason =
  'meaningful_interaction' | 'skip_optional' | 'continue_later' | 'navigate_back';

export interface MirelJourneyCheckpoint extends MirelJourney {
  currentPrompt: string | null;
  checkpointReason: CheckpointReason;
}

/** The journey as the server returns it. */
export const savedJourney = object({
  current_node_key: text,
  current_chapter: text,
  current_thread: text,
  current_prompt: text,
  answer_pending: flag,
  branch_history: list(objectOf<JourneyStep>()),
  established_facts: nullish(objectOf<Facts>(), {}),
  biography_state: details,
  resume_pointer: text,
  revisions: list(string),
});

export const presentationSections = [
  'introduction',
  'career',
  'expertise',
  'milestones',
  'credentials',
  'direction',
  'timeline',
] as const;
export type PresentationSection = (typeof presentationSections)[number];

/** What readers may see of an approved biography. */
export const presentationChoices = object({
  nameApproved: flag,
  titleApproved: flag,
  portraitApproved: flag,
  /** In the order in which they were ticked. */
  visibleSections: list(text),
  timelineEnabled: flag,
});
export type MirelPresentationChoices = DecoderType<typeof presentationChoices>;

/** A paragraph and the claims that it rests on. */
const storyParagraph = object({ text: string, source_ids: array(string) });
export type StoryParagraph = DecoderType<typeof storyParagraph>;

/** All that a biography is drawn from. */
export const presentationInput = object({
  story: nullish(
    object({
      short_introduction: text,
      /** Paragraphs with blank lines between them. */
      full_biography: text,
      style: text,
      approved_at: text,
      source_claim_ids: list(string),
      /** One for each paragraph of the full biography. */
      paragraphs: nullish(array(storyParagraph)),
    }),
  ),
  displayName: text,
  professionalTitle: text,
  portraitUrl: text,
  sources: list(mirelClaim),
  choices: nullish(presentationChoices),
});
export type MirelPresentationInput = DecoderType<typeof presentationInput>;

/** One version of a biography. */
export const storyVersion = object({
  id: text,
  approved_at: text,
  revoked_at: text,
  disclosure_audience: text,
  style: text,
  short_text: text,
  full_text: text,
  validation_status: text,
  /** Whether others see it now. */
  is_shown: flag,
  // In the history only.
  status: text,
  created_at: text,
  revision_action: text,
  update_available: flag,
});
export type MirelStoryVersion = DecoderType<typeof storyVersion>;

/** The owner's claims don't support what was written into this version. */
export const unsupportedChange = 'material_change_requires_mirel_update';

const document = object({ paragraphs: list(object({ text })) });

/** A biography that nobody has approved yet. */
export const biographyDraft = object({
  short_introduction: document,
  full_biography: document,
  publication_allowed: nullish(boolean),
});
export type MirelBiographyDraft = DecoderType<typeof biographyDraft>;

/** A biography as contacts see it. */
export const contactBiography = object({
  /** "biography" if there is one to show. */
  mode: text,
  /** Said in its place. */
  message: text,
  biography: nullish(
    object({
      shortIntroduction: text,
      fullBiography: text,
      credentialIndicators: list(
        object({ id: text, statement: text, verificationStatus: text, attestationStatus: text }),
      ),
    }),
  ),
});
export type MirelContactBiography = DecoderType<typeof contactBiography>;

export const decisions = ['yes', 'cannot_confirm', 'dont_know'] as const;
export type Decision = (typeof decisions)[number];

export const audience = oneOf(audiences);

import {
  array,
  boolean,
  type DecoderType,
  integer,
  nullish,
  number,
  object,
  optional,
  record,
  string,
  unknown,
  uuid,
} from 'decoders';

import { text } from '../values';
import type { FormField } from './forms';
import { kelboPath } from './paths';
import { editableStatus, evidenceList, reviewedRegistration } from './registration';

const list = <Value>(of: Parameters<typeof array<Value>>[0]) =>
  nullish(array(of)).transform((values) => values ?? []);

/** Something that a new rule asks of a business. */
const policyRequirement = object({
  key: string,
  label: text,
  description: text,
  /** "boolean", "select", "evidence", "textarea" or "date"; anything else is a line of text. */
  type: text,
  required: nullish(boolean, false),
  options: list(string),
  /** In characters. */
  maxLength: nullish(number),
  /** Which files can be evidence. Unless some are listed, all can. */
  mimeTypes: list(string),
  maxBytes: nullish(number),
});
export type KelboPolicyRequirement = DecoderType<typeof policyRequirement>;

const policyUpdate = object({
  id: string,
  /** The registration that holds its evidence. */
  draft_id: text,
  title: text,
  policy_version: number,
  /** "required", "in_progress", "submitted", "changes_requested", "accepted" or "superseded". */
  status: text,
  request_message: text,
  summary: text,
  decision_reason: text,
  revision: nullish(integer, 0),
  answers: nullish(record(unknown)).transform((answers) => answers ?? {}),
  requirements: list(policyRequirement),
  evidence: evidenceList,
  submitted_at: text,
});
export type KelboPolicyUpdate = DecoderType<typeof policyUpdate>;

export const answerableStatuses: readonly string[] = [
  'required',
  'in_progress',
  'changes_requested',
];
export const isOutstanding = ({ status }: { status: string }): boolean =>
  status !== 'accepted' && status !== 'superseded';

/** Where the file for a requirement lies within the registration. */
export const evidenceSlotOf = (key: string) => `policy_${key}`;

const kinds: Record<string, FormField['kind']> = {
  boolean: 'switch',
  select: 'choice',
  textarea: 'long',
};

const inputs: Record<string, FormField['input']> = {
  email: 'email',
  phone: 'phone',
  url: 'url',
  number: 'number',
};

/** The field for a requirement that asks for no file. */
export function fieldOfRequirement(requirement: KelboPolicyRequirement): FormField {
  const { key, label, type, required, options, maxLength } = requirement;
  const kind = kinds[type] ?? 'text';
  return {
    key,
    label: kind === 'switch' && required ? `${label} *` : label,
    kind,
    input: inputs[type],
    states: { on: 'Confirmed', off: 'Not confirmed' },
    isRequired: required,
    limit: maxLength ?? (kind === 'long' ? 4000 : 500),
    placeholder: type === 'date' ? 'YYYY-MM-DD' : `Enter ${label.toLowerCase()}`,
    choices: () => options.map((value) => ({ value, label: value })),
  };
}

const branch = object({
  id: string,
  name: text,
  address: text,
  country_code: text,
  status: text,
});
export type KelboBranch = DecoderType<typeof branch>;

const passport = object({
  public_name: text,
  issued_at: text,
  profile_visibility: text,
  description: text,
  categories: list(string),
  capabilities: list(string),
  service_areas: list(string),
});

const ownedBusiness = object({
  id: string,
  owner_user_id: text,
  legal_name: text,
  trading_name: text,
  /** Under which an approved business wants to trade. Others see it once the office agrees. */
  waiting_name: text,
  category: text,
  description: text,
  country_code: text,
  registration_number: text,
  verification_level: text,
  /** The reason is for what is rejected, held or sent back. */
  review: nullish(object({ decision: text, decided_at: text, reason: text })),
  passport: nullish(passport),
  branches: list(branch),
  representatives: list(object({ id: string, full_name: text, role_title: text, status: text })),
  policy_updates: list(policyUpdate),
  /** None for businesses that were not registered section by section. */
  registration: nullish(reviewedRegistration),
});
export type KelboOwnedBusiness = DecoderType<typeof ownedBusiness>;

/** What the office wants corrected before it decides. Undefined if nothing. */
export const correctionsOf = ({ registration }: Pick<KelboOwnedBusiness, 'registration'>) =>
  registration?.status === editableStatus ? registration : undefined;

export const myBusinesses = kelboPath('GET /my-businesses', { reply: array(ownedBusiness) });

const upTo = (limit: number) =>
  string.refine((value) => value.length <= limit, `Must have up to ${limit} letters`);

// Everybody loads them with the directory.
const name = upTo(300);
const description = upTo(4000);

/** Changes what is given, or one branch: an unknown id is a new one. */
export const saveOwnedBusiness = kelboPath('PATCH /businesses/:businessId/profile', {
  request: {
    businessId: uuid,
    legal_name: optional(name),
    trading_name: optional(name),
    category: optional(name),
    description: optional(description),
    branch: optional(object({ id: uuid, name: string, address: string, country_code: string })),
  },
});

const application = object({
  /** Sent again with the same one, the business is there once. */
  request_id: optional(uuid),
  /** Tries with other words, whose answers were lost. */
  replaces: optional(array(uuid)),
  legal_name: name,
  trading_name: optional(name),
  category: name,
  country_code: string,
  registration_number: optional(string),
  description,
  human_verification_case_id: string,
  human_verification_status: string,
});

export type KelboBusinessApplication = DecoderType<typeof application>;

/** The short form: without papers. */
export const applyForBusiness = kelboPath('POST /businesses/applications', {
  request: application,
});

export const policyUpdates = kelboPath('GET /registration-policy-updates', {
  reply: array(policyUpdate),
});
export const savePolicyUpdate = kelboPath('POST /registration-policy-updates/:id/save', {
  request: { id: uuid, revision: integer, answers: record(unknown) },
  reply: object({ status: text, revision: integer, answers: record(unknown) }),
});
export const submitPolicyUpdate = kelboPath('POST /registration-policy-updates/:id/submit', {
  request: { id: uuid, revision: integer },
  reply: object({ revision: integer, submitted_at: text }),
});

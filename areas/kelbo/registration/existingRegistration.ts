/*
 * Turns a business into a read-only record of its registration, for its owner. The review state is
 * worked out first: it decides whether there is a record at all, and it gives the status text
 * shown at the top and again in the last section. The fields then go into fixed sections, where a
 * label without a value stays visible as having none. Nothing is stored or requested here.
 */
import { countryNameOf } from '@/contract/countries';
import {
  correctionsOf,
  isOutstanding,
  type KelboOwnedBusiness,
  type KelboPolicyUpdate,
} from '@/contract/kelbo/ownBusinesses';
import { getKelboDashboardReviewState, type KelboReviewState } from '../workspace/reviewState';
import { isRegistered } from './ownBusinesses';

/**
 * The type asks for a text for each review state, so a new state won't compile until it has one
 * here.
 */
const statuses: Record<KelboReviewState, string> = {
  approved: 'Approved · policy update required',
  pending: 'Awaiting Ridaviv Ozozaz review',
  appeal: 'Appeal under review',
  'corrections requested': 'Corrections requested',
  rejected: 'Registration declined',
  suspended: 'Suspended · policy update required',
  revoked: 'Revoked · historical registration',
  unknown: 'Review status unavailable',
};

interface RecordField {
  label: string;
  /** Null where the record has none. */
  value: string | null;
}

export interface ExistingRegistrationRecord {
  id: string;
  name: string;
  status: string;
  /** Why it is held, sent back or rejected. */
  reason: string;
  /**
   * Follows whatever `correctionsOf` returns, so the two can't drift apart.
   */
  corrections: ReturnType<typeof correctionsOf>;
  policyUpdates: readonly KelboPolicyUpdate[];
  /** In the order of `SECTIONS`. */
  sections: readonly (readonly RecordField[])[];
}

/**
 * A label alone stands for a field that the business record doesn't carry.
 */
type Labelled = string | [label: string, value: string | undefined];

/**
 * Keeps the order of its arguments, which is the order on the screen.
 */
const fieldsOf = (...fields: Labelled[]): RecordField[] =>
  fields.map((field) => {
    // A bare label gets an empty value, which the next step turns into null, just like a missing
    // value or one of spaces only. A value with text is kept as it is, with its outer spaces.
    const [label, value] = typeof field === 'string' ? [field, ''] : field;
    return { label, value: value?.trim() ? value : null };
  });

/** The registration of a business as it was submitted. Null if its owner has nothing to read there. */
export function existingRegistration(
  userId: string,
  business: KelboOwnedBusiness,
): ExistingRegistrationRecord | null {
  // Empty ids are refused before comparing, so a missing user can't match a business without an
  // owner.
  if (!userId || !business.id || business.owner_user_id !== userId) return null;
  const state = getKelboDashboardReviewState(business);
  const policyUpdates = business.policy_updates ?? [];
  // Once registered, a business is shown here only while a policy update is outstanding: an
  // approved one with none gives null, with one it gives a record. Applications that are pending,
  // rejected or sent back for corrections are shown either way.
  if (isRegistered(state) && !policyUpdates.some(isOutstanding)) return null;
  const status = statuses[state];
  // The sections are found by their position. The sixth and seventh have no fields but must stay
  // as empty lists, or the decision would move from index 7 to 5 and appear under another heading.
  // The name falls back to the legal one when there is no trading name.
  return {
    id: business.id,
    name: business.trading_name || business.legal_name,
    status,
    reason: business.review?.reason ?? '',
    corrections: correctionsOf(business),
    policyUpdates,
    sections: [
      fieldsOf(
        ['Legal business name', business.legal_name],
        ['Trading / brand name', business.trading_name],
        'Legal entity type',
        ['Country of registration', countryNameOf(business.country_code)],
        'Registration state / region',
        'Registration authority',
        ['Registration number', business.registration_number],
        'Incorporation date',
        'Business establishment date',
      ),
      fieldsOf('Industry', ['Business category', business.category], 'Additional activities', [
        'Business overview',
        business.description,
      ]),
      fieldsOf(
        'Official business email',
        'Official telephone',
        'Website',
        'Registered / principal office address',
        'City / town',
        'State / province',
        'Operational address',
        'Branch locations',
        'Service areas / geographical coverage',
      ),
      fieldsOf(
        'Relationship to the business',
        'Position / job title',
        'Basis of authority',
        'Explanation of authority',
        'Owners / partners / shareholders',
        'Directors / management',
      ),
      fieldsOf(
        'Tax identification number',
        'Regulatory authority',
        'Operating licences / permits',
        'Previous legal names',
        'Parent companies, subsidiaries and affiliates',
      ),
      [],
      [],
      fieldsOf(
        ['Original business record ID', business.id],
        ['Ridaviv Ozozaz decision', status],
        ['Recorded decision date', business.review?.decided_at],
      ),
    ],
  };
}

/*
 * Keeps the registration of a business from its first save on a phone until it is handed in for
 * review. `save` writes only from the revision that the phone knows, and raises it with each
 * update. `submit` locks the stored row, checks it, copies the form into `kelbo_businesses` and
 * marks the registration as submitted. From then on `isEditable` turns saves away until the review
 * status allows changes again. Files of evidence are read along with each registration but are not
 * written here.
 */
import { REGISTRATION_COUNTRIES } from '../../../../contract/countries';
import {
  editableStatus,
  type RegistrationEvidence,
  type RegistrationReview,
  registrationDrafts,
  registrationReviews,
  type StoredRegistration,
  saveRegistration,
  submitRegistration,
} from '../../../../contract/kelbo/registration';
import { OTHER } from '../../../../contract/kelbo/registrationChoices';
import {
  checklistLength,
  completedSections,
  type RegistrationFormData,
  textField,
} from '../../../../contract/kelbo/registrationForm';
import { type Database, serviceRole, type Transaction } from '../../../hosted/database';
import type { Answer } from '../../answer';
import { Refusal } from '../../area';

const changedElsewhere = () =>
  new Refusal(
    409,
    'changed_elsewhere',
    'This registration was changed on another phone. Leave it, and open it again.',
  );
const readOnly = () =>
  new Refusal(409, 'read_only', 'This registration is with Ridaviv Ozozaz and can’t be changed.');

/**
 * Serves in `select` as well as after `returning`, and names `kelbo_registrations.id`, so the
 * table can't have an alias there. `jsonb_agg` gives null for no rows, which `coalesce` turns into
 * an empty list.
 */
const draftFields = `id, revision, current_section, form_data, created_at, updated_at, coalesce((
  select jsonb_agg(jsonb_build_object(
    'id', evidence.id, 'slot', slot, 'original_name', original_name, 'mime_type', mime_type,
    'byte_size', byte_size, 'upload_state', 'received_unreviewed'
  ) order by evidence.created_at)
  from kelbo_registration_evidence evidence where registration_id = kelbo_registrations.id
), '[]') as evidence`;

/** Whether its owner may change it. */
export const isEditable = `(review_status is null or review_status = '${editableStatus}')`;

const reviewOf = `jsonb_build_object(
  'status', review_status, 'version', review_version, 'reason', review_reason
) as review`;

const list = (database: Database, me: string) =>
  database.query<StoredRegistration>(
    `select ${draftFields} from kelbo_registrations
     where owner_user_id = $1 and is_listed order by updated_at desc`,
    [me],
  );

/** Only from the revision that the phone knows, so that no phone takes back what another has written. */
async function save(
  database: Database,
  me: string,
  { id, revision, current_section, form_data }: StoredRegistration,
): Promise<StoredRegistration> {
  // Keeps the section within the checklist: -1 becomes 0, and anything beyond `checklistLength`
  // becomes `checklistLength`.
  const section = Math.min(Math.max(current_section, 0), checklistLength);
  const values = [id, me, section, JSON.stringify(form_data)];
  // Revision 0 stands for a registration that the phone hasn't stored yet. If its id exists
  // already, the insert returns no row. Otherwise the update needs the same revision: of two
  // phones that both know 3, the first makes it 4, and the second then finds no row with 3.
  const [saved] =
    revision === 0
      ? await database.query<StoredRegistration>(
          `insert into kelbo_registrations (id, owner_user_id, current_section, form_data)
           values ($1, $2, $3, $4) on conflict do nothing returning ${draftFields}`,
          values,
        )
      : await database.query<StoredRegistration>(
          `update kelbo_registrations
           set current_section = $3, form_data = $4, revision = revision + 1, updated_at = now()
           where id = $1 and owner_user_id = $2 and revision = $5 and is_listed and ${isEditable}
           returning ${draftFields}`,
          [...values, revision],
        );
  if (saved) return saved;
  // Asked only after nothing was written, to choose the right words. Whatever isn't locked counts
  // as changed elsewhere, which includes a row that is missing or no longer listed.
  const [locked] = await database.query(
    `select from kelbo_registrations where id = $1 and owner_user_id = $2 and not ${isEditable}`,
    [id, me],
  );
  throw locked ? readOnly() : changedElsewhere();
}

/**
 * The row as `submit` reads it under its lock. `business_id` is null until a submission has made
 * the business.
 */
interface Submitted extends StoredRegistration {
  business_id: string | null;
  isEditable: boolean;
  review: RegistrationReview;
  evidence: RegistrationEvidence[];
}

/**
 * The order has to match $3 to $8 of the insert in `submit`, from `legal_name` to
 * `registration_number`. If the category is `OTHER`, the owner's own words from `customCategory`
 * take its place.
 */
function businessIn(form: RegistrationFormData): string[] {
  const category = textField(form, 'category');
  return [
    textField(form, 'legalName').trim(),
    textField(form, 'tradingName').trim(),
    (category === OTHER ? textField(form, 'customCategory') : category).trim(),
    textField(form, 'description').trim(),
    textField(form, 'country'),
    textField(form, 'regNumber').trim(),
  ];
}

/** The business waits for the office from now on. */
async function submit(
  transaction: Transaction,
  me: string,
  id: string,
  revision: number,
): Promise<RegistrationReview> {
  // `for update` holds the row until the transaction ends, so a second submission waits here and
  // then sees what the first has made of it.
  const { rows } = await transaction.query<Submitted>(
    `select ${draftFields}, business_id, ${isEditable} as "isEditable", ${reviewOf}
     from kelbo_registrations
     where id = $1 and owner_user_id = $2 and is_listed for update`,
    [id, me],
  );
  const [draft] = rows;
  if (!draft) throw new Refusal(404, 'no_draft', 'This registration is not there any more.');
  // The answer to the first try was lost.
  if (!draft.isEditable && draft.revision === revision) return draft.review;
  // Tested before the revision, so that a locked registration is called locked even if the phone
  // knows an old revision.
  if (!draft.isEditable) throw readOnly();
  if (draft.revision !== revision) throw changedElsewhere();
  const { form_data: form, evidence } = draft;
  // Judged by the stored form and files; the phone sends just an id and a revision.
  if (completedSections(form, evidence) < checklistLength) {
    throw new Refusal(422, 'incomplete', 'Complete the remaining sections.');
  }
  // `save` stores the form as it comes, so the country is compared with the list here, before it
  // reaches the business.
  if (!REGISTRATION_COUNTRIES.some(({ value }) => value === form.country)) {
    throw new Refusal(422, 'unknown_country', 'Choose the country of registration again.');
  }
  // The first submission has no `business_id` and gets a new one. After corrections the same id
  // conflicts and its row is updated, so the business keeps its id, waits for a decision again and
  // loses the date of the last one.
  const { rows: businesses } = await transaction.query<{ id: string }>(
    `insert into kelbo_businesses
       (id, owner_user_id, legal_name, trading_name, category, description, country_code,
        registration_number, decision)
     values (coalesce($1, gen_random_uuid()), $2, $3, $4, $5, $6, $7, $8, 'pending')
     on conflict (id) do update set
       legal_name = excluded.legal_name, trading_name = excluded.trading_name,
       category = excluded.category, description = excluded.description,
       country_code = excluded.country_code, registration_number = excluded.registration_number,
       decision = 'pending', decided_at = null
     returning id`,
    [draft.business_id, me, ...businessIn(form)],
  );
  // Raises `review_version` but leaves `revision` alone. A repeated submission relies on that: its
  // revision still equals the stored one, and it gets the review instead of a refusal.
  const { rows: reviews } = await transaction.query<{ review: RegistrationReview }>(
    `update kelbo_registrations
     set business_id = $2, review_status = 'submitted', review_reason = '',
       review_version = review_version + 1, updated_at = now()
     where id = $1 returning ${reviewOf}`,
    [id, businesses[0]?.id],
  );
  // The row was locked above, so the update has to find it.
  if (!reviews[0]) throw new Error('A locked registration has gone.');
  return reviews[0].review;
}

/** Registrations that people work on, and what the office says to them. */
export function answerDrafts(answer: Answer, database: Database): void {
  answer(registrationDrafts, (_request, { me }) => list(database, me));
  // A null status means that the registration hasn't been submitted, so there is no review to
  // show.
  answer(registrationReviews, (_request, { me }) =>
    database.query<{ draft_id: string; review: RegistrationReview }>(
      `select id as draft_id, ${reviewOf} from kelbo_registrations
       where owner_user_id = $1 and is_listed and review_status is not null`,
      [me],
    ),
  );
  // The blank fields only complete the type: `save` doesn't write them, and what it returns comes
  // from the database.
  answer(saveRegistration, (draft, { me }) =>
    save(database, me, { ...draft, evidence: [], created_at: '', updated_at: '' }),
  );
  // One transaction spans the lock, the business and the review.
  answer(submitRegistration, ({ id, revision }, { me }) =>
    database.as(serviceRole, (transaction) => submit(transaction, me, id, revision)),
  );
}

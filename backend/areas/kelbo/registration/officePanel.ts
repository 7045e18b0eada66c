/*
 * Lets the office decide on registered businesses and tells the owners what was decided.
 * `listBusinesses` works out from the decision, the review status and a waiting name which actions
 * a row offers. Each action first writes to `kelbo_businesses`, `kelbo_registrations` or both, and
 * then calls `tellOwners`. `close`, `answerWith` and `decideName` build actions that differ only
 * in a status or column and their words.
 */
import { inTitle, inWords } from '../../../../base/inWords';
import { type RegistrationFormData, textField } from '../../../../contract/kelbo/registrationForm';
import { type Backend, type DevPanel, type DevRow, Refusal } from '../../area';
import { tellOwners } from './tellOwners';

/**
 * `state` is the decision or, before there is one, the verification level. `review` is null
 * without a submitted registration, and `papers` without files.
 */
interface ReviewedBusiness {
  id: string;
  name: string;
  owner: string;
  state: string;
  isClosed: boolean;
  waitingName: string;
  review: string | null;
  papers: string | null;
}

async function listBusinesses({ database }: Backend): Promise<DevRow[]> {
  // The left join keeps businesses that have no registration. The newest 100 are shown.
  const businesses = await database.query<ReviewedBusiness>(
    `select business.id, legal_name as name, display_name as owner,
       coalesce(decision, verification_level) as state, review_status as review,
       waiting_name as "waitingName",
       coalesce(decision, '') in ('suspended', 'revoked', 'rejected') as "isClosed",
       (select string_agg(original_name, ', ') from kelbo_registration_evidence
        where registration_id = registration.id) as papers
     from kelbo_businesses business join ov_users person on person.id = owner_user_id
     left join kelbo_registrations registration on business_id = business.id
     order by business.created_at desc limit 100`,
  );
  return businesses.map(({ id, name, owner, state, isClosed, waitingName, review, papers }) => {
    // The same two statuses that `answerWith` accepts. A pending business whose review is
    // 'submitted' offers approve, sendBack, hold and reject; without any review, sendBack is
    // missing. An approved one with no waiting name and no waiting review offers just suspend and
    // revoke.
    const isWaiting = review === 'submitted' || review === 'held';
    const reason = { asks: 'What the owner reads', example: 'The certificate can’t be read.' };
    return {
      key: id,
      title: name,
      details: [owner, state, review && inWords(review), papers].filter(Boolean).join(' · '),
      actions: {
        ...(state !== 'approved' && { approve: 'Approve' }),
        ...(waitingName && {
          rename: { label: `Approve the name “${waitingName}”`, text: waitingName },
          keepName: { label: `Refuse the name “${waitingName}”`, text: waitingName },
        }),
        ...(isWaiting && { sendBack: { label: 'Ask for corrections…', ...reason } }),
        ...((isWaiting || (state === 'pending' && !review)) && {
          hold: { label: 'Put on hold…', ...reason },
        }),
        ...(state === 'pending' && { reject: { label: 'Reject…', ...reason } }),
        ...(!isClosed && state !== 'pending' && { suspend: 'Suspend', revoke: 'Revoke' }),
      },
    };
  });
}

/**
 * The three words go to different columns: the decision and the level to the business, the review
 * status to its registration. Without a `reason`, an earlier one is cleared.
 */
async function decide(
  { database }: Backend,
  businessId: string,
  [decision, level, review]: [decision: string, level: string, review: string],
  reason = '',
): Promise<void> {
  // One statement, so both tables change together or not at all. PostgreSQL runs the update in
  // `decided` although nothing selects from it, so a business without a registration gets its
  // decision too.
  await database.query(
    `with decided as (
       update kelbo_businesses
       set decision = $2, verification_level = $3, decided_at = now(), decision_reason = $5
       where id = $1
     )
     update kelbo_registrations set review_status = $4, review_reason = $5, updated_at = now()
     where business_id = $1 and is_listed`,
    [businessId, decision, level, review, reason],
  );
}

/**
 * The level goes back to 'pending', while decision and review both say 'rejected'.
 */
async function reject(backend: Backend, id: string, reason: string): Promise<void> {
  await decide(backend, id, ['rejected', 'pending', 'rejected'], reason);
  const words = 'the registration was not accepted. Kelbo says why.';
  await tellOwners(backend, [{ id }], 'Registration Rejected', words);
}

async function approve(backend: Backend, businessId: string): Promise<void> {
  await decide(backend, businessId, ['approved', 'business-verified', 'review_cleared']);
  // A business may have no listed registration; the empty form below then stands in for it, and
  // the passport is written all the same.
  const [registration] = await backend.database.query<{ form: RegistrationFormData }>(
    'select form_data as form from kelbo_registrations where business_id = $1 and is_listed',
    [businessId],
  );
  // Approving again replaces both lists with what the form says now, instead of adding to them.
  await backend.database.query(
    `insert into kelbo_passports (business_id, capabilities, service_areas) values ($1, $2, $3)
     on conflict (business_id) do update
     set capabilities = excluded.capabilities, service_areas = excluded.service_areas`,
    [businessId, ...passportOf(registration?.form ?? {})],
  );
  const words = 'others find it on Kelbo now.';
  await tellOwners(backend, [{ id: businessId }], 'Registration Approved', words);
}

/**
 * Splits at line breaks, commas and semicolons and drops blanks, as `flatMap` adds nothing for an
 * empty list: 'Paris, Lyon;' gives 'Paris' and 'Lyon'.
 */
const itemsIn = (text: string) => text.split(/[\n,;]/).flatMap((item) => item.trim() || []);

/** What the business can do, and where, as its owner has registered it. */
function passportOf(form: RegistrationFormData): [capabilities: string[], areas: string[]] {
  // The form is stored JSON, so the activities are taken only if they are a list, and each is
  // turned into text.
  const activities = Array.isArray(form.activities) ? form.activities.map(String) : [];
  return [
    [...activities, ...itemsIn(textField(form, 'otherActivities'))],
    itemsIn(textField(form, 'coverage')),
  ];
}

/**
 * Writes the same word as decision and as level. Unlike `decide`, it leaves the registration and
 * its review status as they are.
 */
const close = (decision: 'suspended' | 'revoked') => async (backend: Backend, id: string) => {
  await backend.database.query(
    `update kelbo_businesses set decision = $2, verification_level = $2, decided_at = now()
       where id = $1`,
    [id, decision],
  );
  const words = `the registration was ${decision}. Nothing new can be agreed with it.`;
  await tellOwners(backend, [{ id }], `Registration ${inTitle(decision)}`, words);
};

const answerWith =
  (status: 'held' | 'corrections_requested', title: string, words: string) =>
  async (backend: Backend, id: string, reason: string) => {
    // `reviewed` answers a registration that is submitted or held. `noted` serves a pending
    // business that has no registration at all: there is no review status to set, so just the
    // reason is kept on the business.
    const [answered] = await backend.database.query(
      `with reviewed as (
         update kelbo_registrations set review_status = $2, review_reason = $3, updated_at = now()
         where business_id = $1 and review_status in ('submitted', 'held') returning id
       ), noted as (
         update kelbo_businesses set decision_reason = $3
         where id = $1 and decision = 'pending'
           and not exists (select from kelbo_registrations where business_id = $1) returning id
       )
       select id from reviewed union all select id from noted`,
      [id, status, reason],
    );
    // Neither part found a row, for instance because corrections were already asked for. The owner
    // isn't told anything then.
    if (!answered) throw new Refusal(409, 'not_submitted', 'The registration is with its owner.');
    await tellOwners(backend, [{ id }], title, words);
  };

/** Under which name others find an approved business. The owner may have asked for another one since. */
const decideName =
  (name: 'waiting_name' | 'trading_name', title: string, words: string) =>
  async (backend: Backend, businessId: string, shownName: string) => {
    // The name that the office saw has to be the one still waiting, so a newer wish isn't decided
    // unseen, and a second press finds nothing. `name` goes into the SQL as a column, which its
    // type limits to two. With 'trading_name' the column is set to itself, so the old name stays.
    // SQL reads the old values on the right-hand side, so `waiting_name` can be emptied in the
    // same step.
    const renamed = await backend.database.query<{ id: string }>(
      `update kelbo_businesses set trading_name = ${name}, waiting_name = ''
       where id = $1 and waiting_name = $2 and waiting_name <> '' returning id`,
      [businessId, shownName],
    );
    if (!renamed.length) {
      throw new Refusal(
        409,
        'other_name',
        'This name doesn’t wait any more. Look at the list again.',
      );
    }
    await tellOwners(backend, renamed, title, words);
  };

/**
 * The keys under `actions` are those that `listBusinesses` gives its buttons, so a new action
 * needs its key in both places.
 */
export const officePanel: DevPanel = {
  id: 'kelbo-office',
  title: 'Kelbo: registrations of businesses',
  hint: 'Here you are the office that reviews what owners have submitted.',
  rows: listBusinesses,
  actions: {
    approve,
    reject,
    sendBack: answerWith(
      'corrections_requested',
      'Registration Needs a Correction',
      'Kelbo says under Alerts what to correct.',
    ),
    hold: answerWith('held', 'Registration On Hold', 'Kelbo says why.'),
    rename: decideName('waiting_name', 'New Name Approved', 'others find it under this name now.'),
    keepName: decideName('trading_name', 'New Name Refused', 'it keeps this name.'),
    suspend: close('suspended'),
    revoke: close('revoked'),
  },
};

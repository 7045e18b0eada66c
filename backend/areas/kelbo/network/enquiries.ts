/*
 * Stores enquiries to listed businesses and the replies to them, and reads both back. Five
 * operations are offered in two ways: through `act` with a chosen capacity, whose party and
 * business decide what is visible, and through `answer` with just the person, for whom the sides
 * from `partiesOf` or the owned businesses count. Both ways end in the same `submit`, `reply` and
 * `readThread`. The last two don't check access, so `requireEnquiry` or `requireOwnEnquiry` has to
 * run before them. An enquiry starts as 'sent', becomes 'acknowledged' when the receiving side
 * opens it and 'responded' with a reply; its sender can replace it just while it is 'sent'.
 */
import {
  enquiryInbox,
  enquiryReply,
  enquiryResponses,
  enquirySent,
  enquirySubmit,
  enquiryThread,
  KELBO_PURPOSES,
  type KelboEnquiry,
  type KelboResponse,
  receivedEnquiries,
  replyToEnquiry,
  sentEnquiries,
  submitEnquiry,
} from '../../../../contract/kelbo/enquiries';
import { type Database, serviceRole, type Transaction } from '../../../hosted/database';
import type { Answer } from '../../answer';
import { Refusal } from '../../area';
import { mirelStatus } from '../../biography/status';
import { isUuid } from '../../fields';
import { type Actor, type AnswerAction, capacityDenied, reasonToStop } from '../acting';
import { partiesOf } from '../parties';
import { isListed } from './directory';

/**
 * Pasted into queries that read `kelbo_enquiries` without an alias. A sender is stored as text
 * with its kind in front, a receiver as a bare business id, so the id gets 'business:' before
 * `kelbo_name_of` can take it.
 */
const columns = `id, subject, message, status, to_business_id, kelbo_name_of(sender) as sender_name,
  kelbo_name_of('business:' || to_business_id) as business_name`;

/** Who takes care of it within the business: its customers don't read that. */
const assignee = `(
  select display_name from ov_users where id = kelbo_assignee_of(kelbo_enquiries)
) as assignee_name`;

/** Somebody who sends the same words again within this time has only pressed twice. */
const repetition = `interval '5 minutes'`;

/**
 * `requestId` marks one request of the phone, so that a repeat is recognised. `replaces` lists the
 * ids of earlier requests which this one may overwrite. `submit` turns a missing one into null or
 * an empty list.
 */
interface Letter {
  businessId: string;
  requestId?: string;
  replaces?: string[];
  purpose: string;
  subject: string;
  message: string;
}

/** Requests of one person that store something wait for each other, so that none is stored twice. */
const inTurn = (
  database: Database,
  userId: string,
  work: (transaction: Transaction) => Promise<void>,
) =>
  database.as(serviceRole, async (transaction) => {
    // The lock lasts until the transaction ends, so a second request of the same person looks for
    // duplicates after the first has finished. Two people whose ids happen to hash alike merely
    // wait for each other.
    await transaction.query('select pg_advisory_xact_lock(hashtextextended($1, 0))', [userId]);
    await work(transaction);
  });

/** Others load lists with all of it. */
function requireShort(message: string, subject = ''): void {
  // Both limits are inclusive: 20,000 passes, 20,001 is refused. `length` counts UTF-16 units, so
  // many emoji count as two. A reply has no subject and meets the first limit alone.
  if (message.length <= 20_000 && subject.length <= 300) return;
  const limits = 'A message has up to 20,000 letters, its subject up to 300.';
  throw new Refusal(422, 'too_long', limits);
}

/**
 * Refuses what it can without the database first, then looks up the business, and takes the lock
 * last. A repeated request ends without an error and without a second enquiry, so the phone can't
 * tell it from the first.
 */
async function submit(database: Database, me: string, sender: string, letter: Letter) {
  const { businessId, requestId = null, replaces = [], purpose } = letter;
  // Trimmed before the checks, so that spaces alone count as empty, and before storing, so that
  // the search for the same words isn't misled by blanks at the ends.
  const [subject, message] = [letter.subject.trim(), letter.message.trim()];
  if (!subject || !message) {
    throw new Refusal(422, 'empty', 'An enquiry needs a subject and a message.');
  }
  requireShort(message, subject);
  if (!KELBO_PURPOSES.some(({ value }) => value === purpose)) {
    throw new Refusal(422, 'unknown_purpose', 'Choose why you are contacting this business.');
  }
  // A malformed id becomes null, which equals no id, so it ends in the same 404 as a business that
  // isn't listed.
  const [business] = await database.query<{ owner: string | null }>(
    `select owner_user_id as owner from kelbo_businesses where id = $1 and ${isListed}`,
    [isUuid(businessId) ? businessId : null],
  );
  if (!business) throw new Refusal(404, 'no_business', 'This business is no longer listed.');
  // Nobody makes a contract with themselves.
  if (sender === `business:${businessId}` || business.owner === me) {
    // The first condition stops a business from writing to itself, whoever acts for it; the second
    // stops its owner in every other capacity too.
    throw new Refusal(409, 'own_business', 'This is your own business.');
  }
  // `replaced` overwrites the newest listed enquiry that is still 'sent', and `added` inserts if
  // nothing was replaced. Say request A is stored and B arrives with `replaces` [A]: the row of A
  // becomes B. If B is sent again, its id exists already, so neither part stores anything and no
  // history is written. Without a request id, `request_id = null` is never true, and only the same
  // words within five minutes count as a repeat. A replacement meets revision 1 of its history
  // again, hence the update of the department on conflict.
  await inTurn(database, me, async (transaction) => {
    // Until the business opens it, an enquiry can still become what its sender has made of it since.
    await transaction.query(
      `with replaced as (
         update kelbo_enquiries set request_id = $4, purpose = $5, subject = $6, message = $7,
           department_id = kelbo_queue_for($3, $5)
         where id = (
           select id from kelbo_enquiries
           where from_user_id = $2 and sender = $1 and to_business_id = $3
             and request_id = any ($8::uuid[]) and status = 'sent'
           order by created_at desc limit 1
         ) and status = 'sent' and not exists (
           select from kelbo_enquiries where from_user_id = $2 and request_id = $4
         )
         returning id, department_id
       ),
       added as (
         insert into kelbo_enquiries (sender, from_user_id, to_business_id, request_id, purpose,
           subject, message, department_id)
         select $1, $2, $3, $4, $5, $6, $7, kelbo_queue_for($3, $5)
         where not exists (select from replaced) and not exists (
           select from kelbo_enquiries
           where from_user_id = $2 and (request_id = $4 or sender = $1 and to_business_id = $3
             and purpose = $5 and subject = $6 and message = $7
             and created_at > now() - ${repetition})
         )
         returning id, department_id
       ),
       stored as (select * from replaced union all select * from added)
       insert into kelbo_case_history (enquiry_id, revision, action, department_name)
       select stored.id, 1, 'case.routed', coalesce(name, 'General queue')
       from stored left join kelbo_departments department on department.id = department_id
       on conflict (enquiry_id, revision) do update set department_name = excluded.department_name`,
      [sender, me, businessId, requestId, purpose, subject, message, replaces],
    );
  });
}

/** Who has withdrawn it can still go on with former enquiries. */
async function requireBiography(database: Database, me: string): Promise<void> {
  // Any other status stops the enquiry before `submit` has stored something.
  if (['complete', 'stale'].includes(await mirelStatus(database, me))) return;
  const message = 'A new enquiry as a professional needs an approved Mirel biography.';
  throw new Refusal(409, 'no_biography', message);
}

/**
 * Expects that the caller has already made sure that the enquiry was received by a side of `me`.
 */
async function reply(database: Database, me: string, enquiryId: string, text: string) {
  const message = text.trim();
  // Counted after trimming: ' k ' has one letter left and is refused.
  if (message.length < 2) throw new Refusal(422, 'too_short', 'Enter your reply.');
  requireShort(message);
  // An empty `from_user_id` means that the account behind the enquiry is gone. Enquiries sent for
  // a business are left out of this test, so they can be answered even without the person who
  // wrote them.
  const [left] = await database.query(
    `select from kelbo_enquiries
     where id = $1 and from_user_id is null and sender not like 'business:%'`,
    [enquiryId],
  );
  if (left) throw new Refusal(409, 'sender_left', 'The sender has deleted their account.');
  // Takes the same lock as `submit`, so two presses at once can't both pass the `not exists`. The
  // same words are stored again once five minutes have passed.
  await inTurn(database, me, async (transaction) => {
    await transaction.query(
      `insert into kelbo_responses (enquiry_id, user_id, message)
       select $1, $2, $3 where not exists (
         select from kelbo_responses where enquiry_id = $1 and user_id = $2 and message = $3
           and created_at > now() - ${repetition}
       )`,
      [enquiryId, me, message],
    );
    // Runs for a repeated reply too, where it changes nothing. From here on the enquiry isn't
    // 'sent' any more, so its sender can't replace what has been answered.
    await transaction.query(`update kelbo_enquiries set status = 'responded' where id = $1`, [
      enquiryId,
    ]);
  });
}

/** The responses. The sender learns from the status that the business has opened the enquiry. */
async function readThread(database: Database, enquiryId: string, isReceived: boolean) {
  // The condition on 'sent' keeps an enquiry that is already 'responded' from falling back to
  // 'acknowledged'. Opening it also ends the time in which the sender can replace it.
  if (isReceived) {
    await database.query(
      `update kelbo_enquiries set status = 'acknowledged' where id = $1 and status = 'sent'`,
      [enquiryId],
    );
  }
  // `to_jsonb` writes the time in ISO form, and `#>> '{}'` takes it out of its JSON quotes as
  // plain text. The oldest response comes first.
  return database.query<KelboResponse>(
    `select id, message, to_jsonb(created_at) #>> '{}' as created_at from kelbo_responses
     where enquiry_id = $1 order by created_at`,
    [enquiryId],
  );
}

/** Refuses whom the enquiry doesn't concern, or not any more. */
export async function requireEnquiry(
  database: Database,
  { party, businessId, representativeId }: Actor,
  enquiryId: string,
): Promise<{ isReceived: boolean }> {
  // `and` binds more tightly than `or`: the sending party passes at once, while the receiving
  // business also needs the enquiry to be in a queue of this representative. An empty `businessId`
  // becomes null and matches no receiver.
  const [found] = await database.query<{ isReceived: boolean }>(
    `select to_business_id = $3 as "isReceived" from kelbo_enquiries
     where id = $1 and (sender = $2
       or to_business_id = $3 and kelbo_is_in_queue($4, department_id))`,
    [isUuid(enquiryId) ? enquiryId : null, party, businessId || null, representativeId],
  );
  // The reason is looked up just for a refusal, which costs a second query there and none
  // otherwise.
  if (!found) throw capacityDenied(await whyClosed(database, enquiryId));
  // Without a business the comparison in SQL gives null, which becomes false here.
  return { isReceived: found.isReceived === true };
}

/** Enquiries are deleted only with the account of a side, unless the two have agreed. */
async function whyClosed(database: Database, enquiryId: string): Promise<string> {
  // Looks for the row without regard to any party, to tell an enquiry of others from one that is
  // gone. A malformed id counts as gone.
  const [stored] = await database.query('select from kelbo_enquiries where id = $1', [
    isUuid(enquiryId) ? enquiryId : null,
  ]);
  return stored
    ? 'This enquiry is not open to you in this capacity.'
    : 'This enquiry is closed, as the other side has left Orvanta.';
}

/** The same where no capacity is chosen: people see what their businesses have received. */
async function requireOwnEnquiry(database: Database, me: string, enquiryId: string) {
  // The parties have the same form as `sender`, such as 'personal:' and the user id, so one array
  // serves for both sides of the enquiry. `isOpen` is about the receiving business and doesn't
  // stop anybody from reading.
  const parties = await partiesOf(database, me);
  const [found] = await database.query<{
    isReceived: boolean;
    isOpen: boolean;
    businessId: string;
  }>(
    `select 'business:' || to_business_id = any ($2) as "isReceived",
       to_business_id as "businessId",
       kelbo_end_of('business:' || to_business_id) is null as "isOpen"
     from kelbo_enquiries
     where id = $1 and (sender = any ($2) or 'business:' || to_business_id = any ($2))`,
    [isUuid(enquiryId) ? enquiryId : null, parties],
  );
  if (!found) throw new Refusal(404, 'no_enquiry', 'This enquiry is not there any more.');
  return found;
}

const notReceived = () =>
  new Refusal(409, 'not_received', 'Only the business that has received it can reply.');

export function answerEnquiries(answer: Answer, act: AnswerAction, database: Database): void {
  act(enquirySent, (_request, { party }) =>
    database.query<KelboEnquiry>(
      `select ${columns} from kelbo_enquiries where sender = $1 order by created_at desc`,
      [party],
    ),
  );
  // Who acts for no business has an empty inbox, not an error.
  act(enquiryInbox, async (_request, { businessId, representativeId }) =>
    businessId
      ? database.query<KelboEnquiry>(
          `select ${columns}, ${assignee} from kelbo_enquiries
           where to_business_id = $1 and kelbo_is_in_queue($2, department_id)
           order by created_at desc`,
          [businessId, representativeId],
        )
      : [],
  );
  act(enquiryThread, async ({ enquiryId }, actor) => {
    // Has to come first, as `readThread` filters by no party and may change the status.
    const { isReceived } = await requireEnquiry(database, actor, enquiryId);
    return readThread(database, enquiryId, isReceived);
  });
  act(
    enquirySubmit,
    async (letter, { me, party }) => {
      // Personal and business parties go straight on to `submit`.
      if (party === `professional:${me}`) await requireBiography(database, me);
      await submit(database, me, party, letter);
    },
    'enquiry.submit',
  );
  act(
    enquiryReply,
    async ({ enquiryId, message }, actor) => {
      const { isReceived } = await requireEnquiry(database, actor, enquiryId);
      // The sender passes `requireEnquiry` as well, so being let in isn't enough for a reply.
      if (!isReceived) throw notReceived();
      await reply(database, actor.me, enquiryId, message);
    },
    'enquiry.respond',
  );

  answer(sentEnquiries, async (_request, { me }) =>
    database.query<KelboEnquiry>(
      `select ${columns} from kelbo_enquiries where sender = any ($1) order by created_at desc`,
      [await partiesOf(database, me)],
    ),
  );
  // Owners see all departments here: unlike the inbox above, this list isn't narrowed by
  // `kelbo_is_in_queue`.
  answer(receivedEnquiries, (_request, { me }) =>
    database.query<KelboEnquiry>(
      `select ${columns}, ${assignee} from kelbo_enquiries
       where to_business_id in (select id from kelbo_businesses where owner_user_id = $1)
       order by created_at desc`,
      [me],
    ),
  );
  answer(enquiryResponses, async ({ enquiryId }, { me }) => {
    const { isReceived } = await requireOwnEnquiry(database, me, enquiryId);
    return readThread(database, enquiryId, isReceived);
  });
  answer(replyToEnquiry, async ({ enquiryId, message }, { me }) => {
    const { isReceived, isOpen, businessId } = await requireOwnEnquiry(database, me, enquiryId);
    if (!isReceived) throw notReceived();
    // Only replying needs the business to be open; its old threads can still be read through
    // `enquiryResponses`.
    if (!isOpen) throw capacityDenied(await reasonToStop(database, me, businessId));
    await reply(database, me, enquiryId, message);
  });
  // Sent as the person, never as a professional or a business, so no biography is asked for.
  answer(submitEnquiry, ({ to_business_id, ...letter }, { me }) =>
    submit(database, me, `personal:${me}`, { businessId: to_business_id, ...letter }),
  );
}

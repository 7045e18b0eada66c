/*
 * Shows a received enquiry as a case, moves it between handlers and queues, and lets owners
 * arrange those queues. A move checks who asks, locks the enquiry, compares its revision with the
 * one the person saw, and writes the new state along with a history entry. Owners add departments
 * and route each purpose to one of them; both changes answer with the fresh settings. A department
 * of null stands for the general queue throughout.
 */
import {
  addDepartment,
  caseAssign,
  caseDetails,
  caseEscalate,
  caseTransfer,
  type EnquiryCase,
  KELBO_ROUTES,
  setRoute,
  type WorkflowSettings,
  workflowOf,
} from '../../../../contract/kelbo/enquiries';
import { type Database, serviceRole } from '../../../hosted/database';
import { Refusal } from '../../area';
import { isUuid } from '../../fields';
import { type Actor, type AnswerAction, capacityDenied, nameActor } from '../acting';
import { requireEnquiry } from './enquiries';

/**
 * Having access to the enquiry is not enough: the business that sent it may read the enquiry
 * itself, but not how the receiver handles it.
 */
async function requireReceived(database: Database, actor: Actor, enquiryId: string) {
  const { isReceived } = await requireEnquiry(database, actor, enquiryId);
  if (!isReceived) throw capacityDenied('Only the business that has received it sees the case.');
}

/** Who answers enquiries in which queue. The owner does in all of them. */
const handlersOf = (database: Database, businessId: string) =>
  database.query<EnquiryCase['handlers'][number]>(
    `select mandate.user_id as id, display_name as name, queue.id as "departmentId"
     from kelbo_mandates mandate
     join ov_users person on person.id = mandate.user_id
     cross join (
       select null::uuid as id union all select id from kelbo_departments where business_id = $1
     ) queue
     where business_id = $1 and 'enquiry.respond' = any (actions)
       and kelbo_is_in_queue(representative_id, queue.id)
     order by is_owner desc, display_name`,
    [businessId],
  );

const departmentsOf = (database: Database, businessId: string) =>
  database.query<{ id: string; name: string }>(
    'select id, name from kelbo_departments where business_id = $1 order by created_at',
    [businessId],
  );

/**
 * Reads the case without checking access, so callers have to run requireReceived first.
 */
async function detailsOf(database: Database, actor: Actor, enquiryId: string) {
  const { businessId, may } = actor;
  type Stored = Omit<EnquiryCase, 'departments' | 'handlers' | 'canHandover' | 'canReply'>;
  // The history is gathered into one JSON array, oldest revision first, and is an empty array for
  // a case that was never moved. The left joins keep cases that have no department or no assignee.
  const [stored] = await database.query<Stored>(
    `select enquiry.id as "caseId", revision,
       case when is_escalated then 'escalated' else 'open' end as status,
       department_id as "departmentId", coalesce(department.name, 'General queue') as "departmentName",
       display_name as "assigneeName", (
         select coalesce(jsonb_agg(jsonb_build_object(
           'revision', revision, 'action', action, 'departmentName', department_name,
           'assigneeName', assignee_name, 'createdAt', created_at, 'reason', reason
         ) order by revision), '[]')
         from kelbo_case_history where enquiry_id = enquiry.id
       ) as history
     from kelbo_enquiries enquiry
     left join kelbo_departments department on department.id = department_id
     left join ov_users assignee on assignee.id = kelbo_assignee_of(enquiry)
     where enquiry.id = $1`,
    [enquiryId],
  );
  if (!stored) throw capacityDenied('This enquiry is not there any more.');
  const [departments, handlers] = await Promise.all([
    departmentsOf(database, businessId),
    handlersOf(database, businessId),
  ]);
  // The same permission covers replying and handing on, so both flags agree with what the move
  // actions demand.
  const isHandler = may('enquiry.respond');
  return { ...stored, departments, handlers, canHandover: isHandler, canReply: isHandler };
}

/**
 * One shape for all three moves; the action decides which of the optional fields count. The
 * expected revision is the one the person had on screen.
 */
interface Move {
  action: 'case.assign' | 'case.transfer' | 'case.escalate';
  enquiryId: string;
  expectedRevision: number;
  reason: string;
  assigneeId?: string;
  /** Where it isn't named, an assignment stays in its queue. */
  departmentId?: string | null;
}

/**
 * Carries out all three moves. Assigning is for cases without a handler, transferring needs a
 * handler in the target queue, and escalating sends the case to the business's escalation queue,
 * with or without a handler.
 */
async function moveCase(database: Database, actor: Actor, move: Move): Promise<void> {
  const { action, enquiryId, expectedRevision, assigneeId = null } = move;
  const { businessId } = actor;
  await requireReceived(database, actor, enquiryId);
  const reason = move.reason.trim();
  // A first assignment may go without a reason, but a blank one is refused for transfers and
  // escalations.
  if (action !== 'case.assign' && !reason) {
    throw new Refusal(422, 'no_reason', 'Say why the case is handed on.');
  }
  const handlers = await handlersOf(database, businessId);
  await database.as(serviceRole, async (transaction) => {
    await nameActor(transaction, actor);
    // The row stays locked until the transaction ends. Of two moves that both expect revision 4,
    // the second waits here, then reads 5 and is refused below.
    const found = await transaction.query<{
      revision: number;
      departmentId: string | null;
      assigneeId: string | null;
      escalationQueue: string | null;
    }>(
      `select revision, department_id as "departmentId",
         kelbo_assignee_of(kelbo_enquiries) as "assigneeId",
         kelbo_queue_for(to_business_id, 'escalation') as "escalationQueue"
       from kelbo_enquiries where id = $1 for update`,
      [enquiryId],
    );
    const [now] = found.rows;
    // An enquiry that no longer exists gives undefined, which differs from any number, so it is
    // refused here too. The code below can rely on a row.
    if (now?.revision !== expectedRevision) {
      throw new Refusal(409, 'changed', 'Somebody else has handled this case meanwhile.');
    }
    if (action === 'case.assign' && now.assigneeId) {
      throw new Refusal(409, 'assigned', 'This case has a handler already. Transfer it instead.');
    }
    // The default applies only where the department is undefined. An explicit null stays null and
    // moves the case to the general queue, so callers must not use the two interchangeably.
    const { departmentId = now.departmentId } = move;
    // An escalation ignores the department in the request and takes the queue the database names.
    const queue = action === 'case.escalate' ? now.escalationQueue : departmentId;
    // Handlers come as one entry per person and queue, so both have to match in the same entry.
    // Somebody who answers only in one department does not qualify for another, and null matches
    // the general queue's entries.
    const isHandler = handlers.some((one) => one.id === assigneeId && one.departmentId === queue);
    if (action !== 'case.escalate' && !isHandler) {
      throw new Refusal(409, 'no_handler', 'This person does not answer enquiries in that queue.');
    }
    // A single statement changes the case and writes its history, so neither can happen without
    // the other. The entry carries the raised revision: a case at 4 is stored as 5, with a history
    // line for 5. Names are written as text, so the history keeps them as they were at the time.
    await transaction.query(
      `with moved as (
         update kelbo_enquiries
         set revision = revision + 1, department_id = $2, assignee_id = $3, is_escalated = $4
         where id = $1 returning id, revision, department_id, assignee_id
       )
       insert into kelbo_case_history
         (enquiry_id, revision, action, department_name, assignee_name, reason)
       select moved.id, revision, $5, coalesce(department.name, 'General queue'),
         coalesce(display_name, ''), $6
       from moved left join kelbo_departments department on department.id = department_id
       left join ov_users assignee on assignee.id = assignee_id`,
      [enquiryId, queue, assigneeId, action === 'case.escalate', action, reason],
    );
  });
}

/**
 * The routes become an object from purpose to department id. A purpose without a route has no key.
 */
async function settingsOf(database: Database, businessId: string): Promise<WorkflowSettings> {
  const routes = await database.query<{ purpose: string; department: string }>(
    'select purpose, department_id as department from kelbo_routes where business_id = $1',
    [businessId],
  );
  return {
    departments: await departmentsOf(database, businessId),
    routes: Object.fromEntries(routes.map(({ purpose, department }) => [purpose, department])),
  };
}

/**
 * The query selects no columns, as the mere presence of a row is the answer. A malformed id is
 * looked up as null and finds nothing, so it gets the same refusal as somebody else's business.
 */
async function requireOwner(database: Database, { me }: Actor, businessId: string): Promise<void> {
  const [owned] = await database.query(
    'select from kelbo_businesses where id = $1 and owner_user_id = $2',
    [isUuid(businessId) ? businessId : null, me],
  );
  if (!owned) throw capacityDenied('Only the owner of a business arranges its queues.');
}

/** Who reads an enquiry within a business, and how it is handed on. */
export function answerCases(act: AnswerAction, database: Database): void {
  act(caseDetails, async ({ enquiryId }, actor) => {
    // This has to come first, since detailsOf does not ask who is reading.
    await requireReceived(database, actor, enquiryId);
    return detailsOf(database, actor, enquiryId);
  });
  // All three moves need this permission; reading the case above asks for none.
  const permission = 'enquiry.respond';
  act(
    caseAssign,
    (move, actor) => moveCase(database, actor, { ...move, action: 'case.assign' }),
    permission,
  );
  act(
    caseTransfer,
    (move, actor) => moveCase(database, actor, { ...move, action: 'case.transfer' }),
    permission,
  );
  act(
    caseEscalate,
    (move, actor) => moveCase(database, actor, { ...move, action: 'case.escalate' }),
    permission,
  );

  act(workflowOf, async ({ businessId }, actor) => {
    await requireOwner(database, actor, businessId);
    return settingsOf(database, businessId);
  });
  act(addDepartment, async ({ businessId, name }, actor) => {
    await requireOwner(database, actor, businessId);
    const trimmed = name.trim();
    if (!trimmed || trimmed.length > 180) {
      throw new Refusal(422, 'bad_name', 'Enter a name of up to 180 characters.');
    }
    // When the name is taken, the insert is skipped and returns no row, which is how the refusal
    // below notices it. Two owners' requests at the same moment can't both succeed either, as the
    // database decides.
    const [added] = await database.query(
      `insert into kelbo_departments (business_id, name) values ($1, $2)
       on conflict do nothing returning id`,
      [businessId, trimmed],
    );
    if (!added) throw new Refusal(409, 'taken', 'There is a queue with this name already.');
    return settingsOf(database, businessId);
  });
  act(setRoute, async ({ businessId, purpose, departmentId }, actor) => {
    await requireOwner(database, actor, businessId);
    if (!KELBO_ROUTES.some(({ value }) => value === purpose)) {
      throw new Refusal(422, 'unknown_purpose', 'Choose why people write to the business.');
    }
    // Null removes the route. Deleting one that does not exist is no error, so the request can be
    // repeated.
    if (departmentId === null) {
      await database.query('delete from kelbo_routes where business_id = $1 and purpose = $2', [
        businessId,
        purpose,
      ]);
    } else {
      // The row to insert is selected from the business's own departments, so a queue of another
      // business, a deleted one or a malformed id yields nothing and ends in the 404. A purpose
      // that has a route already is pointed at the new queue.
      const [stored] = await database.query(
        `insert into kelbo_routes (business_id, purpose, department_id)
         select business_id, $2, id from kelbo_departments where id = $3 and business_id = $1
         on conflict (business_id, purpose) do update set department_id = excluded.department_id
         returning purpose`,
        [businessId, purpose, isUuid(departmentId) ? departmentId : null],
      );
      if (!stored) throw new Refusal(404, 'no_queue', 'This queue is not there any more.');
    }
    return settingsOf(database, businessId);
  });
}

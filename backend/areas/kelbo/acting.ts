import type { KelboPermission } from '../../../contract/kelbo/acting';
import type { KelboActingContext, KelboAction } from '../../../contract/kelbo/paths';
import type { Database, Transaction } from '../../hosted/database';
import type { Answer } from '../answer';
import { Refusal } from '../area';
import { isUuid } from '../fields';

/** Who acts, after the server has checked that they may. */
export interface Actor {
  /** The signed-in person's id. */
  me: string;
  /** How records name this side: "personal:<user>", "professional:<user>" or "business:<business>". */
  party: string;
  /** Empty unless they act for a business. */
  businessId: string;
  isOwner: boolean;
  /** Null for its owner, who is in all queues. */
  representativeId: string | null;
  /** Whether the business lets them do this. People may do everything for themselves. */
  may: (permission: KelboPermission) => boolean;
}

/** The app then takes away all that it shows for this capacity. */
export const capacityDenied = (message: string) =>
  new Refusal(403, 'acting-capacity-forbidden', message);

/** Says who takes the step, and so needs no news of it. */
export const nameActor = (transaction: Transaction, { me }: Actor) =>
  transaction.query(`select set_config('news.actor', $1, true)`, [me]);

async function actorOf(
  database: Database,
  me: string,
  { capacity, actingBusinessId }: KelboActingContext,
): Promise<Actor> {
  const oneself = { me, businessId: '', isOwner: false, representativeId: null, may: () => true };
  if (capacity === 'personal') return { ...oneself, party: `personal:${me}` };
  if (capacity === 'professional') {
    if (await isProfessional(database, me)) return { ...oneself, party: `professional:${me}` };
    throw capacityDenied('Acting as a professional needs a current Professional Profile.');
  }
  const businessId = isUuid(actingBusinessId) ? actingBusinessId : null;
  const [mandate] = await database.query<{
    isOwner: boolean;
    representativeId: string | null;
    actions: string[];
  }>(
    `select is_owner as "isOwner", representative_id as "representativeId", actions
     from kelbo_mandates where user_id = $1 and business_id = $2`,
    [me, businessId],
  );
  if (!mandate || !businessId) throw capacityDenied(await reasonToStop(database, me, businessId));
  const { isOwner, representativeId, actions } = mandate;
  // Who may do nothing for the business stands on no side, and reads none of its records.
  if (!actions.length) return { ...oneself, party: '', representativeId, may: () => false };
  return {
    me,
    party: `business:${businessId}`,
    businessId,
    isOwner,
    representativeId,
    may: (permission) => actions.includes(permission),
  };
}

/** Only those who would act for the business otherwise learn that it is suspended. */
export async function reasonToStop(database: Database, me: string, businessId: string | null) {
  const [suspended] = await database.query<{ name: string }>(
    `select kelbo_name_of(party) as name from (select 'business:' || $2::uuid as party) acting
     where kelbo_belongs_to($1, party) and kelbo_end_of(party) = 'suspended'`,
    [me, businessId],
  );
  return suspended
    ? `${suspended.name} is suspended. Until that has ended, nobody can act for it.`
    : 'You may no longer act for this business.';
}

/**
 * Whether the person has declared a profession. Without the approved biography behind it, they can only
 * go on with what they have begun as a professional.
 */
export async function isProfessional(database: Database, userId: string): Promise<boolean> {
  const [profile] = await database.query(
    `select from kelbo_professional_profiles
     where user_id = $1 and professional_declared_at is not null and (
       mirel_status(user_id) in ('complete', 'stale')
       or exists (select from kelbo_enquiries where sender = 'professional:' || user_id)
     )`,
    [userId],
  );
  return profile !== undefined;
}

/** Answers what people do in a capacity, once it is clear that they may. */
export type AnswerAction = <Request, Reply>(
  action: KelboAction<Request, Reply>,
  reply: (request: Request, actor: Actor) => Promise<Reply | void>,
  /** What a representative needs. */
  permission?: KelboPermission,
) => void;

export const actionsOn =
  (answer: Answer, database: Database): AnswerAction =>
  (action, reply, permission) => {
    answer(action, async (request, { me }) => {
      const actor = await actorOf(database, me, request);
      if (permission && !actor.may(permission)) {
        throw capacityDenied('The business has not given you this permission.');
      }
      return (await reply(request, actor)) as never;
    });
  };

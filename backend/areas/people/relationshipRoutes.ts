/*
 * Answers what one person may do with another, ends their relationship, blocks and unblocks. The
 * rules themselves are in database functions, which get the caller's id from the session and the
 * counterpart's from the request. Ending a relationship also stores an event for the caller's
 * other phones, which fetch it until they acknowledge it.
 */
import {
  acknowledgeRelationshipEvents,
  block,
  disconnect,
  type Policy,
  type RelationshipEvent,
  relationshipEvents,
  relationshipPolicy,
  terminate,
  unblock,
} from '../../../contract/relationships';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';

/**
 * Both paths run the same steps and differ only in the state that goes to the database and into
 * the event.
 */
const ends = [
  { path: disconnect, state: 'disconnected' },
  { path: terminate, state: 'terminated' },
];

/** The relationship of two people. Phones ask before they write, call or show presence. */
export function answerRelationships(answer: Answer, { database }: Backend): void {
  // The three fixed capabilities come along with the one that was asked for. `to_json(…) #>> '{}'`
  // makes ISO text of the time, and a null stays null.
  answer(relationshipPolicy, async ({ counterpartUserId, capability }, { me }) => {
    const [policy] = await database.query<Policy>(
      `select relationship_allows($1, $2, $3) as allowed,
         relationship_allows($1, $2, 'message') as "canMessage",
         relationship_allows($1, $2, 'audio_call') as "canAudioCall",
         relationship_allows($1, $2, 'video_call') as "canVideoCall",
         relationship_refusal($1, $2) as reason, newest.state as "relationshipState",
         newest.id as "relationshipId", to_json(newest.ended_at) #>> '{}' as "relationshipEndedAt"
       from newest_relationship($1, $2) newest`,
      [me, counterpartUserId, capability],
    );
    if (!policy) throw new Error('The database has not answered.');
    return policy;
  });

  for (const { path, state } of ends) {
    answer(path, async ({ counterpartUserId: counterpart }, { me, session }) => {
      // `coalesce` calls the second function only if the first gives null. The request is refused
      // when both do.
      const [ended] = await database.query<{ id: string | null }>(
        'select coalesce(end_relationship($1, $2, $3), end_relationship_again($1, $2, $3)) as id',
        [me, counterpart, state],
      );
      if (!ended?.id) {
        throw new Refusal(409, 'no_active_relationship', 'You are not connected with this person.');
      }
      // The person's other phones have to take the same steps as this one.
      const payload = { counterpartUserId: counterpart, relationshipState: state };
      // The person is both the receiver and the actor, hence $1 twice. `heard_by` starts with this
      // phone, or it would be told of its own step.
      await database.query(
        `insert into ov_relationship_events (user_id, actor_user_id, relationship_id, payload, heard_by)
         values ($1, $1, $2, $3, array[phone_of($4)])`,
        [me, ended.id, payload, session.token],
      );
      return { relationshipId: ended.id };
    });
  }

  // Blocking again replaces the block: its end counts from now and isn't added to what was left.
  // For 90 minutes, 90 * 60 gives 5400 seconds, and the float also allows parts of a minute.
  answer(block, async ({ counterpartUserId, durationMinutes }, { me }) => {
    const [stored] = await database.query<{ blockId: string; blockedUntil: string }>(
      `insert into ov_relationship_blocks (user_id, blocked_user_id, blocked_until)
       values ($1, $2, now() + make_interval(secs => $3::float * 60))
       on conflict (user_id, blocked_user_id) do update
       set id = excluded.id, blocked_until = excluded.blocked_until
       returning id as "blockId", to_json(blocked_until) #>> '{}' as "blockedUntil"`,
      [me, counterpartUserId, durationMinutes],
    );
    if (!stored) throw new Error('The block could not be stored.');
    return stored;
  });

  // Without a block nothing is deleted and nothing fails, so a phone may repeat this.
  answer(unblock, async ({ counterpartUserId }, { me }) => {
    await database.query(
      `delete from ov_relationship_blocks where user_id = $1 and blocked_user_id = $2`,
      [me, counterpartUserId],
    );
  });

  // Reading marks nothing as heard. An event comes again, oldest first, until the phone
  // acknowledges it, so none is lost with an answer that didn't arrive.
  answer(relationshipEvents, async (_request, { me, session }) => {
    const rows = await database.query<{ event: RelationshipEvent }>(
      `select to_jsonb(event) - '{user_id, heard_by}'::text[] as event
       from ov_relationship_events event
       where user_id = $1 and phone_of($2) <> all (heard_by) order by event_at`,
      [me, session.token],
    );
    return { events: rows.map(({ event }) => event) };
  });

  // Ids are compared as text, so a malformed one matches nothing instead of failing in a cast. The
  // last condition keeps a phone from being added twice.
  answer(acknowledgeRelationshipEvents, async ({ ids }, { me, session }) => {
    await database.query(
      `update ov_relationship_events set heard_by = heard_by || phone_of($3)
       where user_id = $1 and id::text = any ($2) and phone_of($3) <> all (heard_by)`,
      [me, ids, session.token],
    );
  });
}

import type { Hono } from 'hono';

import { requireSession } from '../account/session';
import { type Backend, Refusal } from '../area';
import { readRequest } from '../personalRequest';

interface Standing {
  id: string | null;
  state: string | null;
  endedAt: string | null;
  refusal: string | null;
}

const ends = [
  { action: 'disconnect', state: 'disconnected', news: 'has disconnected from you.' },
  { action: 'terminate', state: 'terminated', news: 'has ended the relationship with you.' },
];

const maxBlockMinutes = 7 * 24 * 60;

/** How two people stand to each other: the phone asks before it writes, calls or shows presence. */
export function addRelationshipRoutes(router: Hono, { database, pushes }: Backend): void {
  const signedIn = requireSession(database);

  router.post('/push/relationship/policy', signedIn, async (context) => {
    const { me, text, person } = await readRequest(context);
    const capability = text('capability');
    const [standing] = await database.query<Standing & Record<string, unknown>>(
      `select newest.id, newest.state, to_json(newest.ended_at) #>> '{}' as "endedAt",
         relationship_refusal($1, $2) as refusal,
         relationship_allows($1, $2, $3) as allowed,
         relationship_allows($1, $2, 'message') as "canMessage",
         relationship_allows($1, $2, 'audio_call') as "canAudioCall",
         relationship_allows($1, $2, 'video_call') as "canVideoCall"
       from newest_relationship($1, $2) newest`,
      [me, person('counterpartUserId'), capability || 'interaction'],
    );
    const { id, state, endedAt, refusal, ...rights } = standing ?? {};
    return context.json({
      ok: true,
      ...rights,
      reason: refusal,
      relationshipState: state,
      relationshipId: id,
      relationshipEndedAt: endedAt,
    });
  });

  for (const { action, state, news } of ends) {
    router.post(`/push/relationship/${action}`, signedIn, async (context) => {
      const { me, person } = await readRequest(context);
      const counterpart = person('counterpartUserId');
      const [ended] = await database.query<{ id: string | null; name: string }>(
        `select end_relationship(id, $2, $3) as id, display_name as name from ov_users where id = $1`,
        [me, counterpart, state],
      );
      if (ended?.id) {
        await pushes.send(counterpart, {
          type: `relationship_${state}`,
          fromUid: me,
          relationshipId: ended.id,
          title: 'Orvanta',
          body: `${ended.name} ${news}`,
        });
        return context.json({ ok: true, relationshipId: ended.id });
      }
      const [before] = await database.query<{ id: string | null }>(
        'select end_relationship_again($1, $2, $3) as id',
        [me, counterpart, state],
      );
      if (!before?.id) {
        throw new Refusal(409, 'no_active_relationship', 'You are not connected with this person.');
      }
      return context.json({ ok: true, relationshipId: before.id });
    });
  }

  router.post('/push/relationship/block', signedIn, async (context) => {
    const { me, fields, person } = await readRequest(context);
    const minutes = fields.durationMinutes;
    if (!(typeof minutes === 'number' && minutes > 0 && minutes <= maxBlockMinutes)) {
      throw new Refusal(400, 'bad_duration', 'A block lasts up to seven days.');
    }
    const [block] = await database.query<{ blockId: string; blockedUntil: string }>(
      `insert into ov_relationship_blocks (user_id, blocked_user_id, blocked_until)
       values ($1, $2, now() + make_interval(secs => $3::float * 60))
       on conflict (user_id, blocked_user_id) do update
       set id = excluded.id, blocked_until = excluded.blocked_until
       returning id as "blockId", to_json(blocked_until) #>> '{}' as "blockedUntil"`,
      [me, person('counterpartUserId'), minutes],
    );
    return context.json({ ok: true, ...block });
  });

  router.post('/push/relationship/unblock', signedIn, async (context) => {
    const { me, person } = await readRequest(context);
    await database.query(
      `delete from ov_relationship_blocks where user_id = $1 and blocked_user_id = $2`,
      [me, person('counterpartUserId')],
    );
    return context.json({ ok: true });
  });

  router.get('/push/relationship-events', signedIn, async (context) => {
    const rows = await database.query<{ event: object }>(
      `select to_jsonb(event) - 'user_id' as event from ov_relationship_events event
       where user_id = $1 order by event_at`,
      [context.get('session').userId],
    );
    return context.json({ ok: true, events: rows.map(({ event }) => event) });
  });

  router.post('/push/relationship-events/ack', signedIn, async (context) => {
    const { me, texts } = await readRequest(context);
    await database.query(
      `delete from ov_relationship_events where user_id = $1 and id::text = any ($2)`,
      [me, texts('ids')],
    );
    return context.json({ ok: true });
  });
}

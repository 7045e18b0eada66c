/*
 * Lists the hundred newest claims for a developer panel and changes their state on request.
 * listClaims joins each claim with its owner's name and biography status, so a row also tells how
 * that biography stands after an action. The actions are updates that set builds, each for the
 * claim with the given id.
 */
import { inWords } from '../../../base/inWords';
import type { Backend, DevPanel, DevRow } from '../area';

interface ClaimRow {
  id: string;
  statement: string;
  name: string;
  verification: string;
  dispute: string;
  biography: string;
}

async function listClaims({ database }: Backend): Promise<DevRow[]> {
  const claims = await database.query<ClaimRow>(
    `select claim.id, statement, display_name as name, verification_status as verification,
       dispute_status as dispute, mirel_status(person.id) as biography
     from ov_biography_claims claim join ov_users person on person.id = user_id
     order by claim.created_at desc limit 100`,
  );
  return claims.map(({ id, statement, name, verification, dispute, biography }) => ({
    key: id,
    title: statement,
    details: `${name} · ${inWords(verification)} · dispute: ${dispute} · biography ${biography}`,
    actions: { verify: 'Verify', dispute: 'Dispute', settle: 'Settle the dispute' },
  }));
}

/**
 * The change becomes part of the SQL text, so it has to be a fixed fragment like those below. Only
 * the id is bound as a parameter.
 */
const set =
  (change: string) =>
  ({ database }: Backend, id: string) =>
    database.query(`update ov_biography_claims set ${change} where id = $1`, [id]);

export const biographyPanel: DevPanel = {
  id: 'biography',
  title: 'Professional claims',
  hint: 'Here you are the office that checks what people say of their working lives.',
  rows: listClaims,
  actions: {
    verify: set(`verification_status = 'orvanta_verified'`),
    dispute: set(`dispute_status = 'open'`),
    settle: set(`dispute_status = 'none'`),
    /** For tests: the app itself can't do it yet. */
    withdraw: set('withdrawn_at = now()'),
  },
};

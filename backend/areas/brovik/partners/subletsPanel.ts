/*
 * Shows the sublets that are neither completed nor cancelled, at most 50 with the latest updated
 * first, and lets the reader dispute, settle or cancel one. A row's key is the sublet's id, which
 * the actions pass on to their database functions.
 */
import type { DevPanel } from '../../area';

interface SubletRow {
  id: string;
  status: string;
  origin: string;
  receiver: string;
}

export const subletsPanel: DevPanel = {
  id: 'tailoring-sublets',
  title: 'Sublets',
  hint: 'Work that one tailor does for another. Stop it here while you look into a dispute, and cancel it when the two can’t go on.',
  async rows({ database }) {
    const sublets = await database.query<SubletRow>(
      `select id, replace(status, '_', ' ') as status,
         display_name_of(origin_business_uid::uuid) as origin,
         display_name_of(receiving_business_uid::uuid) as receiver
       from brovik_sublets where status not in ('completed', 'cancelled')
       order by updated_at desc limit 50`,
    );
    // Settling is offered just for a disputed sublet, in place of disputing. The query has turned
    // underscores into spaces, so compare with the status as it is shown.
    return sublets.map(({ id, status, origin, receiver }) => ({
      key: id,
      title: `${id}: ${status}`,
      details: `${receiver} works for ${origin}`,
      actions: {
        ...(status === 'disputed' ? { settle: 'Let them go on' } : { dispute: 'Mark as disputed' }),
        cancel: 'Cancel',
      },
    }));
  },
  actions: {
    dispute: ({ database }, id) => database.query('select dispute_sublet($1)', [id]),
    settle: ({ database }, id) => database.query('select settle_sublet($1)', [id]),
    cancel: ({ database }, id) => database.query('select cancel_sublet($1)', [id]),
  },
};

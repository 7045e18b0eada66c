import type { Backend } from '../../area';

/** Tells the owners of businesses that the office has decided something about each. */
export const tellOwners = (
  { database }: Backend,
  businesses: readonly { id: string }[],
  title: string,
  message: string,
) =>
  database.query(
    `select tell('business_registration_policy_update', jsonb_build_object(
       'readerUid', owner_user_id,
       'businessId', id,
       'businessName', coalesce(nullif(trading_name, ''), legal_name),
       'title', $2::text,
       'message', $3::text
     ))
     from kelbo_businesses where id = any ($1)`,
    [businesses.map(({ id }) => id), title, message],
  );

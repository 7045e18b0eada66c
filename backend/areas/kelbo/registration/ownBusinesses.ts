/*
 * Registers three answers for the signed-in person: list the businesses they own, change one, and
 * apply for a new one. Reading gathers a business and its related records in one query, so the
 * caller gets a single nested row per business. Changes first load the owner's row and its state,
 * then go either to the branch or to the business itself. What may be changed narrows as a
 * business passes from pending through review to a verified level. Input that breaks a rule ends
 * in the same kind of 422 refusal, before the write it concerns.
 */
import { randomUUID } from 'node:crypto';

import { REGISTRATION_COUNTRIES } from '../../../../contract/countries';
import {
  applyForBusiness,
  type KelboBranch,
  type KelboOwnedBusiness,
  myBusinesses,
  saveOwnedBusiness,
} from '../../../../contract/kelbo/ownBusinesses';
import type { Database } from '../../../hosted/database';
import type { Answer } from '../../answer';
import { Refusal } from '../../area';
import { isUuid } from '../../fields';

const refuse = (message: string) => new Refusal(422, 'not_accepted', message);

/**
 * The comparison is exact, so a code in lower case or with a space around it is refused if the
 * list doesn't hold it in that form.
 */
const isCountry = (code: string) => REGISTRATION_COUNTRIES.some(({ value }) => value === code);

/**
 * Saving a branch neither reads nor writes its status, so callers need not supply one.
 */
type Branch = Omit<KelboBranch, 'status'>;

/**
 * Inserts the branch, or updates it if its id exists. Ownership of the business isn't checked
 * here: the caller must have done so.
 */
async function saveBranch(database: Database, businessId: string, branch: Branch): Promise<void> {
  const [name, address] = [branch.name.trim(), branch.address.trim()];
  if (!name || !address) throw refuse('Enter a branch name and address.');
  if (!isCountry(branch.country_code)) throw refuse('There is no country with this code.');
  // The condition on business_id guards the update half of the upsert. If the id exists under
  // another business, nothing is updated and no row is returned, which is how the refusal below
  // learns of it.
  const [saved] = await database.query(
    `insert into kelbo_branches (id, business_id, name, address, country_code)
     values ($1, $2, $3, $4, $5)
     on conflict (id) do update
     set name = excluded.name, address = excluded.address, country_code = excluded.country_code
     where kelbo_branches.business_id = excluded.business_id
     returning id`,
    [branch.id, businessId, name, address, branch.country_code],
  );
  if (!saved) throw refuse('This branch belongs to another business.');
}

/** The businesses that people own, in whatever state they are. */
export function answerOwnBusinesses(answer: Answer, database: Database): void {
  // Related lists come from subqueries instead of joins, so two branches and three representatives
  // don't multiply into six rows. A list without entries is null, as jsonb_agg gives null for no
  // rows. The subqueries on is_listed must find at most one registration per business, or
  // PostgreSQL rejects the whole query.
  answer(myBusinesses, (_request, { me }) =>
    database.query<KelboOwnedBusiness>(
      `select id, owner_user_id, legal_name, trading_name, waiting_name, category, description,
         country_code, registration_number, verification_level,
         case when decision is not null then
           jsonb_build_object('decision', decision, 'decided_at', decided_at, 'reason', coalesce(
             (select review_reason from kelbo_registrations
              where business_id = business.id and is_listed),
             decision_reason
           ))
         end as review,
         (select jsonb_build_object(
            'public_name', coalesce(nullif(trading_name, ''), legal_name), 'issued_at', issued_at,
            'profile_visibility', profile_visibility, 'description', business.description,
            'categories', jsonb_build_array(category), 'capabilities', capabilities,
            'service_areas', service_areas
          ) from kelbo_passports where business_id = business.id) as passport,
         (select jsonb_agg(branch order by created_at) from kelbo_branches branch
          where business_id = business.id) as branches,
         (select jsonb_agg(jsonb_build_object(
            'id', representative.id, 'full_name', display_name, 'role_title', role_title,
            'status', representative.status
          )) from kelbo_representatives representative
          join ov_users person on person.id = user_id
          where business_id = business.id) as representatives,
         (select jsonb_agg(shown order by policy_version desc) from kelbo_shown_policy_updates
          where business_id = business.id) as policy_updates,
         (select jsonb_build_object(
            'draft_id', id, 'status', review_status, 'version', review_version,
            'reason', review_reason
          ) from kelbo_registrations where business_id = business.id and is_listed) as registration
       from kelbo_businesses business where owner_user_id = $1 order by created_at`,
      [me],
    ),
  );

  answer(saveOwnedBusiness, async ({ businessId, branch, ...fields }, { me }) => {
    // Id and owner are matched together, so an unknown business and somebody else's get the same
    // answer. Either the level or the decision is enough to close a business.
    const [business] = await database.query<{
      isPending: boolean;
      isClosed: boolean;
      isInReview: boolean;
    }>(
      `select verification_level = 'pending' as "isPending",
         exists (
           select from kelbo_registrations where business_id = kelbo_businesses.id and is_listed
             and review_status in ('submitted', 'held', 'corrections_requested')
         ) as "isInReview",
         verification_level in ('suspended', 'revoked')
           or coalesce(decision, '') in ('suspended', 'revoked') as "isClosed"
       from kelbo_businesses where id = $1 and owner_user_id = $2`,
      [businessId, me],
    );
    if (!business) throw refuse('Only the business owner can make changes.');
    if (business.isClosed) throw refuse('This business is suspended or revoked.');
    // Branches are handled before the review check, so they can be changed during a review. A
    // request with a branch ends here, and its other fields are not looked at.
    if (branch) return saveBranch(database, businessId, branch);
    // A corrected registration would take the changes back.
    if (business.isInReview) {
      throw refuse('While this business is under review, only its registration can be corrected.');
    }
    const { legal_name, trading_name, category, description } = fields;
    // Just sending a legal name is enough for the refusal, even if it equals the stored one.
    if (legal_name !== undefined && !business.isPending) {
      throw refuse('The legal name of a reviewed business can’t be changed here.');
    }
    // A field that was left out passes, and coalesce keeps its stored value below. Only a field
    // that is present but blank is refused.
    if (legal_name?.trim() === '' || category?.trim() === '') {
      throw refuse('Enter the legal name and business category.');
    }
    // Stays undefined if no trading name was sent, and is an empty string if it was cleared. The
    // update treats the two differently.
    const name = trading_name?.trim();
    // Others trust an approved business by its name. Without a trading name, they see the legal one.
    const isApproved = business.isPending || !name;
    // Suppose a verified business is called Oak. Sending Elm leaves trading_name at Oak and puts
    // Elm in waiting_name; sending Oak again empties waiting_name. Sending a blank name clears
    // both at once, and sending none changes neither. While the business is pending, Elm goes
    // straight into trading_name. The comparison sees the old trading_name, because an SQL update
    // reads the row as it was before.
    await database.query(
      `update kelbo_businesses
       set legal_name = coalesce($2, legal_name),
         trading_name = case when $6 then coalesce($3, trading_name) else trading_name end,
         waiting_name = case
           when $3 is null then waiting_name when $6 or $3 = trading_name then '' else $3
         end,
         category = coalesce($4, category), description = coalesce($5, description)
       where id = $1`,
      [businessId, legal_name, name, category, description, isApproved],
    );
  });

  answer(applyForBusiness, async (application, { me }) => {
    const { legal_name, category, country_code, human_verification_case_id: caseId } = application;
    if (!legal_name.trim() || !category.trim() || !isCountry(country_code)) {
      throw refuse('Enter the legal name, business category and two-letter country code.');
    }
    // What the phone says of the verification is only a claim.
    const [verified] = await database.query(
      `select from ov_verification_cases
       where id = $1 and user_id = $2
         and (status in ('verified_standard', 'verified_enhanced') or access_ends_at > now())`,
      [isUuid(caseId) ? caseId : null, me],
    );
    if (!verified) throw refuse('Valid Human Verification or active PoP required.');
    // A corrected application takes the place of the first one, until that is decided on.
    await database.query(
      `with corrected as (
         update kelbo_businesses
         set legal_name = $3, trading_name = $4, category = $5, description = $6, country_code = $7,
           registration_number = $8
         where id = any ($9::uuid[]) and owner_user_id = $2 and decision = 'pending'
           and verification_level = 'pending'
         returning id
       )
       insert into kelbo_businesses
         (id, owner_user_id, legal_name, trading_name, category, description, country_code,
          registration_number, decision)
       select $1, $2, $3, $4, $5, $6, $7, $8, 'pending' where not exists (select from corrected)
       on conflict (id) do nothing`,
      [
        application.request_id ?? randomUUID(),
        me,
        legal_name.trim(),
        application.trading_name?.trim() ?? '',
        category.trim(),
        application.description.trim(),
        country_code,
        application.registration_number?.trim() ?? '',
        application.replaces ?? [],
      ],
    );
  });
}

/*
 * Answers the public directory of businesses, the list of open opportunities, and what a person
 * has in their own network: capacities, saved businesses and work. Many lists exist twice. Through
 * answer they cover all the parties that partiesOf finds for a person; through act they cover just
 * the party the person is acting for. Both ways share the same queries, which take a list of
 * parties.
 */
import { REGISTRATION_COUNTRIES } from '../../../../contract/countries';
import { actingCapacity, type KelboCompanyContext } from '../../../../contract/kelbo/acting';
import {
  type KelboBusiness,
  type KelboOpportunity,
  type KelboRelationship,
  myRelationships,
  openOpportunities,
  publicBusinesses,
  relationshipList,
  relationshipSave,
  requestRelationship,
} from '../../../../contract/kelbo/businesses';
import {
  type KelboWork,
  purchasedWork,
  soldWork,
  workPurchases,
  workSales,
} from '../../../../contract/kelbo/work';
import type { Database } from '../../../hosted/database';
import type { Answer } from '../../answer';
import { Refusal } from '../../area';
import { isUuid } from '../../fields';
import { type AnswerAction, isProfessional } from '../acting';
import { partiesOf } from '../parties';

/** What the directory shows, and whom one can write to. */
export const isListed = `verification_level in ('business-verified', 'enhanced-verified')
  and coalesce(decision, 'approved') = 'approved'`;

const pageSize = 30;

/** The condition for businesses that a search finds; $1 is what was typed. */
function isFound(search: string): string {
  // Without a search, the index alone can count them.
  if (!search) return '$1 = $1';
  // Queries should use this expression as it stands, because the index on the words serves only
  // the same expression.
  const words = 'words_of_business(legal_name, trading_name, category, country_code, description)';
  // People read the name of the country, of which only the code is stored.
  const countries = REGISTRATION_COUNTRIES.filter(
    ({ label }) => search.length > 2 && label.toLowerCase().startsWith(search.toLowerCase()),
  );
  // A business is found by its words or by its country. The start of a country's name counts from
  // three characters on, so a search of two letters is matched against the words alone.
  return [
    `${words} like containing(lower(trim($1)))`,
    // The code is among the words, which have an index.
    ...countries.map(
      ({ value }) => `country_code = '${value}' and ${words} like '% ${value.toLowerCase()} %'`,
    ),
  ].join(' or ');
}

const relationshipsOf = (database: Database, parties: string[]) =>
  database.query<KelboRelationship>(
    `select relationship.id, relationship_type, relationship.status,
       jsonb_build_object('trading_name', trading_name, 'legal_name', legal_name) as businesses
     from kelbo_relationships relationship
     join kelbo_businesses business on business.id = business_id
     where party = any ($1) order by relationship.created_at desc`,
    [parties],
  );

/**
 * Saving is the one kind of relationship accepted here.
 */
async function saveRelationship(
  database: Database,
  party: string,
  businessId: string,
  kind: string,
): Promise<void> {
  if (kind !== 'save') throw new Refusal(422, 'unknown_kind', 'Businesses can only be saved.');
  // The answer comes from the listed business, not from the insert. Saving a business twice
  // therefore succeeds without a second row, and only one that is not listed, or a malformed id,
  // ends in the 404.
  const [found] = await database.query(
    `with business as (select id from kelbo_businesses where id = $2 and ${isListed}),
     saved as (
       insert into kelbo_relationships (party, business_id, relationship_type, status)
       select $1, id, 'save', 'saved' from business on conflict do nothing
     )
     select id from business`,
    [party, isUuid(businessId) ? businessId : null],
  );
  if (!found) throw new Refusal(404, 'no_business', 'This business is no longer listed.');
}

/**
 * The side becomes a column name in the query, so it must stay one of these two fixed words. For
 * the buyer's list, the partner is the provider, and the other way round.
 */
const workOf = (database: Database, side: 'buyer' | 'provider', parties: string[]) =>
  database.query<KelboWork>(
    `select id, title, status, payment_status, description, amount_minor, currency,
       kelbo_name_of(${side === 'buyer' ? 'provider' : 'buyer'}) as partner
     from kelbo_work where ${side} = any ($1) order by created_at desc`,
    [parties],
  );

/** The directory, and what people have in their network. */
export function answerNetwork(answer: Answer, act: AnswerAction, database: Database): void {
  answer(publicBusinesses, async ({ search = '', from }) => {
    // The count and the page share this condition, so that the total fits the rows. Both pass the
    // search as $1.
    const found = `from kelbo_businesses where ${isListed} and (${isFound(search.trim())})`;
    // The cursor is the number of rows to skip, as text. A missing or unreadable one starts at the
    // beginning.
    const first = Number(from) || 0;
    const [[{ count } = { count: 0 }], businesses] = await Promise.all([
      database.query<{ count: number }>(`select count(*) ${found}`, [search]),
      database.query<KelboBusiness>(
        `select id, legal_name, trading_name, category, country_code, description,
           verification_level
         ${found}
         order by lower(coalesce(nullif(trading_name, ''), legal_name)), id
         offset $2 limit $3`,
        [search, first, pageSize],
      ),
    ]);
    // With 95 businesses, the page from 60 holds 30 rows and gives '90' as the next cursor; the
    // page from 90 holds 5, reaches 95 and gives null. An empty page gives null too, or a reader
    // would ask for the same offset again and again.
    const next = first + businesses.length;
    return { businesses, count, next: next < count && businesses.length ? String(next) : null };
  });
  answer(openOpportunities, () =>
    database.query<KelboOpportunity>(
      `select id, title, category, status, description from kelbo_opportunities
       where status = 'open' order by created_at desc`,
    ),
  );

  answer(actingCapacity, async (_request, { me }) => {
    // The first half takes the businesses the person has a mandate for, the second the suspended
    // ones they own or actively represent. Suspended ones come with no actions and nothing
    // waiting. The two halves are matched by position, so a new column has to go into both at the
    // same place.
    const companyContexts = await database.query<KelboCompanyContext>(
      `select business_id as id, name, actions,
         case when is_owner then 'owner' else 'representative' end as access,
         case when actions = '{}' then 0
           else kelbo_waiting_cases('business:' || business_id, representative_id)
         end as waiting,
         false as "isSuspended"
       from kelbo_mandates where user_id = $1
       union all
       select business.id, kelbo_name_of(party), '{}',
         case when owner_user_id = $1 then 'owner' else 'representative' end, 0, true
       from kelbo_businesses business, lateral (select 'business:' || business.id as party) acting
       where (owner_user_id = $1 or business.id = any (array(
           select business_id from kelbo_representatives where user_id = $1 and status = 'active'
         )))
         and kelbo_end_of(party) = 'suspended'
       order by name`,
      [me],
    );
    const [waiting] = await database.query<{ personal: number; professional: number }>(
      `select kelbo_waiting_cases('personal:' || $1::uuid, null) as personal,
         kelbo_waiting_cases('professional:' || $1::uuid, null) as professional`,
      [me],
    );
    // The businesses one can act for leave out the suspended ones, while companyContexts keeps
    // them with their flag.
    return {
      professional: await isProfessional(database, me),
      businesses: companyContexts
        .filter(({ isSuspended }) => !isSuspended)
        .map(({ id, name, actions }) => ({ id, name, actions })),
      companyContexts,
      waiting,
    };
  });

  answer(myRelationships, async (_request, { me }) =>
    relationshipsOf(database, await partiesOf(database, me)),
  );
  // Without an acting capacity, the business is saved for the person themselves.
  answer(requestRelationship, ({ target_business_id, relationship_type }, { me }) =>
    saveRelationship(database, `personal:${me}`, target_business_id, relationship_type),
  );
  // Reading the list needs no permission, but saving on behalf of a party does.
  act(relationshipList, (_request, { party }) => relationshipsOf(database, [party]));
  act(
    relationshipSave,
    ({ businessId, kind }, { party }) => saveRelationship(database, party, businessId, kind),
    'relationship.manage',
  );

  answer(purchasedWork, async (_request, { me }) =>
    workOf(database, 'buyer', await partiesOf(database, me)),
  );
  answer(soldWork, async (_request, { me }) =>
    workOf(database, 'provider', await partiesOf(database, me)),
  );
  act(workPurchases, (_request, { party }) => workOf(database, 'buyer', [party]));
  act(workSales, (_request, { party }) => workOf(database, 'provider', [party]));
}

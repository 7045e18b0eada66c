/*
 * Gives the office a panel for publishing rules and judging what businesses answer to them. A rule
 * is typed as one line of text, parsed into requirements, and stored as a policy with one update
 * per registered business. The rows list these updates, and the status of each decides which
 * actions it offers. Publishing and deciding end by telling the owners, after the database has
 * taken the change.
 */
import { inWords } from '../../../../base/inWords';
import {
  answerableStatuses,
  type KelboPolicyRequirement,
} from '../../../../contract/kelbo/ownBusinesses';
import { serviceRole } from '../../../hosted/database';
import { type Backend, type DevPanel, type DevRow, Refusal } from '../../area';
import { tellOwners } from './tellOwners';

const example =
  'Fire safety: Fire certificate = evidence; Staff are trained = boolean; Insurer = text?';

/**
 * Shows at most 100 updates, those of the newest rules first. The first row belongs to no update:
 * it only carries the action for publishing, which ignores the row's key.
 */
async function listUpdates({ database }: Backend): Promise<DevRow[]> {
  const updates = await database.query<{ id: string; title: string; name: string; status: string }>(
    `select id, title, status,
       (select legal_name from kelbo_businesses where id = business_id) as name
     from kelbo_policy_updates join kelbo_policies on version = policy_version
     order by policy_version desc limit 100`,
  );
  const publish = {
    label: 'Publish a new rule…',
    asks: 'Its title, and what it asks for. “?” marks what may be left out',
    example,
  };
  const explain = {
    label: 'Say what is meant…',
    asks: 'What this business reads with the rule',
    example: 'For your workshop, the certificate of the landlord is enough.',
  };
  return [
    { key: 'new', title: 'For all registered businesses', actions: { publish } },
    ...updates.map(({ id, title, name, status }) => ({
      key: id,
      title: `${name}: ${title}`,
      details: inWords(status),
      actions: {
        ...(answerableStatuses.includes(status) && { explain }),
        ...(status === 'submitted' && {
          accept: 'Accept',
          askAgain: {
            label: 'Ask for more…',
            asks: 'What the owner reads',
            example: 'The certificate has expired.',
          },
        }),
      },
    })),
  ];
}

/** "Kind of roof = select Metal|Tiles?" */
const requirementPattern =
  /^(?<label>[^=]+)=\s*(?<type>[a-z]+)\s*(?<options>[^?]*)(?<optional>\??)$/;

/**
 * Turns one part of the typed rule into a requirement. From "Kind of roof = select Metal|Tiles?"
 * it takes the label "Kind of roof", the type "select", the options "Metal" and "Tiles", and,
 * because of the question mark, required as false. Empty options are dropped, so a type without
 * options gets an empty list.
 */
function requirementIn(text: string, index: number, version: number): KelboPolicyRequirement {
  const parts = requirementPattern.exec(text.trim())?.groups;
  if (!parts?.label || !parts.type) {
    throw new Refusal(400, 'unreadable', `Write it like this: ${example}`);
  }
  return {
    // Differs between the rules, as their papers lie side by side.
    key: `${version}_${index + 1}`,
    label: parts.label.trim(),
    description: '',
    type: parts.type,
    required: !parts.optional,
    options: (parts.options ?? '').split('|').flatMap((option) => option.trim() || []),
    maxLength: null,
    mimeTypes: [],
    maxBytes: null,
  };
}

/** A rule takes the place of an earlier one with the same title. */
async function publish(backend: Backend, _key: string, text: string): Promise<void> {
  // The statements share one transaction, since the later ones build on the version that the first
  // returns. Text that can't be read throws in here, so no owner is told of it.
  const businesses = await backend.database.as(serviceRole, async (transaction) => {
    // Splits at the first colon only, as the group captures the rest: "Safety: Hours: from = text"
    // gives "Safety" and " Hours: from = text". Without a colon nothing is asked, and the empty
    // requirement is refused as unreadable.
    const [title = '', asked = ''] = text.split(/:(.*)/s);
    const { rows } = await transaction.query<{ version: number }>(
      `insert into kelbo_policies (title, summary, requirements)
       values ($1, 'Registered businesses have to add this to their registration.', '[]')
       returning version`,
      [title.trim()],
    );
    const version = rows[0]?.version ?? 0;
    // The rule is inserted with an empty list first, because the keys of its requirements contain
    // the version. The second requirement of version 7 gets the key 7_2.
    const requirements = asked.split(';').map((one, index) => requirementIn(one, index, version));
    await transaction.query('update kelbo_policies set requirements = $2 where version = $1', [
      version,
      JSON.stringify(requirements),
    ]);
    // Accepted updates keep their status. Open ones of earlier rules with exactly this title are
    // closed, so a business isn't asked twice.
    await transaction.query(
      `update kelbo_policy_updates set status = 'superseded'
       where status <> 'accepted' and policy_version in (
         select version from kelbo_policies where title = $1 and version < $2
       )`,
      [title.trim(), version],
    );
    // Used in two queries. In the second, the prefix "business." attaches to owner_user_id, the
    // first word here, which would otherwise be ambiguous as registrations have that column too.
    const registered = `owner_user_id is not null
      and verification_level in ('business-verified', 'enhanced-verified', 'suspended')`;
    // The join below needs a registration for each business, or that business would get no update.
    // Those without one get an unlisted registration; existing ones stay as they are.
    await transaction.query(
      `insert into kelbo_registrations (id, owner_user_id, business_id, is_listed)
       select gen_random_uuid(), owner_user_id, id, false from kelbo_businesses
       where ${registered} on conflict (business_id) do nothing`,
    );
    const affected = await transaction.query<{ id: string }>(
      `insert into kelbo_policy_updates (policy_version, business_id, draft_id)
       select $1, business.id, registration.id from kelbo_businesses business
       join kelbo_registrations registration on business_id = business.id
       where business.${registered}
       returning business_id as id`,
      [version],
    );
    return affected.rows;
  });
  const words = 'a new rule asks for more. Kelbo shows it under Alerts.';
  await tellOwners(backend, businesses, 'Registration Update', words);
}

/**
 * Builds an action for one outcome. Only a submitted update can be decided: if it has changed
 * meanwhile, no row comes back, and tellOwners gets an empty list and tells nobody.
 */
const decide =
  (status: 'accepted' | 'changes_requested', title: string, words: string) =>
  async (backend: Backend, id: string, reason: string) => {
    const decided = await backend.database.query<{ id: string }>(
      `update kelbo_policy_updates set status = $2, decision_reason = $3
       where id = $1 and status = 'submitted' returning business_id as id`,
      [id, status, reason],
    );
    await tellOwners(backend, decided, title, words);
  };

/**
 * Replaces the earlier explanation, leaves the status alone and sends the owner no message.
 */
const explain = ({ database }: Backend, id: string, message: string) =>
  database.query('update kelbo_policy_updates set request_message = $2 where id = $1', [
    id,
    message.trim(),
  ]);

export const policyPanel: DevPanel = {
  id: 'kelbo-policies',
  title: 'Kelbo: new rules for registered businesses',
  hint: 'Owners find them in Business & Networks, under Alerts.',
  rows: listUpdates,
  actions: {
    publish,
    explain,
    accept: decide('accepted', 'Registration Update Accepted', 'nothing more is needed.'),
    askAgain: decide(
      'changes_requested',
      'Registration Update',
      'something is to be corrected. Kelbo shows it under Alerts.',
    ),
  },
};

/*
 * Gives the office its side of the verification: a list of people with the state of their cases,
 * and the actions that decide them. `listCases` builds the rows, and `describe` offers the actions
 * that fit the state, under the keys by which `officePanel` finds their handlers. Decisions go
 * through `changeCase`, which hands them the case to change, and the person is told afterwards.
 * The handlers check the state again, as a row may be outdated when somebody presses its button.
 */
import { inWords } from '../../../base/inWords';
import {
  type CaseSection,
  type CaseStatus,
  caseSections,
} from '../../../contract/verification/records';
import { missingEvidence } from '../../../contract/verification/rules';
import { type Backend, type DevPanel, type DevRow, Refusal } from '../area';
import { changeCase, findCase, isLocked, openCase, type PersonalCase, progressOf } from './cases';

/** The reopened sections, a colon, and the message to the person. */
const exampleCorrection = 'residence: Please confirm where you live now.';

/**
 * The left join keeps people who have no case yet. They come after those with one, and both groups
 * start with the newest.
 */
async function listCases(backend: Backend): Promise<DevRow[]> {
  const people = await backend.database.query<{ id: string; name: string }>(
    `select person.id, display_name as name
     from ov_users person left join ov_verification_cases on person.id = user_id
     order by ov_verification_cases.created_at desc nulls last, person.created_at desc limit 100`,
  );
  return Promise.all(
    people.map(async ({ id, name }) => {
      const personal = await findCase(backend, id);
      return {
        key: id,
        title: name || 'Without a name',
        ...(personal ? describe(personal) : { actions: { vouch: 'Verify without documents' } }),
      };
    }),
  );
}

function describe(personal: PersonalCase): Partial<DevRow> {
  const { caseNumber, status, pop, evidence } = personal;
  const missing = missingEvidence(progressOf(personal));
  // One mocked sample at one place is enough for the warning.
  const isMocked = evidence.places.some(({ samples }) => samples?.some(({ mocked }) => mocked));
  // Parts that don't apply are false or undefined here, and the filter below drops them before
  // they are joined.
  const details = [
    caseNumber,
    inWords(status),
    missing.length > 0 && `missing: ${missing.join(', ')}`,
    isMocked && 'the location may be faked',
    pop?.active && `temporary access until ${pop.expires_at}`,
  ];
  // While the person can still edit the case, the office has nothing to decide, so the row offers
  // no actions.
  return {
    details: details.filter(Boolean).join(' · '),
    actions: isLocked(personal)
      ? {
          verify: 'Verify',
          reject: {
            label: 'Reject…',
            asks: 'Reason',
            example: 'The photo on your card shows somebody else.',
          },
          sendBack: {
            label: 'Send back…',
            asks: 'Sections and reason',
            example: exampleCorrection,
          },
          grant: { label: 'Grant days…', asks: 'Days of temporary access', example: '14' },
        }
      : {},
  };
}

/** Opens what needs a verified identity, for those who want to try that. */
async function vouch(backend: Backend, userId: string): Promise<void> {
  // Comes first because `listCases` offers this action to people without a case, and the change
  // below needs one.
  await openCase(backend, userId);
  await changeCase(backend, userId, (personal) => {
    personal.status = 'verified_standard';
  });
}

/** The reason is nobody's business who sees the phone lie there: the app shows it. */
const tell = ({ database }: Backend, readerUid: string, title: string, message: string) =>
  database.query(`select tell('human_verification', $1)`, [{ readerUid, title, message }]);

/**
 * Guards `decide` and `sendBack` within `changeCase`, so that the check and the change see the
 * same case.
 */
function requireSubmitted(personal: PersonalCase): void {
  if (!isLocked(personal)) throw new Refusal(409, 'open', 'The case is still with the person.');
}

/** Also ends temporary access. */
const decide =
  (status: CaseStatus, title: string, words: string) =>
  async (backend: Backend, userId: string, typed: string) => {
    // A blank text leaves no correction behind, and one from an earlier round is cleared, too.
    const reason = typed.trim();
    await changeCase(backend, userId, (personal) => {
      requireSubmitted(personal);
      personal.status = status;
      personal.evidence.correction = reason ? { reason, sections: [], waiting: [] } : undefined;
    });
    // Runs after the change, so a refusal by `requireSubmitted` leaves temporary access as it was.
    await backend.database.query(
      `update ov_verification_cases set access_granted_at = null, access_ends_at = null
       where user_id = $1`,
      [userId],
    );
    await tell(backend, userId, title, words);
  };

async function sendBack(backend: Backend, userId: string, text: string): Promise<void> {
  await changeCase(backend, userId, (personal) => {
    requireSubmitted(personal);
    // Splits at the first colon only, so the reason may contain more of them, and line breaks as
    // well. "residence: Note: call us" gives "residence" and " Note: call us".
    const [names = '', reason = ''] = text.split(/:(.*)/s);
    // The office may type spaces for underscores: "identity document, residence" becomes
    // "identity_document" and "residence".
    const sections = names.split(',').map((name) => name.trim().replaceAll(' ', '_'));
    // One unknown name refuses the whole text, before anything in the case has changed.
    if (!sections.every((name): name is CaseSection => caseSections.some((one) => one === name))) {
      throw new Refusal(400, 'unknown_section', `The sections are: ${caseSections.join(', ')}.`);
    }
    personal.status = 'more_information_required';
    // At first, all the reopened sections are still waiting for their correction.
    personal.evidence.correction = { reason: reason.trim(), sections, waiting: sections };
  });
  const words = 'Open your verification to see what to correct.';
  await tell(backend, userId, 'Your Verification Needs a Correction', words);
}

/**
 * The days count from now, not from the end of an earlier grant: 14 days granted twice on one day
 * end 14 days from then. In another status the update matches no row and changes nothing.
 */
const grant = ({ database }: Backend, userId: string, days: string) =>
  database.query(
    `update ov_verification_cases
     set access_granted_at = now(), access_ends_at = now() + make_interval(days => $2)
     where user_id = $1 and status in ('submitted', 'processing', 'manual_review')`,
    [userId, Number(days)],
  );

export const officePanel: DevPanel = {
  id: 'verification',
  title: 'Human Verification',
  hint: 'Here you are the office that reviews what people have submitted.',
  rows: listCases,
  actions: {
    verify: decide(
      'verified_standard',
      'Your Identity Is Verified',
      'You can use everything that needs a verified identity.',
    ),
    reject: decide(
      'rejected',
      'Your Identity Could Not Be Verified',
      'Open your verification to see what comes next.',
    ),
    sendBack,
    grant,
    vouch,
  },
};

/*
 * Lets the owner of a registered business answer a policy update: save answers, add evidence and
 * submit. Each action goes through `work`, which lets one run at a time and puts its outcome into
 * `existingPage` as a notice or a problem. Server answers are patched into the desk's list of
 * businesses, so the page shows them without loading again. Submitting saves first, because it
 * needs the revision which that save returns.
 */
import { evidenceTypes, mostEvidenceBytes } from '@/contract/kelbo/evidenceFiles';
import type { FormData } from '@/contract/kelbo/forms';
import {
  evidenceSlotOf,
  type KelboPolicyRequirement,
  type KelboPolicyUpdate,
  savePolicyUpdate,
  submitPolicyUpdate,
} from '@/contract/kelbo/ownBusinesses';
import { pageState } from '@/store/pageState';
import { createTasks, type Tasks } from '@/store/tasks';
import { type Desk, visitState } from '../workspace/desk';
import { chooseEvidence, type EvidenceRules, type EvidenceSource, sendEvidence } from './evidence';
import { askRegistration } from './registrationService';

interface ExistingPageState {
  /** The open section of the original registration, by business. */
  section: Readonly<Record<string, number>>;
  /**
   * The text that a finished task returns. Empty while one runs, and after a cancelled choice of
   * file.
   */
  notice: string;
  problem: string;
}

/** One thing at a time on the whole page, by the id of the update. */
export const policyTasks: (desk: Desk) => Tasks = pageState(createTasks);

export const existingPage = visitState<ExistingPageState>(() => ({
  section: {},
  notice: '',
  problem: '',
}));

/** Shows at once what the server has answered. */
function patch(
  { store }: Desk,
  id: string,
  change: (update: KelboPolicyUpdate) => Partial<KelboPolicyUpdate>,
): void {
  // Makes new objects down to the changed update, so that what watches the store sees the change.
  // The other updates keep their identity. An unknown id changes none of them.
  store.setState(({ ownBusinesses }) => ({
    ownBusinesses: ownBusinesses.map((business) => ({
      ...business,
      policy_updates: business.policy_updates.map((update) =>
        update.id === id ? { ...update, ...change(update) } : update,
      ),
    })),
  }));
}

async function work(
  desk: Desk,
  { id }: KelboPolicyUpdate,
  task: () => Promise<string>,
): Promise<void> {
  const { setState } = existingPage(desk);
  const tasks = policyTasks(desk);
  // A second tap while something runs is dropped without a message. This looks at the whole page,
  // not only at the same update, as two saves at once could send the same revision.
  if (tasks.store.getState().busy.length) return;
  const failure = 'The policy update could not be saved.';
  const onFailure = (problem: string) => setState({ problem });
  await tasks.run({ key: id, failure, onFailure }, async () => {
    // Clears what the last action has left before the new one starts.
    setState({ notice: '', problem: '' });
    setState({ notice: await task() });
  });
}

/** What somebody has typed into the fields of an update. */
interface TypedAnswers {
  typed: FormData;
  onSaved: () => void;
}

async function save(
  desk: Desk,
  { id, revision, ...update }: KelboPolicyUpdate,
  { typed, onSaved }: TypedAnswers,
): Promise<number> {
  // What was typed wins over what is stored, key by key: stored {a: 1, b: 2} with typed {b: 3}
  // gives {a: 1, b: 3}. Fields not touched are sent along unchanged.
  const answers = { ...update.answers, ...typed };
  const { userId } = desk.workspace.kelbo;
  const saved = await askRegistration(userId, savePolicyUpdate, { id, revision, answers });
  // Patched before `onSaved`, so the store already holds the answers when the caller lets go of
  // what was typed.
  patch(desk, id, () => saved);
  onSaved();
  return saved.revision;
}

export const saveUpdate = (desk: Desk, update: KelboPolicyUpdate, typed: TypedAnswers) =>
  work(desk, update, async () => {
    await save(desk, update, typed);
    return 'Your progress has been saved. You can return to it later.';
  });

export const submitUpdate = (desk: Desk, update: KelboPolicyUpdate, typed: TypedAnswers) =>
  work(desk, update, async () => {
    const { id } = update;
    // The revision must come from this save, as the one in `update` is older by then. If
    // submitting fails afterwards, the answers stay saved.
    const revision = await save(desk, update, typed);
    const { userId } = desk.workspace.kelbo;
    const submitted = await askRegistration(userId, submitPolicyUpdate, { id, revision });
    // The status is set last, so it holds whatever the answer contains.
    patch(desk, id, () => ({ ...submitted, status: 'submitted' }));
    // Not awaited: the notice appears at once, while the list is loaded again behind it.
    void desk.load();
    return 'Your policy update has been sent to Ridaviv Ozozaz. Your original business registration has not been replaced.';
  });

function rulesFor({ mimeTypes, maxBytes }: KelboPolicyRequirement): EvidenceRules {
  // A policy without types accepts the usual ones. Its size limit can lower the general one but
  // never raise it, and without a limit the general one holds.
  return {
    types: mimeTypes.length > 0 ? mimeTypes : evidenceTypes,
    maxBytes: Math.min(mostEvidenceBytes, maxBytes ?? mostEvidenceBytes),
    pictureName: 'Business-evidence',
    noCamera: 'Camera permission is required to photograph this evidence.',
    wrongType: 'This file format is not allowed by the published policy.',
    wrongSize: 'This file exceeds the published policy size limit.',
    unconfirmed: 'The upload has not been confirmed.',
  };
}

export const addUpdateEvidence = (
  desk: Desk,
  update: KelboPolicyUpdate,
  requirement: KelboPolicyRequirement,
  source: EvidenceSource,
) =>
  work(desk, update, async () => {
    const rules = rulesFor(requirement);
    const file = await chooseEvidence(source, rules);
    // The person has cancelled. That is no failure, so the notice just stays empty.
    if (!file) return '';
    const { userId } = desk.workspace.kelbo;
    const slot = evidenceSlotOf(requirement.key);
    const received = await sendEvidence(userId, update.draft_id, slot, file, rules);
    const { name, type, bytes } = file;
    // Uses the evidence as it is in the store now, not as it was before the upload. An entry with
    // the same id is taken out first, so it is replaced and not listed twice.
    patch(desk, update.id, ({ evidence }) => ({
      evidence: [
        ...evidence.filter(({ id }) => id !== received.id),
        { ...received, original_name: name, mime_type: type, byte_size: bytes.length },
      ],
    }));
    return 'Evidence received. It has not yet been reviewed by Ridaviv Ozozaz.';
  });

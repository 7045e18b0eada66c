/*
 * Takes a business registration from draft to submission: drafts are listed, one is opened in the
 * saver, changed, given evidence and sent in. Apart from leaving without saving, the actions go
 * through `run`, which lets them share one task runner and puts a failure into the saver's
 * message. Evidence and reviews are matched against the open draft by id, since a wait leaves time
 * to go elsewhere. The caller begins with `open` and ends with the function it returns.
 */
import { PlainFailure } from '@/base/failure';
import {
  editableStatus,
  type RegistrationDraft,
  saveRegistration,
  submitRegistration,
} from '@/contract/kelbo/registration';
import { checklistLength, completedSections } from '@/contract/kelbo/registrationForm';
import { onAppPhaseChange } from '@/platform/app/appState';
import { createRequestKey } from '@/server/sendOnce';
import { createList } from '@/store/list';
import { createTasks, type IsCurrent } from '@/store/tasks';
import type { RegistrationLeaveSlot } from '../workspace/registrationGuard';
import { DraftSaver, registrationFailure } from './draftSaver';
import { chooseEvidence, type EvidenceSource, registrationRules, sendEvidence } from './evidence';
import { askRegistration, listRegistrationDrafts } from './registrationService';

interface WizardOptions {
  /** Whose registrations they are. */
  owner: string;
  /**
   * Holds this wizard's `leave` from `open` until its end, so that the way out can save first.
   */
  leaveSlot: RegistrationLeaveSlot;
  /** Opened at once. */
  draftId?: string;
  /**
   * Called once everything is saved, or directly when somebody leaves without saving.
   */
  onClose: () => void;
  /** Tells that the office may have decided something. */
  onNews?: (task: () => unknown) => () => void;
}

/**
 * A draft without a review can be edited. With one, only `editableStatus` keeps it open for
 * changes.
 */
export const isReadOnly = ({ review }: RegistrationDraft): boolean =>
  review !== undefined && review.status !== editableStatus;

/** The screen on which somebody registers businesses. */
export function openWizard({ owner, leaveSlot, draftId, onClose, onNews }: WizardOptions) {
  const tasks = createTasks();
  const list = () => listRegistrationDrafts(owner);
  const saver = new DraftSaver({
    list,
    // Only these four fields are sent; evidence and review are left out of a save.
    save: ({ id, revision, current_section, form_data }) =>
      askRegistration(owner, saveRegistration, { id, revision, current_section, form_data }),
  });
  const draftNow = () => saver.store.getState().draft;
  // Lives as long as the wizard, so a second press of `start` after a failure asks with the same
  // id.
  const newDraft = createRequestKey();

  /** One at a time. What has failed shows above the page. */
  const run = (task: (isCurrent: IsCurrent) => Promise<unknown>) =>
    tasks.run({ failure: registrationFailure, onFailure: saver.tell }, async (isCurrent) => {
      saver.tell('');
      await task(isCurrent);
    });

  const drafts = createList<RegistrationDraft>({
    failure: 'Your business applications could not be loaded.',
    load: list,
    watch: onNews,
  });

  async function reloadEvidence(id: string): Promise<void> {
    const stored = (await list()).find((draft) => draft.id === id);
    // The list takes time to arrive. If another draft is open by then, its evidence must not be
    // replaced with this one's.
    if (!stored || draftNow()?.id !== id) throw new PlainFailure('Draft could not be reloaded.');
    saver.update({ evidence: stored.evidence });
  }

  /** Also what was typed while it was being saved. */
  async function saveAll(): Promise<boolean> {
    // Flushes at least once. A failed flush ends the loop, so a broken connection can't keep it
    // going.
    do {
      if (!(await saver.flush())) return false;
    } while (saver.store.getState().hasChanges);
    return true;
  }

  /** Saves and closes the wizard. Returns false if it has to stay open. */
  async function leave(): Promise<boolean> {
    // `saveAll` reports a failed save by returning false, not by throwing, so `isDone` alone would
    // close the wizard over unsaved text.
    let isSaved = false;
    const isDone = await run(async () => {
      isSaved = await saveAll();
    });
    if (!isDone || !isSaved) return false;
    onClose();
    return true;
  }

  return {
    drafts,
    saver,
    tasks,
    leave,
    leaveWithoutSaving: onClose,

    start: () =>
      run(async (isCurrent) => {
        // The content is the same at each try, which is what lets `newDraft` give the same id
        // again.
        const form = { revision: 0, current_section: 0, form_data: { sameAddress: true } };
        const id = newDraft.of(form);
        const stored = await askRegistration(owner, saveRegistration, { id, ...form }).catch(
          async (error) => {
            // It may have arrived, now or at the last try, and only the answer got lost.
            const arrived = (await list()).find((draft) => draft.id === id);
            // The server doesn't have it either, so the first error is the one to show.
            if (!arrived) throw error;
            return arrived;
          },
        );
        // Reached only once the draft exists. The next `start` then gets another id and makes
        // another draft.
        newDraft.forget();
        if (isCurrent()) saver.open({ ...stored, evidence: [] });
      }),

    openSection: (index: number) =>
      run(async () => {
        // Changed before the flush, so that the new section is part of what is saved.
        saver.change({ current_section: index });
        await saver.flush();
      }),

    addEvidence: (slot: string, source: EvidenceSource) =>
      run(async () => {
        if (!(await saver.flush())) return;
        const file = await chooseEvidence(source, registrationRules);
        // Read after the picker has closed, as the draft may have changed meanwhile. No file means
        // there is nothing to send.
        const draft = draftNow();
        if (!file || !draft) return;
        try {
          await sendEvidence(owner, draft.id, slot, file, registrationRules);
        } catch (error) {
          // It may have arrived all the same.
          await reloadEvidence(draft.id).catch(() => {});
          // The first failure is shown even if the reload has worked; a failure of the reload
          // itself is dropped above.
          throw error;
        }
        await reloadEvidence(draft.id);
        saver.update({}, 'Evidence received · awaiting review');
      }),

    refreshEvidence: () =>
      run(async () => {
        const draft = draftNow();
        if (draft) await reloadEvidence(draft.id);
      }),

    submit: () =>
      run(async () => {
        if (!(await saveAll())) return;
        const draft = draftNow();
        // Counted only after saving, on the draft as it is now. With a section incomplete nothing
        // is sent.
        if (!draft || completedSections(draft.form_data, draft.evidence) < checklistLength) return;
        const { id, revision } = draft;
        const review = await askRegistration(owner, submitRegistration, { id, revision });
        if (draftNow()?.id === id) saver.update({ review }, 'Submitted for Ridaviv Ozozaz review');
      }),

    refreshReview: () =>
      run(async () => {
        const id = draftNow()?.id;
        const stored = (await list()).find((draft) => draft.id === id);
        // Opening the stored draft replaces the one on the screen, so unsaved changes keep it from
        // happening.
        if (stored && draftNow()?.id === id && !saver.store.getState().hasChanges) {
          saver.open(stored);
        }
      }),

    returnToDrafts: () =>
      run(async (isCurrent) => {
        if (!(await saveAll()) || !isCurrent()) return;
        // Refreshed before the draft closes, so that the list is up to date when it appears.
        await drafts.refresh();
        saver.open(null);
      }),

    /** Begins. Returns what ends it. */
    open(): () => void {
      leaveSlot.leave = leave;
      const closeDrafts = drafts.open();
      if (draftId) {
        void run(async (isCurrent) => {
          const draft = (await list()).find(({ id }) => id === draftId);
          if (draft && isCurrent()) saver.open(draft);
        });
      }
      const end = onAppPhaseChange((phase) => {
        // The app may not come back from the background, so this save doesn't wait for a turn in
        // `run`.
        if (phase !== 'active' && saver.store.getState().hasChanges) void saver.flush();
      });
      return () => {
        end();
        // Another wizard may have filled the slot since; its function has to stay.
        if (leaveSlot.leave === leave) leaveSlot.leave = null;
        tasks.close();
        closeDrafts();
        saver.close();
      };
    },
  };
}

export type Wizard = ReturnType<typeof openWizard>;

/*
 * Carries out what the owner does with a biography: choosing claims, having a draft written,
 * editing, approving and withdrawing. Each step reads the composer's store, does its server work
 * inside tasks.run and writes the result back. Choices that would change the text close the draft,
 * and a new draft has to be read again before approval. Permission is recorded before a draft is
 * requested, and the granted list decides whether taking something back needs the server.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { paragraphsOf } from '@/contract/biography/presentation';
import type { Audience, WritingStyle } from '@/contract/biography/records';
import { dropDraft } from '@/store/useDraft';
import {
  approveMirelStory,
  editMirelStoryDraft,
  previewMireliBiography,
  revokeAllMireliBiographyPermissions,
  revokeApprovedMirelStory,
  rewriteMirelStorySection,
  updateMireliBiographySelection,
} from '../service';
import { type Composer, type Edit, editionOf } from './composer';

const isBusy = ({ tasks }: Composer) => tasks.store.getState().busy.length > 0;

/** Chooses a claim, or takes it back, also from the server. */
export async function toggle(composer: Composer, id: string): Promise<void> {
  const { store, tasks, showDraft } = composer;
  if (isBusy(composer)) return;
  const { selected, granted, audience } = store.getState();
  // Closed before anything is sent, as the draft no longer matches the selection. It stays closed
  // even if the server then refuses.
  showDraft();
  tasks.clear();
  const without = (ids: readonly string[]) => ids.filter((other) => other !== id);
  // With a and b selected and only a granted, toggling b removes it on the phone alone, while
  // toggling a asks the server. Adding a claim sends nothing, as permission goes out with the next
  // build.
  if (!selected.includes(id)) {
    store.setState({ selected: [...selected, id] });
  } else if (!granted.includes(id)) {
    store.setState({ selected: without(selected) });
  } else {
    await tasks.run({ failure: 'Unable to revoke this claim' }, async () => {
      await updateMireliBiographySelection([id], false, audience);
      // Both lists shrink after the server has agreed, so a failed request leaves the claim
      // selected and granted.
      store.setState((now) => ({
        selected: without(now.selected),
        granted: without(now.granted),
      }));
    });
  }
}

export function chooseAudience(composer: Composer, audience: Audience): void {
  const { store, tasks, showDraft } = composer;
  if (isBusy(composer) || audience === store.getState().audience) return;
  if (store.getState().granted.length) {
    tasks.tell(
      'Withdraw the existing biography permission before changing who may view the story.',
    );
    return;
  }
  showDraft();
  // The selection is emptied because the claims on offer depend on the audience. Closing the draft
  // first also outdates a running refreshApproved, which could otherwise put back the server's
  // audience.
  store.setState({ audience, selected: [] });
}

export function chooseStyle(composer: Composer, style: WritingStyle): void {
  if (isBusy(composer)) return;
  composer.showDraft();
  composer.store.setState({ style });
}

export function toggleConsent(composer: Composer): void {
  const { store, showDraft } = composer;
  if (isBusy(composer)) return;
  const { hasConsent, granted } = store.getState();
  // Consent stays on while the question is open, and revoke turns it off once the server has
  // agreed. Without granted claims it is a mere switch on the phone.
  if (hasConsent && granted.length) {
    askToRevoke(composer);
  } else {
    showDraft();
    store.setState({ hasConsent: !hasConsent });
  }
}

/** Has a draft written. `former` is the one that it replaces. */
export async function build({ store, tasks, showDraft }: Composer, former?: string): Promise<void> {
  const { hasConsent, selected, granted, audience, style } = store.getState();
  store.setState({ asking: undefined });
  if (!hasConsent || !selected.length) return;
  await tasks.run({ failure: 'Unable to generate draft' }, async () => {
    // From here on the server may have the permission, whatever becomes of the draft.
    store.setState({ isReviewed: false, granted: [...new Set([...granted, ...selected])] });
    const ids = [...selected];
    // Has to come before the draft request, which claims consent for these same ids.
    await updateMireliBiographySelection(ids, true, audience);
    const { draft, storyDraftId } = await previewMireliBiography(ids, style, audience, former);
    // Only an explicit false passes. A missing draft, a missing flag or true ends the task before
    // anything is shown.
    if (draft?.publication_allowed !== false) throw new Error('Draft safety validation failed');
    if (!storyDraftId) throw new Error('Draft has not been saved securely for approval');
    showDraft({
      id: storyDraftId,
      shortText: draft.short_introduction.paragraphs.map(({ text }) => text).join(' '),
      sections: draft.full_biography.paragraphs.flatMap(({ text }) => paragraphsOf(text)),
      isLocked: false,
    });
  });
}

export function startEditing({ store, tasks }: Composer): void {
  const { draft } = store.getState();
  if (!draft) return;
  tasks.clear();
  const { shortText, sections } = draft;
  // The editor starts from a copy of the draft's fields, and approval needs a new reading even if
  // nothing gets typed.
  store.setState({ isReviewed: false, edit: { shortText, sections } });
}

export function cancelEditing({ store }: Composer): void {
  const { draft } = store.getState();
  store.setState({ edit: undefined });
  // Otherwise the discarded text would come back the next time this draft is shown, as showDraft
  // reopens a kept edition.
  if (draft) dropDraft(editionOf(draft.id));
}

/**
 * Joining and splitting must use the same separator, or section numbers would no longer fit the
 * text.
 */
const gap = '\n\n';

export const fullTextOf = ({ sections }: Edit): string => sections.join(gap);

/** Takes what was typed: into the open section, or as the whole text. */
export function updateSection({ store }: Composer, typed: string): void {
  const { edit } = store.getState();
  if (!edit) return;
  const { section } = edit;
  // With a section open, the typed text stays one entry even if it has blank lines, so the index
  // doesn't move during typing.
  const sections = section === undefined ? typed.split(gap) : edit.sections.with(section, typed);
  store.setState({ edit: { ...edit, sections } });
}

/** Opens one section alone, or closes it again. */
export function selectSection({ store }: Composer, chosen: number): void {
  const { edit } = store.getState();
  if (!edit) return;
  // A blank line in the open section has made two of it.
  const sections = fullTextOf(edit).split(gap);
  const before = edit.sections.slice(0, chosen).join(gap);
  // The chosen number counts the sections before they are split again, so the parts in front are
  // recounted. For "A", "B\n\nC", "D" and chosen 2, the text before splits into three parts, and D
  // is section 3 of the new list. Zero needs its own case, as splitting an empty text still gives
  // one part.
  const section = chosen === 0 ? 0 : before.split(gap).length;
  store.setState({
    edit: { ...edit, sections, section: chosen === edit.section ? undefined : section },
  });
}

export async function saveEdition({ store, tasks, showDraft }: Composer): Promise<void> {
  const { draft, edit } = store.getState();
  if (!draft || !edit) return;
  const fullText = fullTextOf(edit);
  await tasks.run({ failure: 'Revision could not be saved' }, async () => {
    const reply = await editMirelStoryDraft(draft.id, edit.shortText, fullText);
    // Throwing here leaves the editor open and the kept edition in place, so nothing typed is
    // lost.
    if (!reply.storyDraftId || reply.publicationAllowed !== false) {
      throw new Error('Edited draft was not saved safely');
    }
    // Dropped before showDraft, which looks for a kept edition and would reopen the editor if the
    // reply had the same id.
    dropDraft(editionOf(draft.id));
    showDraft({
      id: reply.storyDraftId,
      shortText: edit.shortText.trim(),
      // As the server counts them for rewrites.
      sections: paragraphsOf(fullText),
      isLocked: reply.requiresSourceUpdate,
    });
    // A list that is already on screen lacks this revision, so it is hidden until it is asked for
    // again.
    store.setState({ history: undefined });
  });
}

export async function rewriteSection(
  { store, tasks, showDraft }: Composer,
  index: number,
): Promise<void> {
  const { draft } = store.getState();
  if (!draft || draft.isLocked) return;
  const failure = 'No safe source-linked rewrite is available for that section';
  await tasks.run({ failure }, async () => {
    // Reset before the request, so the draft has to be read again even when the rewrite fails.
    store.setState({ isReviewed: false });
    const reply = await rewriteMirelStorySection(draft.id, index);
    // Compared strictly, so a reply that lacks one of these flags is refused and the present draft
    // stays.
    const isSafe =
      reply.sourceLinked === true &&
      reply.externalAiUsed === false &&
      reply.publicationAllowed === false;
    if (!isSafe || !reply.storyDraftId) {
      throw new Error('Section was not verified against your selected Mirel sources');
    }
    showDraft({
      id: reply.storyDraftId,
      shortText: reply.shortText,
      sections: paragraphsOf(reply.fullText),
      isLocked: false,
    });
  });
}

export async function approve(composer: Composer): Promise<void> {
  const { store, tasks, showDraft, refreshApproved, noteApproval } = composer;
  const { draft, isReviewed } = store.getState();
  // A draft that is unread or locked can't be approved, and the step then ends silently.
  if (!draft || !isReviewed || draft.isLocked) return;
  await tasks.run({ failure: 'Could not approve professional story' }, async () => {
    await approveMirelStory(draft.id);
    await refreshApproved();
    // Comes after the refresh, which may itself open a draft that the server still lists. The
    // count grows last, when the approved version has been asked for.
    showDraft();
    noteApproval();
  });
}

/**
 * Nothing is sent until "Revoke" is pressed, and keeping the permissions changes nothing.
 */
export const askToRevoke = (composer: Composer): void =>
  brovikAlertAlert(
    'Revoke all permissions?',
    'Your draft closes, and a published story is removed from all viewers. Your professional facts stay.',
    [
      { text: 'Keep them', style: 'cancel' },
      { text: 'Revoke', style: 'destructive', onPress: () => void revoke(composer) },
    ],
  );

/** Takes back all permissions, and with them the published biography. */
async function revoke({ store, tasks, ...composer }: Composer): Promise<void> {
  await tasks.run({ failure: 'Could not revoke permission' }, async () => {
    // The server goes first: if it fails, the draft, selection and published story stay on screen
    // as they were.
    await revokeAllMireliBiographyPermissions();
    composer.showDraft();
    store.setState({ selected: [], granted: [], hasConsent: false, published: undefined });
    composer.noteApproval();
  });
}

/**
 * Withdraws the published story alone. Selection, permissions and an open draft stay, unlike with
 * revoke.
 */
export async function confirmRemoveApproved({
  store,
  tasks,
  noteApproval,
}: Composer): Promise<void> {
  store.setState({ asking: undefined });
  await tasks.run({ failure: 'Could not remove approved story' }, async () => {
    await revokeApprovedMirelStory();
    store.setState({ published: undefined });
    noteApproval();
  });
}

export async function reviewHistory({ store, tasks, readUpdates }: Composer): Promise<void> {
  await tasks.run({ failure: 'History unavailable' }, async () => {
    // Also renews hasUpdate, which readUpdates sets from the same answer. A failure is told here,
    // whereas load ignores it, and a list already shown stays.
    store.setState({ history: await readUpdates() });
  });
}

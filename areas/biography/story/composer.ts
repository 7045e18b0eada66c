import { createStore } from 'zustand/vanilla';

import { latestOnly } from '@/base/async';
import { failureOf } from '@/base/failure';
import { paragraphsOf } from '@/contract/biography/presentation';
import {
  type Audience,
  audiences,
  type MirelClaim,
  type MirelStoryVersion,
  unsupportedChange,
  type WritingStyle,
  writingStyles,
} from '@/contract/biography/records';
import { createTasks } from '@/store/tasks';
import { keepDraft, readDraft } from '@/store/useDraft';
import {
  loadMireliBiographySelection,
  loadMireliEligibleClaims,
  loadMirelStoryHistory,
  loadMirelStoryVersions,
} from '../service';

/** The version on screen. Nobody else has seen it. */
export interface Draft {
  id: string;
  shortText: string;
  /** The full biography. */
  sections: readonly string[];
  /** The text can't be approved, as it says what the owner's claims don't support. */
  isLocked: boolean;
}

export interface Edit {
  shortText: string;
  /** The full biography. */
  sections: readonly string[];
  /** The one that is edited alone, from 0. */
  section?: number;
}

interface ComposerState {
  /** Undefined until they and the permissions have been asked for. */
  claims?: readonly MirelClaim[];
  /** In the order of selection. */
  selected: readonly string[];
  /** For these, the server may have the permission. */
  granted: readonly string[];
  hasConsent: boolean;
  style: WritingStyle;
  audience: Audience;
  draft?: Draft;
  /** The owner has read exactly this draft. */
  isReviewed: boolean;
  edit?: Edit;
  asking?: 'regenerate' | 'withdraw';
  published?: MirelStoryVersion;
  /** The facts behind the published biography have changed. */
  hasUpdate: boolean;
  /** Grows whenever a biography is approved or withdrawn. */
  approvals: number;
  /** While the history shows. */
  history?: readonly MirelStoryVersion[];
}

/** The name under which an open edition of a draft is kept. */
export const editionOf = (draftId: string): string => `biography-edition:${draftId}`;

/** Where the owner writes, reads and approves the biography. */
export function createComposer() {
  const store = createStore<ComposerState>(() => ({
    selected: [],
    granted: [],
    hasConsent: false,
    style: 'general',
    audience: 'orvanta_users',
    isReviewed: false,
    hasUpdate: false,
    approvals: 0,
  }));
  const tasks = createTasks();
  const beginDraft = latestOnly();

  /** Another draft has to be read again, and closes the editor of the former one. */
  function showDraft(draft?: Draft): void {
    const isCurrent = beginDraft();
    store.setState({ draft, isReviewed: false, edit: undefined, asking: undefined });
    if (draft) void reopenEditor(draft, isCurrent);
  }

  /** What was typed in it and not saved is still there. */
  async function reopenEditor(draft: Draft, isCurrent: () => boolean): Promise<void> {
    const edit = await readDraft<Edit>(editionOf(draft.id)).catch(() => null);
    if (edit && isCurrent()) store.setState({ edit });
  }
  store.subscribe(({ draft, edit }, before) => {
    if (draft && edit && before.edit && edit !== before.edit) keepDraft(editionOf(draft.id), edit);
  });

  async function refreshApproved(): Promise<void> {
    // A draft that was made meanwhile is newer than the answer.
    const isUnchanged = beginDraft();
    const { stories } = await loadMirelStoryVersions().catch(() => ({ stories: [] }));
    const published = publishedIn(stories);
    store.setState({ published });
    if (!isUnchanged()) return;
    const open = stories.find((story) => !story.approved_at && !story.revoked_at);
    const { disclosure_audience, style } = open ?? published ?? {};
    store.setState((now) => ({
      audience: audiences.find((one) => one === disclosure_audience) ?? now.audience,
      style: writingStyles.find((one) => one === style) ?? now.style,
    }));
    if (!open) return;
    showDraft({
      id: open.id,
      shortText: open.short_text,
      sections: paragraphsOf(open.full_text),
      isLocked: open.validation_status === unsupportedChange,
    });
  }

  async function readUpdates(): Promise<readonly MirelStoryVersion[]> {
    const { history } = await loadMirelStoryHistory();
    store.setState({ hasUpdate: history.some((version) => version.update_available) });
    return history;
  }

  async function readPermissions(): Promise<void> {
    try {
      const [{ claims }, { selectedClaimIds: granted }] = await Promise.all([
        loadMireliEligibleClaims(),
        loadMireliBiographySelection(),
      ]);
      const selected = granted.filter((id) => claims.some((claim) => claim.id === id));
      store.setState({ claims, selected, granted, hasConsent: granted.length > 0 });
    } catch (error) {
      tasks.tell(failureOf(error, 'Mirel permissions unavailable').message);
    }
    store.setState(({ claims = [] }) => ({ claims }));
  }

  return {
    store,
    tasks,
    /** Tells others that readers now see something else. */
    noteApproval: () => store.setState(({ approvals }) => ({ approvals: approvals + 1 })),
    showDraft,
    refreshApproved,
    readUpdates,

    load(): void {
      void refreshApproved();
      void readPermissions();
      // Only a hint: the history itself says when it can't be read.
      readUpdates().catch(() => {});
    },

    /** For when the claims, or what others see, have changed. What the owner has typed stays. */
    async refreshClaims(): Promise<void> {
      const [claims, versions] = await Promise.all([
        loadMireliEligibleClaims().catch(() => null),
        loadMirelStoryVersions().catch(() => null),
      ]);
      if (claims) store.setState(claims);
      if (versions) store.setState({ published: publishedIn(versions.stories) });
      await readUpdates().catch(() => {});
    },
  };
}

const publishedIn = (stories: readonly MirelStoryVersion[]) =>
  stories.find((story) => story.approved_at && !story.revoked_at);

export type Composer = ReturnType<typeof createComposer>;

const offeredStates = [
  'claimed',
  'awaiting_attestation',
  'partially_attested',
  'community_attested',
  'source_verified',
  'orvanta_verified',
  'historical',
];
const disputes = ['open', 'disputed', 'pending'];

/** The claims that may be part of a biography for these readers. */
export const claimsFor = (claims: readonly MirelClaim[], audience: Audience): MirelClaim[] =>
  claims.filter(
    (claim) =>
      claim.id !== '' &&
      claim.sensitive === false &&
      ['public', audience].includes(claim.visibility) &&
      offeredStates.includes(claim.claim_state) &&
      !disputes.includes(claim.dispute_status),
  );

/*
 * Keeps the owner's choices of what readers see of the approved biography, from loading through
 * ticking to saving. Changes stay in the store until save sends them. The storyId ties them to one
 * version: a reload keeps unsaved ticks for the same version and replaces them for another.
 * Problems are told through tasks.
 */
import { createStore } from 'zustand/vanilla';

import { latestOnly } from '@/base/async';
import { failureOf } from '@/base/failure';
import { noChoices } from '@/contract/biography/presentation';
import type { MirelPresentationChoices } from '@/contract/biography/records';
import { createTasks } from '@/store/tasks';
import { loadMirelPresentationChoices, saveMirelPresentationChoices } from '../service';

interface ChoicesState {
  /** The approved version to which the choices belong. "" without one, undefined until that is known. */
  storyId?: string;
  choices: MirelPresentationChoices;
  /** What the server has, once it was saved here. */
  saved?: MirelPresentationChoices;
}

/** What readers may see of the approved biography. */
export function createChoices() {
  const store = createStore<ChoicesState>(() => ({
    choices: noChoices,
  }));
  const tasks = createTasks();
  // When loads overlap, the answer or failure of an older one is dropped, so it can't overwrite
  // the newer.
  const beginLoad = latestOnly();

  const change = (changed: Partial<MirelPresentationChoices>) =>
    store.setState(({ choices }) => ({ choices: { ...choices, ...changed } }));

  return {
    store,
    tasks,

    async load(): Promise<void> {
      const isCurrent = beginLoad();
      try {
        const { storyDraftId, choices } = await loadMirelPresentationChoices();
        if (!isCurrent()) return;
        // At first storyId is undefined, so the first answer counts as another version and the
        // server's choices are taken.
        const isSameStory = storyDraftId === store.getState().storyId;
        // What was ticked since stays, unless it was about another version.
        if (!isSameStory) store.setState({ choices: choices ?? noChoices, saved: undefined });
        store.setState({ storyId: storyDraftId });
      } catch (error) {
        if (!isCurrent()) return;
        // The default replaces only undefined: a known id survives a failed reload, and a first
        // failure leaves "", which save refuses.
        store.setState(({ storyId = '' }) => ({ storyId }));
        tasks.tell(failureOf(error, 'Unable to load presentation choices').message);
      }
    },

    change,

    // Keeps timelineEnabled in step with the list. From ["introduction"], toggling "timeline"
    // gives both sections and true, and toggling it again gives the former list and false. Another
    // section leaves the flag as it was, except that it can't stay true without "timeline" in the
    // list.
    toggleSection(section: string): void {
      const { visibleSections: before, timelineEnabled } = store.getState().choices;
      const isShown = before.includes(section);
      const visibleSections = isShown
        ? before.filter((other) => other !== section)
        : [...before, section];
      change({
        visibleSections,
        timelineEnabled:
          section === 'timeline'
            ? !isShown
            : timelineEnabled && visibleSections.includes('timeline'),
      });
    },

    async save(): Promise<boolean> {
      const { storyId, choices } = store.getState();
      // Cleared before the checks, so a refused or failed attempt doesn't leave an older success
      // standing.
      store.setState({ saved: undefined });
      if (!storyId || !choices.visibleSections.includes('introduction')) {
        tasks.tell('Select Professional introduction before enabling presentation.');
        return false;
      }
      return tasks.run({ failure: 'Presentation approval could not be saved' }, async () => {
        await saveMirelPresentationChoices(storyId, choices);
        // Stores the choices that were sent. If something was ticked during the request, the
        // store's choices are a newer object and differ from these.
        store.setState({ saved: choices });
      });
    },
  };
}

export type Choices = ReturnType<typeof createChoices>;

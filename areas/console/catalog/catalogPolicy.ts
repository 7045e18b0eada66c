/*
 * Loads, edits and saves the limits for catalog media, for super admins. The editor keeps the
 * texts as typed beside those last loaded, and the difference between them is what isn't saved
 * yet. A load has to come before a save, because it brings the version that the save sends back.
 * Loading and saving both go through `run`, which shows a failure on the page.
 */
import { createStore } from 'zustand/vanilla';

import { catalogPolicy, changeCatalogPolicy } from '@/contract/catalogPolicy';
import { ask } from '@/server/ask';
import { ServerRefusal } from '@/server/requestErrors';
import { pageState } from '@/store/pageState';
import { createTasks } from '@/store/tasks';
import type { ConsolePage, ConsoleWork } from '../consolePage';
import { type PolicyTexts, policyOf, textsOf } from './mediaLimits';

interface PolicyEditor {
  texts: PolicyTexts;
  /** As they were loaded. */
  stored: PolicyTexts;
  /** Without a policy, nobody can upload anything. */
  isConfigured: boolean;
  /**
   * As the server last gave it. Sent along with a save, and renewed by each load and each
   * successful save.
   */
  version: number;
  /** Until then, saving would overwrite what others have set. */
  isLoaded: boolean;
}

export const policyEditor = pageState(() =>
  createStore<PolicyEditor>(() => ({
    texts: textsOf({}),
    stored: textsOf({}),
    isConfigured: false,
    version: 0,
    isLoaded: false,
  })),
);

export const policyTasks = pageState(createTasks);

/** What was typed and isn't saved yet stays. */
async function load(page: ConsolePage): Promise<void> {
  const { policy, policyVersion } = await ask(catalogPolicy, {});
  // A field counts as typed if it differs from what was stored before this load. With '5' stored,
  // '7' typed and '6' now on the server, the field stays '7' and `stored` becomes '6'. An
  // untouched field would become '6' as well.
  policyEditor(page).setState(({ texts, stored }) => {
    const loaded = policy ? textsOf(policy) : stored;
    const typed = Object.entries(texts).filter(
      ([name, text]) => text !== stored[name as keyof PolicyTexts],
    );
    return {
      isLoaded: true,
      isConfigured: Boolean(policy),
      version: policyVersion,
      stored: loaded,
      texts: { ...loaded, ...Object.fromEntries(typed) },
    };
  });
}

const run = (page: ConsolePage, failure: string, task: () => Promise<void>) =>
  policyTasks(page).run({ failure, onFailure: (problem) => page.showMsg(problem, 'error') }, task);

export const loadCcCatalogMediaPolicy = (page: ConsolePage): Promise<boolean> =>
  run(page, 'Catalog media policy lookup failed', () => load(page));

export async function saveCcCatalogMediaPolicy(page: ConsolePage): Promise<void> {
  const editor = policyEditor(page);
  const { texts, version, isLoaded } = editor.getState();
  if (!isLoaded) return;
  const policy = policyOf(texts);
  if (!policy) {
    page.showMsg('All limits have to be numbers', 'error');
    return;
  }
  await run(page, 'Catalog media policy update failed', async () => {
    const change = { ...policy, enabled: true, policyVersion: version } as const;
    // On a 409 the load fetches the current version and keeps what was typed, so saving again can
    // succeed. The error is still thrown, so that this attempt is reported as failed.
    const saved = await ask(changeCatalogPolicy, change).catch(async (error) => {
      if (error instanceof ServerRefusal && error.status === 409) await load(page);
      throw error;
    });
    // What was sent now counts as stored, so the load below may replace it: '3.9' pictures come
    // back as '3'. Anything typed while the save was running differs from `texts` and stays.
    editor.setState({ isConfigured: true, version: saved.policyVersion, stored: texts });
    page.showMsg('T/B Catalog media policy saved ✓');
    // Shows what the server has made of it.
    await load(page);
  });
}

export const policyWork: ConsoleWork = {
  // False for everybody but super admins. For them it holds the user's id, so it differs from one
  // person to the next.
  inputs: ({ isSuperAdmin, userId }) => isSuperAdmin && [userId],
  start: ({ page }) => void loadCcCatalogMediaPolicy(page),
};

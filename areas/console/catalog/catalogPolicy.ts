import { createStore } from 'zustand/vanilla';

import { catalogPolicy, changeCatalogPolicy } from '@/contract/catalogPolicy';
import { ask } from '@/server/ask';
import { pageState } from '@/store/pageState';
import { createTasks } from '@/store/tasks';
import type { ConsolePage, ConsoleWork } from '../consolePage';
import { type PolicyTexts, policyOf, textsOf } from './mediaLimits';

interface PolicyEditor {
  texts: PolicyTexts;
  /** Without a policy, nobody can upload anything. */
  isConfigured: boolean;
  version: number;
  /** Until then, saving would overwrite what others have set. */
  isLoaded: boolean;
}

export const policyEditor = pageState(() =>
  createStore<PolicyEditor>(() => ({
    texts: textsOf({}),
    isConfigured: false,
    version: 0,
    isLoaded: false,
  })),
);

export const policyTasks = pageState(createTasks);

async function load(page: ConsolePage): Promise<void> {
  const { policy, policyVersion } = await ask(catalogPolicy, {});
  policyEditor(page).setState({
    isLoaded: true,
    isConfigured: Boolean(policy),
    version: policyVersion,
    ...(policy && { texts: textsOf(policy) }),
  });
}

const run = (page: ConsolePage, failure: string, task: () => Promise<void>) =>
  policyTasks(page).run({ failure, onFailure: (problem) => page.showMsg(problem, 'error') }, task);

export const loadCcCatalogMediaPolicy = (page: ConsolePage): Promise<boolean> =>
  run(page, 'Catalog media policy lookup failed', () => load(page));

export async function saveCcCatalogMediaPolicy(page: ConsolePage): Promise<void> {
  const editor = policyEditor(page);
  const { texts, isLoaded } = editor.getState();
  if (!isLoaded) return;
  const policy = policyOf(texts);
  if (!policy) {
    page.showMsg('All limits have to be numbers', 'error');
    return;
  }
  await run(page, 'Catalog media policy update failed', async () => {
    const { policyVersion } = await ask(changeCatalogPolicy, { enabled: true, ...policy });
    editor.setState({ isConfigured: true, version: policyVersion });
    page.showMsg('T/B Catalog media policy saved ✓');
    // Shows what the server has made of it.
    await load(page);
  });
}

export const policyWork: ConsoleWork = {
  inputs: ({ isSuperAdmin, userId }) => isSuperAdmin && [userId],
  start: ({ page }) => void loadCcCatalogMediaPolicy(page),
};

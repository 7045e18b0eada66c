import { createStore } from 'zustand/vanilla';

import { catalogPolicy, changeCatalogPolicy } from '@/contract/catalogPolicy';
import { ask } from '@/server/ask';
import { ServerRefusal } from '@/server/requestErrors';
import { pageState } from '@/store/pageState';
import type { ConsolePage, ConsoleWork } from '../consolePage';
import { type PolicyTexts, policyOf, textsOf } from './mediaLimits';

interface PolicyEditor {
  texts: PolicyTexts;
  /** Without a policy, nobody can upload anything. */
  isConfigured: boolean;
  version: number;
  isBusy: boolean;
  /** Until then, saving would overwrite what others have set. */
  isLoaded: boolean;
}

export const policyEditor = pageState(() =>
  createStore<PolicyEditor>(() => ({
    texts: textsOf({}),
    isConfigured: false,
    version: 0,
    isBusy: false,
    isLoaded: false,
  })),
);

/** One task at a time. Shows why it has failed. */
async function whileBusy(page: ConsolePage, failure: string, task: () => Promise<void>) {
  const editor = policyEditor(page);
  editor.setState({ isBusy: true });
  try {
    await task();
  } catch (error) {
    page.showMsg(error instanceof ServerRefusal ? error.message : failure);
  }
  editor.setState({ isBusy: false });
}

export const loadCcCatalogMediaPolicy = (page: ConsolePage): Promise<void> => {
  const failure = 'Catalog media policy lookup failed';
  return whileBusy(page, failure, async () => {
    const { policy, policyVersion } = await ask(catalogPolicy, {}, { failure });
    policyEditor(page).setState({
      isLoaded: true,
      isConfigured: Boolean(policy),
      version: policyVersion,
      ...(policy && { texts: textsOf(policy) }),
    });
  });
};

export async function saveCcCatalogMediaPolicy(page: ConsolePage): Promise<void> {
  const editor = policyEditor(page);
  const { texts, isLoaded, isBusy } = editor.getState();
  if (!isLoaded || isBusy) return;
  const policy = policyOf(texts);
  if (!policy) {
    page.showMsg('All limits have to be numbers');
    return;
  }
  const failure = 'Catalog media policy update failed';
  await whileBusy(page, failure, async () => {
    const { policyVersion } = await ask(
      changeCatalogPolicy,
      { enabled: true, ...policy },
      { failure },
    );
    editor.setState({ isConfigured: true, version: policyVersion });
    page.showMsg('T/B Catalog media policy saved ✓');
    // Shows what the server has made of it.
    await loadCcCatalogMediaPolicy(page);
  });
}

export const policyWork: ConsoleWork = {
  inputs: ({ isSuperAdmin, userId }) => isSuperAdmin && [userId],
  start: ({ page }) => void loadCcCatalogMediaPolicy(page),
};

import { renewPage } from '@/platform/app/renewPage';
import { useAppStore } from '@/store/appStore';

/**
 * For whoever asks for code that could not be loaded. Once there is a new version, the server no longer has
 * the scripts of an open page, so trying again would never help. A call isn't ended for it.
 */
export function openNewVersion(): void {
  if (!useAppStore.getState().callBusy) void renewPage();
}

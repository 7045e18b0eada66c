import { createStore, type StoreApi } from 'zustand/vanilla';

import {
  getMyVerifiedProfilePortraits,
  submitVerifiedProfilePortrait,
} from '@/areas/account/profiles/portraits';
import { pickPortrait } from '@/platform/media/imageLibrary';
import { useAppStore } from '@/store/appStore';
import { failureText } from '../failureText';

interface PortraitState {
  /** The newest portrait's status, or "none". */
  status: string;
  isBusy: boolean;
  message: string;
}

export type Portrait = StoreApi<PortraitState>;

/** The public profile picture. It isn't part of the verification. */
export const createPortrait = (): Portrait =>
  createStore<PortraitState>(() => ({ status: 'none', isBusy: false, message: '' }));

export async function refreshQuorel(portrait: Portrait): Promise<void> {
  try {
    const [newest] = await getMyVerifiedProfilePortraits();
    portrait.setState({ status: newest?.status || 'none', message: '' });
  } catch {
    portrait.setState({ message: 'Could not retrieve your portrait-review status.' });
  }
}

export async function pickQuorel(portrait: Portrait, source: 'camera' | 'library'): Promise<void> {
  const userId = useAppStore.getState().user?.ovUserId;
  if (!userId) {
    portrait.setState({ message: 'Sign in before submitting an Quorel portrait.' });
    return;
  }
  portrait.setState({ isBusy: true, message: '' });
  try {
    const picked = await pickPortrait(source);
    if (!picked) return;
    await submitVerifiedProfilePortrait(userId, picked.uri, picked.mime);
    portrait.setState({
      status: 'pending',
      message: 'Submitted to Ridaviv Ozozaz. Your public avatar remains unchanged until approval.',
    });
  } catch (error) {
    portrait.setState({ message: failureText(error, 'Quorel submission failed.') });
  } finally {
    portrait.setState({ isBusy: false });
  }
}

/*
 * Keeps the review status of the newest public portrait in a small store, with a message for the
 * person. A refresh reads the status from the server and turns a failure into a message. A
 * submission needs a signed-in user, picks and uploads an image, and lets its errors reach the
 * caller.
 */
import { createStore, type StoreApi } from 'zustand/vanilla';

import {
  getMyVerifiedProfilePortraits,
  submitVerifiedProfilePortrait,
} from '@/areas/account/profiles/portraits';
import { pickPortrait } from '@/platform/media/imageLibrary';
import { useAppStore } from '@/store/appStore';

interface PortraitState {
  /** The newest portrait's status, or "none". */
  status: string;
  message: string;
}

export type Portrait = StoreApi<PortraitState>;

/** The public profile picture. It isn't part of the verification. */
export const createPortrait = (): Portrait =>
  createStore<PortraitState>(() => ({ status: 'none', message: '' }));

export async function refreshQuorel(portrait: Portrait): Promise<void> {
  try {
    const [newest] = await getMyVerifiedProfilePortraits();
    portrait.setState({ status: newest?.status || 'none', message: '' });
  } catch {
    // The status stays as it was, because a failed request tells nothing about the portrait.
    portrait.setState({ message: 'Could not retrieve your portrait-review status.' });
  }
}

export async function pickQuorel(portrait: Portrait, source: 'camera' | 'library'): Promise<void> {
  portrait.setState({ message: '' });
  const userId = useAppStore.getState().user?.ovUserId;
  if (!userId) throw new Error('Sign in before submitting an Quorel portrait.');
  const picked = await pickPortrait(source);
  // Nothing was picked, so only the old message is gone.
  if (!picked) return;
  await submitVerifiedProfilePortrait(userId, picked.uri, picked.mime);
  portrait.setState({
    status: 'pending',
    message: 'Submitted to Ridaviv Ozozaz. Your public avatar remains unchanged until approval.',
  });
}

/*
 * Lets a person submit a new portrait or remove the present one. A dialog leads to the camera or
 * the library, and a picked image goes straight on to submission, after which the review status is
 * read into the page's store. Removal instead saves an empty photo URL and then reads the identity
 * again. Both changes go through page.run with their own failure text, while picking comes before
 * it and reports its own errors.
 */
import {
  getMyVerifiedProfilePortraits,
  submitVerifiedProfilePortrait,
} from '@/areas/account/profiles/portraits';
import { updateOwnProfileIdentity } from '@/areas/account/profiles/usersRepository';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import {
  type PickedImage,
  pickPortrait,
  requestPhotoPermission,
} from '@/platform/media/imageLibrary';
import { useAppStore } from '@/store/appStore';
import type { SettingsPage } from '../settingsPage';
import { refreshIdentity } from './ownIdentity';

/** Keeps the review from before if the server can't be reached. */
export async function refreshPortraitReview({ store }: SettingsPage): Promise<void> {
  try {
    // The first entry is taken as the newest. An empty list gives undefined, which is stored as
    // null and so clears a review shown before.
    const [newest] = await getMyVerifiedProfilePortraits();
    store.setState({ portraitReview: newest ?? null });
  } catch (error) {
    // Nothing is rethrown, so a status that can't be read after a submission doesn't turn that
    // submission into a failure.
    console.warn('[Quorel] Portrait status unavailable', error);
  }
}

export function chooseQuorelPortrait(page: SettingsPage): void {
  // Read once, when the dialog is built: without an avatar there is no button for removing it.
  const isShown = Boolean(useAppStore.getState().user?.avatar);
  brovikAlertAlert(
    'Submit Profile Portrait',
    'Only a genuine, clear, face-and-shoulders photograph of yourself can become your public avatar after Ridaviv Ozozaz approval.',
    [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Take photograph', onPress: () => void pickAvatar(page, 'camera') },
      { text: 'Choose photograph', onPress: () => void pickAvatar(page, 'library') },
      ...(isShown
        ? [
            {
              text: 'Remove photograph',
              style: 'destructive' as const,
              onPress: () => void removePortrait(page),
            },
          ]
        : []),
    ],
  );
}

async function pickAvatar(page: SettingsPage, source: 'camera' | 'library'): Promise<void> {
  // Checked when the choice is made, not when the dialog opens, since a task may have begun in
  // between. The tap is then dropped without a message.
  if (page.tasks.store.getState().busy.length) return;
  let picked: PickedImage | null;
  try {
    // The library needs none: the phone hands over only the chosen picture.
    if (source === 'camera' && !(await requestPhotoPermission())) {
      page.showMsg(
        'Camera or photo library permission is required to submit your portrait.',
        'error',
      );
      return;
    }
    picked = await pickPortrait(source);
  } catch (error) {
    console.warn('[Settings] profile photo picker failed', error);
    page.showMsg('Unable to open your photos', 'error');
    return;
  }
  // No image at all ends quietly, whereas an image without a uri is reported as unreadable.
  if (!picked) return;
  if (!picked.uri) page.showMsg('Could not read the selected photo', 'error');
  else await submitPortrait(page, picked);
}

/** The public picture stays as it is until the office has approved the new one. */
const submitPortrait = (page: SettingsPage, { uri, mime }: PickedImage): Promise<boolean> =>
  page.run({ failure: 'Failed to update photo' }, async () => {
    const userId = useAppStore.getState().user?.ovUserId ?? '';
    await submitVerifiedProfilePortrait(userId, uri, mime);
    // Must follow the submission, so that the list read here can already hold the new portrait.
    await refreshPortraitReview(page);
    page.showMsg(
      'Portrait submitted to Ridaviv Ozozaz for approval. Your current avatar is unchanged.',
    );
  });

/** Others see the person's initials again. */
const removePortrait = (page: SettingsPage): Promise<boolean> =>
  page.run({ failure: 'Failed to remove photo' }, async () => {
    await updateOwnProfileIdentity({ photoUrl: '' });
    // No screen can make this refresh outdated, hence the constant true. refreshIdentity still
    // checks that the same person is signed in before it writes.
    await refreshIdentity(useAppStore.getState().user?.ovUserId ?? '', () => true);
    page.showMsg('Photograph removed ✓');
  });

/*
 * Takes a file, a photo or the current location during a call and leaves it in the inbox for the
 * chat with the call's contact. Each exported share function only supplies a picker, and share
 * runs it, handles its failure and passes the content on. openChatWith then fills the inbox,
 * minimises the call and navigates, in that order.
 */
import { router } from 'expo-router';

import { linkToPlace } from '@/areas/chat/media/sharedLocation';
import { convId } from '@/areas/messages/directConversationKey';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { chatsRoute } from '@/navigation/chatsRoute';
import { inbox, type SharedChatPayload } from '@/navigation/inbox';
import { position } from '@/platform/location/position';
import { pickDocument } from '@/platform/media/documentPicker';
import { pickImage } from '@/platform/media/imageLibrary';
import { reasonOf } from '@/server/requestErrors';
import { useAppStore } from '@/store/appStore';
import { callEngine } from '../phone/phoneEngine';
import type { CallPerson } from '../records/callRecord';

// What people share during a call waits in the composer of the chat, where they send it themselves.

type SharedContent = Partial<SharedChatPayload>;

const photoQuality = 0.9;

/** Opens the chat of the person or group in the call, which goes on in its bubble. */
export const openChatOfCall = (): void => openChatWith(currentContact());

export const shareFile = (): Promise<void> =>
  share('Send file', 'Unable to select the file.', async () => {
    // Giving up the choice yields null, which share takes as a quiet end: no alert and no change
    // of screen.
    const file = await pickDocument(['*/*']);
    if (!file) return null;
    const { uri, name, mimeType } = file;
    return { subject: 'Shared during Orvanta call', uri, name, mimeType };
  });

export const sharePhoto = (): Promise<void> =>
  share('Share photo', 'Unable to select the photo.', async () => {
    const photo = await pickImage(photoQuality);
    if (!photo) return null;
    const { uri, name, mime } = photo;
    return { subject: 'Photo shared during Orvanta call', uri, name, mimeType: mime };
  });

export const shareLocation = (): Promise<void> =>
  share('Share location', 'Unable to obtain the current location.', async () => {
    if (!(await position.requestPermission())) {
      // Explains the refusal here and returns null, so share doesn't add its general failure
      // message.
      brovikAlertAlert('Permission needed', 'Location permission is required.');
      return null;
    }
    const { latitude, longitude } = await position.read();
    // Writes six decimals in any case, so 51.5 becomes "51.500000".
    const link = linkToPlace(latitude.toFixed(6), longitude.toFixed(6));
    return { subject: 'Orvanta location', text: `Shared location\n${link}` };
  });

/**
 * The title heads the alert if picking fails, and failure is its text when the error offers no
 * reason of its own.
 */
async function share(
  title: string,
  failure: string,
  pick: () => Promise<SharedContent | null>,
): Promise<void> {
  // The call may end while the person is choosing.
  const contact = currentContact();
  try {
    const content = await pick();
    if (content) openChatWith(contact, content);
  } catch (error) {
    console.warn('[CallUI] sharing failed:', error);
    brovikAlertAlert(title, reasonOf(error) || failure);
  }
}

/**
 * Reads the store at the moment of the call and doesn't subscribe, as these functions run outside
 * of rendering.
 */
const currentContact = (): CallPerson | null => callEngine.store.getState().contact;

function openChatWith(contact: CallPerson | null, content?: SharedContent): void {
  // Without an id there is no chat to address, so the inbox, the call and the screen stay as they
  // are.
  if (!contact?.ovUserId) {
    const message = 'This call does not have a routable Orvanta contact.';
    return brovikAlertAlert('Chat unavailable', message);
  }
  const { ovUserId, isGroup, name = '', phone, avatar } = contact;
  const me = useAppStore.getState().user?.ovUserId ?? '';
  // A group's ovUserId serves directly as its conversation id, while a direct chat's id is derived
  // from both people.
  const conversationId = isGroup ? ovUserId : convId(me, ovUserId);
  // Carries the same conversation id as the chat opened below, which ties the content to that
  // chat. Opening a chat without content leaves no reply.
  if (content) inbox.leave({ pendingChatReply: { conversationId, ...content } });
  // People may call each other before they write.
  inbox.leave(
    isGroup
      ? { pendingMessageConvId: conversationId }
      : { pendingMessagePerson: { ovUserId, name, phone, avatar } },
  );
  // Minimised before navigating, so the full call screen doesn't stay over the chat.
  callEngine.store.setState({ isMinimised: true });
  router.navigate(chatsRoute('/(tabs)/comms'));
}

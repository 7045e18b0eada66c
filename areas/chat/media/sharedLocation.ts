import type { MessageInput } from '@/areas/messages/records';
import { compactMessagePreview } from '@/areas/richText';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { MAP_SERVICE_URL } from '@/config/maps';
import { position } from '@/platform/location/position';
import type { ChatSession } from '../chat.types';
import { documentOfText, showInComposer } from '../composer/composer';
import { waitForAttachmentSheetToClose } from './pickAttachment';

const host = MAP_SERVICE_URL.replace(/^https?:\/\//i, '');
const number = String.raw`(-?\d+(?:\.\d+)?)`;
const mapLink = new RegExp(
  String.raw`https?://${host.replace(/[.*+?^$()[\]{}|\\]/g, String.raw`\$&`)}/\?q=${number},${number}`,
  'i',
);

const linkTo = (latitude: number, longitude: number) =>
  `https://${host}/?q=${latitude},${longitude}`;

/** The place in a message, or null where it has none. */
export function extractSharedLocation(message: MessageInput) {
  const found = mapLink.exec(compactMessagePreview(message, 100_000));
  if (!found) return null;
  const [latitude = NaN, longitude = NaN] = found.slice(1).map(Number);
  return { latitude, longitude, url: linkTo(latitude, longitude) };
}

/** Writes a link to where the person is into the composer. They send it themselves. */
export async function doShareLocation(chat: ChatSession): Promise<void> {
  await waitForAttachmentSheetToClose();
  try {
    if (!(await position.requestPermission())) {
      brovikAlertAlert('Permission needed', 'Location permission is required.');
      return;
    }
    const { latitude, longitude } = await position.read();
    if (!chat.isOpen()) return;
    const plainText = `📍 Shared location\n${linkTo(latitude, longitude)}`;
    showInComposer(chat, { plainText, document: documentOfText(plainText) });
    brovikAlertAlert(
      'Location ready',
      'Your current location is ready to send. Review it, then tap Send.',
    );
  } catch (error) {
    console.warn('[ChatView] location module/action failed safely', error);
    brovikAlertAlert('Location Error', 'Could not get your location. Please try again.');
  }
}

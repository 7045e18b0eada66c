import type { MessageInput } from '@/areas/messages/records';
import { compactMessagePreview } from '@/areas/richText';
import { MAP_SERVICE_URL } from '@/config/maps';

const host = MAP_SERVICE_URL.replace(/^https?:\/\//i, '');
const number = String.raw`(-?\d+(?:\.\d+)?)`;
const mapLink = new RegExp(
  String.raw`https?://${host.replace(/[.*+?^$()[\]{}|\\]/g, String.raw`\$&`)}/\?q=${number},${number}`,
  'i',
);

/** Shows a place in the browser or in the phone's maps. */
export const linkToPlace = (latitude: number | string, longitude: number | string): string =>
  `https://${host}/?q=${latitude},${longitude}`;

/** The place in a message, or null where it has none. */
export function extractSharedLocation(message: MessageInput) {
  const found = mapLink.exec(compactMessagePreview(message, 100_000));
  if (!found) return null;
  const [latitude = NaN, longitude = NaN] = found.slice(1).map(Number);
  return { latitude, longitude, url: linkToPlace(latitude, longitude) };
}

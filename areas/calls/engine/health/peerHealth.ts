/*
 * Turns messages from other phones into notices and remembers the state of each sender in
 * call.peers, by identity. A new message is compared with that memory, so a lasting condition such
 * as a low battery isn't announced each time; missing microphone or camera access is. When
 * somebody leaves unannounced, the same memory supplies the likely reason. Missing values get
 * defaults that raise no notice.
 */
import { type Fields, firstText } from '@/base/fields';
import type { RoomPerson } from '@/platform/calls/mediaRoom.types';
import { show, showNotice, stateOf } from '../call';
import type { Call } from '../callEngine.types';
import type { CallHealth, PeerHealth } from './health.types';
import { hasChanged, isHot, isWeak, lastNotice } from './notices';

/** What is known of a phone before its first message. */
const unheard: PeerHealth = {
  ...readHealth({}),
  lastSeenAt: 0,
  mobileCallAt: 0,
  knownNetwork: '',
  knownQuality: '',
  batteryNotice: null,
};

function readHealth(message: Fields): CallHealth {
  const { batteryPercent, charging, powerSaveMode, bluetoothAvailable } = message;
  // Number(null) is 0, which would look like an empty battery, so null becomes NaN and ends as
  // null again. A missing value gives NaN by itself, and negative numbers also count as unknown.
  const percent = batteryPercent === null ? NaN : Number(batteryPercent);
  return {
    internetQuality: firstText(message, 'internetQuality') || 'unknown',
    batteryPercent: Number.isFinite(percent) && percent >= 0 ? percent : null,
    charging: charging === true,
    networkType: firstText(message, 'networkType'),
    appState: firstText(message, 'appState'),
    powerSaveMode: powerSaveMode === true,
    thermalStatus: firstText(message, 'thermalStatus') || 'none',
    bluetoothAvailable: bluetoothAvailable === true,
    // Old versions of the app don't tell these.
    microphonePermission: message.microphonePermission !== false,
    cameraPermission: message.cameraPermission !== false,
  };
}

/**
 * The fallback object is shared by all unheard phones, so callers must copy it and never change
 * it.
 */
const peerOf = ({ peers }: Call, { identity }: RoomPerson): PeerHealth =>
  peers.get(identity) ?? unheard;

/** Between two people, both know who is meant. */
const nameOf = (call: Call, { name }: RoomPerson): string =>
  stateOf(call).callParticipants.length > 1 ? name : 'The other person';

/** Another phone tells how it is. Says so if that may disturb the call. */
export function receiveHealth(call: Call, sender: RoomPerson, message: Fields): void {
  const before = peerOf(call, sender);
  const now = readHealth(message);
  const { batteryPercent: percent, internetQuality: quality } = now;
  const isLow = percent !== null && percent <= 15 && !now.charging;
  // The level that the latest low reading belongs to: 14% gives 15 and 4% gives 5. Readings that
  // aren't low, or come while charging, keep the old level, so 14%, 40%, 14% leads to one notice.
  // A rise from 4% to 12% moves the level from 5 to 15, which announces the low battery again.
  const batteryNotice = isLow ? (percent <= 5 ? 5 : 15) : before.batteryNotice;
  // Compared with the last known quality, not the last one sent: after "poor", "unknown", "poor"
  // the third message isn't new.
  const hasNewQuality = quality !== before.knownQuality;
  const who = nameOf(call, sender);
  // The order is the priority. A critically low battery comes last and hides everything else that
  // the same message reveals.
  const notice = lastNotice([
    [
      hasChanged(before.knownNetwork, now.networkType),
      `${who} changed networks. Stabilising the call…`,
    ],
    [
      now.powerSaveMode && !before.powerSaveMode,
      `${who}’s phone is in battery-saver mode. Call stability may be affected.`,
    ],
    [
      isHot(now.thermalStatus) && now.thermalStatus !== before.thermalStatus,
      `${who}’s phone is running hot. Video performance may be reduced.`,
    ],
    [!now.microphonePermission, `${who}’s microphone access is unavailable.`],
    [stateOf(call).isVideoCall && !now.cameraPermission, `${who}’s camera access is unavailable.`],
    [
      quality === 'poor' && hasNewQuality,
      `${who}’s internet is weak. Call quality may be affected.`,
    ],
    [
      quality === 'lost' && hasNewQuality,
      `${who}’s internet connection has been lost. Trying to reconnect…`,
    ],
    [
      ['good', 'excellent'].includes(quality) && isWeak(before.knownQuality),
      `${who}’s internet connection has improved.`,
    ],
    [batteryNotice === 15 && before.batteryNotice !== 15, `${who}’s battery is low — ${percent}%.`],
    [
      batteryNotice === 5 && before.batteryNotice !== 5,
      `${who}’s battery is critically low — ${percent}%. The call may end soon.`,
    ],
  ]);
  if (notice) showNotice(call, notice);
  // The message doesn't carry the time of a mobile call, so it is taken over from the old entry;
  // otherwise the next health message would erase it. The time of arrival comes from this phone's
  // clock, so the sender's clock doesn't matter.
  const peer: PeerHealth = {
    ...now,
    lastSeenAt: call.engine.clock.now(),
    mobileCallAt: before.mobileCallAt,
    knownNetwork: now.networkType || before.knownNetwork,
    knownQuality: quality === 'unknown' ? before.knownQuality : quality,
    batteryNotice,
  };
  call.peers.set(sender.identity, peer);
  // There is one such field for the whole call, so with several people it holds whoever reported
  // last.
  show(call, { remoteCallHealth: peer });
}

/** Something has happened on another phone. */
export function receiveContextEvent(call: Call, sender: RoomPerson, message: Fields): void {
  const who = nameOf(call, sender);
  const event = firstText(message, 'event');
  // The name starts the other sentences but stands inside the last one, hence its lower-case
  // "the".
  const texts: Record<string, string> = {
    video_fallback: `${who}’s connection is too weak for stable video. Continuing with audio.`,
    bluetooth_lost: `${who}’s Bluetooth audio disconnected.`,
    permission_lost: `${who}’s ${firstText(message, 'media') || 'media'} access became unavailable.`,
    cellular_incoming: `A mobile call reached ${who.replace('The other', 'the other')}’s phone. This may affect the Orvanta call.`,
  };
  // The event name comes from the message. A plain lookup would also find inherited names such as
  // "toString", while this accepts only the events listed above.
  if (!Object.hasOwn(texts, event)) return;
  if (event === 'cellular_incoming') {
    const mobileCallAt = call.engine.clock.now();
    // Stores a copy with the new time. For a phone that hasn't sent its health yet, lastSeenAt
    // stays 0, so it still counts as unheard.
    call.peers.set(sender.identity, { ...peerOf(call, sender), mobileCallAt });
  }
  showNotice(call, texts[event] ?? '');
}

/** How long a mobile call explains that somebody is gone. */
const mobileCallEffect = 15_000;
/** Almost two messages late. */
const silenceLimit = 18_000;

/** Says why somebody may have left who didn't announce it. */
export function explainDeparture(call: Call, person: RoomPerson): void {
  // Takes the quality from the latest message, even if it is "unknown": somebody who reported
  // "poor" and then "unknown" isn't said to have had a weak connection.
  const { lastSeenAt, mobileCallAt, internetQuality } = peerOf(call, person);
  const { name } = person;
  const now = call.engine.clock.now();
  // The first entry holds in every case, so there is always a text, and each later one replaces it
  // with a more specific cause. Someone last heard 20 seconds ago has passed the limit of 18 and
  // counts as silent, but a poor connection in that last message outranks the silence. A mobile
  // call less than 15 seconds ago outranks both. Without any health message, lastSeenAt is 0 and
  // silence is ruled out.
  const explanation = lastNotice([
    [true, `${name} disconnected unexpectedly.`],
    [
      lastSeenAt > 0 && now - lastSeenAt > silenceLimit,
      `${name}’s Orvanta or device stopped responding unexpectedly.`,
    ],
    [
      isWeak(internetQuality),
      `${name} disconnected after experiencing a poor internet connection.`,
    ],
    [
      now - mobileCallAt < mobileCallEffect,
      `The call disconnected after a mobile call reached ${name}.`,
    ],
  ]);
  if (explanation) showNotice(call, explanation);
}

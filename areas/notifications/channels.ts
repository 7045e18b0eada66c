import { MISSED_CALL_CHANNEL } from '@/areas/calls/missedCall';
import { notifications } from '@/platform/notifications/notifications';
import type { NoticeChannel } from '@/platform/notifications/notifications.types';

export const CHAT_CHANNEL = 'chat_messages';

/**
 * Never change an id: Android stores people's settings under it. The first and third belong to the
 * native call screens.
 */
const channels: NoticeChannel[] = [
  {
    id: 'incoming_calls_v2',
    name: 'Orvanta Incoming Calls — Wake Screen',
    importance: 'max',
    vibration: [0, 400, 250, 400, 250, 700],
    // The chosen ringtone plays instead.
    isSilent: true,
    bypassesDoNotDisturb: true,
  },
  {
    id: CHAT_CHANNEL,
    name: 'Orvanta Chat Messages',
    importance: 'high',
    vibration: [0, 250, 120, 250],
  },
  {
    id: 'active_calls',
    name: 'Orvanta Active Calls',
    importance: 'high',
    vibration: [0],
    isSilent: true,
  },
  {
    id: MISSED_CALL_CHANNEL,
    name: 'Orvanta Missed Calls',
    importance: 'high',
    vibration: [0, 220, 120, 220],
  },
];

export async function createChannels(): Promise<void> {
  try {
    for (const channel of channels) await notifications.createChannel(channel);
    console.info('[Notifications] channels ready');
  } catch (error) {
    console.warn('[Notifications] channel setup failed:', error);
  }
}
